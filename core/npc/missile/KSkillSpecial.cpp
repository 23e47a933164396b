/*
 * Finds the sprite of an effect and draws the frame that belongs to the current presentation time.
 * SetFrameSpr has to succeed first, since DrawC divides by the direction count it stores.
 */
#include "core/npc/missile/KSkillSpecial.h"

#include "core/npc/KNpc.h"
#include "core/ports/DrawPort.h"

#include <algorithm>

bool KSkillSpecial::SetFrameSpr() {
    const auto sprite = g_pDraw->GetImageParam(m_pRecord->sprite);
    if (!sprite) return false;
    m_directions = std::max(sprite->directions, 1);
    m_frames = std::max(sprite->frames, m_directions);
    return true;
}

void KSkillSpecial::DrawC(uint32_t worldFrame) {
    const int perDirection = m_frames / m_directions;
    const int stated = m_pRecord->directions > 0 ? m_pRecord->directions : m_directions;
    // The record may state more directions than the sprite has: direction 10 of 16 becomes 5 of 8.
    const int direction = static_cast<int>(int64_t{std::clamp(m_nDir, 0, stated - 1)} * m_directions / stated);
    const double played =
        (g_pDraw->GetMobilePresentationLogicTime(worldFrame) - m_dwBeginTime) / std::max(m_pRecord->interval, 1);
    // Held at the last frame, so it does not start over.
    const int frame = static_cast<int>(std::clamp<double>(played, 0, perDirection - 1));

    const int npc = m_nNpcIndex;
    // Once the character is no longer placed, the effect stays at the last point noted here.
    const bool follows = npc && Npc[npc].IsPlaced();
    if (follows) {
        const MapPoint feet = Npc[npc].GetMpsPos();
        m_Point = {feet.x, feet.y + 1};  // in front of it
        m_nHeight = Npc[npc].m_nHeight;
    }
    const WorldImage image{m_pRecord->sprite, m_pRecord->spriteId, direction * perDirection + frame, m_Point,
                           m_nHeight};
    g_pDraw->DrawEffect(image, follows ? npc : 0);
}
