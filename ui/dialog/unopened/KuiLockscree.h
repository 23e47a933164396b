// Nothing calls these yet.

#pragma once

#include "ui/common/GameWindow.h"

/// A clear cover over the whole screen while the own stall is open in its older window. It swallows every touch until it is
/// unlocked, and offers to leave the character to the server.
class KuiLockscree : public GameWindow {
public:
    static KuiLockscree* create(OnClose onClose);
    bool init(OnClose onClose);

private:
    void AddUnlockButton();
    void AddMenu();
};
