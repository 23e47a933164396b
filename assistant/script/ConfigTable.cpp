#include "assistant/script/ConfigTable.h"

#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/intent/KAutoIntent.h"
#include "assistant/script/TableWriter.h"
#include "assistant/snapshot/GroundScan.h"

using namespace AutoLimits;

static constexpr int kSchemaVersion = 2;

static void Capabilities(lua_State* L) {
    for (int type = 1; type <= static_cast<int>(AutoIntentType::Last); type++) {
        if (AutoIntentType(type) == AutoIntentType::UnsafeAction) continue;
        lua_pushnumber(L, 1);
        lua_rawseti(L, -2, type);
    }
}

static void Recovery(TableWriter t, const AutoSettings& all) {
    const PCAutoRecoverySettings& s = all.Recovery;
    t.Set("life_auto", s.LifeAuto);
    t.Set("life_amount", s.LifeAmount);
    t.Set("life_percent", s.LifePercent);
    t.Set("life_delay_ms", s.LifeDelayMs);
    t.Set("mana_auto", s.ManaAuto);
    t.Set("mana_amount", s.ManaAmount);
    t.Set("mana_percent", s.ManaPercent);
    t.Set("mana_delay_ms", s.ManaDelayMs);
    t.Set("anti_poison", s.AntiPoison);
    t.Set("eat_blood_when_full", s.EatBloodWhenFull);
    t.Set("enchase_exp", s.EnchaseExp);
    t.Set("emei_buffer", s.EmeiBuffer);
    t.Set("emei_life_percent", s.EmeiLifePercent);
    t.Set("emei_skill_id", PCAutoRecoverySettings::kHealingSkill);
    t.Set("portal_life_less", s.PortalLifeLess);
    t.Set("portal_life_value", s.PortalLifeValue);
    t.Set("portal_mana_less", s.PortalManaLess);
    t.Set("portal_mana_value", s.PortalManaValue);
    t.Set("portal_no_life_medicine", s.PortalNoLifeMedicine);
    t.Set("portal_no_mana_medicine", s.PortalNoManaMedicine);
    t.Set("portal_high_money", s.PortalHighMoney);
    t.Set("portal_money_value", s.PortalMoneyValue);
    t.Set("portal_damaged_equipment", s.PortalDamagedEquipment);
    t.Set("portal_durability_percent", static_cast<int>(s.PortalDurabilityPercent));
    t.Set("portal_inventory_condition", s.PortalInventoryCondition);
    t.Set("portal_room_selection", s.PortalRoomSelection);
    t.Set("auto_revive", all.RU.Train.AutoRevive);
    t.Set("lie_still_when_dead", all.RU.Combat.LieStillWhenDead);
}

static void Combat(TableWriter t, const AutoSettings& all) {
    const PCAutoFightSettings& fight = all.Fight;
    const RUAutoCombatSettings& s = all.RU.Combat;
    t.Set("enabled", fight.FightMode >= 1);
    t.Set("fight_mode", fight.FightMode);
    t.Set("defense_mode", fight.DefenseMode);
    t.Set("radius", fight.FightRadius);
    t.Set("fight_radius", fight.FightRadius);
    t.Set("vicinity_enabled", fight.FightVicinity);
    t.Set("vicinity_radius", fight.EffectiveRadius());
    t.Set("skill_primary", fight.RightHandSkill0);
    t.Set("skill_secondary", fight.RightHandSkill1);
    t.Set("boss_mode", fight.BossMode);
    t.Values("support_skills", std::array{fight.SupportSkill0, fight.SupportSkill1, fight.SupportSkill2});
    t.Values("aura_skills", std::array{fight.AuraSkill0, fight.AuraSkill1});
    t.Values("mana_skills", std::array{fight.ManaSmallSkill0, fight.ManaSmallSkill1});
    t.Set("target_priority", s.TargetPriority);
    t.Set("avoid_boss", s.AvoidBoss);
    t.Set("no_damage_grace_ms", std::clamp(s.NoDamageGraceSeconds, kLeastGraceSeconds, kMostGraceSeconds) * 1000);
    t.Set("avoid_players", s.AvoidPlayers);
    t.Set("stop_when_dead", s.StopWhenDead);
    t.Set("change_pk_mode", s.ChangePkMode);
    t.Set("pk_mode", s.PkMode);
    t.Set("dismount_before_fight", s.DismountBeforeFight);
    t.Set("kite_while_fighting", s.KiteWhileFighting);
    t.Set("approach_target", s.ApproachEnabled);
    t.Set("approach_radius", s.ApproachRadius);
    t.Set("sweep_enabled", s.SweepEnabled);
    t.Set("sweep_radius", s.SweepRadius);
}

