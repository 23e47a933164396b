// What a skill's level script says about one level. The skill's row names up to twenty attributes, and the script answers each
// with a number or with a text of up to three numbers.

#include "base/common/KStrBase.h"
#include "base/script/KLuaScript.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/shell/CoreTables.h"

#include <algorithm>
#include <optional>

namespace {

using Id = MagicAttribId;

// A skill row holds the columns LvlSetting1 to LvlSetting20, each paired with the LvlData column
// of the same number.
constexpr int kSettings = 20;
// Longer cells are cut to these lengths, not refused. kLongestSetting limits both a setting's name
// and its data.
constexpr size_t kLongestScriptPath = 1199, kLongestSetting = 63, kLongestLevelDesc = 511;
constexpr size_t kMostMissleAttribs = 20, kMostImmediateAttribs = 50, kMostStateAttribs = 20;

// Applied in one pass without stopping at a hit. No id on the right also stands on the left, so
// the order of rows does not matter; a chained pair would make it matter.
constexpr struct {
    Id written, meant;
} kAliases[] = {
    {Id::damage2addmana_p, Id::damagetomana_p},
    {Id::damagerate_p, Id::add_damage_p},
    {Id::attackspeed_p, Id::attackspeed_v},
    {Id::castspeed_p, Id::castspeed_v},
    {Id::poisondamagereduce, Id::poisondamagereduce_v},
    {Id::skill_attackradiu, Id::skill_attackradius},
    {Id::exp_enhance1_p, Id::expenhance_p},
    {Id::enhance_708_life_p, Id::enhance_life_p},
    {Id::enhance_93_life_v, Id::enhance_life_v},
    {Id::addskillexp2, Id::addskillexp1},
    {Id::addskillexp3, Id::addskillexp1},
};

// Both ends belong to the range. The test relies on the order in which MagicAttribId declares its
// ids, so moving an id there can change how it is sorted here.
bool IsBetween(Id id, Id first, Id last) { return id >= first && id <= last; }

// The range is checked on the id as written, before the alias is resolved, so an alias itself has
// to lie between skill_begin and normal_end. Nothing is returned for a name outside that range.
std::optional<KMagicAttrib> ReadAttrib(std::string_view name, std::string_view values) {
    KMagicAttrib attrib{g_String2MagicID(name)};
    if (!IsBetween(attrib.attribId, Id::skill_begin, Id::normal_end)) return {};
    for (const auto& [written, meant] : kAliases)
        if (attrib.attribId == written) attrib.attribId = meant;
    // The three reads share one view and go through it from left to right: "0,7" gives value1 = 0
    // and value2 = 7.
    for (int32_t* value : {&attrib.value1, &attrib.value2, &attrib.value3}) {
        *value = QVT_StringGetInt(values, 0);
        QVT_StringSkipSymbol(values, ',');
    }
    return attrib;
}

// Once the list is full, further attributes are dropped without a word and the earlier ones stay.
void Append(std::vector<KMagicAttrib>& list, size_t capacity, const KMagicAttrib& attrib) {
    if (list.size() < capacity) list.push_back(attrib);
}

// The reserved ids between stun_p and addzhuabu_v have no place.
void TakeDamage(SkillData& data, const KMagicAttrib& attrib) {
    // Ids past the reserved block move down by its seven places, so the first id after
    // damage_reserve7 takes the slot damage_reserve1 would have had. The block has to stay seven
    // consecutive ids for this to hold.
    constexpr int kFirstReserved = static_cast<int>(Id::damage_reserve1), kReserved = 7;
    if (IsBetween(attrib.attribId, Id::damage_reserve1, Id::damage_reserve7)) return;
    const int id = static_cast<int>(attrib.attribId);
    data.m_DamageAttribs[id - static_cast<int>(Id::attackrating_v) - (id > kFirstReserved ? kReserved : 0)] = attrib;
    // Stored twice: in its damage slot and, with the values just as written, among the state
    // attributes.
    if (attrib.attribId == Id::autoattackskill) Append(data.m_StateAttribs, kMostStateAttribs, attrib);
}

// Scripts write the replying skill as id * 256 + level, and its third value as seconds * 18 * 256 + chance.
KMagicAttrib RepackAutoReply(KMagicAttrib attrib, int level) {
    constexpr int kSecond = kFramesPerSecond * 256;
    // The result holds the level in the high half and the skill id in the low half. At level 5,
    // skill 300 is written as 300 * 256 + 5 = 76805; taking off 5 and shifting by 8 gives 300, and
    // the result is 5 << 16 | 300 = 327980. The level loaded must not exceed the one written, or
    // the subtraction borrows from the id.
    attrib.value1 = level << 16 | (WrapSub(attrib.value1, level) >> 8 & 0xFFFF);
    attrib.value3 = attrib.value3 / kSecond + attrib.value3 % kSecond;
    return attrib;
}

// Nothing: the call failed, or gave neither a number nor a text.
std::optional<std::string> Ask(KLuaScript& script, const std::string& setting, const std::string& data, int level) {
    std::optional<std::string> answer;
    if (script.CallFunction("GetSkillLevelData", 1, "ssd", setting, data, level)) {
        // The type is tested first because Lua converts freely between numbers and numeric
        // strings. The text is copied into the answer while it is still on the Lua stack, before
        // the call is ended.
        const int type = lua_type(script.State(), -1);
        if (int number = 0; type == LUA_TNUMBER && script.GetValuesFromStack("d", &number))
            answer = std::to_string(number);
        if (type == LUA_TSTRING) answer = lua_tostring(script.State(), -1);
    }
    // Runs after a failed call as well, so each question closes the call that it began.
    script.SafeCallEnd(0);
    return answer;
}

}  // namespace

