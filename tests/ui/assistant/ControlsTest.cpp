// What the controls do to the settings.

#include "base/text/Literals.h"
#include "core/item/KBuySell.h"
#include "core/player/KPlayer.h"
#include "tests/assistant/ScriptPack.h"
#include "tests/ui/assistant/AutoWindowTest.h"
#include "ui/assistant/MedicineGoods.h"
#include "ui/assistant/SkillSlots.h"

using namespace engine;

// --- Switches --------------------------------------------------------------------------------------------------------

TEST_F(AutoWindowTest, SwitchesBringOrExcludeOthers) {
    // A row starts from fresh settings and taps its keys in order, each tap asking for the
    // opposite of the present state. A key tapped twice and still expected on, such as
    // combat.target.nearest, cannot be switched off by tapping it. npc.use_item can, but the
    // npc.enabled it brought along stays.
    const struct {
        Lines tapped, on, off;
    } rows[] = {
        {{"movement.around_point", "movement.route.enabled"}, {"movement.train.enabled"}, {"combat.around_point"}},
        {{"movement.route.enabled", "combat.around_point"}, {"movement.around_point"}, {"movement.train.enabled"}},
        {{"combat.auto_revive"}, {"recovery.return_when_dead.enabled"}, {"combat.stop_when_dead"}},
        {{"combat.auto_revive", "combat.lie_still_when_dead"}, {}, {"combat.auto_revive"}},
        {{"combat.target.nearest", "combat.target.nearest"}, {"combat.target.nearest"}, {"combat.target.low_hp"}},
        {{"combat.kill_players"}, {"combat.avoid_players"}, {}},
        {{"recovery.chat.city", "recovery.chat.city"}, {"recovery.chat.city"}, {"recovery.chat.near"}},
        {{"party.reject_invite", "party.accept_by_name"},
         {"party.enabled", "party.accept_by_name"},
         {"party.reject_invite", "party.accept_all"}},
        {{"party.accept_all", "party.reject_invite"}, {"party.reject_invite"}, {"party.accept_all"}},
        {{"npc.use_item", "npc.use_item"}, {"npc.enabled"}, {"npc.use_item"}},
    };
    for (const auto& [tapped, on, off] : rows) {
        settings = {};
        for (const std::string& key : tapped) {
            const int id = ZqRuAutoToggleIdForKey(key);
            setRuAutoToggleState(id, !ruAutoToggleState(id));
        }
        for (const std::string& key : on) EXPECT_TRUE(ruAutoToggleState(ZqRuAutoToggleIdForKey(key))) << key;
        for (const std::string& key : off) EXPECT_FALSE(ruAutoToggleState(ZqRuAutoToggleIdForKey(key))) << key;
    }
    // Switching loot on brings back type 1, whatever type was stored before.
    settings.Pick.PickAllType = 3;
    for (const char* const key : {"loot.enabled", "logistics.withdraw.enabled"})
        setRuAutoToggleState(ZqRuAutoToggleIdForKey(key), true);
    EXPECT_EQ(settings.Pick.PickAllType, 1);
    EXPECT_TRUE(settings.Support.MoveItem);
}

TEST_F(AutoWindowTest, ASwitchEnablesOthersAndIsNotSavedAtOnce) {
    Open(TestLayout().Add("Toggle", "npc.enabled").Add("Toggle", "loot.in_town", "EnabledWhen=npc.enabled"));
    // A point 100 to the right of the switch's centre, on its caption: a tap there counts as a tap
    // on the switch. While npc.enabled is off the same tap does nothing.
    const Vec2 caption = stage.find("loot.in_town")->worldBounds().center() + Vec2{100, 0};
    const std::string before = Stored();
    Tap(caption);
    EXPECT_FALSE(settings.RU.Loot.PickInTown);
    hand.Switch("npc.enabled");
    Tap(caption);
    EXPECT_TRUE(settings.RU.Loot.PickInTown);
    EXPECT_EQ(Stored(), before);
}

