#include "core/script/GameScriptFuns.h"

#include "core/script/ScriptCall.h"

#include <vector>

// Scripts are shared with the server and with other clients. What they call of those exists here too, and does no harm.

static int Nothing(lua_State*) { return 0; }
// Gives a real value, unlike Nothing, whose callers see nil. A script that compares or adds the
// result needs a number, since Lua raises an error for such an operation on nil.
static int Zero(lua_State* L) { return Results(L, 0); }
static int EmptyText(lua_State* L) { return Results(L, ""); }
static int SameText(lua_State* L) { return Results(L, TextOrEmptyArg(L, 1)); }

static int LuaPcGetProductLanguge(lua_State* L) { return Results(L, "vn", 0); }
static int LuaPcGetProductRegion(lua_State* L) { return Results(L, "vn", 4); }
static int LuaPcIsOpeningModule(lua_State* L) { return Results(L, 1); }
static int LuaPcRequestScriptTable(lua_State* L) { return Results(L, std::span<const int>()); }
// Moves nobody. Called with exactly two arguments it answers 0, else it gives no value.
static int LuaSetPos(lua_State* L) { return ArgCount(L) == 2 ? Results(L, 0) : 0; }

// The three coordinates come back unchanged.
static int LuaPcViewPortCoordToSpaceCoord(lua_State* L) {
    return Results(L, NumberArg(L, 1), NumberArg(L, 2), NumberArg(L, 3));
}

static constexpr TLua_Funcs kWithoutEffect[] = {
    {"Cancel", Nothing},
    {"DbgPoint", Nothing},
    {"Mathematical", Nothing},
    {"EnchaseItem", Nothing},
    {"OpenJinDuTiao", Nothing},
    {"TabFile_UnLoad", Nothing},
    {"SetMaxDurability", Nothing},
    {"SetPlayerDoAction", Nothing},
    {"CoreDataChanged", Nothing},
    {"SendScriptDataToServer", Nothing},
    {"SetDynamicGoodsBindState", Nothing},
    {"SetDynamicGoodsLeftUsageTime", Nothing},
    {"SetDynamicGoodsExpiredTime", Nothing},
    {"SetDynamicGoodsCount", Nothing},
    {"SetDynamicGoodsPrice", Nothing},
    {"SetDynamicGoodsDurability", Nothing},
    {"ClearDynamicSellItemInfo", Nothing},
    {"PlaySound", Nothing},
    {"PlaySprMovie", Nothing},
    {"AutoForbitGua", Nothing},
    {"NewTask_SetFinishedTask", Nothing},
    {"FadeInMusic", Nothing},
    {"FadeOutMusic", Nothing},

    {"TestScript", Zero},
    {"GetChooseCount", Zero},
    {"GetQuestionPrice", Zero},
    {"GetQEndTime", Zero},
    {"GetQBeginTime", Zero},
    {"GetServiceMatchID", Zero},
    {"NewItemEx", Zero},
    {"NewDynamicGoods", Zero},

    {"GetQuestion", EmptyText},
    {"GetQuestionTip", EmptyText},
    {"GetChoose", EmptyText},

    {"NpcName2Replace", SameText},
    {"ObjName2Relace", SameText},

    {"GetProductLanguge", LuaPcGetProductLanguge},
    {"GetProductRegion", LuaPcGetProductRegion},
    {"IsOpeningModule", LuaPcIsOpeningModule},
    {"RequestScriptTable", LuaPcRequestScriptTable},
    {"SetPos", LuaSetPos},
    {"ViewPortCoordToSpaceCoord", LuaPcViewPortCoordToSpaceCoord},
};

// The entries are copied, so this vector owns the joined list. It must stay as it is after the
// start, because a change of size could move the entries away from under GameScriptFuns.
static const std::vector<TLua_Funcs> l_allFamilies = [] {
    std::vector<TLua_Funcs> all;
    for (const ScriptFuns family :
         {DialogFuns(), NewsFuns(), TaskFuns(), FileFuns(), NumberFuns(), TimeFuns(), WorkingStringFuns(),
          ObjectBufferFuns(), ItemQueryFuns(), PlayerQueryFuns(), ScriptFuns(kWithoutEffect)})
        all.insert(all.end(), family.begin(), family.end());
    return all;
}();

// Must stand below l_allFamilies: within one source file such objects are set up in the order of
// their definitions, and a span taken earlier would not see the filled vector.
const std::span<const TLua_Funcs> GameScriptFuns = l_allFamilies;
const std::span<const TLua_Funcs> WorldScriptFuns = WorldNewsFuns();