// The groups are tested one by one so that an id declared between two of them is not taken for
// skill damage.
bool IsSkillDamageAttrib(Id id) {
    return IsBetween(id, Id::addskilldamage1, Id::addskilldamage2) ||
           IsBetween(id, Id::addskilldamage3, Id::addskilldamage6) || id == Id::addskilldamage7 ||
           IsBetween(id, Id::addskilldamage8, Id::addskilldamage10);
}

bool IsSkillEventAttrib(Id id) { return IsBetween(id, Id::skill_collideevent, Id::skill_flyevent); }

void KSkill::LoadSkillLevelData(int level, int row) {
    // Cleared before the first return, so a skill without a row or script ends up with empty
    // lists, and loading another level does not pile up on the last. The damage slots and single
    // parameters are not reset here; they change only where an answer sets them.
    m_data.m_MissleAttribs.clear();
    m_data.m_ImmediateAttribs.clear();
    m_data.m_StateAttribs.clear();
    if (row < 2) return;

    const auto cell = [row](const std::string& title, size_t longest) {
        return g_OrdinSkillsSetting.GetString(row, title).substr(0, longest);
    };
    const std::string path = cell("LvlSetScript", kLongestScriptPath);
    KLuaScript* script = path.empty() ? nullptr : g_SkillManager.GetLevelScript(path);
    if (!script) return;

    for (int i = 1; i <= kSettings; i++) {
        const std::string setting = cell("LvlSetting" + std::to_string(i), kLongestSetting);
        // A blank name is skipped and the later columns still count, whereas a question without an
        // answer ends the loop and keeps what was read so far.
        if (setting.empty()) continue;
        const auto answer = Ask(*script, setting, cell("LvlData" + std::to_string(i), kLongestSetting), level);
        if (!answer) break;
        ParseString2MagicAttrib(level, setting, *answer);
    }
}