TEST_F(AutoWindowTest, SwitchesAreStoredWhenTheWindowGoesWithoutAWordToARunningScript) {
    // The script counts the calls of Auto_OnConfig and reports the count as its progress text. One
    // more call on closing the window would turn "2 times" into "3 times".
    folder.OpenPacks(
        {ActingScript("told = 0 function Auto_OnConfig() told = told + 1 end "
                      "function Auto_OnTick() return nil, told .. ' times' end")});
    core.StartAuto();
    KuiAutoPlayVN* const window =
        Open(TestLayout().Add("Toggle", "loot.in_town").Add("Number", "logistics.buy_hp_count"));
    hand.Switch("loot.in_town");
    // Typed after the switch on purpose. The other way round, the switch would have taken the
    // number over and 55 would be stored.
    hand.Type("logistics.buy_hp_count", "55");
    window->buttonCallBackFunc();
    EXPECT_TRUE(IsStored("PickInTown=1"));
    EXPECT_FALSE(IsStored("BuyHPCount=55")) << "nothing has taken it over";
    core.Update(1);
    EXPECT_EQ(core.GetProgressText(), "2 times");
}

// --- Typing ----------------------------------------------------------------------------------------------------------

TEST_F(AutoWindowTest, TypedNumbersComeIntoTheirRange) {
    // The expected values show a range of 10 to 90 for Number and 1 to 100 for TextInput.
    // 4294967346 is 2^32 + 50: cut to 32 bits it would pass as 50, so 90 proves that the full
    // value is compared. An empty Number box changes nothing and leaves the default of 80.
    const struct {
        const char *type, *typed;
        int stored;
    } rows[] = {{"Number", "150", 90},     {"Number", "-5", 10},  {"Number", "4294967346", 90}, {"Number", "", 80},
                {"TextInput", "150", 100}, {"TextInput", "x", 1}, {"TextInput", " 42", 42}};
    for (const auto& [type, typed, stored] : rows) {
        settings = {};
        KuiAutoPlayVN* const window = Open(TestLayout().Add(type, "recovery.life.percent"));
        hand.Type("recovery.life.percent", typed);
        // The result tells whether a setting changed, which is the case unless the default of 80
        // is still there.
        EXPECT_EQ(window->ruSyncInputsToCore(), stored != 80) << typed;
        EXPECT_EQ(settings.Recovery.LifePercent, stored) << typed;
    }
    // The same binding and the same typed number, but under the section name "grace" the box
    // changes no setting.
    for (const std::string section : {"grace", "Control.Combat.NoDamageGrace"}) {
        KuiAutoPlayVN* const window = Open(TestLayout().Add("Number", section, "Binding=combat.no_damage_grace"));
        hand.Type(section, "30");
        EXPECT_EQ(window->ruSyncInputsToCore(), section != "grace");
    }
}

