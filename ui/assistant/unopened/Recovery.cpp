// Nothing calls these yet.

#include "ui/assistant/unopened/Recovery.h"

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/nav/WalkState.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/npc/skill/KSkillManager.h"
#include "core/player/KTeam.h"
#include "core/player/OwnItems.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "engine/app/App.h"
#include "game/KgameWorldVN.h"
#include "game/skills/SkillButtons.h"

#include <algorithm>

namespace earlier {

// Keeps the character alive and supplied: drinks potions, uses a town portal when life, mana,
// stocks, money or room pass their limits, and renews buffs and auras. VLRecover runs these in a
// fixed order and is meant to be called steadily, because the pauses are counted in its calls.
// UseTDP is reached from several checks, and the cooldown in State keeps them from using more than
// one portal in a call. The places reached in the skill ring and the pauses between skills are
// kept in g_WalkState, so each call goes on where the last one stopped.
static constexpr int kPotionCooldown = 50, kPortalCooldown = 150;  // ticks
static constexpr int kHealersFaction = 4;

/// By `Potion`.
static constexpr struct {
    // The settings for the potion's name, for the stock wanted, and for whether to go back to town
    // when the stock is short. The rows are indexed by the value of Potion and must stay in its
    // order.
    std::string_view name, amount, portalWithout;
} kPotionKeys[] = {{"KindBlood", "AmountBlood", "nBaohuInfo4"},
                   {"KindMana", "AmountMana", "nBaohuInfo6"},
                   {"KindAntidote", "AmountAntidote", "UseGDDesc"}};

static int Faction() { return ClientPlayer().m_Faction.GetCurFactionNo(); }
// Computed in 64 bits, as life times 100 can exceed an int. An NPC whose maximum is 0 counts as
// whole, which avoids the division and keeps it from being healed.
static int64_t LifePercent(const KNpc& npc) {
    return npc.m_nCurLifeMax ? int64_t{npc.m_nCurLife} * 100 / npc.m_nCurLifeMax : 100;
}
static bool IsUnder(const KNpc& npc, int skill) {
    return std::ranges::count(npc.m_StateSkills, skill, &KStateNode::skillId);
}

// Detail type 2 and those from 8 up serve for life as well as mana; an antidote must be type 4
// exactly.
static bool IsPotion(const KItem& item, Potion potion) {
    constexpr int kBoth = 2, kAntidote = 4, kFirstOfAnyUse = 8;
    const int detail = item.m_DetailType;
    if (item.m_Genre != ItemGenre::Medicine) return false;
    return potion == Potion::Antidote ? detail == kAntidote
                                      : detail == int(potion) || detail == kBoth || detail >= kFirstOfAnyUse;
}

// Returns copies of the slots, so callers can use items without walking a list that may change
// under them.
static std::vector<ItemListSlot> ItemsThat(const auto& holds) {
    std::vector<ItemListSlot> found;
    for (const ItemListSlot& slot : OwnItems().Items())
        if (holds(Item[slot.item], slot.pos.place)) found.push_back(slot);
    return found;
}

// With 50 wanted and stacks of 20 and 15, the result is 15; with 60 in stock it is 0 and not -10.
// An item counts if either its name or its kind fits, and wherever it is carried. A wanted amount
// of 0 thus never reports a shortage.
int NeedNum(const State& state, Potion potion) {
    const auto& keys = kPotionKeys[int(potion)];
    int64_t missing = state.Number(keys.amount);
    for (const ItemListSlot& slot : OwnItems().Items())
        if (const KItem& item = Item[slot.item];
            NameEquals(item.m_Name, state.Text(keys.name)) || IsPotion(item, potion))
            missing -= item.m_StackCount;
    return std::max<int64_t>(missing, 0);
}

// Narrower than UseTDP: just the TownPortal genre in pos_equiproom counts here, not the quest and
// ore items that UseTDP also accepts.
bool HasTownPortal() {
    return !ItemsThat([](const KItem& item, ITEM_POSITION place) {
                return item.m_Genre == ItemGenre::TownPortal && place == pos_equiproom;
            }).empty();
}

bool UseTDP(State& state) {
    constexpr int kQuestPortal = 35, kOrePortal = 438;
    // Tested before returnTrip is written, so a second request during the cooldown does not undo
    // the trip that the first one started.
    if (state.portalCooldown > 0) return false;
    const auto portals = ItemsThat([](const KItem& item, ITEM_POSITION place) {
        return IsAtHand(place) && (item.m_Genre == ItemGenre::TownPortal ||
                                   (item.m_Genre == ItemGenre::Quest && item.m_DetailType == kQuestPortal) ||
                                   (item.m_Genre == ItemGenre::Ore && item.m_ParticularType == kOrePortal));
    });
    const bool leaves = !InTown() && !portals.empty();
    // Also cleared when the character is in town or has no portal, so no return trip stays marked
    // that never began.
    ClientPlayer().m_AutoPlay.returnTrip = leaves;
    if (!leaves) return false;
    ClientPlayer().ApplyUseItem(portals[0].item, portals[0].pos);
    state.portalCooldown = kPortalCooldown;
    return true;
}

void Recovery::VLRecover() {
    using enum Potion;
    const KNpc* const own = OwnNpc();
    if (!own) return;
    if (m_state.IsOn("SelfFlag") && g_pCoreShell->GetGameData(GameDataKind::NormalPkState{}) != PKState::Fight)
        g_pCoreShell->OperationRequest(OperationKind::SetPkMode{PKState::Fight});
    // Called for the countdown itself, and ahead of the early return below, so that the pause
    // after a portal runs on in that call too.
    Elapses(m_state.portalCooldown);
    // If the effect is still there, the rest of this call is skipped. UseSpecialItem has then set
    // a new countdown, so the following calls get through.
    if (m_state.IsOn("UseTTLDesc") && Elapses(m_specialCountdown) && !UseSpecialItem()) return;

    const auto leaveWithout = [this](Potion potion) {
        if (m_state.IsOn(kPotionKeys[int(potion)].portalWithout) && NeedNum(m_state, potion) > 0) UseTDP(m_state);
    };
    leaveWithout(Life);
    if (m_state.Number("nBaohuInfo1") > 0 && Elapses(m_lifeCooldown)) DrinkForLife(*own);
    if (own->m_nCurLife <= m_state.Number("nBaohuInfo3")) UseTDP(m_state);
    leaveWithout(Mana);
    // The limit is in points of mana, not percent, and 0 switches the drinking off. Drink starts
    // the cooldown itself, so without a potion at hand the next call tries again.
    if (const int low = m_state.Number("nBaohuInfo2"); low > 0 && Elapses(m_manaCooldown) && own->m_nCurMana <= low)
        Drink(Mana, m_manaCooldown);
    if (own->m_nCurMana <= m_state.Number("nBaohuInfo5")) UseTDP(m_state);
    leaveWithout(Antidote);
    if (m_state.IsOn("UseGDDesc") && Elapses(m_antidoteCooldown) && own->HasState(NormalState::Poisoned))
        Drink(Antidote, m_antidoteCooldown);

    CheckInventory();
    if (Faction() == kHealersFaction) DoNgaMiBuff(*own);
    DoSkillBuff(*own);
    // Counts calls since the last healing; DoNgaMiBuff waits until it reaches 30.
    g_WalkState.m_nNMBuffCount++;
}

/// False: its effect is still there.
bool Recovery::UseSpecialItem() {
    constexpr int kEffect = 440, kParticular = 72, kLookAgain = 1800, kLasts = 108000;
    if (IsUnder(*OwnNpc(), kEffect)) {
        m_specialCountdown = kLookAgain;
        return false;
    }
    const auto items = ItemsThat([](const KItem& item, ITEM_POSITION) { return item.m_ParticularType == kParticular; });
    if (!items.empty()) ClientPlayer().ApplyUseItem(items[0].item, items[0].pos);
    // Without such an item the countdown stays at 0, so the bag is searched again on the next
    // call. After a use the long pause applies.
    m_specialCountdown = items.empty() ? 0 : kLasts;
    return true;
}

void Recovery::Drink(Potion potion, int& cooldown, int count) {
    for (const ItemListSlot& slot :
         ItemsThat([=](const KItem&item, ITEM_POSITION place) { return IsAtHand(place) && IsPotion(item, potion); }))
        for (int left = std::max(Item[slot.item].m_StackCount, 1); left > 0 && count > 0; left--, count--) {
            ClientPlayer().ApplyUseItem(slot.item, slot.pos);
            cooldown = kPotionCooldown;
        }
}

void Recovery::DrinkForLife(const KNpc& own) {
    const bool duels = m_state.IsOn("IsOpenPKMODE");
    // In duels the limit is a percentage and LifePKExtra says how many potions to take at once;
    // otherwise it is in points and one is taken.
    if (duels ? LifePercent(own) <= m_state.Number("LifePK") : own.m_nCurLife <= m_state.Number("nBaohuInfo1"))
        Drink(Potion::Life, m_lifeCooldown, duels ? m_state.Number("LifePKExtra") : 1);
}

/// "FullRespos" is the area for which the bag must have room.
void Recovery::CheckInventory() {
    if (!m_checksInventory()) return;
    const int64_t most = m_state.Number("FullMoney");
    // FullMoney is in units of 10000: a setting of 5 means more than 50000. The 64-bit type keeps
    // the product from overflowing.
    if (most > 0 && OwnItems().GetEquipmentMoney() > most * 10000) UseTDP(m_state);

    const int area = m_state.Number("FullRespos");
    // Turns the area into a shape: 2 is 1 by 2, 3 is 1 by 3, 4 is 2 by 2 and 6 is 2 by 3; other
    // numbers ask for one cell. The bag is full when the shape fits neither upright nor turned.
    const int narrow = area == 4 || area == 6 ? 2 : 1, wide = area == 2 || area == 3 || narrow == 2 ? area / narrow : 1;
    const KInventory& bag = OwnItems().Room(room_equiproom);
    if (area != 0 && !bag.FindRoom(narrow, wide) && !bag.FindRoom(wide, narrow)) UseTDP(m_state);
}

// --- Buffs -----------------------------------------------------------------------------------------------------------

/// The one who is healed counts as whole until the server says otherwise.
void Recovery::DoNgaMiBuff(const KNpc& own) const {
    constexpr int kHealingSkill = PCAutoRecoverySettings::kHealingSkill, kPause = 30, kReach = 400;
    if (g_WalkState.m_nNMBuffCount < kPause) return;
    // Cleared here and not right after casting, so the mark stands until the pause is over.
    g_WalkState.m_bDoingBuffNM = false;
    const int below = m_state.Number("NMBuff");
    const ISkill* const skill = g_SkillManager.GetSkill(kHealingSkill, 1);
    if (below <= 0 || !skill || skill->IsAura()) return;

    // The character's own wounds come first, and then nobody else is looked for. Otherwise
    // BuffParty limits the search to the party, and without it BuffBang allows players of the same
    // camp.
    if (LifePercent(own) >= below) {
        const bool forParty = m_state.IsOn("BuffParty");
        const auto hurt = std::ranges::find_if(Npc, [&](const KNpc& npc) {
            return npc.InUse() && npc.IsPlayerKind() && LifePercent(npc) < below &&
                   Distance(npc.GetMpsPos(), own.GetMpsPos()) <= kReach &&
                   (forParty ? g_Team.Find(npc.m_dwServerId) != nullptr
                             : m_state.IsOn("BuffBang") && npc.m_cCurrentCamp == own.m_cCurrentCamp);
        });
        if (hurt == Npc.end()) return;
        // The skill gets no target below; this one just decides whether to cast. Marking him as
        // whole lets the next search find somebody else.
        hurt->m_nCurLife = hurt->m_nCurLifeMax;
    }
    ClientPlayer().SetRightSkill(kHealingSkill);
    g_pCoreShell->UseSkill(0, 0, kHealingSkill, AttackSide::Right);
    g_WalkState.m_nNMBuffCount = 0;
    g_WalkState.m_bDoingBuffNM = true;
}

/// Goes on through the ring, for the skills that the table names for the faction. False: it has come to the end.
bool Recovery::RenewsBuff(const KNpc& own) const {
    constexpr int kColumns = 4, kAfterLook = 10, kAfterCast = 45, kAfterRound = 300;
    WalkState& walk = g_WalkState;
    // The cursor moves on before the slot is judged, so the next call continues with the following
    // slot. Slots that do not fit are passed over within the same call.
    while (walk.m_nCurSkillBuff < SkillButtons::kRingSlots) {
        const int skill = g_GameWorld->skills().GetAuxiliarySkill(walk.m_nCurSkillBuff++);
        for (int column = 1; column <= kColumns; column++) {
            const int listed = m_state.lists.m_SkillTable.GetInteger(Faction() + 2, "skill_" + std::to_string(column));
            // A skill that is already active passes with any filled column; one that is not must
            // be listed for the faction.
            if (listed == 0 || (listed != skill && !IsUnder(own, skill))) continue;
            // An active buff costs a short pause of 10 and no cast; a missing one is cast and
            // followed by 45. After the whole ring, the pause is 300.
            walk.m_nCurSkillBuffCount = IsUnder(own, skill) ? kAfterLook : kAfterCast;
            if (IsUnder(own, skill)) return true;
            const engine::Vec2 middle = engine::screen().visible.center();
            g_pCoreShell->UseSkill(middle.x, middle.y, skill, AttackSide::Right);
            walk.m_bDoingBuff = true;
            return true;
        }
    }
    walk.m_nCurSkillBuff = 0;
    walk.m_nCurSkillBuffCount = kAfterRound;
    walk.m_bDoingBuff = false;
    return false;
}

void Recovery::DoSkillBuff(const KNpc& own) const {
    constexpr int kAuraPause = 15;
    WalkState& walk = g_WalkState;
    // Both are evaluated up front so that both countdowns advance in every call, even if the next
    // line returns.
    const bool buffIsDue = Elapses(walk.m_nCurSkillBuffCount), auraIsDue = Elapses(walk.m_nCurSkillAuraCount);
    // The world is tested first because RenewsBuff uses it without a check. A handled buff ends
    // the call, so buff and aura are not used together.
    if (!g_GameWorld || (buffIsDue && Faction() != kHealersFaction && RenewsBuff(own)) || !auraIsDue) return;

    SkillButtons& ring = g_GameWorld->skills();
    while (walk.m_nCurSkillAura < SkillButtons::kRingSlots) {
        const int slot = walk.m_nCurSkillAura++, id = ring.GetAuxiliarySkill(slot);
        const ISkill* const skill = IsSkillId(id) ? g_SkillManager.GetSkill(id, 1) : nullptr;
        if (!skill || !skill->IsAura()) continue;
        // One aura a call, then a pause of 15; the cursor has already moved on, so several auras
        // take turns.
        walk.m_nCurSkillAuraCount = kAuraPause;
        return ring.auxiliaryskillCallback(slot);
    }
    walk.m_nCurSkillAura = 0;
    bool isEmpty = true;
    // A ring with no skill at all gets the pause too, instead of being searched again on every
    // call.
    for (int slot = 0; slot < SkillButtons::kRingSlots; slot++) isEmpty &= ring.GetAuxiliarySkill(slot) == 0;
    if (isEmpty) walk.m_nCurSkillAuraCount = kAuraPause;
}

}  // namespace earlier