bool KSkill::ParseString2MagicAttrib(int level, std::string_view name, std::string_view value) {
    // An empty value or unknown name gives false and changes nothing. LoadSkillLevelData ignores
    // the result, so one such setting does not stop the rest.
    const auto attrib = value.empty() ? std::nullopt : ReadAttrib(name, value);
    if (!attrib) return false;

    const Id id = attrib->attribId;
    // The order of the tests matters. The fixed id ranges come first; only what is left is split
    // by value2, where "50" becomes an immediate attribute and "50,180" a state.
    if (IsBetween(id, Id::missle_movekind_v, Id::missle_reserve5)) {
        Append(m_data.m_MissleAttribs, kMostMissleAttribs, *attrib);
    } else if (IsBetween(id, Id::skill_cost_v, Id::skill_eventskilllevel) || id == Id::mintimepercastonhorse_v ||
               id == Id::skill_dohurt) {
        TakeSkillParameter(*attrib, value);
    } else if (IsBetween(id, Id::attackrating_v, Id::seriesdamage_p)) {
        TakeDamage(m_data, *attrib);
    } else if (!attrib->value2 || IsSkillDamageAttrib(id) || IsSkillEventAttrib(id) || id == Id::skill_showevent) {
        Append(m_data.m_ImmediateAttribs, kMostImmediateAttribs, *attrib);
        // TakeEvent ignores ids that are no events, so it can be called for whatever lands in this
        // branch.
        TakeEvent(*attrib);
    } else {
        Append(m_data.m_StateAttribs, kMostStateAttribs,
               id == Id::autoreplyskill ? RepackAutoReply(*attrib, level) : *attrib);
    }
    return true;
}

void KSkill::TakeSkillParameter(const KMagicAttrib& attrib, std::string_view text) {
    const int value = attrib.value1;
    switch (attrib.attribId) {
        case Id::skill_cost_v: m_data.CostValue = value; break;
        case Id::skill_costtype_v: m_data.SkillCostType = NPCATTRIB{value}; break;
        case Id::skill_mintimepercast_v: m_data.TimePerCast = value; break;
        case Id::skill_mintimepercastonhorse_v:
        case Id::mintimepercastonhorse_v: m_data.TimePerCastOnHorse = value; break;
        case Id::skill_misslenum_v: m_data.ChildSkillNum = value; break;
        case Id::skill_misslesform_v: m_data.MisslesForm = MissleForm{value}; break;
        case Id::skill_param1_v: m_data.Param1 = value; break;
        case Id::skill_param2_v: m_data.Param2 = attrib.value2; break;  // scripts write "0,7"
        case Id::skill_attackradius: SetAttackRadius(value); break;
        case Id::skill_skillexp_v: m_data.SkillExp = value; break;
        // Takes the raw answer, since the numbers parsed from it would lose the wording.
        case Id::skill_desc: m_data.LevelDesc = text.substr(0, kLongestLevelDesc); break;
        case Id::skill_eventskilllevel: m_data.EventSkillLevel = value; break;
        case Id::skill_dohurt: m_data.DoHurt = value; break;
        default: break;
    }
}

void KSkill::TakeEvent(const KMagicAttrib& attrib) {
    // For skill_flyevent, "1,10,300" switches the event on with 300 as its second member and sets
    // FlyEventTime to 10.
    const SkillEvent event{attrib.value1 > 0, attrib.value3};
    switch (attrib.attribId) {
        case Id::skill_showevent: m_data.ShowEvent = attrib.value1; break;
        case Id::skill_collideevent: m_data.CollideEvent = event; break;
        case Id::skill_vanishedevent: m_data.VanishedEvent = event; break;
        case Id::skill_startevent: m_data.StartEvent = event; break;
        case Id::skill_flyevent:
            m_data.FlyEvent = event;
            m_data.FlyEventTime = std::max(attrib.value2, 0);
            break;
        default: break;
    }
}

void KSkill::EnChanceSkill(int owner) const {
    if (!IsNpcIndex(owner)) return;
    // Hands over the skill damage attributes one at a time, each as a span of length one; the
    // other immediate attributes are passed by.
    for (const KMagicAttrib& attrib : m_data.m_ImmediateAttribs)
        if (IsSkillDamageAttrib(attrib.attribId)) Npc[owner].SetImmediatelySkillEffect({&attrib, 1});
}