TEST_F(AutoWindowTest, AnyControlFirstTakesOverWhatWasTypedButForNamesToAdd) {
    TestLayout layout;
    layout.Add("Number", "loot.pick_price").Add("TextInput", "loot.skip_name_input").Add("Toggle", "npc.enabled");
    layout.Add("TextInput", "movement.follow_name").Add("Action", "movement.select_name");
    Open(layout.Add("Action", "route.clear")
             .Add("Action", "ui.toggle_support")
             .Add("List", "party.names", "Row=10 H=150"));
    Meet(ServerSays::OtherPlayer(6, "Bo"));
    hand.Type("loot.skip_name_input", "Mũ");
    int price = 20;
    // Types a price not used before, acts, and then looks at both the setting and the box. As the
    // price grows by one each time, a value left from the previous step cannot pass. The name box
    // has to keep its text throughout, since it waits for its own add button.
    const auto expectKeptBy = [&](const std::string& control, const std::function<void()>& act) {
        hand.Type("loot.pick_price", std::to_string(++price));
        act();
        EXPECT_EQ(settings.Pick.PriceValue, price) << control;
        EXPECT_EQ(stage.textOf("loot.pick_price"), std::to_string(price)) << control;
        EXPECT_EQ(stage.textOf("loot.skip_name_input"), "Mũ") << control;
    };
    for (const std::string control : {"npc.enabled", "route.clear", "ui.toggle_support", "Page0"})
        expectKeptBy(control, [&] { hand.Press(control); });
    // Written straight into the settings, so the page is opened again to make the list show the
    // names.
    settings.RU.Support.PartyNames = {"Ann", "Cid"};
    hand.Press("Page0");
    expectKeptBy("a row", [&] { hand.TapRow(stage.find("party.names"), "1. Ann"); });

    // The typed name is taken over first and the picked one second; in the reverse order
    // "Somebody" would replace "Bo".
    hand.Type("movement.follow_name", "Somebody");
    expectKeptBy("a picker", [&] { hand.Choose("movement.select_name", "Bo"); });
    EXPECT_EQ(stage.textOf("movement.follow_name"), "Bo");
    // Restoring needs a second, confirming press. Afterwards the box shows the price of a fresh
    // AutoSettings and not the typed one.
    hand.Press("ui.restore");
    hand.Press("reset-confirm");
    EXPECT_EQ(stage.textOf("loot.pick_price"), std::to_string(AutoSettings().Pick.PriceValue));
}

TEST_F(AutoWindowTest, AMenuPathIsItsNumbers) {
    Open(TestLayout().Add("TextInput", "npc.menu_path"));
    // Commas and blanks both separate numbers. 300 is lowered to 255, the ninth and tenth numbers
    // are dropped, and a text without digits gives an empty path.
    const std::pair<const char*, const char*> rows[] = {
        {"3, 12 ,300", "3,12,255"}, {"1 2 3 4 5 6 7 8 9 10", "1,2,3,4,5,6,7,8"}, {"abc", ""}};
    settings.RU.Npc.ClickMenu = true;
    for (const auto& [typed, shown] : rows) {
        hand.Type("npc.menu_path", typed);
        // Opening a tab takes the typed text over and shows it in its cleaned form.
        hand.Press("Page0");
        EXPECT_EQ(stage.find("npc.menu_path")->shownText(), shown);
        EXPECT_TRUE(settings.RU.Npc.ClickMenu) << "its switch comes first";
    }
}

TEST_F(AutoWindowTest, ANameKeepsItsBytesUntilItIsChanged) {
    std::string& name = settings.RU.Support.FollowName;
    // The byte D9 is shown as a blank, so the box differs from the stored name from the start.
    // Taking the box over unchanged must not write that blank back, or the name would no longer
    // match the player's bytes.
    name = Tcvn3("Vân") + "\xD9Phong";
    KuiAutoPlayVN* const window = Open(TestLayout().Add("TextInput", "movement.follow_name"));
    EXPECT_EQ(stage.textOf("movement.follow_name"), "Vân Phong");
    EXPECT_FALSE(window->ruSyncInputsToCore());

    // The letter after the thirty a's does not fit, and no part of it is left at the end of the
    // name.
    hand.Type("movement.follow_name", std::string(30, 'a') + "ộ");
    window->ruSyncInputsToCore();
    EXPECT_EQ(name, std::string(30, 'a'));
}

