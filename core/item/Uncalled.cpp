// Nothing calls these yet.

#include "base/common/KRandom.h"
#include "base/data/KTabFile.h"
#include "base/script/ScriptSet.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ItemChanges.h"
#include "core/item/ClientItemMove.h"
#include "core/item/GbkLiteral.h"
#include "core/item/ItemNotices.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/KBasicPropertyTable.h"
#include "core/item/KItemGenerator.h"
#include "core/item/KItemList.h"
#include "core/item/TableRow.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"

#include <algorithm>

// --- Tables and the generator ----------------------------------------------------------------------------------------

static void UniqueLayout(TableRow& in, KBASICPROP_EQUIPMENT_UNIQUE& row) {
    // `ReadHead` does not fit here: this table has no width and height between `Column6` and the
    // intro.
    in.Read({ShortText(row.Name), row.Genre, row.DetailType, row.ParticularType, ShortText(row.ImageText), row.Column6,
             LongText(row.Intro), row.Series, row.Price, row.Level});
    // One column between the level and the requirements is passed over; without the skip
    // everything behind it would be read one column off.
    in.Skip().Read(row.Requirements);
    for (KMACP& attrib : row.MagicAttribs) in.Read(attrib);
}

// Rows are appended, and if one fails, those before it stay in the vector although the result is
// false.
bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_EQUIPMENT_UNIQUE>& rows) {
    return ReadEachRow(table, rows, UniqueLayout);
}

static void MaterialLayout(TableRow& in, KBASICPROP_MEDMATERIAL& row) {
    in.ReadHead(row).Read({row.Series, row.Price, row.Level, row.Stackable});
    for (ItemEffect& effect : row.Effects) in.Read({effect.id, effect.value1});
}

bool ReadRows(const KTabFile& table, std::vector<KBASICPROP_MEDMATERIAL>& rows) {
    return ReadEachRow(table, rows, MaterialLayout);
}

// The item's seed must be set beforehand, since it alone starts the draw: the same seed and table
// size pick the same piece. The shared random sequence is left reseeded. The recipe is a copy, so
// the caller's detail type does not change.
bool KItemGenerator::GetGoldItemByRandom(ItemRecipe recipe, KItem& item) const {
    g_RandomSeed(item.m_RandSeed);
    recipe.detail = static_cast<int>(g_Random(m_BPTLib.GetGoldItemNumber()));
    return GetGoldItemByIndex(recipe, item);
}

// --- One item --------------------------------------------------------------------------------------------------------

void KItem::SetItemInfo(int level) {
    // An intro that is not a script path is already the finished text and stays.
    if (!m_Intro.ends_with(".lua")) return;
    const auto script = LoadCachedScript(m_Intro);
    // Set only after the path has been used for loading. Each failure below then leaves this text
    // in place of the path.
    m_Intro = "<color=Red>data error<color>";
    if (level < 1) level = m_BaseAttribs[0].value1;
    if (!script || !script->CallFunction("GetItemDescription", 1, "sds", m_Name, level, "")) return;

    int number = 0;
    // The type is asked first because a script may return a text or a number; a number is spelled
    // out, and any other type keeps the error text.
    const int type = lua_type(script->State(), -1);
    if (type == LUA_TSTRING) script->GetValuesFromStack("s", &m_Intro);
    if (type == LUA_TNUMBER && script->GetValuesFromStack("d", &number)) m_Intro = std::to_string(number);
}

// The heading row is not counted, so table row 2 gives 1. An attribute that is not found has row
// 0, and the clamp turns the -1 into 0.
int KItem::GeteventID(MagicAttribId id) {
    return std::max(FindInMagicLevelIndex(MagicLevelIndex(), static_cast<int>(id), false) - 1, 0);
}

