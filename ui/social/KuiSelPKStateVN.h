#pragma once

#include "core/player/KPlayerPK.h"
#include "ui/social/ButtonPopup.h"

/// Lets the player choose whom the character is ready to fight.
class KuiSelPKStateVN : public ButtonPopup {
public:
    static KuiSelPKStateVN* create(engine::Vec2 corner);
    bool init(engine::Vec2 corner);

private:
    static void mainPkSwitchCallback(PKState mode);
};