TEST_F(AutoWindowTest, ANumberIsKeptUntilItIsChangedThoughItsBoxCutsIt) {
    int& count = settings.Support.BuyHPCount;
    // Four digits in a box for three: it shows 300 while 3000 stays stored. What counts is whether
    // the player changed the text, so neither the cut number nor an emptied box is taken over; 42
    // is.
    count = 3000;
    KuiAutoPlayVN* const window =
        Open(TestLayout().Add("Number", "logistics.buy_hp_count", "MaxLength=3 Min=0 Max=999"));
    EXPECT_EQ(stage.textOf("logistics.buy_hp_count"), "300");
    EXPECT_FALSE(window->ruSyncInputsToCore());
    hand.Type("logistics.buy_hp_count", "");
    EXPECT_FALSE(window->ruSyncInputsToCore());
    hand.Type("logistics.buy_hp_count", "42");
    window->ruSyncInputsToCore();
    EXPECT_EQ(count, 42);
}

// --- Lists -----------------------------------------------------------------------------------------------------------

TEST_F(AutoWindowTest, TheRouteIsMadeOfTheOwnPlaces) {
    TestLayout layout;
    for (const char* const action : {"route.add_point", "route.up", "route.down", "route.delete", "route.clear"})
        layout.Add("Action", action);
    Open(
        layout.Add("List", "movement.route", "Row=9 H=150").Add("Select", "summary", "Provider=movement.route Row=10"));
    // A list without entries still has one row, which says so.
    EXPECT_EQ(Rows("movement.route"), Lines{"empty"});
    auto& route = settings.RU.Train.Route;
    const auto xs = [&] {
        std::vector<int> all;
        for (const auto& point : route) all.push_back(point.X);
        return all;
    };

    route = {{1, 1, 1}, {2, 2, 1}};
    settings.Fight.FightVicinity = true;
    // Adding a point stores the character's own position at the end of the route. It also switches
    // the route on, switches fighting around one point off and writes the settings at once.
    hand.Press("route.add_point");
    EXPECT_EQ(route.back(), (RUAutoRoutePoint{5376, 10752, 1}));
    EXPECT_TRUE(settings.RU.Train.Enable && !settings.Fight.FightVicinity && IsStored("RouteCount=3"));
    EXPECT_TRUE(stage.textOf("summary:value").starts_with("3 điểm - 5376, 10752 - "));

    // The new point is the selected one. From 1, 2, 5376 the first press does nothing, as it is
    // already last; two presses up give 5376, 1, 2, and the third does nothing at the top.
    for (const char* const action : {"route.down", "route.up", "route.up", "route.up"}) hand.Press(action);
    EXPECT_EQ(xs(), (std::vector{5376, 1, 2}));
    // Tapping a row moves the selection, so the delete button removes the point with X = 1 and not
    // the one moved before.
    hand.TapRow(stage.find("movement.route"), "2. 1, 1");
    hand.Press("route.delete");
    EXPECT_EQ(xs(), (std::vector{5376, 2}));

    // The route holds 20 points: of two presses the first fills it and the second adds nothing.
    route.resize(19);
    for (int more = 0; more < 2; more++) hand.Press("route.add_point");
    EXPECT_EQ(route.size(), 20u);
    const auto* const list = static_cast<ListView*>(stage.find("movement.route"));
    // Row 19 is the twentieth. It lies within the visible part of the list, so the list has
    // scrolled to the added point.
    EXPECT_TRUE(list->hit(list->row(19)->worldBounds().center()));
    hand.Press("route.clear");
    // Moving a point in an empty route has to be harmless, as the button can still be pressed.
    hand.Press("route.up");
    EXPECT_TRUE(IsStored("RouteCount=0"));
}

