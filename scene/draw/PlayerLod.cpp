/*
 * Grades players by distance and by their place in the frame's queue of requests, then spreads the
 * updates of the reduced ones over several frames. The level is settled first and passed back into
 * the two update questions, whose yes is recorded as the latest update.
 */
#include "scene/draw/PlayerLod.h"

#include "scene/draw/DrawQueue.h"

#include <utility>

namespace {

struct Level {
    int beyondDistance, beyondRequests;
    uint32_t overlayPeriod, bodyPeriod;  ///< display frames
};
constexpr Level kFar{350, 8, 12, 4}, kFarthest{750, 20, 36, 8};

const Level& Reduced(int level) { return level > 1 ? kFarthest : kFar; }

}  // namespace

int PlayerLod::ResolveMobilePlayerRenderLod(int npc, int distance, bool important) {
    if (!IsNpcIndex(npc) || !m_queue.IsOpen()) return 0;
    const uint32_t now = m_queue.Serial();
    Player& player = m_players[npc];
    // Later calls in the frame get the stored level and are not counted again.
    if (std::exchange(player.levelFrame, now) == now) return player.level;

    if (std::exchange(m_requestsFrame, now) != now) m_requests = 0;
    m_requests++;
    const auto reaches = [&](const Level& level) {
        return distance > level.beyondDistance || m_requests > level.beyondRequests;
    };
    // Each threshold passed adds one: distance 400 gives 1 and distance 800 gives 2, as does the
    // 21st request at any distance. Important players count as requests too but keep level 0.
    return player.level = important ? 0 : reaches(kFar) + reaches(kFarthest);
}

bool PlayerLod::ShouldUpdateMobilePlayerOverlay(int npc, int level) {
    if (!IsNpcIndex(npc) || level < 1 || !m_queue.IsOpen()) return true;
    // The factors 7 here and 5 for bodies share no divisor with their periods, so neighbouring
    // indices get different turns.
    return IsDue(m_players[npc].overlayFrame, Reduced(level).overlayPeriod, static_cast<uint32_t>(npc) * 7);
}

bool PlayerLod::ShouldUpdateMobilePlayerBody(int npc, int level) {
    if (!IsNpcIndex(npc) || level < 1 || !m_queue.IsOpen()) return true;
    return IsDue(m_players[npc].bodyFrame, Reduced(level).bodyPeriod, static_cast<uint32_t>(npc) * 5);
}

/// Who has missed its turn twice, out of view or at another level, does not wait for the next.
bool PlayerLod::IsDue(uint32_t& lastFrame, uint32_t period, uint32_t turn) const {
    const uint32_t now = m_queue.Serial();
    // With period 4, turn 15 falls on serials that leave 3 when divided by 4. After an update at
    // serial 103, serial 112 is due as well, because 9 frames have passed.
    const bool due = now % period == turn % period || (lastFrame != 0 && now - lastFrame >= 2 * period);
    if (due) lastFrame = now;
    return due;
}

bool PlayerLod::ShouldSkipMobilePlayerBodyForTextureCap(int npc, bool important) const {
    return npc > 0 && !important && m_queue.TexturesCreated() >= kMostTexturesPerFrame;
}

void PlayerLod::Forget(int npc) {
    if (IsNpcIndex(npc)) m_players[npc].levelFrame = m_players[npc].bodyFrame = 0;
}