/// A cell of the first of the attribute's rows in "magicattrib.txt" that fits, or 0.
template <class Fits>
static int CellOfLevelRow(MagicAttribId id, TabPlace column, Fits fits) {
    const KTabFile& index = MagicLevelIndex();
    const int entry = FindInMagicLevelIndex(index, static_cast<int>(id), false);
    if (entry == 0) return 0;
    const KTabFile& table = KeptTable(ItemTablePath("magicattrib.txt"));
    const int last = std::min(index.GetInteger(entry, "MAGATTRLVL_END"), table.GetHeight());
    // The start counts the rows before the block and the end is its last row: 10 and 13 cover
    // table rows 11, 12 and 13. The clamps keep a bad index entry within the table.
    for (int before = std::max(index.GetInteger(entry, "MAGATTRLVL_START"), 0); before < last; before++)
        if (fits(table, before + 1)) return table.GetInteger(before + 1, column);
    return 0;
}

// The value fits a row if it lies between the least and the greatest first parameter, both
// included. Where ranges overlap, the first row wins.
int KItem::CheckBluePin(MagicAttribId id, int value) {
    return CellOfLevelRow(id, "等级要求"_gbk, [&](const KTabFile& table, int row) {
        return table.GetInteger(row, "参数1最小值"_gbk) <= value && value <= table.GetInteger(row, "参数1最大值"_gbk);
    });
}

// Unlike `CheckBluePin`, this wants the value to equal the row's least value exactly.
int KItem::CheckWenPin(MagicAttribId id, int value) {
    constexpr int kLevelColumn = 4, kLeastValueColumn = 6;
    return CellOfLevelRow(id, kLevelColumn, [&](const KTabFile& table, int row) {
        return table.GetInteger(row, kLeastValueColumn) == value;
    });
}

// A chance of 0 changes nothing and returns `kIndestructible` whatever the durability is. A
// negative chance wears the item at every call, and a positive one only when the draw gives 0.
int KItem::Abrade(int chance) {
    if (chance == 0 || m_Durability == kIndestructible) return kIndestructible;
    if (chance < 0 || g_Random(chance) == 0) m_Durability = WrapSub(m_Durability, 1);
    return m_Durability;
}

// A piece worn down to 0 is beyond repair, and one at its maximum needs none.
bool KItem::CanBeRepaired() const {
    return IsEquipment() && m_Durability != 0 && m_Durability != kIndestructible && m_Durability != GetMaxDurability();
}

// --- The item list ---------------------------------------------------------------------------------------------------

bool KItemList::IsRealMovePlace(ITEM_POSITION place) {
    // The body counts whether or not it has a container definition; other places need one that is
    // not marked as a side container.
    const ItemContainerDef* row = GetContainerDefByPlace(place);
    return place == pos_equip || (row && !row->side);
}

bool KItemList::RemoveAt(const ItemPos& pos) { return Remove(Slot(FindSame(pos)).item); }

// An empty hand is reported too, with the change's item left at its default.
void KItemList::MenuSetMouseItem() const {
    CoreDataChangedId::HeldItem change;
    if (m_hand) change.item = ItemRecordAt(m_hand, {pos_hand});
    CoreDataChanged(change);
}

bool KItemList::Fit(int item, EquipPart part) { return IsItemIndex(item) && Fit(Item[item], part); }
// The comparison comes first, so nothing is taken off unless this very item is worn at that part.
bool KItemList::tempUnEquip(int item, EquipPart part) { return GetEquipment(part) == item && TimeUnEquip(item, part); }

void KItemList::ReSkillEnhance(int npcIndex, int skillId) {
    if (KNpc* character = FindNpc(npcIndex)) character->ReSkillEnhance(skillId, 1);
}

