#include "assistant/script/HostFunctions.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "tests/assistant/script/ScriptRig.h"

using Exchange = ScriptRig;

// --- To the script ---------------------------------------------------------------------------------------------------

TEST_F(Exchange, TheSnapshotBecomesATable) {
    rig.EnterWorld();
    snapshot.enemies = snapshot.threats = {{.token = 0xFFFFFFFF, .life = -1}};
    snapshot.items = {{.genre = 6, .detail = 1, .particular = 71, .place = 13, .name = "Đan"}, {.place = 4}};
    snapshot.ui = {.dialog_option_count = 40, .shop_open = true, .shop_kind = AutoSnapshotUi::kDynamicShop};
    snapshot.dialog_options = {{0, "Mua"}};
    snapshot.follow_target.x = 5;
    snapshot.events = {{.type = AutoEventType::ActionResult, .value4 = 3}};
    const std::pair<const char*, const char*> rows[] = {
        {"s.snapshot_seq, s.world.ready, s.world.in_city, s == _ZQ_AUTO_SNAPSHOT", "7 1 nil 1"},
        {"s.enemy_count, s.enemies[1].token, s.enemies[1].life, s.threats[1].token, s.enemies[2]",
         "1 4294967295 -1 nil nil"},
        {"s.inventory.item_count, s.inventory.items[1].experience_item, s.inventory.items[1].usable_place, "
         "s.inventory.items[1].name",
         "2 1 1 Đan"},
        {"s.inventory.items[2].experience_item, s.inventory.items[2].usable_place", "nil nil"},
        {"s.ui.shop_kind, s.ui.dialog_option_count, s.ui.dialog_options[1].text", "2 1 Mua"},
        {"s.support.follow_target.x, s.events[1].type, s.events[1].value4, s.self.input_ready", "5 14 3 1"},
    };
    for (const auto& [expressions, values] : rows) EXPECT_EQ(Evaluate(expressions), values);
    OwnNpc()->m_bReady = false;
    EXPECT_EQ(Evaluate("s.self.input_ready"), "0");
}

