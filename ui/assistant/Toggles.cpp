/*
 * Ties the switches of the window, each with a key and a number, to the assistant's settings. A
 * switch is either a Flag, which points at one bool and names the bools that change along with it,
 * or a Rule, which has its own functions to read and write. The layout's key is turned into the
 * number by ZqRuAutoToggleIdForKey, and from then on ruAutoToggleState and setRuAutoToggleState
 * work by number, trying the flags and then the rules. The state is kept in the settings alone, so
 * two switches on the same bool, such as "combat.around_point" and "movement.around_point", always
 * agree.
 */
#include "ui/assistant/Toggles.h"

#include "assistant/core/KAutoPlayCore.h"

#include <algorithm>
#include <optional>

namespace {

// --- Switches that are one flag of the settings -----------------------------------------------------------------------

struct Flag {
    // Null means that there is no such tie. Ties are followed one step only: a bool that is
    // changed through one of them does not pull its own ties along. Two switches that exclude each
    // other must therefore each name the other.
    struct Others {
        bool* twin = nullptr;             ///< goes on and off with it
        bool* needs = nullptr;            ///< goes on with it
        std::array<bool*, 2> excludes{};  ///< go off when it goes on
    };
    std::string_view key;
    // Must not be used by a Rule as well: setRuAutoToggleState would write both, while reading
    // would see the flag alone.
    int id;
    // Points into the live settings and is followed without a check, so each row has to give one.
    bool* value;
    Others others{};
};

// Finds the first flag that passes the test. The table is built on each call because its rows
// point into the settings object, which kRules avoids by taking the settings as an argument. New
// switches that are a single bool need only a row here.
template <class Test>
std::optional<Flag> FindFlag(Test isWanted) {
    // These names are bound by position, not by name, so they must follow the order of the members
    // of AutoSettings. `move` and `other` appear in no row, but a binding has to name all members.
    // `second` is the part that the rules below reach as `RU`.
    auto& [recovery, pick, fight, move, town, other, second] = KAutoPlayCore::getInstance().Settings();
    auto& [train, combat, loot, support, npc] = second;
    // clang-format off
    const Flag flags[] = {
        {"recovery.life.enabled",                     39201, &recovery.LifeAuto},
        {"recovery.mana.enabled",                     39202, &recovery.ManaAuto},
        {"movement.train.enabled",                    39203, &train.Enable, {.excludes = {&fight.FightVicinity}}},
        {"movement.route.attack",                     39204, &train.AttackOnRoute},
        {"movement.route.attack_while_moving",        39205, &train.AttackWhileMoving},
        {"movement.route.circular",                   39206, &train.CircularRoute},
        {"combat.auto_revive",                        39207, &train.AutoRevive, {.excludes = {&combat.StopWhenDead, &combat.LieStillWhenDead}}},
        {"combat.stop_when_dead",                     39208, &combat.StopWhenDead, {.excludes = {&train.AutoRevive, &combat.LieStillWhenDead}}},
        {"combat.lie_still_when_dead",                39209, &combat.LieStillWhenDead, {.excludes = {&train.AutoRevive, &combat.StopWhenDead}}},
        {"combat.pk_mode.enabled",                    39211, &combat.ChangePkMode},
        {"combat.dismount",                           39212, &combat.DismountBeforeFight},
        {"combat.avoid_players",                      39213, &combat.AvoidPlayers},
        {"combat.avoid_boss",                         39214, &combat.AvoidBoss},
        {"combat.skip_counter_series",                39215, &combat.SkipCounterSeries},
        {"combat.approach.enabled",                   39216, &combat.ApproachEnabled},
        {"combat.sweep.enabled",                      39217, &combat.SweepEnabled},
        {"combat.around_point",                       39218, &fight.FightVicinity, {.excludes = {&train.Enable}}},
        {"loot.filter.enabled",                       39223, &pick.PickFilter},
        {"loot.pick_blue_only",                       39224, &pick.PickBlueOnly},
        {"loot.trash",                                39225, &loot.PickTrash, {.twin = &loot.AdvancedFilter}},
        {"loot.pick_name.enabled",                    39226, &loot.PickQuestByName},
        {"loot.skip_name.enabled",                    39227, &loot.SkipByName},
        {"loot.range.enabled",                        39228, &loot.LimitPickRange},
        {"loot.keep_jewelry",                         39229, &pick.PickJewelry},
        {"loot.price.enabled",                        39230, &pick.PickPrice},
        {"loot.level.enabled",                        39231, &pick.PickLevel},
        {"movement.follow.enabled",                   39232, &support.FollowPlayer},
        {"combat.buff.enabled",                       39233, &support.AutoBuff},
        {"combat.buff.self",                          39234, &support.SelfCastBuff},
        {"combat.buff.emei",                          39235, &support.EmeiBuff},
        {"party.enabled",                             39236, &support.AutoParty},
        {"party.create",                              39237, &support.CreateParty, {.needs = &support.AutoParty}},
        {"party.invite_nearby",                       39238, &support.InviteNearby, {.needs = &support.AutoParty}},
        {"party.reject_invite",                       39239, &support.RejectPartyInvite, {.needs = &support.AutoParty, .excludes = {&support.AcceptPartyInvite, &support.AcceptPartyByName}}},
        {"recovery.portal.life_below.enabled",        39242, &recovery.PortalLifeLess},
        {"recovery.portal.mana_below.enabled",        39243, &recovery.PortalManaLess},
        {"recovery.portal.money_above.enabled",       39244, &recovery.PortalHighMoney},
        {"recovery.portal.durability_below.enabled",  39245, &recovery.PortalDamagedEquipment},
        {"recovery.portal.no_hp.enabled",             39246, &recovery.PortalNoLifeMedicine},
        {"recovery.portal.no_mana.enabled",           39247, &recovery.PortalNoManaMedicine},
        {"recovery.portal.bag_full.enabled",          39248, &recovery.PortalInventoryCondition},
        {"recovery.antidote.enabled",                 39249, &recovery.AntiPoison},
        {"recovery.eat_hp_when_full.enabled",         39250, &recovery.EatBloodWhenFull},
        {"recovery.report_pk.enabled",                39251, &recovery.ReportPk},
        {"recovery.exp_x2.enabled",                   39252, &recovery.EnchaseExp},
        {"recovery.return_when_dead.enabled",         39253, &train.AutoRevive, {.excludes = {&combat.StopWhenDead, &combat.LieStillWhenDead}}},
        {"recovery.open_medicine.enabled",            39254, &recovery.OpenMedicine},
        {"recovery.repair.enabled",                   39255, &recovery.RepairEquipment},
        {"recovery.emei.enabled",                     39256, &recovery.EmeiBuffer},
        {"recovery.chat.enabled",                     39257, &recovery.ChatEnabled},
        {"loot.run_to_pick",                          39505, &pick.RunToPick},
        {"loot.in_town",                              39506, &loot.PickInTown},
        {"loot.sort_inventory",                       39507, &loot.SortInventory},
        {"loot.sort_storage",                         39508, &loot.SortStorage},
        {"movement.around_point",                     39509, &fight.FightVicinity, {.excludes = {&train.Enable}}},
        {"movement.route.enabled",                    39510, &train.Enable, {.excludes = {&fight.FightVicinity}}},
        {"movement.ride_horse",                       39511, &train.RideHorseOnMove},
        {"movement.wander",                           39512, &train.WanderAroundRoute},
        {"logistics.enabled",                         39513, &town.LogisticTrain},
        {"logistics.buy_hp.enabled",                  39514, &town.BuyHP},
        {"logistics.buy_mana.enabled",                39515, &town.BuyMP},
        {"logistics.buy_antidote.enabled",            39516, &town.BuyAntidote},
        {"logistics.buy_portal.enabled",              39517, &town.BuyPortal},
        {"logistics.sell_blue",                       39518, &town.SellItem},
        {"logistics.withdraw.enabled",                39519, &town.WithdrawMoney, {.twin = &town.MoveItem}},
        {"logistics.keep.enabled",                    39520, &town.KeepMoney, {.twin = &recovery.KeepMoneyMirror}},
        {"logistics.return_old_place",                39521, &town.ReturnOldPlace},
        {"logistics.driver.enabled",                  39522, &town.GoDriver},
        {"logistics.map.enabled",                     39523, &town.GoMap},
        {"logistics.da_tau_task",                     39524, &town.DaTauTask},
        {"npc.enabled",                               39525, &npc.Enable},
        {"npc.click_menu",                            39526, &npc.ClickMenu, {.needs = &npc.Enable}},
        {"npc.use_item",                              39527, &npc.UseNpcItem, {.needs = &npc.Enable}},
        {"npc.submit_item",                           39528, &npc.SubmitNpcItem, {.needs = &npc.Enable}},
        {"npc.buy_item",                              39529, &npc.BuyNpcItem, {.needs = &npc.Enable}},
        {"logistics.travel_talisman",                 39530, &town.UseTravelTalisman},
        {"combat.kite.enabled",                       39531, &combat.KiteWhileFighting},
    };
    // clang-format on
    const Flag* const found = std::ranges::find_if(flags, isWanted);
    // A copy is returned because the array ends with this call; the pointers inside the copy lead
    // to the settings and stay usable.
    return found == std::end(flags) ? std::nullopt : std::optional(*found);
}

// Gives nothing for the number of a Rule, so callers can go on to RuleOf.
std::optional<Flag> FlagOf(int id) {
    return FindFlag([id](const Flag& flag) { return flag.id == id; });
}

// Switching "party.reject_invite" on sets RejectPartyInvite and AutoParty and clears
// AcceptPartyInvite and AcceptPartyByName; switching it off clears RejectPartyInvite and leaves
// the other three as they are.
void Set(const Flag& flag, bool on) {
    *flag.value = on;
    // A twin is written in both directions, before the early return: "loot.trash" off clears
    // AdvancedFilter too.
    if (flag.others.twin) *flag.others.twin = on;
    // Going off undoes no other tie. AutoParty stays on when "party.create" goes off, since
    // "party.invite_nearby" may need it as well.
    if (!on) return;
    if (flag.others.needs) *flag.others.needs = true;
    // Rows with fewer than two exclusions leave null in the unused places.
    for (bool* const excluded : flag.others.excludes)
        if (excluded) *excluded = false;
}

// --- Switches with a rule of their own --------------------------------------------------------------------------------

struct Rule {
    std::string_view key;
    int id;
    // Plain function pointers allow no captures, which lets kRules be constexpr. A value that a
    // rule depends on comes in as a template parameter of the functions below.
    bool (*read)(const AutoSettings&);
    void (*write)(AutoSettings&, bool on);
};

// One choice out of several that share TargetPriority. Storing this value makes the other choices
// read as off, with no need to clear them.
template <int kPriority>
constexpr Rule Priority(std::string_view key, int id) {
    return {key, id, [](const AutoSettings& s) { return s.RU.Combat.TargetPriority == kPriority; },
            [](AutoSettings& s, bool on) {
                // Off is ignored, so tapping the chosen priority again keeps it, and the setting
                // is never left without a value.
                if (on) s.RU.Combat.TargetPriority = kPriority;
            }};
}

// Counts from 1, so kWorld is 2 and kCity is 3; a stored 0 is none of them.
enum Channel { kNearby = 1, kWorld, kCity };

// One choice out of three that share ChatChannel. The writer takes no notice of `on`, so switching
// the chosen channel off chooses it again.
template <int kChannel>
constexpr Rule ChatChannel(std::string_view key, int id) {
    // A stored 0 is read as max(0, 1) = 1, so the nearby channel shows as chosen until another is
    // set.
    return {key, id, [](const AutoSettings& s) { return std::max<int>(s.Recovery.ChatChannel, kNearby) == kChannel; },
            [](AutoSettings& s, bool) { s.Recovery.ChatChannel = kChannel; }};
}

// Two switches on the same two bools: AcceptPartyInvite says whether invitations are accepted at
// all, AcceptPartyByName which of the two switches that stands for.
template <bool kByName>
constexpr Rule Acceptance(std::string_view key, int id) {
    return {key, id,
            [](const AutoSettings& s) {
                // At most one of the pair reads as on. With AcceptPartyInvite off both are off,
                // even if AcceptPartyByName is still set.
                return s.RU.Support.AcceptPartyInvite && s.RU.Support.AcceptPartyByName == kByName;
            },
            [](AutoSettings& s, bool on) {
                RUAutoSupportSettings& party = s.RU.Support;
                party.AcceptPartyInvite = on;
                // Cleared when either switch goes off, and also when "party.accept_all" goes on,
                // which is how that one replaces "party.accept_by_name".
                party.AcceptPartyByName = on && kByName;
                // Going on clears the rejection, the counterpart to the exclusions in the row of
                // "party.reject_invite"; going off leaves it alone.
                party.RejectPartyInvite &= !on;
                // Going on also starts the party feature, as `needs` does for a flag; going off
                // does not stop it.
                party.AutoParty |= on;
            }};
}

// "combat.kill_players" is the reverse of the flag "combat.avoid_players": both work on
// AvoidPlayers, so each is on exactly when the other is off.
constexpr Rule kRules[] = {
    {"combat.enabled", kFightToggle, [](const AutoSettings& s) { return s.Fight.FightMode > 0; },
     [](AutoSettings& s, bool on) {
         // FightMode is a number and any above 0 reads as on. Switching on stores 1 and switching
         // off 0, so a higher mode is not kept.
         s.Fight.FightMode = on;
         // Done only on the way off, so that the target picked so far goes together with the
         // fight.
         if (!on) KAutoPlayCore::getInstance().ClearCombatTarget();
     }},
    {"combat.kill_players", 39504, [](const AutoSettings& s) { return !s.RU.Combat.AvoidPlayers; },
     [](AutoSettings& s, bool on) { s.RU.Combat.AvoidPlayers = !on; }},
    {"loot.enabled", 39222, [](const AutoSettings& s) { return s.Pick.PickAll; },
     [](AutoSettings& s, bool on) {
         s.Pick.PickAll = on;
         // Set when going off as well, so switching on leads to items and money whatever type was
         // stored before.
         s.Pick.PickAllType = PCAutoPickSettings::kItemsAndMoney;
     }},
    Priority<RUAutoCombatSettings::kLowestLife>("combat.target.low_hp", 39219),
    Priority<RUAutoCombatSettings::kNearest>("combat.target.nearest", 39220),
    Priority<RUAutoCombatSettings::kFarthest>("combat.target.farthest", 39221),
    Acceptance<false>("party.accept_all", 39240),
    Acceptance<true>("party.accept_by_name", 39241),
    ChatChannel<kNearby>("recovery.chat.near", 39501),
    ChatChannel<kWorld>("recovery.chat.world", 39502),
    ChatChannel<kCity>("recovery.chat.city", 39503),
};

// The result points into a constant table and may be kept; null means that no rule has this
// number.
const Rule* RuleOf(int id) {
    const Rule* const found = std::ranges::find(kRules, id, &Rule::id);
    return found == std::end(kRules) ? nullptr : found;
}

}  // namespace

