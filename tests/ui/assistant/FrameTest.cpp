// The layout file, and the window around the controls.

#include "core/npc/KNpc.h"
#include "tests/ui/assistant/AutoWindowTest.h"
#include "ui/assistant/AutoSkin.h"

#include <random>

using namespace engine;

// One control of each type in a layout that opens. The tests below spoil single values of it, so a
// refusal can be traced to the one change.
static TestLayout EveryType() {
    TestLayout layout;
    layout.Add("Label", "label")
        .Add("Toggle", "combat.enabled")
        .Add("Number", "loot.pick_level")
        .Add("TextInput", "npc.name");
    layout.Add("Action", "route.clear")
        .Add("List", "movement.route")
        .Add("Select", "loot.pick_type", "Action=loot.cycle_pick_type");
    return layout.Add("SkillSelect", "skill", "Slot=aura1")
        .Add("MedicineSelect", "medicine.hp")
        .Add("BlueAttributeEditor", "rules");
}

TEST_F(AutoWindowTest, AFaultyLayoutOpensNoWindow) {
    ASSERT_TRUE(Open(EveryType()));
    // A control without a box is left out quietly, and the rest of the window still opens.
    EXPECT_FALSE(stage.find("npc.name"));  // allowed, but no box can stand for it
    EXPECT_FALSE(Open(""));
    // Each pair is a section and the key that spoils it. Some are near misses: Route.clear differs
    // from a valid action only in its capital letter, and aura3 from the accepted aura1 only in
    // its number.
    const std::pair<const char*, const char*> faults[] = {
        {"AutoUI", "SchemaVersion=1"},   {"AutoUI", "PageCount=7"},
        {"AutoUI", "PageCount=4"},       {"AutoUI", "Page1=Page0"},
        {"Main", "MainSpr=none.png"},    {"Main", "FontSize=0"},
        {"ui.save_close", "Disabled=1"}, {"MedicineDropdown", "PressedBgG="},
        {"label", "Type=Picture"},       {"label", "EnabledWhen=never"},
        {"combat.enabled", "LabelX=5"},  {"combat.enabled", "Binding=loot.pick_level"},
        {"loot.pick_level", "Max=5"},    {"route.clear", "Action=Route.clear"},
        {"loot.pick_type", "Option3="},  {"movement.route", "Provider=loot.pick_names"},
        {"skill", "Slot=aura3"},         {"medicine.hp", "ValueProvider=npc.name"},
    };
    // EveryType() is built anew for each row, so faults do not add up, and the message names the
    // row that failed.
    for (const auto& [section, fault] : faults)
        EXPECT_FALSE(Open(EveryType().Set(section, fault))) << section << ' ' << fault;
    // A key that is absent is refused just like one with a wrong value.
    EXPECT_FALSE(Open(EveryType().Drop("Status", "Prefix")));
    EXPECT_FALSE(Open(EveryType().Module(1, "Layout=rows")));
}

TEST_F(AutoWindowTest, ADamagedLayoutGivesAWindowThatCanBeTappedOrNone) {
    const std::string good = EveryType().Set("Main", "StyleA=1").Text();
    // The fixed seed, and the use of % instead of a library distribution, give the same damage on
    // each run, so a failure can be repeated.
    std::mt19937 chance(1);
    int opened = 0;
    for (int round = 0; round < 60; round++) {
        std::string text = good;
        for (int change = 0; change < 6; change++) {
            // The search starts at a random place and takes the next equals sign. Behind the last
            // one there is none, and that change is skipped.
            const size_t value = text.find('=', chance() % text.size());
            // The piece goes in front of the old value: Max=999 can become Max=-999. The last
            // piece is the first byte of a two-byte UTF-8 letter without its second.
            if (value != text.npos)
                text.insert(value + 1, std::array{"99999999999", "-", "1e30", "0.000", "nan", "\xC3"}[chance() % 6]);
        }
        // Every tenth round also cuts the text at a random length. A refused layout is a good
        // result here; only a window that opens has to stand the taps.
        if (!Open(round % 10 ? text : text.substr(0, chance() % text.size()))) continue;
        opened++;
        // These controls open further choices when tapped, which makes them build more from the
        // damaged values. Any of them may be absent.
        for (const char* const control : {"skill", "medicine.hp", "loot.pick_type"})
            if (const Node* const node = stage.find(control)) Tap(node->worldBounds().center());
    }
    // Without this the test would also pass if every layout were refused and nothing were ever
    // tapped.
    EXPECT_GT(opened, 0);
}

