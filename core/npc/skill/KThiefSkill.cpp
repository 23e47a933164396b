#include "core/npc/skill/KThiefSkill.h"

#include "base/common/KStrBase.h"
#include "base/data/KTabFile.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/ports/NpcPicturePort.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

constexpr int kRow = 2;
constexpr int kStyleWithScript = 5;  // its Param1 is a path
constexpr int kLeastRadius = 30;

}  // namespace

bool KThiefSkill::LoadSetting(std::string_view path) {
    KTabFile table;
    if (!table.Load(path)) return false;
    const auto number = [&](const char* title, int fallback) { return table.GetInteger(kRow, title, fallback); };
    const auto text = [&](const char* title, size_t longest, std::string_view fallback = {}) {
        return table.GetString(kRow, title, fallback).substr(0, longest);
    };
    const int style = number("ThiefStyle", 0);
    m_settings = {
        .SkillId = number("SkillId", kThiefSkillId),
        .SkillName = text("SkillName", 49),
        .Desc = text("Desc", 299),
        .SkillIcon = text("SkillIcon", 99, Gbk("\\spr\\skill\\图标\\通用.spr")),
        .AttackRadius = number("AttackRadius", 100),
        .TimePerCast = number("TimePerCast", 100),
        .SkillCostType = NPCATTRIB{number("SkillCostType", 0)},
        .Cost = number("Cost", 50),
        .CostUsePrecent = number("CostUsePrecent", 1) > 0,
        .Movie = text("Movie", 199),
        .TargetMovie = std::make_shared<MissleStateRecord>(MissleStateRecord::From(
            text("TargetMovie", 199), text("TargetMovieInfo", 19, "1,1,1"), text("SkillSound", 199))),
        .TargetEnemy = number("TargetEnemy", 1) > 0,
        .TargetAlly = number("TargetAlly", 1) > 0,
        .TargetObj = number("TargetObj", 0) > 0,
        .ThiefPercent = number("ThiefPercent", 30),
        .ThiefStyle = style,
        .Param1 = style == kStyleWithScript ? g_FileName2Id(g_StrLower(table.GetString(kRow, "Param1")))
                                            : static_cast<uint32_t>(number("Param1", 0)),
    };
    return true;
}

bool KThiefSkill::CanCastSkill(int caster, int& x, int& y) const {
    const KNpc* victim = x == kAimAtNpc ? FindNpc(y) : nullptr;
    if (!victim || !FindNpc(caster)) return false;
    if (victim->m_cCamp == NpcCamp::Novice || victim->m_cCamp == NpcCamp::Neutral) return false;
    return NpcSet.GetDistance(caster, y) <= m_settings.AttackRadius;
}

bool KThiefSkill::NewCanCastSkill(int, int x, int y) const { return x == kAimAtNpc && IsNpcIndex(y); }

bool KThiefSkill::DoSkill(KNpc& thief, int x, int y) const {
    if (x != kAimAtNpc || y < 1) return false;
    if (!m_settings.Movie.empty()) g_pNpcPicture->SetSpecialSpr(thief.m_nPoolIndex, m_settings.Movie);
    KMissle::CreateMissleForShow(m_settings.TargetMovie, {.npc = y, .launcher = thief.m_nPoolIndex});

    thief.m_nSkillTargetX = thief.m_nDestX = x;
    thief.m_nSkillTargetY = thief.m_nDestY = y;
    thief.m_nAction = NpcAction::Stand;
    thief.m_nActionState = NpcActionState::ThiefSkill;
    thief.m_nStateFrames = thief.m_nAttackFrames;
    thief.m_nStateFrame = 0;
    thief.m_bReady = false;
    return true;
}

void KThiefSkill::OnSkill(KNpc& thief) const {
    g_pNpcPicture->SetBlur(thief.m_nPoolIndex, false);
    if (const KNpc* victim = FindNpc(thief.m_nDestY); victim && victim->IsPlaced())
        thief.m_SkillList.SetNextCastTimeByIndex(thief.m_nActiveSkillSlot, SubWorld.m_dwFrame + m_settings.TimePerCast);
}

int KThiefSkill::GetSkillCost(const KNpc* caster) const {
    if (!m_settings.CostUsePrecent) return m_settings.Cost;
    return caster && !caster->InUse() ? 1 : 100;
}

int KThiefSkill::ChangeAttackRadius(int delta) {
    return m_settings.AttackRadius = std::max(WrapAdd(m_settings.AttackRadius, delta), kLeastRadius);
}
