// A skill's row of the skill table.

#include "core/npc/skill/KSkill.h"

#include "base/text/Literals.h"
#include "core/shell/CoreTables.h"
#include "core/shell/KGameglobalSet.h"
#include "core/world/NpcRelation.h"

#include <algorithm>

namespace {

struct NumberColumn {
    const char* title;
    int SkillData::*field;
    int fallback = 0;
};
constexpr NumberColumn kNumbers[] = {
    {"SkillId", &SkillData::SkillId},
    {"Attrib", &SkillData::Attrib},
    {"CharClass", &SkillData::CharClass},
    {"Series", &SkillData::Series, -1},
    {"ShowAddition", &SkillData::ShowAddition},
    {"ShowEvent", &SkillData::ShowEvent},
    {"EqtLimit", &SkillData::EqtLimit, kAnyWeapon},
    {"CostValue", &SkillData::CostValue},
    {"TimePerCast", &SkillData::TimePerCast},
    {"TimePerCastOnHorse", &SkillData::TimePerCastOnHorse},
    {"CharAnimId", &SkillData::CharAnimId},
    {"MaxShadowNum", &SkillData::MaxShadowNum},
    {"StateSpecialId", &SkillData::StateSpecialId},
    {"Param1", &SkillData::Param1},
    {"Param2", &SkillData::Param2},
    {"ChildSkillId", &SkillData::ChildSkillId},
    {"ChildSkillNum", &SkillData::ChildSkillNum},
    {"ChildSkillLevel", &SkillData::ChildSkillLevel},
    {"WaitTime", &SkillData::WaitTime},
    {"MslsGenerateData", &SkillData::MslsGenerateData},
    {"StopWhenMove", &SkillData::StopWhenMove},
    {"FlyEventTime", &SkillData::FlyEventTime},
    {"EventSkillLevel", &SkillData::EventSkillLevel},
    {"DoHurt", &SkillData::DoHurt},
};

struct FlagColumn {
    const char* title;
    bool SkillData::*field;
};
constexpr FlagColumn kFlags[] = {
    {"IsExpSkill", &SkillData::IsExpSkill},
    {"TargetOnly", &SkillData::TargetOnly},
    {"TargetEnemy", &SkillData::TargetEnemy},
    {"TargetAlly", &SkillData::TargetAlly},
    {"TargetObj", &SkillData::TargetObj},
    {"TargetSelf", &SkillData::TargetSelf},
    {"TargetOther", &SkillData::TargetOther},
    {"TargetNoNpc", &SkillData::TargetNoNpc},
    {"IsAura", &SkillData::IsAura},
    {"IsMelee", &SkillData::IsMelee},
    {"IsPhysical", &SkillData::IsPhysical},
    {"NeedShadow", &SkillData::NeedShadow},
    {"BaseSkill", &SkillData::BaseSkill},
    {"ClientSend", &SkillData::ClientSend},
    {"HeelAtParent", &SkillData::HeelAtParent},
    {"ByMissle", &SkillData::ByMissle},
    {"IsUseAR", &SkillData::IsUseAR},
    {"MustBeHit", &SkillData::MustBeHit},
};

struct TextColumn {
    const char* title;
    std::string SkillData::*field;
    size_t longest;
    const char* fallback = "";  // UTF-8 for GBK
};
constexpr TextColumn kTexts[] = {
    {"SkillName", &SkillData::SkillName, 31},
    {"SkillDesc", &SkillData::SkillDesc, 299, "<null data>"},
    {"SkillIcon", &SkillData::SkillIcon, 79, "\\spr\\Ui\\技能图标\\枪法.spr"},
    {"PreCastSpr", &SkillData::PreCastSpr, 99},
    {"ManCastSnd", &SkillData::ManCastSnd, 99},
    {"FMCastSnd", &SkillData::FMCastSnd, 99},
};

struct EventColumns {
    const char *flag, *skill;
    SkillEvent SkillData::*field;
};
constexpr EventColumns kEvents[] = {
    {"StartEvent", "StartSkillId", &SkillData::StartEvent},
    {"FlyEvent", "FlySkillId", &SkillData::FlyEvent},
    {"CollideEvent", "CollidSkillId", &SkillData::CollideEvent},
    {"VanishedEvent", "VanishedSkillId", &SkillData::VanishedEvent},
};

constexpr int kUsualAttackRadius = 50;

}  // namespace

int SkillData::RelationMask() const {
    return (TargetOther ? NpcRelation::Dialog : 0) | (TargetEnemy ? NpcRelation::Enemy : 0) |
           (TargetAlly ? NpcRelation::Ally : 0) | (TargetSelf ? NpcRelation::Self : 0);
}

bool KSkill::GetInfoFromTabFile(int row) { return GetInfoFromTabFile(g_OrdinSkillsSetting, row); }

bool KSkill::GetInfoFromTabFile(const KITabFile& table, int row) {
    if (row < 0) return false;
    const auto number = [&](const char* title, int fallback = 0) { return table.GetInteger(row, title, fallback); };

    for (const auto& [title, field, fallback] : kNumbers) m_data.*field = number(title, fallback);
    for (const auto& [title, field] : kFlags) m_data.*field = number(title) > 0;
    for (const auto& [flag, skill, field] : kEvents) m_data.*field = {number(flag) > 0, number(skill)};
    for (const auto& [title, field, longest, fallback] : kTexts) {
        const auto cell = table.GetValue(row, title);
        m_data.*field = cell ? std::string(cell->substr(0, longest)) : Gbk(fallback);
    }
    m_data.SkillStyle = SkillStyle{number("SkillStyle")};
    m_data.LRSkill = SkillSide{number("LRSkill")};
    m_data.ReqLevel = static_cast<uint16_t>(number("ReqLevel"));
    m_data.HorseLimit = HorseLimit{number("HorseLimit")};
    m_data.SkillCostType = NPCATTRIB{number("SkillCostType")};
    m_data.MisslesForm = MissleForm{number("MisslesForm")};
    m_data.MslsGenerate = MissleGenerate{number("MslsGenerate")};
    SetAttackRadius(number("AttackRadius", kUsualAttackRadius));
    return true;
}

void KSkill::SetAttackRadius(int configured) {
    m_data.AttackRadius = configured;
    m_attackRadius = std::min(configured, _gameGlobalSet.attackRadius);
}
