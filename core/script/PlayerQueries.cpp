// What scripts may know of the player, of skills and of the characters around, and the little that they may do to them.

#include "base/text/EncodedText.h"
#include "core/Texts.h"
#include "core/Wrapping.h"
#include "core/item/MagicAttribId.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"
#include "core/ports/AssistantPort.h"
#include "core/script/NpcResSprite.h"
#include "core/script/ScriptCall.h"
#include "core/shell/CoreTables.h"
#include "core/shell/Movement.h"
#include "core/shell/Refusal.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <vector>

static int LuaPcGetExp(lua_State* L) { return Results(L, ClientPlayer().m_nExp); }
static int LuaGetPlayerFaction(lua_State* L) { return Results(L, ClientPlayer().GetFactionName().substr(0, 63)); }
static int LuaGetLastFactionNumber(lua_State* L) { return Results(L, ClientPlayer().m_Faction.m_nFirstFaction); }

static int LuaGetLevel(lua_State* L) {
    const KNpc* const npc = FindNpc(ArgCount(L) >= 1 ? IntArg(L, 1) : OwnNpcIndex());
    return Results(L, npc && OwnNpc() ? npc->m_nLevel : 0);
}

// map id, x and y in cells
static int LuaGetNewWorldPos(lua_State* L) {
    const KNpc* const own = OwnNpc();
    if (!own) return Results(L, 0, 0, 0);
    const MapPoint at = own->GetMpsPos();
    return Results(L, SubWorld.m_nMapId, at.x / kCellSize, at.y / kCellSize);
}

// The level of a skill that is named or numbered; -1: not learned.
static int LuaHaveMagic(lua_State* L) {
    if (ArgCount(L) < 1) return 0;
    const auto name = IsNumberArg(L, 1) ? std::string_view() : TextOrEmptyArg(L, 1);
    const int id = name.empty() ? IntArg(L, 1) : g_OrdinSkillsSetting.GetInteger(name, "SkillId");
    const KSkillListItem* const learned = id > 0 && OwnNpc() ? OwnNpc()->m_SkillList.Find(id) : nullptr;
    return Results(L, learned ? learned->SkillLevel : -1);
}

static int LuaPcGetSkillName(lua_State* L) {
    const ISkill* const skill = g_SkillManager.GetSkill(IntArg(L, 1), ArgCount(L) >= 2 ? IntArg(L, 2) : 1);
    return skill ? Results(L, skill->GetSkillName()) : Results(L, "");
}

static int LuaPcMagicAttrib2Str(lua_State* L) { return Results(L, g_MagicID2String(MagicAttribId{IntArg(L, 1)})); }

// NpcChat(character, text) or NpcChat(text)
static int LuaPcNpcChat(lua_State* L) {
    const bool named = ArgCount(L) >= 2 && IsNumberArg(L, 1);
    KNpc* const speaker = named ? FindNpc(IntArg(L, 1)) : OwnNpc();
    const auto text = TextArg(L, named ? 2 : 1);
    if (speaker && text) speaker->SetChatInfo(TEncodeText(*text));
    return 0;
}

// Within a radius in map pixels; without one, all.
static int LuaPcGetAroundNpcList(lua_State* L) {
    const int own = OwnNpcIndex(), radius = IntArg(L, 1);
    if (!own) return Results(L, std::nullopt, 0);
    std::vector<int> around;
    for (int index = 1; index < kMaxNpc; index++) {
        if (index != own && Npc[index].InUse() && (radius < 1 || NpcSet.GetDistance(own, index) <= radius))
            around.push_back(index);
    }
    return Results(L, std::span<const int>(around), around.size());
}

static bool RunsForClientPlayer(lua_State* L) {
    lua_getglobal(L, "PlayerIndex");
    const bool runs = IntArg(L, ArgCount(L)) == ClientPlayerIndex;
    lua_pop(L, 1);
    return runs;
}

// Shows an effect, and casts nothing: 0 on the own character or 1 on another, that character, the effect.
static int LuaCastSkill(lua_State* L) {
    if (ArgCount(L) < 1 || !RunsForClientPlayer(L)) return 0;
    const int whom = IntArg(L, 1);
    KNpc* const target = whom == 0 ? OwnNpc() : whom == 1 ? FindNpc(IntArg(L, 2)) : nullptr;
    if (target) target->SetInstantSpr(IntArg(L, 3));
    return 0;
}

// row of the character table, action
static int LuaGetMaskActionSpr(lua_State* L) {
    const std::string resKind = g_NpcSetting.GetString(IntArg(L, 1), "NpcResType", "enemy003");
    const auto path = NpcResSprite(resKind, WrapAdd(IntArg(L, 2), 1));
    return path ? Results(L, *path) : 0;
}

static std::optional<std::string_view> WhyNoWalk(const KNpc& own) {
    if (own.m_bAutoPlay && g_pAssistant->IsSwitchedOn()) return Texts::kNoWalkInAutoPlay;
    if (g_pAssistant->IsWalking()) return Texts::kAlreadyWalking;
    if (!g_pAssistant->HasPathGrid()) return Texts::kPathMapNotReady;
    return {};
}

// Walks to a point, in map pixels.
static int LuaST_SyncMiniMapObj(lua_State* L) {
    if (!OwnNpc()) return 0;
    if (const auto refusal = WhyNoWalk(*OwnNpc()))
        ShowNoticeBox(*refusal);
    else
        WalkToMapPoint({IntArg(L, 1), IntArg(L, 2)});
    return 0;
}

ScriptFuns PlayerQueryFuns() {
    static constexpr TLua_Funcs kFuns[] = {
        {"GetExp", LuaPcGetExp},
        {"GetFaction", LuaGetPlayerFaction},
        {"GetLastAddFaction", LuaGetPlayerFaction},
        {"GetLastFactionNumber", LuaGetLastFactionNumber},
        {"GetLevel", LuaGetLevel},
        {"GetWorldPos", LuaGetNewWorldPos},
        {"HaveMagic", LuaHaveMagic},
        {"GetSkillName", LuaPcGetSkillName},
        {"MagicAttrib2Str", LuaPcMagicAttrib2Str},
        {"NpcChat", LuaPcNpcChat},
        {"GetAroundNpcList", LuaPcGetAroundNpcList},
        {"CastSkill", LuaCastSkill},
        {"GetMaskActionSpr", LuaGetMaskActionSpr},
        {"ST_SyncMiniMapObj", LuaST_SyncMiniMapObj},
    };
    return kFuns;
}
