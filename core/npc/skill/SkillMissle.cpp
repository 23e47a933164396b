/*
 * Makes a single missile of a cast and decides when it starts. CreateMissle takes a slot from the
 * shared pool, stamps it with the skill and launcher, and then fills its rules from the template,
 * the skill level's overrides and the launcher's modifiers, in that order. The start frame joins
 * the cast's own wait with the delay that GetMissleGenerateTime works out for the child's number.
 */
#include "core/npc/skill/SkillMissle.h"

#include "base/common/KRandom.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/npc/skill/KSkill.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <cstdlib>

namespace {

// The event switches and fly time are taken from the skill's current level data, so
// LoadSkillLevelData has to have run before the cast.
MissleOrigin OriginOf(const KSkill& skill, const TOrdinSkillParam& param) {
    const SkillData& data = skill.Data();
    const KNpc& launcher = Npc[param.nLauncher];
    return {
        .m_nSkillId = data.SkillId,
        .m_nLevel = data.Level,
        .m_nEnChance = skill.GetEnChance(),
        .m_nFormArg = param.nFormArg,
        .m_nLauncher = param.nLauncher,
        .m_dwLauncherId = launcher.m_dwServerId,
        .m_nParent = param.nParent,
        .m_nRelation = data.RelationMask(),
        .m_dwBornFrame = SubWorld.m_dwFrame,
        .m_CasterPoint = launcher.GetMpsPos(),
        .m_nStopWhenMove = data.StopWhenMove,
        .m_nFlyEventTime = data.FlyEventTime,
        .m_bFlyEvent = data.FlyEvent.on,
        .m_bCollideEvent = data.CollideEvent.on,
        .m_bVanishedEvent = data.VanishedEvent.on,
        .m_bClientSend = data.ClientSend,
        .m_bHeelAtParent = data.HeelAtParent,
    };
}

void Override(MissleRules& rules, const KMagicAttrib& attrib) {
    const int value = attrib.value1;
    switch (attrib.attribId) {
        case MagicAttribId::missle_movekind_v: rules.MoveKind = MissleMoveKind{value}; break;
        case MagicAttribId::missle_speed_v: rules.Speed = value; break;
        case MagicAttribId::missle_lifetime_v: rules.LifeTime = value; break;
        case MagicAttribId::missle_height_v: rules.FineHeight = value; break;
        case MagicAttribId::missle_damagerange_v: rules.DmgRange = value; break;
        case MagicAttribId::missle_missrate: rules.MissRate = value; break;
        case MagicAttribId::missle_hitcount: rules.HitCount = value; break;
        default: break;
    }
}

// Needs the origin to be filled in already, because the launcher is read from the missile. The
// launcher's modifier comes last and so works on the value that the level script may have
// replaced: lifetime for melee, speed for the others.
void FillFromTemplate(KMissle& missle, const SkillData& skill) {
    missle.TakeTemplate(g_MisslesLib[skill.ChildSkillId]);
    missle.DoWait();

    MissleRules& rules = missle.m_Rules;
    for (const KMagicAttrib& attrib : skill.m_MissleAttribs) Override(rules, attrib);
    const KNpc& launcher = Npc[missle.m_nLauncher];
    if (skill.IsMelee)
        rules.LifeTime = launcher.ModifyMissleLifeTime(rules.LifeTime);
    else
        rules.Speed = launcher.ModifyMissleSpeed(rules.Speed);
}

}  // namespace

int KSkill::GetMissleGenerateTime(int i) const {
    // Worked out in 64 bits and wrapped to int only at the end, so the products cannot overflow on
    // the way.
    const int64_t wait = m_data.WaitTime, step = m_data.MslsGenerateData;
    const auto below = [](int64_t limit) -> int64_t { return g_Random(static_cast<uint32_t>(limit)); };
    switch (m_data.MslsGenerate) {
        case MissleGenerate::Together: return Wrap(wait + step);
        case MissleGenerate::InOrder: return Wrap(wait + step * i);
        // With a wait of 0 and a step of 10, child 2 is due at 20, then moved later by a draw
        // below 10 or earlier by a draw below 5. Neighbours can therefore swap places.
        case MissleGenerate::RoughOrder: return Wrap(wait + step * i + (g_Random(2) ? below(step) : -below(step / 2)));
        case MissleGenerate::Random: return Wrap(wait + below(step));
        case MissleGenerate::CentreOutward:
            // Five children with a step of 3 and no wait start at 6, 3, 0, 3, 6.
            return Wrap(m_data.ChildSkillNum > 1 ? wait + step * std::abs(int64_t{i} - m_data.ChildSkillNum / 2)
                                                 : wait);
        default: return m_data.WaitTime;
    }
}

int TOrdinSkillParam::StartFrame(const KSkill& skill, int child) const {
    // A rough order can move the first child before frame 0, hence the lower bound.
    return std::max(WrapAdd(nWaitTime, skill.GetMissleGenerateTime(child)), 0);
}

KMissle* CreateMissle(const KSkill& skill, const TOrdinSkillParam& param, int child, MapPoint point, Heading heading) {
    const int index = MissleSet.Add(point);
    if (index < 0) return nullptr;

    KMissle& missle = Missle[index];
    // Assigns only the MissleOrigin part of the slot and leaves its other fields alone.
    static_cast<MissleOrigin&>(missle) = OriginOf(skill, param);
    missle.m_nFollowNpc = param.nTargetIndex;
    missle.m_nEffectDir = heading.dir;
    missle.m_Heading = heading;
    if (IsMissleTemplateId(skill.Data().ChildSkillId)) FillFromTemplate(missle, skill.Data());

    // Drawn once and stored, because a second call could give another random delay. The lifetime
    // is extended by the same number: 20 frames with a start at 6 become 26.
    missle.m_nStartLifeTime = param.StartFrame(skill, child);
    missle.m_Rules.LifeTime = WrapAdd(missle.m_Rules.LifeTime, missle.m_nStartLifeTime);
    return &missle;
}
