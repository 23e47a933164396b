#pragma once

#include "engine/node/Types.h"

class KgameWorldVN;

/// The buttons, bars and labels that lie over the world.
class Hud {
public:
    explicit Hud(KgameWorldVN&) {}

    // --- Set-up, in this order ---
    void AddHolders() {}
    void AddButtons() {}
    void AddStatus() {}  ///< labels, head picture, buff strip, the rectangle of the minimap
    void AddSideButtons() {}

    // --- In each frame ---
    void UpdateStatistics(engine::Seconds /*dt*/) {}  ///< see Statistics.h
    void Refresh() {}                                 ///< while the player is in the world
    void PaintMinimap() {}

    void ShowAssistantRunning(bool /*running*/) {}  ///< on its button
};