TEST_F(AutoWindowTest, LootNamesAreAddedOnceAndSixteenAtMost) {
    TestLayout layout;
    layout.Add("TextInput", "loot.skip_name_input")
        .Add("Action", "loot.add_skip_name")
        .Add("Action", "loot.clear_skip_names");
    Open(layout.Add("Select", "loot.skip_names"));
    const auto add = [&](std::string_view name) {
        hand.Type("loot.skip_name_input", name);
        hand.Press("loot.add_skip_name");
    };
    // The empty name and the second "Mũ" are ignored, so two names remain. The field shows their
    // number and the first of them.
    for (const char* const name : {"Mũ", "", "Mũ", "Áo"}) add(name);
    RUAutoLootSettings& loot = settings.RU.Loot;
    EXPECT_EQ(loot.SkipNames, (Lines{"Mũ", "Áo"}));
    EXPECT_EQ(stage.textOf("loot.skip_names:value"), "2:Mũ");
    EXPECT_TRUE(loot.SkipByName && IsStored("=Áo"));

    // Fills the list to its limit. An accepted name empties the box, while a refused one stays
    // there, so the player need not type it again.
    loot.SkipNames.resize(16, "x");
    EXPECT_EQ(stage.textOf("loot.skip_name_input"), "");
    add("more");
    EXPECT_EQ(loot.SkipNames.size(), 16u);
    EXPECT_EQ(stage.textOf("loot.skip_name_input"), "more");
    // Clearing the names also switches skipping by name off, just as adding the first had switched
    // it on.
    hand.Press("loot.clear_skip_names");
    EXPECT_EQ(stage.textOf("loot.skip_names:value"), "empty");
    EXPECT_FALSE(loot.SkipByName);
}

TEST_F(AutoWindowTest, PartyNamesArePickedAsTheGameHasThemOrTyped) {
    TestLayout layout;
    for (const char* const action : {"party.type_name", "party.add_name", "party.delete_name", "party.clear_names"})
        layout.Add("Action", action);
    Open(layout.Add("TextInput", "party.name_input").Add("List", "party.names", "Row=9 H=150"));
    // With nobody around, the picker opens with a single row that says so. The second press on the
    // same button closes it.
    hand.Press("party.select_name");
    EXPECT_EQ(Rows(AutoTag::Picker), Lines{"Không có nhân vật gần đây"});
    hand.Press("party.select_name");
    EXPECT_FALSE(stage.find(AutoTag::Picker));

    // The name as the game sends it, with the byte D9 where the picker shows a blank. Two
    // characters bear it, yet it is offered once. The list of names must keep these bytes, which
    // the comparison with wire checks further down.
    const std::string wire = "Kim\xD9" + Tcvn3("Hải");
    Meet(ServerSays::OtherPlayer(2, wire, 5600));
    Meet(ServerSays::OtherPlayer(3, "Bo", 5500));
    Meet(ServerSays::OtherPlayer(4, wire, 5400));
    Meet();
    hand.Press("party.select_name");
    EXPECT_EQ(Rows(AutoTag::Picker), (Lines{"Kim Hải", "Bo"}));
    hand.TapRow(stage.find(AutoTag::Picker), "Kim Hải");
    hand.Press("party.add_name");

    RUAutoSupportSettings& party = settings.RU.Support;
    // Refusing invitations contradicts accepting them by name, so adding a name has to switch this
    // off.
    party.RejectPartyInvite = true;
    hand.Press("party.type_name");
    stage.type("Lê");
    hand.Press("party.add_name");
    EXPECT_FALSE(party.RejectPartyInvite);
    EXPECT_EQ(party.PartyNames, (Lines{wire, "Lê"}));
    EXPECT_EQ(Rows("party.names"), (Lines{"1. Kim Hải", "2. Lê"}));

    // Removes "Lê", the name added last, without a tap on a row.
    hand.Press("party.delete_name");
    EXPECT_TRUE(party.AutoParty && party.AcceptPartyByName);
    EXPECT_EQ(party.PartyNames, Lines{wire});
    // The first press deletes the one name left; the second clears a list that is already empty.
    // Accepting by name stays on both times, so losing the last name does not open the party to
    // everybody.
    for (const char* const action : {"party.delete_name", "party.clear_names"}) {
        hand.Press(action);
        EXPECT_TRUE(party.PartyNames.empty() && party.AcceptPartyByName) << "an empty list admits nobody";
    }
}

