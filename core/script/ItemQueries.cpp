// What scripts may know of items and of the bag. What they change, they change on this client alone.

#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/script/ScriptCall.h"

#include <functional>

// Argument 1 is an index into the pool.
static KItem* ItemArg(lua_State* L) {
    // A null result stands for an index outside the pool's valid ones. Each caller tests for it
    // and picks its own answer.
    const int index = IntArg(L, 1);
    return IsItemIndex(index) ? &Item[index] : nullptr;
}

// Argument 2 is one of the item's magic levels, from 1.
static int32_t* MagicLevelArg(lua_State* L) {
    // Scripts count from 1, so n = 1 is m_MagicLevels[0] and n = kMagicSlots the last one. The
    // pointer leads into the pool itself: writing through it changes the item.
    KItem* const item = ItemArg(L);
    const int n = IntArg(L, 2);
    return item && n >= 1 && n <= kMagicSlots ? &item->m_MagicLevels[n - 1] : nullptr;
}

// Makes one script function for each property. std::invoke lets kProperty be a data member, a
// member function without arguments or a free function that takes the item. kWithoutItem is the
// answer for a bad index, for properties where 0 would be a proper value.
template <auto kProperty, int kWithoutItem = 0>
static int Get(lua_State* L) {
    const KItem* const item = ItemArg(L);
    return Results(L, item ? std::invoke(kProperty, *item) : kWithoutItem);
}

// The order of the tests decides where several apply: an item with a gold id is 5 even at
// durability 0, while a blue one at durability 0 is 2 and not 4.
static int Quality(const KItem& item) {
    constexpr int kPlain = 1, kBroken = 2, kBlue = 4, kGold = 5;
    if (item.m_GoldId > 0) return kGold;
    if (item.m_Durability == 0) return kBroken;
    return item.IsBlue() ? kBlue : kPlain;
}

// Ordinary gold and platinum items share m_GoldId. This gives the id only for platinum, whereas
// GetGlodEqIndex gives it for both.
static int PlatinumId(const KItem& item) { return item.m_Platinum ? item.m_GoldId : 0; }

static int LuaPcGetItemName(lua_State* L) {
    const KItem* const item = ItemArg(L);
    // The missing item is passed on as std::nullopt and not as an empty text, so it stays distinct
    // from an item without a name.
    return item ? Results(L, item->m_Name) : Results(L, std::nullopt);
}

static int LuaPcGetItemProp(lua_State* L) {
    const KItem* const item = ItemArg(L);
    // A bad index gives a single 0 in place of the six values, so a script should test the first
    // before it uses the others.
    if (!item) return Results(L, 0);
    return Results(L, static_cast<int>(item->m_Genre), item->m_DetailType, item->m_ParticularType, item->m_Level,
                   item->m_Series, item->m_RandSeed);
}

// Reads the same value as GetItemMagicLevel, but a bad item or place gives 0 here, which cannot be
// told from a level of 0.
static int LuaPcGetItemParam(lua_State* L) {
    const int32_t* const level = MagicLevelArg(L);
    return Results(L, level ? *level : 0);
}

static int LuaPcGetItemMagicLevel(lua_State* L) {
    const int32_t* const level = MagicLevelArg(L);
    return level ? Results(L, *level) : Results(L, std::nullopt);
}

static int LuaPcGetItemAllParams(lua_State* L) {
    const KItem* const item = ItemArg(L);
    // Hands over the whole array of levels as one span; without an item there is no result.
    return item ? Results(L, std::span<const int>(item->m_MagicLevels)) : 0;
}

static int LuaPcSetSpecItemParam(lua_State* L) {
    // Argument 3 is stored as it comes. The result tells whether there was a place to write to.
    int32_t* const level = MagicLevelArg(L);
    if (level) *level = IntArg(L, 3);
    return Results(L, level != nullptr);
}

static int LuaPcSetCurDurability(lua_State* L) {
    if (KItem* const item = ItemArg(L)) item->m_Durability = IntArg(L, 2);
    return 0;
}

static int LuaCalcFreeItemCellCount(lua_State* L) {
    // Asked for pieces of 1 by 1, the room counts its single free cells.
    return Results(L, ClientPlayer().m_ItemList.Room(room_equiproom).GetFreeRoomCount(1, 1));
}

static int LuaGetPositionCount(lua_State* L) {
    const int width = IntArg(L, 1), height = IntArg(L, 2);
    // The result is an area and not a number of places: for 2 by 3 it is 6 if such a place is
    // found, however many there are, and 0 if none is.
    return Results(L, ClientPlayer().m_ItemList.SearchPosition(width, height) ? width * height : 0);
}

// genre, detail type, particular type, level
static int LuaCalcEquiproomItemCount(lua_State* L) {
    // pos_equiproom limits the count to the items in that place.
    return Results(L, ClientPlayer().m_ItemList.GetItemNum(ItemGenre{IntArg(L, 1)}, IntArg(L, 2), IntArg(L, 3),
                                                           IntArg(L, 4), pos_equiproom));
}

static int LuaSetRoomNull(lua_State* L) {
    return Results(L, ClientPlayer().m_ItemList.SetRoomNull(ItemRoom{IntArg(L, 1)}));
}

static int LuaPcGetGoldCoinCount(lua_State* L) { return Results(L, ClientPlayer().m_ItemList.GetEquipmentMoney()); }

// Price and stackability answer -1 without an item, because 0 is a meaningful answer for both. The
// static table outlives the call, so the result may be kept.
ScriptFuns ItemQueryFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"GetItemName", LuaPcGetItemName},
        {"GetItemProp", LuaPcGetItemProp},
        {"GetItemLevel", Get<&KItem::m_Level>},
        {"GetItemSeries", Get<&KItem::m_Series>},
        {"GetItemQuality", Get<Quality>},
        {"GetItemPrice", Get<&KItem::m_Price, -1>},
        {"GetItemWidth", Get<&KItem::m_Width>},
        {"GetItemHeight", Get<&KItem::m_Height>},
        {"GetGlodEqIndex", Get<&KItem::m_GoldId>},
        {"GetPlatinaEquipIndex", Get<PlatinumId>},
        {"IsItemStackable", Get<&KItem::m_Stackable, -1>},
        {"GetRepairDurPrice", Get<&KItem::GetRepairPrice>},
        {"GetMaxDurability", Get<&KItem::GetMaxDurability>},
        {"GetCurDurability", Get<&KItem::m_Durability>},
        {"SetCurDurability", LuaPcSetCurDurability},
        {"GetTotalMagicLevel", Get<&KItem::GetTotalMagicLevel>},
        {"GetItemParam", LuaPcGetItemParam},
        {"GetItemMagicLevel", LuaPcGetItemMagicLevel},
        {"GetItemAllParams", LuaPcGetItemAllParams},
        {"SetSpecItemParam", LuaPcSetSpecItemParam},
        {"CalcFreeItemCellCount", LuaCalcFreeItemCellCount},
        {"GetPositionCount", LuaGetPositionCount},
        {"CalcEquiproomItemCount", LuaCalcEquiproomItemCount},
        {"SetRoomNull", LuaSetRoomNull},
        {"GetGoldCoinCount", LuaPcGetGoldCoinCount},
    };
    return kFuns;
}
