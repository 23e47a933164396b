#pragma once

#include "ui/common/ChoiceRow.h"
#include "ui/common/SmallDialog.h"

class CaptionLabel;

/// Takes the name and the camp of a guild that the player founds. It does not wait for the server's answer.
class KuiTongCreateSheetVN : public SmallDialog {
public:
    static KuiTongCreateSheetVN* create(OnClose);
    bool init(OnClose);

private:
    void addDialogData();
    void AddCamps();
    bool Confirm() override;

    engine::EditBox* m_name = nullptr;
    CaptionLabel* m_description = nullptr;
    ChoiceRow m_camps;
};