TEST_F(Exchange, ItsTablesAreUsedAgain) {
    snapshot.items.resize(3);
    for (int life = 1; life <= 5; life++) snapshot.enemies.push_back({.life = life});
    ASSERT_TRUE(Begin(R"(
        seen = {}
        function CountNew(t)
            local count = seen[t] and 0 or 1
            seen[t] = 1
            for key, value in t do if type(value) == "table" then count = count + CountNew(value) end end
            return count
        end
        function Auto_OnTick(s) return nil, CountNew(s) .. " " .. type(s.enemies[3]) .. " " .. s.enemies[4].life end)"));
    EXPECT_EQ(Answer(), "30 table 4");
    EXPECT_EQ(Answer(), "0 table 4");
    snapshot.enemies.resize(2);
    EXPECT_EQ(Answer(), "0 nil 4");
}

TEST_F(Exchange, ASpoiledTableIsWholeAtTheNextTick) {
    snapshot.enemies = {{.life = 8}};
    for (const std::string spoil : {"_ZQ_AUTO_SNAPSHOT = 5", "s.self = 'x' s.enemies[1] = nil",
                                    "s.enemies = sort s.self.x = {}", "s.enemies[1].life = 0 s.self.riding = 1"}) {
        ASSERT_TRUE(
            Begin("function Auto_OnTick(s) local seen = s.self.x .. s.enemies[1].life .. tostring(s.self.riding) " +
                  spoil + " return nil, seen end") &&
            Tick());
        EXPECT_EQ(Answer(), "53768nil") << spoil;
    }
}

TEST_F(Exchange, TheSettingsBecomeATable) {
    settings.Pick.PickJewelry = false;
    EXPECT_EQ(Evaluate("config.combat.enabled, config.loot.enabled, config.movement.route[1], config.capabilities[23], "
                       "config.capabilities[28]"),
              "nil nil nil nil 1");

    settings.Fight = {.FightMode = 1, .AuraSkill1 = 6, .FightRadius = 0};
    settings.RU.Combat.NoDamageGraceSeconds = 500;
    settings.RU.Loot = {
        .BlueLootEnabled = true, .BlueLootRules = {{85, 1, 3}}, .SortStorage = true, .SkipNames = {"a", "b"}};
    settings.RU.Train.Route.assign(25, {10, 20, 3});
    settings.RU.Support.FollowRadius = 0;
    settings.RU.Npc = {.Menus = {4, 5, 6}, .MenuCount = 2};
    settings.Support = {.BuyHPName = Tcvn3(" <color=red>Kim  Sáng"), .WithdrawMoneyValue = 5, .KeepMoneyValue = 250000};
    const std::pair<const char*, const char*> rows[] = {
        {"config.combat.enabled, config.combat.radius, config.combat.vicinity_radius, config.combat.aura_skills[2], "
         "config.combat.no_damage_grace_ms",
         "1 0 1024 6 120000"},
        {"config.loot.enabled, config.loot.attribute_pickup, config.loot.skip_name_filters[2]", "1 1 b"},
        {"getn(config.movement.route), config.movement.route[20].map_id, config.movement.follow_radius", "20 3 100"},
        {"config.logistics.buy_hp_normalized_name, config.logistics.withdraw_amount, config.logistics.keep_amount, "
         "config.logistics.move_item",
         "kim sang 50000 2147483647 1"},
        {"getn(config.npc.menu_path), config.npc.menu_path[2], getn(config.support.buff_skills), "
         "config.recovery.emei_skill_id",
         "2 5 8 93"},
    };
    for (const auto& [expressions, values] : rows) EXPECT_EQ(Evaluate(expressions), values);
}

// --- From the script -------------------------------------------------------------------------------------------------

TEST_F(Exchange, AnIntentIsTakenWholeOrEndsTheScript) {
    ASSERT_TRUE(TickWith(
        "return {type = '16', map_epoch = 4, target_token = 4294967295, x = -5, amount = 3, item_name = 'a'}"));
    EXPECT_EQ(std::tuple(intent.type, intent.snapshot_seq, intent.session_epoch, intent.target_token, intent.x,
                         intent.y, intent.amount, intent.item_name),
              std::tuple(AutoIntentType::BuyGoods, 7, 3, 0xFFFFFFFF, -5, 0, 3, "a"));

    const std::string malformed[] = {"5",
                                     "{}",
                                     "{type = 29}",
                                     "{type = 3.5}",
                                     "{type = -1}",
                                     "{type = 0 / 0}",
                                     "{type = 2, snapshot_seq = 6}",
                                     "{type = 2, session_epoch = 4}",
                                     "{type = 2, map_epoch = 3}",
                                     "{type = 2, target_token = -1}",
                                     "{type = 2, x = 2147483648}",
                                     "{type = 2, y = {}}",
                                     "{type = 2, item_name = 12}",
                                     "{type = 2, item_name = 'a\\0'}",
                                     "{type = 2, item_name = '" + std::string(256, 'a') + "'}"};
    for (const auto& answer : malformed) {
        EXPECT_FALSE(TickWith("return " + answer)) << answer;
        EXPECT_EQ(runtime.Error(), "Auto_OnTick returned an invalid intent");
        EXPECT_EQ(intent.type, AutoIntentType::None);
    }
}

TEST_F(Exchange, TheOtherResultsAreDroppedWhenTheyAreBad) {
    for (const size_t length : {384, 385}) {
        ASSERT_TRUE(TickWith("return nil, '" + std::string(length, 'a') + "'"));
        EXPECT_EQ(runtime.ProgressText().size(), length == 384 ? length : 0);
    }
    const std::string path = ", path = {{x = 1}, {x = 3, y = 4}, {x = 5, y = 6}}";
    const std::pair<std::string, int> points[] = {
        {"y = 8, first = 2, last = 3" + path, 2},    {"y = 8, first = 1, last = 3" + path, 0},
        {"y = 8, first = 2, last = 4" + path, 0},    {"y = 8, first = 2, last = 129" + path, 0},
        {"y = 8, first = 1, last = 1, path = 1", 0}, {"y = 0, first = 2, last = 3" + path, -1}};
    for (const auto& [fields, count] : points) {
        ASSERT_TRUE(TickWith("return nil, nil, nil, {x = 9, " + fields + "}"));
        EXPECT_EQ(runtime.RoutePreview() ? std::ssize(runtime.RoutePreview()->points) : -1, count) << fields;
    }
    for (const int reach : {0, 1025, 1024}) {
        ASSERT_TRUE(
            TickWith("local to = {x = 9, y = 8, reach = " + std::to_string(reach) + "} return nil, nil, nil, to, to"));
        EXPECT_EQ(runtime.SamplingHint(),
                  (reach == 1024 ? KAutoRouteSamplingHint{10001, 4, 1, 9, 8, reach} : KAutoRouteSamplingHint()));
    }
    runtime.SetBackend(AutoBackend::ScriptInShadow);
    ASSERT_TRUE(runtime.Load() && runtime.Start() && Tick());
    EXPECT_FALSE(runtime.RoutePreview() || runtime.SamplingHint().reach);
}

// --- What the script may ask -----------------------------------------------------------------------------------------

TEST_F(Exchange, TheScriptFeelsItsWay) {
    auto& place = rig.Plug<WalledPlace>(g_pPlace);
    rig.EnterWorld();
    place.Block(5376 + 32, 10752);
    constexpr const char* kNothing = "nil nil nil nil";
    const std::pair<const char*, const char*> rows[] = {
        {"AutoGetPosition()", "5376 10752 1"},
        {"AutoProbeMove(5376, 10852, 0)", "1 5376 10848 96"},
        {"AutoProbeMove(5476, 10752, 0)", "1 5400 10752 24"},
        {"AutoProbeMove(5476, 10752, 40)", kNothing},
        {"AutoProbeMove(5376, 10757, 0)", kNothing},
        {"AutoProbeMove(5376, 10852, 600)", kNothing},
        {"AutoProbeMove(5376.5, 10852, 0)", kNothing},
        {"AutoProbeMove(0 / 0, {})", kNothing},
        {"getn(AutoFindMovePath(5376, 19999, 0, 0, 0)), AutoFindMovePath(5376, 10784, 0, 0, 0)[2].y", "24 10784"},
        {"AutoFindMovePath(5376, 10784, 0, 0), AutoFindMovePath(5376, 10784, 0, 0, -1), AutoFindMovePath(5376, 10752, "
         "0, 0, 0)",
         "nil nil nil"},
    };
    for (const auto& [expressions, values] : rows) EXPECT_EQ(Evaluate(expressions), values) << expressions;
    snapshot.self.stable_id++;
    EXPECT_EQ(Evaluate("AutoProbeMove(5376, 10852, 0)"), kNothing);

    const MapPoint start{5376, 10752}, behind{5472, 10752};
    const auto around = FindLocalMovePath(start, behind, {});
    EXPECT_EQ(around.back(), behind);
    for (const MapPoint point : around) EXPECT_FALSE(place.GetObstacleInfo(point.x, point.y));
    EXPECT_TRUE(FindLocalMovePath(start, behind, {start, 40}).empty());
    EXPECT_EQ(FindLocalMovePath(start, behind, {behind, 1}).back(), behind) << "the leash grows to hold the start";
}