int ZqRuAutoToggleIdForKey(std::string_view key) {
    // Flags are asked first, so a key that stood in both tables would mean the flag.
    if (const auto flag = FindFlag([key](const Flag& flag) { return flag.key == key; })) return flag->id;
    const Rule* const rule = std::ranges::find(kRules, key, &Rule::key);
    // 0 tells that no switch has the key. ruAutoToggleState answers false for it, so callers need
    // no check of their own.
    return rule == std::end(kRules) ? 0 : rule->id;
}

bool ruAutoToggleState(int id) {
    if (const auto flag = FlagOf(id)) return *flag->value;
    const Rule* const rule = RuleOf(id);
    // An unknown number reads as off.
    return rule && rule->read(KAutoPlayCore::getInstance().Settings());
}

void setRuAutoToggleState(int id, bool on) {
    KAutoPlayCore& core = KAutoPlayCore::getInstance();
    // Normally just one of the two lookups finds something. An unknown number changes no setting,
    // though the notice below is still sent.
    if (const auto flag = FlagOf(id)) Set(*flag, on);
    if (const Rule* const rule = RuleOf(id)) rule->write(core.Settings(), on);
    // Sent once and last, when the twins, needs and exclusions are written too, so a listener
    // doesn't see the settings half changed.
    core.NotifySettingsChanged();
}