static void Loot(TableWriter t, const AutoSettings& all) {
    constexpr int kPickupDistance = 63;
    const PCAutoPickSettings& pick = all.Pick;
    const RUAutoLootSettings& s = all.RU.Loot;
    t.Set("enabled", WantsPickups(all));
    t.Set("attribute_pickup", HasBlueLootRules(all));
    t.Set("pick_all", pick.PickAll);
    t.Set("pick_all_type", pick.PickAllType);
    t.Set("pick_filter", pick.PickFilter);
    t.Set("pick_blue_only", pick.PickBlueOnly);
    t.Set("follow_target", pick.RunToPick);
    t.Set("native_approach", 1);
    t.Set("pickup_distance", kPickupDistance);
    t.Set("pick_jewelry", pick.PickJewelry);
    t.Set("pick_price", pick.PickPrice);
    t.Set("price_min", pick.PriceValue);
    t.Set("pick_level", pick.PickLevel);
    t.Set("level_min", pick.LevelValue);
    t.Set("advanced_filter", s.AdvancedFilter);
    t.Set("limit_range", s.LimitPickRange);
    t.Set("range", s.PickRange);
    t.Set("pick_in_town", s.PickInTown);
    t.Set("skip_purple", s.SkipPurple);
    t.Set("skip_by_name", s.SkipByName);
    t.Set("pick_quest_by_name", s.PickQuestByName);
    t.Set("pick_trash", s.PickTrash);
    t.Set("keep_by_level", s.KeepByLevel);
    t.Set("keep_level_min", s.KeepLevelMin);
    t.Set("keep_level_max", s.KeepLevelMax);
    t.Set("keep_by_series", s.KeepBySeries);
    t.Set("keep_series_min", s.KeepSeriesMin);
    t.Set("keep_series_max", s.KeepSeriesMax);
    t.Set("keep_purple", s.KeepPurple);
    t.Set("keep_by_magic", s.KeepByMagic);
    t.Values("name_filters", s.Names, kNames);
    t.Values("skip_name_filters", s.SkipNames, kNames);
}

static void RoutePoint(TableWriter t, const RUAutoRoutePoint& s) {
    t.Set("x", s.X);
    t.Set("y", s.Y);
    t.Set("map_id", s.Map);
}

static void Movement(TableWriter t, const AutoSettings& all) {
    constexpr int kArrivalRadius = 32;
    const RUAutoTrainSettings& s = all.RU.Train;
    const RUAutoSupportSettings& support = all.RU.Support;
    t.Set("follow_enabled", all.Move.MoveFollowEnabled || support.FollowPlayer);
    t.Set("follow_radius", support.FollowRadius >= 1 ? support.FollowRadius : all.Move.MoveFollowRadius);
    t.Set("route_enabled", s.Enable);
    t.Set("attack_on_route", s.AttackOnRoute);
    t.Set("attack_while_moving", s.AttackWhileMoving);
    t.Set("circular_route", s.CircularRoute);
    t.Set("route_map_reason", AutoReason::kLongWalk);
    t.Set("route_segment_reason", AutoReason::kRetreat);
    t.Set("route_arrival_radius", kArrivalRadius);
    t.Set("return_wrong_map", s.ReturnWrongMap);
    t.Set("ride_on_move", s.RideHorseOnMove);
    t.Set("wander_around_route", s.WanderAroundRoute);
    t.Set("portal_when_no_money", s.TownPortalNoMoney);
    t.Set("process_killer", s.ProcessKiller);
    t.Set("route_map_id", s.MapId);
    t.Rows("route", s.Route, kRoutePoints, RoutePoint);
}

static void Support(TableWriter t, const AutoSettings& all) {
    const RUAutoSupportSettings& s = all.RU.Support;
    t.Set("follow_player", s.FollowPlayer);
    t.Set("auto_buff", s.AutoBuff);
    t.Set("self_cast_buff", s.SelfCastBuff);
    t.Set("emei_buff", s.EmeiBuff);
    t.Set("buff_cooldown_ms", s.BuffCooldown);
    t.Values("buff_skills", s.BuffSkills);
    t.Set("auto_party", s.AutoParty);
    t.Set("create_party", s.CreateParty);
    t.Set("invite_nearby", s.InviteNearby);
    t.Set("accept_invite", s.AcceptPartyInvite);
    t.Set("accept_by_name", s.AcceptPartyByName);
    t.Set("reject_invite", s.RejectPartyInvite);
    t.Values("party_names", s.PartyNames, kNames);
}

