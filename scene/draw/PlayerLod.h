#pragma once

#include "core/Pools.h"

#include <array>
#include <cstdint>

class DrawQueue;

/// Keeps a crowd of players cheap. Far players, and those that come late in a frame, get the level 1 or 2; their bodies and
/// names are made anew only every few frames, each player in another. Outside a display frame everybody has level 0.
class PlayerLod {
public:
    static constexpr uint32_t kMostTexturesPerFrame = 400;

    explicit PlayerLod(const DrawQueue& queue) : m_queue(queue) {}

    /// `distance` from the own character, in map pixels along the longer axis. The first answer holds for the whole frame.
    int ResolveMobilePlayerRenderLod(int npc, int distance, bool important);

    // For players that are not important. A yes counts as done.
    bool ShouldUpdateMobilePlayerOverlay(int npc, int level);
    bool ShouldUpdateMobilePlayerBody(int npc, int level);

    /// So many pictures were decoded in this frame that further bodies wait for the next.
    bool ShouldSkipMobilePlayerBodyForTextureCap(int npc, bool important) const;

    void Forget(int npc);  ///< its picture is gone

private:
    /// Frames are named by the queue's serial; 0 is never.
    struct Player {
        int level = 0;
        uint32_t levelFrame = 0, overlayFrame = 0, bodyFrame = 0;
    };
    bool IsDue(uint32_t& lastFrame, uint32_t period, uint32_t turn) const;

    const DrawQueue& m_queue;
    std::array<Player, kMaxNpc> m_players;
    int m_requests = 0;
    uint32_t m_requestsFrame = 0;
};
