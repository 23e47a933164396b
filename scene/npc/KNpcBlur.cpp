/*
 * Keeps the last copies of a character's body in a ring of slots and registers each in the place,
 * which orders them among other things. A copy is not removed when it fades: it just draws nothing
 * until its slot is used again or Remove is called.
 */
#include "scene/npc/KNpcBlur.h"

#include "base/common/KTimer.h"
#include "scene/place/KScenePlaceC.h"

#include <algorithm>
#include <utility>

static constexpr uint8_t kCopyAlpha = 64;

/// After three display frames at 60 a second, whichever way the clock rounds them.
bool KNpcBlur::IsFaded(uint32_t takenAt) {
    // Lies between two frames (33 ms) and three (50 ms).
    constexpr uint32_t kMilliseconds = 42;
    // The unsigned difference stays right when the clock wraps.
    return IR_GetCurrentTime() - takenAt >= kMilliseconds;
}

void KNpcBlur::TakeCopy(int npc, MapPoint point, std::span<const KRUImage> images) {
    m_copies.resize(kSlots);
    // After slot 6 comes slot 0, which then holds the oldest copy.
    const int slot = std::exchange(m_next, (m_next + 1) % kSlots);
    Copy& copy = m_copies[slot];
    copy.npc = npc;
    copy.takenAt = m_takenAt = IR_GetCurrentTime();
    copy.count = std::min(images.size(), copy.images.size());
    for (size_t i = 0; i < copy.count; i++) {
        copy.images[i] = images[i];
        copy.images[i].alpha = kCopyAlpha;
    }
    g_ScenePlace.MoveBlur(npc, slot, point);
}

void KNpcBlur::Draw(int slot) const {
    if (slot < 0 || slot >= std::ssize(m_copies) || IsFaded(m_copies[slot].takenAt)) return;
    getIniDataForGame(std::span(m_copies[slot].images).first(m_copies[slot].count), {.ghost = true});
}

void KNpcBlur::Remove() {
    for (int slot = 0; slot < std::ssize(m_copies); slot++)
        if (const int npc = std::exchange(m_copies[slot].npc, 0)) g_ScenePlace.RemoveBlur(npc, slot);
}