TEST_F(AutoWindowTest, TheLayoutIsReadAndCheckedOnce) {
    Open(EveryType());
    // Both sources are spoiled after the first window is open, the packaged file and the values
    // already parsed. The open window must still react, and a second one must still be created.
    folder.AddPackaged("ui/ui3/auto.ini", "");
    g_ruAutoUiIni.values->Parse("[AutoUI]\nSchemaVersion=1\n");  // which only a second check would see
    hand.Switch("combat.enabled");
    EXPECT_TRUE(KuiAutoPlayVN::create({}));
}

TEST_F(AutoWindowTest, ThePanelFitsTheScreen) {
    // MaxScale=9 is far more than fits, so the screen decides: (585 - 32) / 800 is about 0.69. A
    // wide MarginX brings it down to 0.5. A negative factor ends at 0.1 and does not turn the
    // panel over.
    const std::pair<const char*, float> rows[] = {{"MaxScale=9", (585 - 32) / 800.f},
                                                  {"MaxScale=9 MarginX=376", 0.5f},
                                                  {"PanelScaleFactor=0.8", 0.4f},
                                                  {"PanelScaleFactor=-1", 0.1f}};
    for (const auto& [keys, scale] : rows)
        EXPECT_FLOAT_EQ(Open(TestLayout().Set("Main", keys))->frame().scaleX(), scale) << keys;
}

TEST_F(AutoWindowTest, TabsAndViewsChooseTheControls) {
    TestLayout layout;
    // The default page is hidden, so the window has to fall back to Page0, and the hidden page
    // gets no tab.
    layout.Set("AutoUI", "DefaultPage=1").Set("Page1", "Visible=0").Add("Number", "loot.pick_level");
    layout.Module(2).Add("Action", "ui.toggle_support");
    layout.Module(2, "SupportView=0 OffsetY=-100").Add("Toggle", "party.enabled");
    layout.Module(2, "SupportView=1 OffsetY=-100").Add("Toggle", "npc.enabled");
    Open(layout);
    EXPECT_TRUE(stage.find("Page0:main"));
    EXPECT_FALSE(stage.find("Page1"));

    hand.Type("loot.pick_level", "12");
    hand.Press("Page2");
    // Nothing but the change of tab came after the typing, so leaving a page must store its inputs
    // before its controls go away.
    EXPECT_EQ(settings.Pick.LevelValue, 12);
    EXPECT_TRUE(stage.find("party.enabled") && !stage.find("npc.enabled"));
    hand.Press("ui.toggle_support");
    EXPECT_TRUE(!stage.find("party.enabled") && stage.find("npc.enabled"));
    // Pressing the tab of the page already shown leads from the support view back to the main
    // view.
    hand.Press("Page2");
    EXPECT_TRUE(stage.find("Page2:main"));
}

TEST_F(AutoWindowTest, APageOfTooManyControlsLeavesTheOldOneAndBindsNothing) {
    TestLayout layout;
    layout.Add("Action", "ui.toggle_support").Add("Number", "loot.pick_level");
    for (int label = 0; label < 255; label++) {
        // A new module starts at labels 0, 64, 128 and 192, all in the support view: 64 + 64 + 64
        // + 63 = 255. It is the view as a whole that has too many controls.
        if (label % 64 == 0) layout.Module(0, "SupportView=1");
        layout.Add("Label", "label" + std::to_string(label));
    }
    KuiAutoPlayVN* const window = Open(layout);
    hand.Press("ui.toggle_support");
    ASSERT_TRUE(stage.find("Page0:main"));
    hand.Type("loot.pick_level", "55");
    // The old page still shows and takes text, but its inputs are no longer bound, so the sync has
    // to report failure and not pass on the 55.
    EXPECT_FALSE(window->ruSyncInputsToCore());
}

TEST_F(AutoWindowTest, AHighPageScrollsAndKeepsItsPlace) {
    TestLayout layout;
    layout.Add("SkillSelect", "skill", "Slot=attack Row=5").Add("Toggle", "combat.enabled", "Row=20");
    Open(layout.Module(1).Add("Toggle", "npc.enabled"));
    const auto heightOf = [&](const char* control) { return stage.find(control)->worldBounds().bottom(); };
    const float atFirst = heightOf("skill");
    // A point of the view with no control under it, so that wheel and drag go to the page itself.
    const Vec2 free = stage.find(AutoTag::View)->toWorld({10, 300});

    hand.Press("skill");
    stage.wheel(free, 1);
    Frames();
    EXPECT_EQ(heightOf("skill"), atFirst);  // not while a list is open
    // Unlike the wheel, a drag scrolls even with the list open, and it closes the list. The
    // hundred frames let the movement run out before the height is read.
    stage.drag(free, free + Vec2{0, 30});
    Frames(100);
    EXPECT_GT(heightOf("skill"), atFirst);
    EXPECT_FALSE(stage.find(AutoTag::SkillList));

    // Row 20 lies below the visible part, so Reach scrolls to it first. Using the switch must not
    // throw the page back to its top.
    const float scrolled = hand.Reach("combat.enabled")->worldBounds().bottom();
    hand.Switch("combat.enabled");
    EXPECT_NEAR(heightOf("combat.enabled"), scrolled, 0.01);

    // This page is short enough to fit, so neither wheel nor drag may move it.
    const float fitting = hand.Reach("npc.enabled")->worldBounds().bottom();
    stage.wheel(free, 1);
    stage.drag(free, free + Vec2{0, 30});
    Frames();
    EXPECT_EQ(heightOf("npc.enabled"), fitting);
    hand.Press("Page0");
    // The place is kept only while the page stays open: coming back through the tab starts at the
    // top again.
    EXPECT_EQ(heightOf("skill"), atFirst);
}

