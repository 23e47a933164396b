#pragma once

#include "ui/dialog/KuiTalkDialog1.h"

#include <string_view>

/// Answers an invitation or an application, with the buttons "agree" and "refuse"; after death it has the one button "return".
class KuiTalkDialog1VN : public KuiTalkDialog1 {
public:
    static KuiTalkDialog1VN* createVN(const NotifyMessage& request, std::string_view agree, std::string_view refuse,
                                      OnClose onClose);
    bool init(const NotifyMessage& request, std::string_view agree, std::string_view refuse, OnClose onClose);

private:
    void addDialogData(std::string_view text);
    void AddReturnButton();
    void AddAnswerButton(std::string_view caption, bool accepts);
    void Answer(bool accept);
    void SendAnswer(bool accept) const;
    bool SettleWager(bool accept) const;
};
