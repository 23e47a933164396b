#pragma once

#include "game/windows/WorldWindowTag.h"

#include <climits>
#include <span>

class KgameWorldVN;

/// What a window takes away from HUD and world for as long as it is open. Bits.
enum HudLock : unsigned {
    kLocksNothing = 0,
    kLocksMenus = 1,     ///< all menus but the second top bar
    kLocksTouch = 2,     ///< the left menu and the skill buttons
    kLocksChatList = 4,  ///< its touches, when it shows
    kLocksWorld = 8,     ///< taps beside the window
};

// In the game scene. The partner bag stands just before the other windows.
inline constexpr int kLowWindowZ = 5, kWindowZ = 55, kMarketplaceZ = INT_MAX;
inline constexpr int kTooltipWindowZ = kWindowZ + 2;  ///< of a window for as long as an item's tooltip stands in it
inline constexpr int kMessageBoxZ = kWindowZ + 3;

/// How the game scene treats one kind of window.
struct WindowKind {
    WorldWindowTag tag;
    int z = kWindowZ;
    int weight = 0;  ///< from a sum of 2 on the settings do not open
    unsigned locks = kLocksNothing;
    OpenUiState state = OpenUiState::None;    ///< what it does with items of the bag; None: it takes none
    void (*ended)(KgameWorldVN&) = nullptr;   ///< after it has left, however it went
    void (*closed)(KgameWorldVN&) = nullptr;  ///< after its own close button alone
    bool stays = false;                       ///< that button only hides it
};

std::span<const WindowKind> WindowKinds();
