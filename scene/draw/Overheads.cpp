/*
 * Keeps the overhead nodes in slots by character index and decides which are made, moved,
 * refreshed or hidden. BeginFrame counts the frame, each draw stamps its slot with that number,
 * and EndFrame hides the nodes whose stamp is older. The draws must therefore lie between the two
 * calls.
 */
#include "scene/draw/Overheads.h"

#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"
#include "engine/draw/Renderer.h"
#include "scene/draw/OverheadNode.h"
#include "scene/draw/RepresentFrame.h"
#include "scene/draw/WorldView.h"
#include "scene/text/BatchLable.h"
#include "scene/text/ZqLinuxBitmapFont.h"

#include <cstdlib>

static constexpr int kFirstNodeTag = 0x720000;

static bool IsNativeOverlayOn() {
    // On when the variable is unset; only the exact value "0" turns it off.
    const char* value = std::getenv("ZQ_MOBILE_NATIVE_OVERLAY");
    return !value || std::string_view(value) != "0";
}

static bool IsHiddenEnemy(const KNpc& npc) {
    return npc.IsHidden() && (npc.IsPlayerKind() || npc.m_cKind == NPCKIND::Companion) &&
           NpcSet.GetRelation(npc.m_nPoolIndex, OwnNpcIndex()) == NpcRelation::Enemy;
}

/// Small texts need glyphs of their own, and to make these in the middle of the game costs a long frame.
static std::vector<engine::Ref<engine::Texture>> MakeSmallLetters() {
    using namespace ZqLinuxBitmapFont;
    // The size of a letter on screen when the view is zoomed out as far as it goes.
    const float pixelSize = engine::renderer().pixelsPerPoint() * WorldView::kLeastZoom;
    std::vector<engine::Ref<engine::Texture>> letters;
    for (const float textSize : {_FontSize - 2, _FontSize})  // of names, and of speech and loot
        letters.emplace_back(SheetFor(SelectAtlas(int(textSize)).size, pixelSize));
    return letters;
}

Overheads::Overheads(WorldView& view)
    : m_view(view), m_smallLetters(MakeSmallLetters()), m_native(IsNativeOverlayOn()) {}

void Overheads::BeginFrame() {
    // Counting before the first draw keeps the initial stamp of 0 apart from the first frame,
    // which is 1.
    m_frame++;
    if (m_native) return;
    BatchLable::GetInstance()->ClearAllSubLable();
    m_view.nameBatch().removeChildren();
}

void Overheads::EndFrame() {
    if (!m_native) return;
    // Hidden nodes stay in place with their texts, so a character that comes back into view needs
    // no new node.
    for (const Slot& slot : m_slots)
        if (slot.drawnIn != m_frame && slot.node) slot.node->setVisible(false);
}

void Overheads::DrawPrimitives_NpcOther(int npc, NPCKIND kind) {
    if (!IsNpcIndex(npc)) return;
    OverheadNode* node = FindCachedOverheadNode(npc);
    if (!node) {
        node = engine::make<OverheadNode>();
        node->setName("other_" + std::to_string(npc));
        m_view.container(WorldContainer::Overheads).add(node, 1, kFirstNodeTag + npc);
        // The server id tells a later holder of the same index from this one.
        m_slots[npc] = {node, Npc[npc].m_dwServerId};
    }
    if (Place(npc, *node)) node->Refresh(Npc[npc], kind, m_pictures);
}

bool Overheads::UpdateNpcOtherPositionOnly(int npc) {
    OverheadNode* node = FindCachedOverheadNode(npc);
    if (node) Place(npc, *node);
    return node != nullptr;
}

/// False: it is not to be seen.
bool Overheads::Place(int npc, OverheadNode& node) {
    const bool seen = !IsHiddenEnemy(Npc[npc]);
    // Stamped even when the character is not to be seen, so WasDrawn also says yes for a hidden
    // enemy.
    m_slots[npc].drawnIn = m_frame;
    node.setVisible(seen);
    if (seen) node.setPosition(m_view.represent().GetMobilePresentationScreenPosition(npc, Npc[npc].GetMpsPos()));
    return seen;
}

void Overheads::removeShowMssg(int npc) {
    if (OverheadNode* node = Find(npc)) node->Drop(OverheadTag::Bubble);
}

void Overheads::Remove(int npc) {
    if (OverheadNode* node = Find(npc)) node->remove();
}

OverheadNode* Overheads::Find(int npc) const {
    OverheadNode* node = IsNpcIndex(npc) ? m_slots[npc].node.get() : nullptr;
    // A node without a parent has been removed from the scene and counts as gone, even if
    // something still holds it.
    return node && node->parent() ? node : nullptr;
}

/// A node that was made for an earlier holder of the index goes.
OverheadNode* Overheads::FindCachedOverheadNode(int npc) {
    OverheadNode* node = Find(npc);
    // After index 12 passes from one character to another the ids differ, and the old node must go
    // with its name and badges.
    if (!node || m_slots[npc].characterId == Npc[npc].m_dwServerId) return node;
    node->remove();
    return nullptr;
}