TEST_F(AutoWindowTest, PickersStoreTheirChoiceAndStayInView) {
    TestLayout layout;
    layout.Add("Select", "npc.name", "Action=npc.select_name").Add("Action", "movement.select_name");
    Open(layout.Add("Select", "Control.Loot.PickType",
                    "Provider=loot.pick_type Action=loot.select_pick_type Row=11 ColumnX=550"));
    Meet({.id = 5, .row = 1, .kind = 3, .name = "Elder"});
    Meet(ServerSays::OtherPlayer(6, "Bo"));
    Meet();

    // A choice is written to the file at once, unlike a switch or a typed text.
    hand.Choose("npc.name", "Elder");
    hand.Choose("movement.select_name", "Bo");
    EXPECT_TRUE(IsStored("NpcName=Elder") && IsStored("FollowName=Bo"));
    // The picker also has a row that takes the choice back; tapping it leaves the field empty.
    hand.Press("npc.name");
    EXPECT_EQ(Rows(AutoTag::Picker), (Lines{"Elder", "Bỏ chọn NPC"}));
    hand.TapRow(stage.find(AutoTag::Picker), "Bỏ");
    EXPECT_EQ(stage.textOf("npc.name:value"), "empty");

    // The field sits low and far to the right. A list hanging below it would leave the window, so
    // it is moved to the right edge and opened upwards.
    hand.Press("Control.Loot.PickType");
    const Rect list = stage.find(AutoTag::Picker)->bounds();
    EXPECT_NEAR(list.right(), AutoViewport().right(), 0.01);
    EXPECT_NEAR(list.bottom(), 150, 0.01);  // on top of the field
    // Choosing a type also switches picking everything on, and the type is stored at once.
    hand.TapRow(stage.find(AutoTag::Picker), "c");
    EXPECT_TRUE(settings.Pick.PickAll && IsStored("PickAllType=2"));
}

// --- Skills ----------------------------------------------------------------------------------------------------------

TEST_F(AutoWindowTest, EachSlotOffersTheSkillsThatSuitIt) {
    const auto offered = [](const char* slot) {
        std::vector<int> ids;
        for (const AutoSkillOption& option : ruAutoCollectSkillOptions(ZqRuAutoSkillSlotForName(slot)))
            ids.push_back(option.id);
        return ids;
    };
    // Entry 0 chooses nothing. Skill 40 is left out although it was learned, because it asks for
    // level 50.
    std::vector attacks{0, 53};
    for (int skill = kFirstAttack; skill < kFirstAttack + kAttacks; skill++) attacks.push_back(skill);
    EXPECT_EQ(offered("boss"), attacks);
    EXPECT_EQ(offered("aura2"), (std::vector{0, SkillTables::kAura}));
    EXPECT_EQ(offered("buff3"), (std::vector{0, SkillTables::kBlessing}));

    constexpr int kSwordsBasicAttack = 1;  // the hands are empty
    // Neither skill is on offer, but the slot still has to say something: the attack for a later
    // level reads as no choice, the basic attack of another weapon as the plain attack.
    for (const auto& [skill, text] :
         {std::pair{kAttackForLater, "Không lựa chọn"}, {kSwordsBasicAttack, "Đánh thường"}}) {
        settings.Fight.RightHandSkill0 = skill;
        EXPECT_EQ(ruAutoGetSkillSlotDisplayText(kAttackSlot), text);
    }
}

