/*
 * Fetches another character's equipment and turns the answer into pool items that the windows can
 * read. GetData first reads the whole message into plain values, then gives up the items of the
 * last view, builds the new ones and only then tells the windows.
 */
#include "core/player/KViewItem.h"

#include "core/FreshAtStart.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ViewChanges.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/ViewedItem.h"
#include "core/send/ClientMessage.h"

KViewItem g_cViewItem;
static const FreshAtStart l_fresh(g_cViewItem);

void KViewItem::ApplyViewEquip(int npcIndex) const {
    if (IsNpcIndex(npcIndex)) UpdateItem(Npc[npcIndex].m_dwServerId);
}

void KViewItem::UpdateItem(uint32_t npcId) const { ClientMessage(ClientMessageId::ViewEquip).u32(npcId).Send(); }

// The records go first, since the reset below forgets their indices. It also puts the level back
// to 1 and empties the name.
void KViewItem::DeleteAll() {
    for (const int item : m_items) ItemSet.Remove(item);
    *this = {};
}

/// The pool index of the item, or 0.
static int Build(ViewedItem viewed) {
    if (viewed.id == 0) return 0;
    viewed.recipe.refineState = KItem::kRefinedHidden;
    const int index = ItemSet.AddServerItem(viewed.kind, viewed.recipe);
    if (index == 0) return 0;
    KItem& item = Item[index];
    // An item of kind Gold is usable only when it is equipment.
    item.m_Usable = viewed.recipe.genre == ItemGenre::Equipment || viewed.kind != GenerationKind::Gold;
    item.m_Maker = KItem::kSystemMaker;
    item.m_ID = viewed.id;
    return index;
}

bool KViewItem::GetData(PacketReader in) {
    const uint32_t npcId = in.at(1).u32();
    in.skip(1);
    std::array<ViewedItem, kEquipParts> worn;
    for (ViewedItem& part : worn) part = ViewedItem::Read(in);
    if (!in.ok()) return false;

    // Only after the length check, so a message that is too short leaves the last view as it was.
    DeleteAll();
    const KUiPlayerItem player = ViewedPlayer(npcId);
    m_viewedId = npcId;
    m_name = player.name;
    if (player.npcIndex != 0) m_level = Npc[player.npcIndex].m_nLevel;
    for (int part = 0; part < kEquipParts; part++) m_items[part] = Build(worn[part]);
    CoreDataChanged(CoreDataChangedId::ViewPlayerState{player});
    return true;
}
