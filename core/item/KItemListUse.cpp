// Using items and crafting with them.

#include "base/text/CoreStrings.h"
#include "core/item/ClientItemMove.h"
#include "core/item/ItemNotices.h"
#include "core/item/KItem.h"
#include "core/item/KItemList.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/SoundPort.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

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
            if (item.m_SoulLockShowsLevel || item.m_SoulLockId <= 0 || item.m_SoulLockId == SubWorld.m_nMapId)
                return true;
            KItemList::ClientShowMsg(strCoreInfo["MSG_ITEM_MEDICINE_CANNOT_USE"]);
            return false;
        case ItemGenre::Quest:
        case ItemGenre::Ore: {
            const int kind[] = {static_cast<int>(item.m_Genre), item.m_DetailType, item.m_ParticularType};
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

    if (record.m_Genre == ItemGenre::Medicine) record.ApplyMagicAttribToNPC(*user, kFullEnhance, {}, true);
    if (record.m_StackCount > 1) record.m_StackCount--;  // the last one is the server's to remove
    StandUp();
    return true;
}

bool KItemList::AutoChangeItem(int item) {
    if (!HasOwner() || !IsItemIndex(item)) return false;
    const EquipPart part = _getEquipPlaceByItemIdx(item);
    if (part == EquipPart::None) return false;
    const auto cell =
        Room(room_equiproom).FindEmptyPlace(std::max(Item[item].m_Width, 1), std::max(Item[item].m_Height, 1));
    if (!cell) {
        ShowHelpBox("MSG_TRADE_SELF_ROOM_FULL");
        return false;
    }
    return SendClientCmdUnequipItemToInventory({pos_equip, static_cast<int>(part)}, {pos_equiproom, cell->x, cell->y});
}

static std::string_view ColumnOf(KItemList::Craft craft) {
    switch (craft) {
        case KItemList::Craft::Distill: return "Distill";
        case KItemList::Craft::Enchase: return "Enchase";
        case KItemList::Craft::Atlas: return "Atlas";
        case KItemList::Craft::RongHe: return "RongHe";
    }
    return {};
}

bool KItemList::CheckItemType(ItemGenre genre, int detail, int particular, Craft craft) {
    constexpr int kFirstMaterialRow = 12;
    const std::string_view column = ColumnOf(craft);
    if (column.empty()) return false;
    for (int row = kFirstMaterialRow; row <= g_CompEquip.GetHeight(); row++) {
        std::array<int, 3> kind{-1, -1, -1};
        g_CompEquip.GetInt3(row, column, kind);
        if (kind == std::array{static_cast<int>(genre), detail, particular}) return true;
    }
    return false;
}

bool KItemList::BlueRonHe(int item, int other, const std::array<int, 4>& values) {
    if (!HasOwner() || !IsItemIndex(item) || !IsItemIndex(other)) return false;
    return Owner().ExeItemScriptA("\\script\\system\\sysitemronhe.lua", "ItemRonHe", Item[item].m_Name,
                                  Item[other].m_Name, {item, other, values[0], values[1], values[2], values[3]});
}
