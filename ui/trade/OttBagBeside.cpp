#include "ui/trade/OttBagBeside.h"

#include "game/KgameWorldVN.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"

#include <climits>

static constexpr int kBagZ = INT_MAX - 1;  // between the wager's table and its prompts

void OttBagBeside::syncNativeInventory(bool open) {
    if (!g_GameWorld) return;
    if (!Frame()) {
        WindowRegistry& windows = g_GameWorld->windows();
        m_wasOpenedHere = open && !windows.Find(WorldWindowTag::Inventory) &&
                          g_GameWorld->openers().openItemsPadForKind(BagKind::Plain);
        m_bag = dynamic_cast<KuiItemVN*>(windows.Find(WorldWindowTag::Inventory));
    }
    if (!m_bag || m_bag->z() == kBagZ) return;
    m_formerZ = m_bag->z();  // also when a tooltip that was open before has closed and put its window back
    m_bag->setZ(kBagZ);
}

void OttBagBeside::closeNativeInventory() {
    if (Frame()) {
        m_bag->setZ(m_formerZ);
        if (m_wasOpenedHere && g_GameWorld) g_GameWorld->windows().CloseOpenUI(WorldWindowTag::Inventory);
    }
    *this = {};
}

std::optional<engine::Rect> OttBagBeside::Frame() const {
    return m_bag && m_bag->parent() ? std::optional(m_bag->frame().worldBounds()) : std::nullopt;
}
