#include "scene/npc/KNpcBlur.h"

#include "scene/place/KScenePlaceC.h"

#include <algorithm>
#include <utility>

static constexpr int kStepsPerFading = 3;
static constexpr uint8_t kCopyAlpha = 64;  // one fading takes all of it

void KNpcBlur::ChangeAlpha() {
    if (!m_active || ++m_tick < kStepsPerFading) return;
    m_tick = 0;
    if (std::ranges::none_of(m_copies, &Copy::shown)) return Remove();
    for (Copy& copy : m_copies) copy.shown = 0;
}

void KNpcBlur::TakeCopy(int npc, MapPoint point, std::span<const KRUImage> images) {
    m_copies.resize(kSlots);
    const int slot = std::exchange(m_next, (m_next + 1) % kSlots);
    Copy& copy = m_copies[slot];
    copy.npc = npc;
    copy.shown = std::min(images.size(), copy.images.size());
    for (size_t i = 0; i < copy.shown; i++) {
        copy.images[i] = images[i];
        copy.images[i].alpha = kCopyAlpha;
    }
    m_active = true;
    g_ScenePlace.MoveBlur(npc, slot, point);
}

void KNpcBlur::Draw(int slot) const {
    if (slot < 0 || slot >= std::ssize(m_copies)) return;
    getIniDataForGame(std::span(m_copies[slot].images).first(m_copies[slot].shown), {.ghost = true});
}

void KNpcBlur::Remove() {
    for (int slot = 0; slot < std::ssize(m_copies); slot++) {
        m_copies[slot].shown = 0;
        if (const int npc = std::exchange(m_copies[slot].npc, 0)) g_ScenePlace.RemoveBlur(npc, slot);
    }
    m_active = false;
    m_tick = 0;
}
