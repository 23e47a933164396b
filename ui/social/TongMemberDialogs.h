#pragma once

#include "core/records/TongRecords.h"
#include "core/shell/TongOperationKind.h"
#include "ui/common/ChoiceRow.h"
#include "ui/common/SmallDialog.h"

// The dialogs of the guild window that concern members. None waits for an answer, and none exists without its frame.

/// Asks whether to kick a member, or to hand the guild over to him.
class KuiTongMemberChangeVN : public SmallDialog {
public:
    /// The action is Kick or ChangeMaster.
    static KuiTongMemberChangeVN* create(TongMemberActionKind action, const KTongMemberItem& member) {
        return engine::make<KuiTongMemberChangeVN>(action, member);
    }
    bool init(TongMemberActionKind, const KTongMemberItem&);

private:
    bool Confirm() override;

    TongOperationKind::MemberAction m_request{};
};

/// Takes a new title.
class KuiTongNameVN : public SmallDialog {
public:
    /// Who is to bear it: one officer, or all ordinary members of one sex.
    struct Bearer {
        uint32_t memberId;
        TongFigure figure;
    };
    static constexpr Bearer kMen{0, TongFigure::Member}, kWomen{1, TongFigure::Member};

    static KuiTongNameVN* create(Bearer bearer) { return engine::make<KuiTongNameVN>(bearer); }
    bool init(Bearer);

private:
    bool Confirm() override;

    Bearer m_bearer{};
    engine::EditBox* m_title = nullptr;
};

/// A member's name over three posts to choose from. The highest is offered to the master only.
class TongPostDialog : public SmallDialog {
protected:
    bool init(std::string_view framePath, std::span<const ChoiceRow::Choice, 3> highestFirst, std::string_view name,
              int chosen);

    ChoiceRow m_posts;
};

/// Moves a member to another figure.
class KuiTongPositionVN : public TongPostDialog {
public:
    static KuiTongPositionVN* create(const KTongMemberItem& member, const KClientTongInfo& guild) {
        return engine::make<KuiTongPositionVN>(member, guild);
    }
    bool init(const KTongMemberItem&, const KClientTongInfo&);

private:
    bool Confirm() override;

    KTongMemberItem m_member;
    std::array<int, 3> m_seatsTaken{};  ///< by figure
};
