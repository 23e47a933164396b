/*
 * Builds the list of skills that a snapshot offers, with level, range and flags as they hold for
 * the own character. Update refills a cached list about once a second, sooner when the
 * configuration revision changes, and empties it while no setting needs skills. Publish only
 * copies that cache and its time, so what a snapshot shows is as old as the last refill.
 */
#include "assistant/snapshot/SkillScan.h"

#include "assistant/core/AutoSettings.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KPlayer.h"

#include <utility>

int CastLevelOf(const KSkillListItem& slot) {
    // The sum is made in 64 bits, so that large values cannot overflow. With SkillLevel 0,
    // AddPoint 0 and CurrentLevel 5 the result is 5; if all three are 0, the clamp lifts it to 1.
    const int64_t sum = int64_t{slot.SkillLevel} + slot.AddPoint;
    const int fallback = slot.CurrentLevel > 0 ? slot.CurrentLevel : slot.SkillLevel;
    return static_cast<int>(std::clamp<int64_t>(sum > 0 ? sum : fallback, 1, kMaxSkillLevel));
}

bool IsUsableBy(const KNpc& own, const ISkill& skill) {
    // The style is tested first, so Data() is not read for a Thief skill, which needs no level.
    return skill.GetSkillStyle() == SkillStyle::Thief || own.m_nLevel >= skill.Data().ReqLevel;
}

static bool WantsSkills(const AutoSettings& settings) {
    const RUAutoSupportSettings& buffs = settings.RU.Support;
    return settings.Fight.FightMode > 0 || settings.Recovery.EmeiBuffer || buffs.AutoBuff || buffs.SelfCastBuff ||
           buffs.EmeiBuff;
}

static int WeaponPlaceholder() {
    constexpr int kMelee = 1, kRanged = 2, kBareHands = 53;
    const auto weapon = static_cast<EquipmentKind>(ClientPlayer().m_ItemList.GetWeaponType());
    return weapon == EquipmentKind::MeleeWeapon ? kMelee : weapon == EquipmentKind::RangeWeapon ? kRanged : kBareHands;
}

static AutoSnapshotSkill Describe(int id, const KNpc& own) {
    using enum AutoSnapshotSkill::Flag;
    AutoSnapshotSkill entry{.configured_id = id, .resolved_id = id};
    if (IsBasicSkill(id)) {
        entry.flags = kWeapon;
        // Level, range and flags then come from the weapon's skill, while configured_id keeps the
        // id that was asked for. Without a valid weapon skill the basic id itself is looked up.
        if (const int weaponSkill = own.GetCurActiveWeaponSkill(); IsSkillId(weaponSkill))
            entry.resolved_id = weaponSkill;
    }
    const KSkillListItem* const slot = own.m_SkillList.Find(entry.resolved_id);
    // A skill that is not learned stays in the list without kLearned, so that it can be told from
    // one that is not configured.
    if (!slot) return entry;
    entry.level = CastLevelOf(*slot);
    entry.flags |= kLearned;

    const ISkill* const skill = g_SkillManager.GetSkill(entry.resolved_id, entry.level);
    if (!skill) return entry;
    entry.style = static_cast<int>(skill->GetSkillStyle());
    entry.range = skill->GetAttackRadius();
    if (IsUsableBy(own, *skill)) entry.flags |= kUsable;
    if (skill->IsTargetSelf()) entry.flags |= kSelf;
    if (skill->IsAura()) entry.flags |= kAura;
    if (skill->GetSkillStyle() != SkillStyle::Thief && skill->Data().Attrib <= 1) entry.flags |= kPlain;
    return entry;
}

void SkillScan::Update(uint32_t now, uint32_t configRevision, const AutoSettings& settings, const KNpc& own) {
    constexpr uint32_t kPeriodMs = 1000;
    if (!WantsSkills(settings)) return m_skills.clear();
    // The optional starts empty and so differs from any revision: the first call counts as a
    // change too.
    if (std::exchange(m_configRevision, configRevision) != configRevision) m_time = {};
    if (!m_time.TakeTurn(now, kPeriodMs)) return;

    m_skills.clear();
    const auto add = [&](int id) {
        const bool isNew = std::ranges::count(m_skills, id, &AutoSnapshotSkill::configured_id) == 0;
        if (id > 0 && isNew && m_skills.size() < KAutoSnapshot::kMaxSkills) m_skills.push_back(Describe(id, own));
    };
    const PCAutoFightSettings& fight = settings.Fight;
    // The order matters: once kMaxSkills entries are in, later ids are dropped, so the buffs give
    // way first.
    for (const int id :
         {fight.RightHandSkill0, fight.RightHandSkill1, fight.ManaSmallSkill0, fight.ManaSmallSkill1,
          ClientPlayer().m_nLeftSkill, WeaponPlaceholder(), PCAutoRecoverySettings::kHealingSkill, fight.SupportSkill0,
          fight.SupportSkill1, fight.SupportSkill2, fight.AuraSkill0, fight.AuraSkill1})
        add(id);
    for (const int id : settings.RU.Support.BuffSkills) add(id);
}

void SkillScan::Publish(KAutoSnapshot& snapshot) const {
    snapshot.skills = m_skills;
    snapshot.skill_sample_ms = m_time.last;
}
