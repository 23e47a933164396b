#pragma once

#include "game/windows/WorldWindowTag.h"

#include <climits>
#include <span>

class KgameWorldVN;

/// What a window takes away from the HUD for as long as it is open. Bits.
enum HudLock : unsigned {
    kLocksNothing = 0,
    kLocksMenus = 1,     ///< all menus but the second top bar
    kLocksTouch = 2,     ///< the left menu and the skill buttons
    kLocksChatList = 4,  ///< its touches, when it shows
};

inline constexpr int kWindowZ = 55, kLowWindowZ = 5, kMarketplaceZ = INT_MAX;  ///< in the game scene

/// How the game scene treats one kind of window.
struct WindowKind {
    WorldWindowTag tag;
    int z = kWindowZ;
    int weight = 0;                         ///< from a sum of 2 on the settings do not open
    OpenUiState state = OpenUiState::None;  ///< set when it opens; None: left as it is
    unsigned locks = kLocksNothing;
    void (*closed)(KgameWorldVN&) = nullptr;  ///< after its own close button, not when the scene removes it
    bool stays = false;                       ///< that button only hides it
};

std::span<const WindowKind> WindowKinds();
