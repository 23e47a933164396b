#include "assistant/native/Recovery.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/core/KAutoPlayCore.h"
#include "assistant/intent/ZqAutoExperience.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/OwnItems.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

namespace native {

bool ProcessSurvival(Session& session, const RUAutoSettings& settings) {
    const KNpc* const own = OwnCharacter();
    if (!own || !own->IsDead()) return false;
    ClearTargets();
    const bool wantsRevival = settings.Train.AutoRevive && !settings.Combat.LieStillWhenDead;
    if (!wantsRevival || own->m_nActionState != NpcActionState::Death || session.pauses.revive.Holds()) return true;
    g_pCoreShell->OperationRequest(OperationKind::Revive{});
    return session.pauses.revive.Acted(2s);
}

namespace {

/// Life or mana.
struct Pool {
    int now, most;

    /// The percentage counts unless the amount can tell full from low.
    bool IsLow(int amount, int percent) const {
        const bool byAmount = amount >= 1 && amount < most;
        return now >= 1 && now < most && now <= (byAmount ? amount : int64_t{most} * percent / 100);
    }
};

}  // namespace

static bool HealsItself(const KNpc& own, Pool life, int belowPercent) {
    constexpr int kHealersFaction = 4, kHealingSkill = PCAutoRecoverySettings::kHealingSkill;
    KPlayer& player = ClientPlayer();
    if (player.m_Faction.GetCurFactionNo() != kHealersFaction || life.most < 1 || life.now < 1) return false;
    const KSkillListItem* const learned = own.m_SkillList.Find(kHealingSkill);
    if (!learned || int64_t{life.now} * 100 / life.most >= belowPercent) return false;

    const ISkill* const skill =
        g_SkillManager.GetSkill(kHealingSkill, PositiveOr(learned->CurrentLevel, learned->SkillLevel));
    if (!skill || skill->IsAura()) return false;
    player.SetRightSkill(kHealingSkill);
    return g_pCoreShell->UseSkill(0, 0, kHealingSkill, AttackSide::Right);
}

static bool ProcessExperienceItem(Pause& pause) {
    KPlayer& player = ClientPlayer();
    if (pause.Holds() || player.m_ItemList.IsLockOperation() || player.CheckTrading()) return false;
    if (KAutoPlayCore::GetExperienceBoostTimeSeconds() != 0) return false;
    pause.For(5s);
    for (const ItemListSlot& slot : player.m_ItemList.Items())
        if (IsAtHand(slot.pos.place) && IsExperienceItem(Item[slot.item]))
            return ZqAutoExperience::ReserveUse() && player.ApplyUseItem(slot.item, slot.pos);
    return false;
}

bool ProcessRecovery(Session& session, const PCAutoRecoverySettings& wish) {
    using enum AutoItemKind;
    constexpr int kUsualDelayMs = 3000;
    Pause& pause = session.pauses.recovery;
    const KNpc* const own = AliveSelf();
    if (pause.Holds() || !own) return false;
    const Pool life{own->m_nCurLife, LifeMaxOf(*own)};
    const Pool mana{own->m_nCurMana, ManaMaxOf(*own)};

    const bool isHurt = life.now >= 1 && life.now < life.most;
    if (wish.EatBloodWhenFull && isHurt && IsEquipmentRoomFull() && UseInventoryAutoItem(Life)) return pause.Acted(3s);
    if (wish.AntiPoison && own->HasState(NormalState::Poisoned) && UseInventoryAutoItem(Antidote))
        return pause.Acted(3s);
    if (wish.EmeiBuffer && HealsItself(*own, life, wish.EmeiLifePercent)) return pause.Acted(2s);
    if (wish.LifeAuto && life.IsLow(wish.LifeAmount, wish.LifePercent) && UseInventoryAutoItem(Life))
        return pause.Acted(Milliseconds(PositiveOr(wish.LifeDelayMs, kUsualDelayMs)));
    if (wish.ManaAuto && mana.IsLow(wish.ManaAmount, wish.ManaPercent) && UseInventoryAutoItem(Mana))
        return pause.Acted(Milliseconds(PositiveOr(wish.ManaDelayMs, kUsualDelayMs)));
    return wish.EnchaseExp && ProcessExperienceItem(session.pauses.experience);
}

}  // namespace native