TEST_F(AutoWindowTest, ThePanelIsDraggedByItsBorderAndStaysOnTheScreen) {
    // grip is in the panel's own units, way and moved in those of the stage. The first grip lies
    // inside the border and moves nothing, and a pull of 5 is too short to count as a drag. In the
    // last row the edge of the screen stops the panel after 188 of 400.
    const struct {
        Vec2 grip, way, moved;
    } rows[] = {
        {{200, 200}, {50, 0}, {}},          {{30, 300}, {5, 0}, {}},
        {{30, 300}, {50, 0}, {50, 0}},      {{1300, 300}, {0, -20}, {0, -20}},
        {{900, 740}, {-400, 0}, {-188, 0}},
    };
    for (const auto& [grip, way, moved] : rows) {
        KuiAutoPlayVN* const window = Open(TestLayout());
        const Vec2 home = window->frame().position(), from = window->frame().toWorld(grip);
        EXPECT_EQ(stage.whoGets(from), window);
        // Just left of the panel a touch must not be taken by the window, so the world behind
        // stays usable.
        EXPECT_NE(stage.whoGets(window->frame().toWorld({-5, 300})), window);
        stage.drag(from, from + way);
        Frames();
        EXPECT_NEAR(window->frame().position().x, home.x + moved.x, 0.01) << grip.x;
        EXPECT_NEAR(window->frame().position().y, home.y + moved.y, 0.01) << grip.x;
    }
}

TEST_F(AutoWindowTest, TheStatusLineWordsStateAndProgress) {
    Node& panel = Open(TestLayout().Set("Status", "MaxW=200"))->frame();
    StatusLine line;
    // Progress replaces the word for the state while running, but follows it when off. The row
    // with {state} shows that progress is put in as it stands and is not searched for placeholders
    // again.
    const struct {
        bool running;
        const char *progress, *text;
    } rows[] = {{false, "", "Auto: off"},
                {true, "", "Auto: on"},
                {true, "{state}", "Auto: {state}"},
                {false, "no route", "Auto: off: no route"}};
    for (const auto& [running, progress, text] : rows) {
        line.Show(panel, running, progress);
        EXPECT_EQ(panel.child(AutoTag::Status)->shownText(), text);
    }
    const Node* const label = panel.child(AutoTag::Status);
    EXPECT_NEAR(label->bounds().size.width, 200, 0.01);
    line.Show(panel, false, "no route");
    // Show changes the text of the existing label. A new node each time would pile up labels or
    // leave pointers like this one dangling.
    EXPECT_EQ(panel.child(AutoTag::Status), label);
}

TEST_F(AutoWindowTest, FootersSaveGoOfflineAndClose) {
    Open(TestLayout().Add("Number", "combat.fight_radius", "Max=999"));
    // Messages sent while the window opened are dropped, so that the one counted below belongs to
    // the offline button.
    Forget();
    hand.Press("ui.offline");
    EXPECT_EQ(sent.size(), 1u);
    hand.Type("combat.fight_radius", "777");
    hand.Press("ui.save_close");
    EXPECT_TRUE(IsStored("FightRadius=777"));
    EXPECT_FALSE(g_GameWorld->windows().Find(WorldWindowTag::AutoPlay));
}

TEST_F(AutoWindowTest, OneButtonSavesAndStartsOrStops) {
    core.OnWorldLeave();
    folder.AddLoose("auto.ini", "[LuaAuto]\nConfigVersion=2\nBackend=0\n");  // the native rules: here is no script
    core.SetCharacterProfile("/auto.ini", "Ann");
    Open(TestLayout().Add("Number", "combat.fight_radius", "Max=999"));
    hand.Type("combat.fight_radius", "555");
    // One press has to take over the typed 555, write it to the file and start, so the run begins
    // with the values on the screen.
    hand.Press("ui.start_stop");
    EXPECT_TRUE(core.IsRunning());
    EXPECT_TRUE(IsStored("FightRadius=555"));

    // Stopping must also let go of the current target, or the character would keep attacking it.
    OwnNpc()->m_nAttackTarget = Meet();
    hand.Press("ui.start_stop");
    EXPECT_FALSE(core.IsRunning());
    EXPECT_EQ(OwnNpc()->m_nAttackTarget, 0);
    EXPECT_TRUE(stage.shows("Auto: off"));
}

