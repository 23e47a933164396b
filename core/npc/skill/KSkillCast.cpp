// Whether a table skill may be cast, and what a cast sets off.

#include "core/npc/KNpc.h"
#include "core/npc/WeaponKey.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/skill/CastBudget.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/npc/skill/SkillLayouts.h"
#include "core/ports/SoundPort.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

namespace {

bool IsOwnCharacter(int npc) { return IsNpcIndex(npc) && Npc[npc].IsPlayer(); }

bool WeaponFits(const SkillData& skill) { return skill.EqtLimit == kAnyWeapon || skill.EqtLimit == OwnWeaponKey(); }

bool MountFits(const SkillData& skill, const KNpc& caster) {
    return skill.HorseLimit == HorseLimit::Any ||
           skill.HorseLimit == (caster.m_bRideHorse ? HorseLimit::Mounted : HorseLimit::OnFoot);
}

bool CanLaunch(const SkillCast& cast) {
    if (cast.launcher < 0 || (cast.x < 0 && cast.y < 0)) return false;
    if (cast.x == kAimAtNpc && !FindNpc(cast.y)) return false;
    if (cast.type == eSkillLauncherType::Missle) return IsMissleIndex(cast.launcher) && Missle[cast.launcher].InUse();
    return cast.type == eSkillLauncherType::Npc && cast.launcher < kMaxNpc;
}

const SkillEvent* FindEvent(const SkillData& skill, MissleEvent kind) {
    switch (kind) {
        case MissleEvent::Start: return &skill.StartEvent;
        case MissleEvent::Fly: return &skill.FlyEvent;
        case MissleEvent::Collide: return &skill.CollideEvent;
        case MissleEvent::Vanish: return &skill.VanishedEvent;
    }
    return nullptr;
}

const KSkill* EventSkill(const SkillData& skill, const SkillEvent& event) {
    const int level = skill.EventSkillLevel < 0 ? skill.Level : skill.EventSkillLevel;
    return event.on ? g_SkillManager.GetTableSkill(event.skillId, level) : nullptr;
}

}  // namespace

bool KSkill::CanCastSkill(int caster, int& x, int& y) const {
    if (m_data.TargetSelf && x != kAimAtNpc) {
        x = kAimAtNpc;
        y = caster;
        return true;
    }
    const bool atNpc = x == kAimAtNpc;
    if (atNpc && !(IsNpcIndex(y) && NpcSet.GetRelation(caster, y) & m_data.RelationMask())) return false;
    if (!IsOwnCharacter(caster)) return true;  // the server has tested the rest
    if (!WeaponFits(m_data) || !MountFits(m_data, Npc[caster])) return false;
    return !(atNpc && m_data.TargetOnly) || NpcSet.GetDistance(caster, y) <= GetAttackRadius();
}

bool KSkill::NewCanCastSkill(int caster, int, int) const { return IsOwnCharacter(caster) && WeaponFits(m_data); }

void KSkill::PlayPreCastSound(bool female) const {
    const std::string& sound = female ? m_data.FMCastSnd : m_data.ManCastSnd;
    if (!sound.empty()) g_pSound->PlayFileSound(sound);
}

bool KSkill::Cast(int launcher, int x, int y, int waitTime, eSkillLauncherType type, int formArg, int stateMode) const {
    const SkillCast cast{launcher, x, y, std::max(waitTime, 0), type, formArg};
    const CastBudget budget;
    if (budget.TooDeep() || !CanLaunch(cast)) return false;

    if (m_data.SkillStyle == SkillStyle::Missles) CastMissles(cast);
    // A missile's index is no character's: only a character takes a state.
    if (m_data.SkillStyle == SkillStyle::Passive && type == eSkillLauncherType::Npc)
        CastPassivitySkill(launcher, stateMode);

    if (!m_data.StartEvent.on || m_data.StartEvent.skillId < 1) return true;
    const KSkill* next = EventSkill(m_data, m_data.StartEvent);
    if (next) next->Cast(launcher, x, y, waitTime, type, formArg);
    return next;
}

void KSkill::CastMissles(const SkillCast& cast) const { LayOutChildren(*this, cast); }

bool KSkill::CastPassivitySkill(int caster, int stateMode) const {
    constexpr int kPermanent = -1;
    if (!IsNpcIndex(caster)) return false;
    if (!m_data.m_StateAttribs.empty())
        Npc[caster].SetStateSkillEffect(m_data.SkillId, m_data.Level, m_data.m_StateAttribs, kPermanent, stateMode);
    return true;
}

bool KSkill::OnMissleEvent(MissleEvent kind, const KMissle& missle) const {
    const SkillEvent* event = FindEvent(m_data, kind);
    if (!event || !missle.InUse() || !missle.HasLauncher()) return false;
    const KSkill* skill = EventSkill(m_data, *event);
    if (!skill || skill->GetSkillStyle() != SkillStyle::Missles) return false;

    const CastBudget budget;
    if (CastBudget::FrameIsSpent()) return false;
    if (m_data.ByMissle) {
        const MapPoint point = missle.GetMpsPos();
        skill->CastMissles({missle.m_nMissleId, point.x, point.y, 0, eSkillLauncherType::Missle});
    } else {
        const MapPoint point = Npc[missle.m_nLauncher].GetMpsPos();
        skill->CastMissles({missle.m_nLauncher, point.x, point.y});
    }
    return true;
}
