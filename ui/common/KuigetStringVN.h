#pragma once

#include "ui/common/KuigetStringInUI.h"

/// The input box as most windows open it: its title in the game's own glyphs, a narrow field, and "1" for a number at first.
class KuigetStringVN : public KuigetStringInUI {
public:
    static KuigetStringVN* create(const InputRequest& request, OnInput onInput);

private:
    void addDialogData() override;
};