static void Logistics(TableWriter t, const AutoSettings& all) {
    const PCAutoSupportSettings& s = all.Support;
    t.Set("back_to_town", s.BackToTown);
    t.Set("back_to_town_seconds", s.BackToTownSeconds);
    t.Set("sell_item", s.SellItem);
    t.Set("move_item", s.MoveItem || all.RU.Loot.SortStorage);
    t.Set("repair_equipment", all.Recovery.RepairEquipment);
    t.Set("buy_hp", s.BuyHP);
    t.Set("buy_hp_count", s.BuyHPCount);
    t.Set("buy_hp_goods_id", s.BuyHPGoodsId);
    t.Set("buy_hp_name", s.BuyHPName);
    t.Set("buy_hp_normalized_name", NormalizeMatchName(s.BuyHPName));
    t.Set("buy_mp", s.BuyMP);
    t.Set("buy_mp_count", s.BuyMPCount);
    t.Set("buy_mp_goods_id", s.BuyMPGoodsId);
    t.Set("buy_mp_name", s.BuyMPName);
    t.Set("buy_mp_normalized_name", NormalizeMatchName(s.BuyMPName));
    t.Set("buy_antidote", s.BuyAntidote);
    t.Set("buy_antidote_count", s.BuyAntidoteCount);
    t.Set("buy_portal", s.BuyPortal);
    t.Set("buy_portal_count", s.BuyPortalCount);
    t.Set("use_travel_talisman", s.UseTravelTalisman);
    t.Set("withdraw_money", s.WithdrawMoney);
    t.Set("keep_money", s.KeepMoney);
    t.Set("keep_amount", MoneyOfTenThousands(s.KeepMoneyValue));
    t.Set("withdraw_amount", MoneyOfTenThousands(s.WithdrawMoneyValue));
    t.Set("logistic_train", s.LogisticTrain);
    t.Set("return_old_place", s.ReturnOldPlace);
    t.Set("go_driver", s.GoDriver);
    t.Set("go_map", s.GoMap);
    t.Set("da_tau_task", s.DaTauTask);
    t.Set("selected_map", s.SelectedMap);
    t.Set("driver_index", s.DriverIndex);
    t.Set("map_index", s.MapIndex);
}

static void NpcClicks(TableWriter t, const AutoSettings& all) {
    const RUAutoNpcSettings& s = all.RU.Npc;
    t.Set("enabled", s.Enable);
    t.Set("name", s.NpcName);
    t.Set("click_repeat", s.ClickRepeat);
    t.Set("click_speed_ms", s.ClickSpeedMs);
    t.Set("click_menu", s.ClickMenu);
    t.Set("menu_count", s.MenuCount);
    t.Values("menu_path", s.Menus, std::max(s.MenuCount, 0));
    t.Set("use_item", s.UseNpcItem);
    t.Set("submit_item", s.SubmitNpcItem);
    t.Set("buy_item", s.BuyNpcItem);
    t.Set("item_name", s.NpcItemName);
    t.Set("normalized_item_name", NormalizeMatchName(s.NpcItemName));
    t.Set("buy_count", s.BuyCount);
}

static void Presentation(TableWriter t, const AutoSettings& all) {
    t.Set("hide_npc", all.Other.HideNpc);
    t.Set("hide_player", all.Other.HidePlayer);
    t.Set("hide_animation", all.Other.HideAnimation);
}

void PushConfig(lua_State* L, const AutoSettings& settings) {
    static constexpr std::pair<const char*, decltype(&Recovery)> kBlocks[] = {
        {"recovery", Recovery}, {"combat", Combat},       {"loot", Loot},     {"movement", Movement},
        {"support", Support},   {"logistics", Logistics}, {"npc", NpcClicks}, {"presentation", Presentation}};
    lua_newtable(L);
    TableWriter root(L);
    root.Set("schema_version", kSchemaVersion);
    root.Table("capabilities", [&](TableWriter) { Capabilities(L); });
    for (const auto& block : kBlocks) root.Table(block.first, [&](TableWriter t) { block.second(t, settings); });
}