TEST_F(AutoWindowTest, TheSkillListShowsTheChosenOneAndBuffsFollowTheirSkills) {
    // The entries are 0, 53 and then 20 to 37, so skill 33 is entry 2 + 13 = 15. The list opens
    // scrolled: entries 9 to 15 have rows, the chosen one last, and entry 0 has one wherever the
    // list stands.
    settings.Fight.RightHandSkill0 = kFirstAttack + 13;  // entry 15 of 20
    Open(TestLayout()
             .Add("SkillSelect", "skill.attack", "Slot=attack")
             .Add("SkillSelect", "skill.support1", "Slot=support1"));
    hand.Press("skill.attack");
    for (int entry = 0; entry < 20; entry++)
        EXPECT_EQ(stage.find(AutoTag::FirstSkillRow + entry) != nullptr, entry == 0 || (entry >= 9 && entry <= 15))
            << entry;
    // Closes the list again, because ChooseSkill presses the slot itself and would otherwise close
    // it instead of opening it.
    hand.Press("skill.attack");
    hand.ChooseSkill("attack", 30);
    EXPECT_EQ(stage.textOf("skill.attack:value"), "Blow30  Lv1");

    const RUAutoSupportSettings& support = settings.RU.Support;
    // A support skill is kept in two places, the list of buffs and the older slot, and choosing
    // one switches buffing on. Choosing entry 0 empties the slot and switches buffing off.
    hand.ChooseSkill("support1", SkillTables::kBlessing);
    EXPECT_TRUE(support.AutoBuff && support.BuffSkills[0] == SkillTables::kBlessing &&
                settings.Fight.SupportSkill0 == SkillTables::kBlessing);
    hand.ChooseSkill("support1", 0);
    EXPECT_FALSE(support.AutoBuff || support.SelfCastBuff || settings.Fight.SupportSkill0);
}

// --- Medicine --------------------------------------------------------------------------------------------------------

TEST_F(AutoWindowTest, AMedicineIsChosenFromTheShopsAndFoundAgainByItsName) {
    KuiAutoPlayVN* const window =
        Open(TestLayout().Add("MedicineSelect", "medicine.hp").Add("MedicineSelect", "medicine.mana", "Row=11"));
    const std::string potion = BuySell.GetItemidx(1)->m_Name;
    hand.Press("medicine.mana");
    // The shops have nothing for mana, so the row for no medicine is the only one.
    EXPECT_EQ(Rows(AutoTag::ManaMedicines), Lines{"none"});
    hand.Choose("medicine.hp", potion);
    EXPECT_EQ(stage.textOf("medicine.hp:value"), potion);
    // Goods numbers are one higher than the shop table's index: the potion at index 1 has number
    // 2.
    EXPECT_EQ(settings.Support.BuyHPGoodsId, 2);

    // A number that no longer fits, as after a change of the shop's table. The stored name leads
    // back to number 2, and the call reports that a setting changed.
    settings.Support.BuyHPGoodsId = 9;
    EXPECT_TRUE(window->ruSyncInputsToCore());
    EXPECT_EQ(settings.Support.BuyHPGoodsId, 2);
    hand.Choose("medicine.hp", "none");
    EXPECT_EQ(settings.Support.BuyHPName, "");
}

TEST_F(AutoWindowTest, WhileAShopIsOpenOnlyItsMedicinesAreOffered) {
    // The shop's number alone does not narrow the choice: the empty entry and the potion are both
    // offered. Once the shop's window is open as well, the empty entry remains.
    ClientPlayer().m_BuyInfo.currentShop = 1;  // which sells none
    EXPECT_EQ(ZqRuAutoCollectMedicineGoods(AutoItemKind::Life).size(), 2u);
    g_GameWorld->windows().Open(WorldWindowTag::NpcShop, [](OnClose) { return Node::create(); });
    EXPECT_EQ(ZqRuAutoCollectMedicineGoods(AutoItemKind::Life).size(), 1u);
}

