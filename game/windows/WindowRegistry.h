#pragma once

#include "engine/input/Touch.h"

class KgameWorldVN;

/// Which windows of the game scene are open.
class WindowRegistry {
public:
    explicit WindowRegistry(KgameWorldVN&) {}

    void AddStandingWindows() {}  ///< the quick-use bar and the quest tracker

    bool CanOpenUI() const { return true; }
    bool BlocksTaps() const { return false; }  ///< a window is open beside which a tap on the world does nothing
    void closeDialog(bool /*all*/) {}
    void ClearQuickUseBar() {}    ///< its items
    void SyncAutoPlayWindow() {}  ///< the assistant has started or stopped

    // --- The wager window ---
    void ReconcileWager() {}  ///< in each frame
    bool WagerBlocksWorld() const { return false; }

    // --- The minimap and the quick-use bar, which hear of their drags from the game scene ---
    bool IsPieceDragged() const { return false; }
    void moveLayer(const engine::Touch&) {}  ///< for the quick-use bar alone
    void EndedLayer() {}
};
