#pragma once

#include "ui/common/ChoiceRow.h"
#include "ui/common/SmallDialog.h"
#include "ui/social/TongMemberSort.h"

// The dialogs of the guild window that concern the whole guild. None waits for an answer, and none exists without its frame.

/// Asks the server to change the guild's camp.
class KuiTongChangeCamVN : public SmallDialog {
public:
    static KuiTongChangeCamVN* create() { return engine::make<KuiTongChangeCamVN>(); }
    bool init();

private:
    bool Confirm() override;

    ChoiceRow m_camps;
};

/// Takes a new announcement.
class KuiTongDiaryVN : public SmallDialog {
public:
    static KuiTongDiaryVN* create() { return engine::make<KuiTongDiaryVN>(); }
    bool init();

private:
    bool Confirm() override;

    engine::EditBox* m_text = nullptr;
};

/// Asks in which order the members are to be listed.
class KuiTongSearchVN : public SmallDialog {
public:
    using OnSort = std::function<void(TongMemberSort)>;  ///< not after cancelling

    static KuiTongSearchVN* create(OnSort onSort) { return engine::make<KuiTongSearchVN>(std::move(onSort)); }
    bool init(OnSort);

private:
    bool Confirm() override;

    OnSort m_onSort;
    ChoiceRow m_sorts;
};
