#pragma once

#include "ui/dialog/KuiGive_New.h"

/// The give dialog as it looks: a title, a prompt that scrolls, the box, and two buttons. It stands left of the bag.
class KuiGiveVN : public KuiGive_New {
public:
    static KuiGiveVN* create(const PLAYER_GIVEUI& request, int mode, OnClose onClose);
    bool init(const PLAYER_GIVEUI& request, int mode, OnClose onClose);

private:
    void AddPrompt(std::string_view markup);
    void AddTitle(std::string_view title);
    void AddButtons();
};