TEST_F(AutoWindowTest, ResetAsksFirstAndSaysWhenItFails) {
    Open(TestLayout().Add("Toggle", "combat.enabled"));
    hand.Switch("combat.enabled");
    const Vec2 toggle = stage.find("combat.enabled")->worldBounds().center();
    hand.Press("ui.restore");
    // The question lies over the window and must swallow this tap. If it reached the switch,
    // FightMode would be 0 below.
    Tap(toggle);
    hand.Press("reset-cancel");
    EXPECT_EQ(settings.Fight.FightMode, 1);

    const std::string file = storage() + "auto.ini";
    std::filesystem::remove(file);
    // A folder with something in it takes the place of the file. std::filesystem::remove fails on
    // a folder that is not empty, which makes the reset fail.
    std::filesystem::create_directories(file + "/in the way");
    hand.Press("ui.restore");
    hand.Press("reset-confirm");
    EXPECT_TRUE(stage.shows("Không xóa được cấu hình Auto.\nVui lòng thử lại."));
    // A reset that could not delete the file leaves the settings in memory alone, so the two do
    // not drift apart.
    EXPECT_EQ(settings.Fight.FightMode, 1);

    std::filesystem::remove_all(file);
    // The question stayed open after the failure, so confirming again is enough, without another
    // press on ui.restore.
    hand.Press("reset-confirm");
    EXPECT_EQ(settings.Fight.FightMode, 0);
    EXPECT_FALSE(stage.find(AutoTag::ResetDialog));
}

TEST_F(AutoWindowTest, TheEarlierListsAreReadWithinTheirBounds) {
    std::string many;
    for (int row = 0; row < 70; row++) many += std::string(70, 'a') + "\n";
    folder.AddLoose("du50di/itemSellName.txt", many);
    // Only one of these rows is taken: belt, which follows the row without a name, is left out.
    folder.AddLoose("du50di/itemName.txt", "ring\t3\n\t4\nbelt\t5\n");
    folder.AddLoose("du50di/itemNameAttr.txt", "166\taim\n");
    // Two rules come out of six rows. Of the three with minimum 5 just one counts, then 1 with
    // minimum 7. Nothing from the row with minimum 0 onward is taken, so 3 with 9 is missing too.
    folder.AddLoose("du50di/equipName.txt", "0\t5\n40\t5\n-1\t5\n1\t7\n2\t0\n3\t9\n");
    LegacyLists lists;
    lists.Load();
    EXPECT_EQ(lists.m_LegacySettings.GetInteger("AAAA", "BuyItems"), 1);
    // Both bounds at once: 70 lines become 64, and 70 letters become 63.
    EXPECT_EQ(lists.m_SellList, Lines(64, std::string(63, 'a')));
    EXPECT_EQ(lists.m_RedList.size(), 1u);
    EXPECT_EQ(lists.m_AttributeNames.at(0).id, 166);
    ASSERT_EQ(lists.m_AttributeRules.size(), 2u);
    EXPECT_EQ(lists.m_AttributeRules[1].minimum, 7);
    EXPECT_EQ(lists.m_Options.horse.size(), 3u);
    EXPECT_EQ(lists.m_Options.shopGoods.size(), 1u);

    folder.AddLoose("settings/ai/skill.txt", "");
    // An empty skill table does not keep the window from opening; the player gets a message
    // instead.
    EXPECT_TRUE(Open(TestLayout()));
    EXPECT_TRUE(stage.shows("Missing the config file of skill"));
}

TEST(AutoTexts, AreCutAtWholeLetters) {
    EXPECT_EQ(AutoUiFitTextToWidth("Tự động chiến đấu", 120, 20), "Tự động ch...");
    // A width of 0 means no limit, so the text stays whole.
    EXPECT_EQ(AutoUiFitTextToWidth("Tự động", 0, 20), "Tự động");
    // However narrow the space, the first letter stays in front of the dots.
    EXPECT_EQ(AutoUiFitTextToWidth("Tự động", 20, 20), "T...");
    // The text ends in two bytes of a three-byte letter. The broken letter is dropped whole, so
    // the result is valid UTF-8.
    EXPECT_EQ(AutoUiCutText("T\xE1\xBB", 5), "T...");
}