// Swaps a bag item onto the body and puts the piece worn there, if there is one, at `to`. All
// checks come before the first change, so a refusal leaves the list as it was. `to` matters only
// if something is worn.
bool KItemList::AutoEquip(const ItemPos& from, const ItemPos& to, uint32_t itemId, EquipPart part, bool quietly) {
    const int item = SearchID(itemId), old = GetEquipment(part);
    const ItemPos onBody{pos_equip, static_cast<int>(part)};
    if (!item || from.place != pos_equiproom || ItemAt(from) != item || !Fits(item, onBody, old)) return false;
    if (old && (to.place != pos_equiproom || !Fits(old, to, item))) return false;

    // The order frees each place before it is filled: the new item leaves the bag, so the old one
    // may take its cells, and the old one leaves the body before the new one is laid there.
    Lift(item);
    if (old) Move(old, to);
    Lay(item, onBody);
    if (!quietly) NoticeCell(ItemRecordAt(item, from), false);
    // After a swap this tells of the old piece in the bag, otherwise of the new one on the body.
    // It is sent even when `quietly` is set.
    NoticeCell(old ? ItemRecordAt(old, to) : ItemRecordAt(item, onBody), true);
    return true;
}

void SendClientCmdMoveItemDragWithReturn(const ItemPos& from, const ItemPos& to, const ItemPos&) {
    // The third position is not passed on and has no effect.
    SendClientCmdMoveItemDrag(from, to);
}

// --- Its purses ------------------------------------------------------------------------------------------------------

int KItemList::GetMoneyAmount() const { return WrapAdd(GetEquipmentMoney(), Room(room_repository).Money()); }
bool KItemList::AddxCliet(ItemRoom room, int coins) { return Grid(room) && Grid(room)->AddxCliet(coins); }
// A negative amount is refused, because negating it would add money.
bool KItemList::CostMoney(int amount) { return amount >= 0 && AddmServer(room_equiproom, -amount); }

// The amount is checked against the xu in the bag but taken from `GetXuAmount`. With 12 in the bag
// and an amount of 5, a cost of 8 passes and sets 0.
bool KItemList::CostXu(int amount) {
    if (amount < 0 || amount > GetEquipmentXu()) return false;
    SetServer(std::max(GetXuAmount() - amount, 0));  // coin items are the server's to take
    return true;
}

// Empties the bag before it touches the repository: 120 from a bag of 100 and a repository of 50
// takes 100 and 20. What neither can cover is dropped without a report, and a negative amount
// takes nothing.
void KItemList::DecMoney(int amount) {
    for (const ItemRoom room : {room_equiproom, room_repository}) {
        const int share = std::clamp(amount, 0, Room(room).Money());
        AddmServer(room, -share);
        amount -= share;
    }
}

// --- Crafting --------------------------------------------------------------------------------------------------------

static std::string_view ColumnOf(KItemList::Craft craft) {
    switch (craft) {
        case KItemList::Craft::Distill: return "Distill";
        case KItemList::Craft::Enchase: return "Enchase";
        case KItemList::Craft::Atlas: return "Atlas";
        case KItemList::Craft::RongHe: return "RongHe";
    }
    // Reached for a value outside the enumeration; `CheckItemType` takes the empty name as a
    // refusal.
    return {};
}

bool KItemList::CheckItemType(ItemGenre genre, int detail, int particular, Craft craft) {
    constexpr int kFirstMaterialRow = 12;
    const std::string_view column = ColumnOf(craft);
    if (column.empty()) return false;
    // Rows count from 1, so the height itself is the last row.
    for (int row = kFirstMaterialRow; row <= g_CompEquip.GetHeight(); row++) {
        std::array<int, 3> kind{-1, -1, -1};
        g_CompEquip.GetInt3(row, column, kind);
        if (kind == std::array{static_cast<int>(genre), detail, particular}) return true;
    }
    return false;
}

bool KItemList::BlueRonHe(int item, int other, const std::array<int, 4>& values) {
    // The indices are checked before the item pool is read for the names.
    if (!HasOwner() || !IsItemIndex(item) || !IsItemIndex(other)) return false;
    return Owner().ExeItemScriptA("\\script\\system\\sysitemronhe.lua", "ItemRonHe", Item[item].m_Name,
                                  Item[other].m_Name, {item, other, values[0], values[1], values[2], values[3]});
}