TEST(AutoMedicine, TheStoredChoiceIsFoundByNumberAndName) {
    // Two goods share a name, so the name alone cannot decide between 4 and 7 and the number does.
    // If the two disagree, as in 7 with "Sâm", the name wins and gives row 3. Number 9 with
    // "Thuốc" fits neither of the two namesakes, so the result is row 0, no medicine, rather than
    // a guess. The name is accepted with or without its accents, and an empty one leaves the
    // number to decide.
    const ZqRuAutoMedicineEntry goods[] = {{}, {4, "Thuốc", "thuoc"}, {7, "Thuốc", "thuoc"}, {9, "Sâm", "sam"}};
    const struct {
        int id;
        const char* name;
        int row;
    } rows[] = {{7, "thuoc", 2}, {7, "", 2}, {7, "Sâm", 3}, {9, "Thuốc", 0}, {0, "", 0}};
    for (const auto& [id, name, row] : rows)
        EXPECT_EQ(ZqRuAutoFindMedicineEntry(goods, {.BuyMPGoodsId = id, .BuyMPName = name}, AutoItemKind::Mana), row)
            << id << name;
}

// --- Rules for blue loot ---------------------------------------------------------------------------------------------

TEST_F(AutoWindowTest, RulesAreAddedChangedAndDeleted) {
    auto& rules = settings.RU.Loot.BlueLootRules;
    // Attribute 7 is not in the table of attributes. Such a rule stays in the list under a general
    // caption, shortened to fit, so that it can be seen and deleted.
    rules = {{7, -1, 3}};
    Open(TestLayout().Add("BlueAttributeEditor", "rules", "Row=11 W=980 ColumnX=-200"));
    // The search ignores case, accents and surplus blanks, so this finds "Nội lực".
    hand.Type("rule-search", " NOI  luc");
    EXPECT_EQ(Rows("rule-suggestions"), Lines{"Nội lực"});
    hand.AddRule("Sinh lực", "greater", -20);
    hand.Press("rules-enabled");
    EXPECT_EQ(Rows("rule-list"), (Lines{"Thuộc tính không còn khả ... < 3", "Sinh lực > -20"}));
    EXPECT_TRUE(settings.RU.Loot.BlueLootEnabled && IsStored("Value=-20"));

    hand.TapRow(stage.find("rule-list"), "Thuộc");
    hand.Press("rule-delete");
    // After a deletion no rule is selected, so there is nothing the edit button could change.
    EXPECT_FALSE(static_cast<Widget*>(stage.find("rule-edit"))->isEnabled());
    // Selecting a rule loads it into the form, so changing the comparison alone is enough. Editing
    // replaces the rule where it stands: attribute 85 and the value -20 stay, and the comparison
    // becomes 0, for equal.
    hand.TapRow(stage.find("rule-list"), "Sinh");
    hand.Press("rule-equal");
    hand.Press("rule-edit");
    EXPECT_EQ(rules, (std::vector<RUAutoBlueLootRule>{{85, 0, -20}}));
}

TEST_F(AutoWindowTest, ARuleThatCannotBeIsRefusedWithItsReason) {
    Open(TestLayout().Add("BlueAttributeEditor", "rules", "Row=11 W=980 ColumnX=-200"));
    const auto refusal = [&] {
        hand.Press("rule-add");
        return stage.textOf("rule-message");
    };
    // Typing the full name is not a choice yet; the attribute counts once its suggestion is
    // tapped.
    hand.Type("rule-search", "Sinh lực");
    EXPECT_EQ(refusal(), "Chọn thuộc tính trong danh sách");
    hand.TapRow(stage.find("rule-suggestions"), "Sinh");
    // 2147483648 is one more than an int can hold. It is refused like a text without digits, not
    // lowered to the largest value.
    for (const char* const value : {"", "-", "2147483648"}) {
        hand.Type("rule-value", value);
        EXPECT_EQ(refusal(), "Giá trị phải là số nguyên") << value;
    }
    EXPECT_TRUE(settings.RU.Loot.BlueLootRules.empty());
    // The value box still holds the refused number, so the message also shows that a full list of
    // 20 rules is noticed before the value is looked at.
    settings.RU.Loot.BlueLootRules.resize(20, {85});
    EXPECT_EQ(refusal(), "Danh sách điều kiện đã đầy");
}
