// Using items.

#include "base/text/CoreStrings.h"
#include "core/item/ClientItemMove.h"
#include "core/item/ItemNotices.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/SoundPort.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

// The item must lie in one of this list's slots; a valid pool index alone is not enough. Only
// equipment uses the position. The other usable genres have their effect on the client in
// EatMecidineS first, and AskServer then tells the caller that the server is still to be asked.
KItemList::Use KItemList::UseItem(int item, const ItemPos& pos) {
    if (!HasOwner() || !FindSame(item)) return Use::Refused;
    switch (Item[item].m_Genre) {
        case ItemGenre::Equipment: return Owner().ApplyUseItem(item, pos) ? Use::Done : Use::Refused;
        case ItemGenre::Medicine:
        case ItemGenre::Quest:
        case ItemGenre::TownPortal:
        case ItemGenre::Script:
        case ItemGenre::Ore: return EatMecidineS(item) ? Use::AskServer : Use::Refused;
        default: return Use::Refused;
    }
}

/// Tells the player when not.
static bool MayUse(const KItem& item, const KNpc& user) {
    switch (item.m_Genre) {
        case ItemGenre::Equipment: return false;
        case ItemGenre::Medicine:
            // A medicine is held to one map only when its lock id is above 0 and the lock does not
            // stand for a level. A lock id of 53 then passes on map 53 alone.
            if (item.m_SoulLockShowsLevel || item.m_SoulLockId <= 0 || item.m_SoulLockId == SubWorld.m_nMapId)
                return true;
            KItemList::ClientShowMsg(strCoreInfo["MSG_ITEM_MEDICINE_CANNOT_USE"]);
            return false;
        case ItemGenre::Quest:
        case ItemGenre::Ore: {
            const int kind[] = {static_cast<int>(item.m_Genre), item.m_DetailType, item.m_ParticularType};
            // A single piece may always be used; a stack of two or more needs the IsUseStack mark
            // for its kind.
            if (item.m_StackCount < 2 || KNpcSet::CheckForBit(kind, "IsUseStack")) return true;
            break;
        }
        case ItemGenre::TownPortal:
            if (user.m_cFightMode) return true;  // outside a town
            break;
        default: return true;
    }
    ShowHelpBox("MSG_ITEM_GROUP_CANNOT_USE");
    return false;
}

bool KItemList::EatMecidineS(int item) {
    KNpc* const user = Character();
    if (!user || !IsItemIndex(item)) return false;
    g_pSound->UiSoundPlay_Ui(UI_SOUND_INDEX_UI::UseMedicine);
    KItem& record = Item[item];
    if (!MayUse(record, *user)) return false;

    // Only medicine changes the character here. For the other genres this method just lowers the
    // stack and makes the character stand up.
    if (record.m_Genre == ItemGenre::Medicine) record.ApplyMagicAttribToNPC(*user, kFullEnhance, {}, true);
    if (record.m_StackCount > 1) record.m_StackCount--;  // the last one is the server's to remove
    StandUp();
    return true;
}

// Takes a worn item off into a free cell of the equipment room. It only sends the request and
// moves nothing in the list itself.
bool KItemList::AutoChangeItem(int item) {
    if (!HasOwner() || !IsItemIndex(item)) return false;
    const EquipPart part = _getEquipPlaceByItemIdx(item);
    if (part == EquipPart::None) return false;
    // A record with a width or height of 0 is treated as one cell wide or high.
    const auto cell =
        Room(room_equiproom).FindEmptyPlace(std::max(Item[item].m_Width, 1), std::max(Item[item].m_Height, 1));
    if (!cell) {
        ShowHelpBox("MSG_TRADE_SELF_ROOM_FULL");
        return false;
    }
    // For the worn place, x carries the number of the part, as in Covering.
    return SendClientCmdUnequipItemToInventory({pos_equip, static_cast<int>(part)}, {pos_equiproom, cell->x, cell->y});
}
