#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/Pickup.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KObjSet.h"
#include "game/GameLink.h"
#include "game/chat/ChatPanel.h"
#include "game/windows/OldHud.h"
#include "net/ClientMessageId.h"
#include "scene/sound/SoundManager.h"
#include "scene/sound/UiSounds.h"
#include "tests/core/world/WorldFiles.h"
#include "tests/game/windows/Cases.h"
#include "tests/scene/sound/Silence.h"

static std::vector<ClientMessageId> SentIds(GameRig& rig) {
    std::vector<ClientMessageId> ids;
    // Taking the list out leaves it empty, so each call returns only what was sent since the last
    // one. The first byte of a message is its id.
    for (const auto& message : std::exchange(rig.sent, {})) ids.push_back(ClientMessageId(message[0]));
    return ids;
}

static Step Trading(bool trades) {
    // Captures the flag by value, since the step runs long after this function has returned.
    return [trades] { ClientPlayer().m_MenuState.m_State = trades ? MenuState::Trading : MenuState::Normal; };
}

TEST(Buttons, OpenToggleOrRenewTheirWindows) {
    StandInRig rig;
    const Step chatList = [&] { rig.world().chat().hidechatCallback(); },
               report = [] { TheOpeners().mTongKimRankCallback(); };
    const Step chatWindow = [] { TheOpeners().playerfunCallback(); };
    const auto assistant = [&](bool pressed) -> Step {
        // The button is looked up when the step runs, not when the table is built. Without a
        // button the callback closes the window that the first press opened.
        return [&, pressed] { TheOpeners().autoCallback_(pressed ? rig.stage.find("assistant") : nullptr); };
    };
    // clang-format off
    Check(rig, {
        {{"role", "role"}, "sheet()", "sheet:55 state 8 no skills"},
        {{chatList, "role"}, "sheet() list._removeDelegate(0)", "sheet:55 state 8 no skills"},
        {{chatList, "role", Closing(rig, "sheet")}, "list._removeDelegate(1)", ""},
        {{chatList, kShop, [] { TheWindows().Remove(WorldWindowTag::NpcShop); }}, "list._removeDelegate(1)", "bag:55"},

        {{"items", "items"}, "bag(1)", "bag:55"},
        {{kStall, "items"}, "bag(1)", "stallView:55 bag:55"},
        {{kGive, "items", "items"}, "", "give:55 state 4"},
        {{kFoundry, "items"}, "", "foundry:55 bag:55 state 12 no menus"},
        {{kFoundry, Closing(rig, "bag"), "items"}, "bag(12)", "foundry:55 bag:55 state 12 no menus"},

        {{"skills", "skills"}, "", "skillWindow:55"},
        {{"task", "task"}, "taskLog()", "taskLog:55"},
        {{"team", "team"}, "", "party:55"},
        {{"friend"}, "friends()", "friends:55"},
        {{"friend", "friend"}, "", ""},
        {{kGive, "battle"}, "tong()", "bag:55 tong:55"},
        {{"battle", "battle"}, "", ""},
        {{"cave"}, "huntingGuide()", "huntingGuide:5"},
        {{"cave", "cave"}, "", ""},
        {{kShop, "shop"}, "treasureShop(0 tabs)", "treasureShop:55 state 7"},
        {{"shop", Closing(rig, "treasureShop")}, "", ""},

        {{report, kQuestion, "bxh"}, "activityGuide() activityGuide.showRankPage()", "activityGuide:55 no skills"},
        {{"bxh", report}, "battleReport() battleReport.showTongKimRankPage()", "battleReport:55 no skills"},
        {{report, report}, "", "battleReport:55 no skills"},
        {{"bxh", "world_map"}, "worldMap() list._removeDelegate(1)", "worldMap:55 no skills"},
        {{"world_map", "world_map"}, "list._removeDelegate(0)", ""},
        {{"world_map", [] { g_pGameWorld->closeMaxMap(); }}, "list._removeDelegate(0)", ""},
        {{[] { g_pGameWorld->closeMaxMap(); }}, "", ""},

        {{assistant(true), assistant(true)}, "autoPlay() autoPlay.syncAutoStateFromCore() autoPlay._removeDelegate(1)", "autoPlay:55"},
        {{assistant(true), assistant(false)}, "", ""},
        {{chatWindow}, "pad._removeDelegate(1) pad.QueryAllChannel()", "pad:55 state 11"},
        {{chatWindow, Closing(rig, "pad")}, "pad._removeDelegate(0)", ""},
        {{chatWindow, Closing(rig, "pad"), chatWindow}, "pad._removeDelegate(1) pad.QueryAllChannel()", "pad:55 state 11"},

        {{kTalk, Trading(true), "world_map", "bxh", "cave", report, Trading(false)}, "", ""},
    });
    // clang-format on
}

TEST(Buttons, ClickUnlessTheyAreQuietOnesOrRefuse) {
    StandInRig rig([](GameFolder& folder) {
        folder.AddLoose("ui/click.wav", SecondOfSilence());
        folder.AddLoose("settings/soundlist.txt", "[Ui]\r\n2=ui\\click.wav\r\n");
    });
    ASSERT_TRUE(UiSoundLoadSetting());
    const std::pair<std::vector<Step>, size_t> rows[] = {
        {{"role"}, 1},   {{"items"}, 1},   {{"team"}, 1},         {{"run"}, 1},          {{"battle"}, 1},
        {{"friend"}, 0}, {{"chotroi"}, 0}, {{kGive, "items"}, 0}, {{"team", "team"}, 0}, {{"battle", "battle"}, 0},
    };
    for (const auto& row : rows) {
        rig.Reset();
        size_t before = 0;
        for (const Step& step : row.first) {
            // The test sound lasts one second, so after two the earlier click cannot disturb the
            // count.
            rig.stage.step(std::chrono::seconds(2));  // the last click has ended
            // Overwritten at each step, so only the clicks of the last one are counted; those
            // before it merely set the scene.
            before = rig.stage.sounds().size();
            Take(rig, step);
        }
        EXPECT_EQ(rig.stage.sounds().size() - before, row.second) << &row - rows;
    }
    // The sound manager is a singleton and would otherwise keep this test's sounds.
    SoundManager::GetInstance()->Shutdown();
}

TEST(Buttons, TheTreasureShopAsksTheServerUnlessOneFights) {
    StandInRig rig;
    Take(rig, "shop");
    EXPECT_EQ(SentIds(rig), (std::vector{ClientMessageId::ApplySyncFile, ClientMessageId::OpenShopText}));

    // The ids above were taken out of the list, so the empty list below proves that the second
    // press sent nothing.
    OwnNpc()->SetFightMode(true);
    Take(rig, "shop");
    EXPECT_EQ(rig.Shown(), "box:58");
    EXPECT_TRUE(rig.stage.shows(translate(strCoreInfo["G_DYN_SHOP_INVALID_OPEN"])));
    EXPECT_TRUE(rig.sent.empty());
}

TEST(Buttons, LetTheCharacterAct) {
    StandInRig rig;
    const bool ran = ClientPlayer().m_bRun;
    Take(rig, "run");
    EXPECT_NE(ClientPlayer().m_bRun, ran);
    for (const char* button : {"sit", "exchange", "mount"}) Take(rig, button);
    // The list is complete and in order, so it also shows that switching between walking and
    // running sent no message.
    EXPECT_EQ(SentIds(rig), (std::vector{ClientMessageId::Sit, ClientMessageId::TradeOpen, ClientMessageId::Ride}));
    // Empties the log of calls, so that only the next button's call is compared.
    rig.Told();

    const engine::Vec2 button = rig.stage.find("attack_mode")->worldBounds().center();
    Take(rig, "attack_mode");
    // The switch opens 95 to the left of the button's middle and 45 below it, cut down to whole
    // numbers.
    EXPECT_EQ(rig.Told(),
              "pkSwitch(" + std::to_string(int(button.x - 95)) + "/" + std::to_string(int(button.y - 45)) + ")");
}

TEST(Buttons, TalkAddressesPeopleButNoPlayers) {
    StandInRig rig;
    const auto talks = [&] {
        rig.Forget();
        Take(rig, "talk");
        rig.Step(10);
        // Either sign will do: the talk has been asked for already, or the person is locked as the
        // target first.
        return std::ranges::count(SentIds(rig), ClientMessageId::DialogNpc) > 0 || OwnNpc()->m_nAttackTarget != 0;
    };
    rig.Meet(ServerSays::OtherPlayer(77, "Bob", 5380, 10760));
    EXPECT_FALSE(talks());
    // Bob is still there, so the button has to pass over him to reach the person.
    rig.Meet({.id = 30001, .x = 5400, .y = 10760, .row = 1, .kind = 3, .camp = 6});
    EXPECT_TRUE(talks());
}

TEST(Buttons, PickUpGoesForTheLootOfItsCaption) {
    StandInRig rig(AddObjectTable);
    const int loot = ObjSet.ClientAdd({.serverId = 1002, .dataId = kSword, .point = {kHome.x + 200, kHome.y}});
    // The loot needs a drawn frame before the press, as the button goes by the caption.
    rig.Frames();
    Take(rig, "pick");
    EXPECT_EQ(ZqPendingManualPickupObject(), loot);
}

TEST(Buttons, TheAssistantKeepsItsSettingsBeforeItStartsOrStops) {
    StandInRig rig;
    struct Assistant : AssistantPort {
        bool runs = false;
        int saved = 0;
        bool IsRunning() const override { return runs; }
        void SaveSettings() override { saved++; }
        void StartAuto() override { runs = true; }
        void StopAuto() override { runs = false; }
    };
    auto& assistant = rig.Plug<Assistant>(g_pAssistant);
    Take(rig, "assistant");
    EXPECT_TRUE(assistant.runs);
    EXPECT_EQ(assistant.saved, 1);

    // With its window open, stopping takes another path: the window is told to commit its draft
    // and SaveSettings() is not called again, so saved stays at 1. Told() first drops the calls
    // made by opening.
    TheOpeners().autoCallback_(rig.stage.find("assistant"));
    rig.Told();
    Take(rig, "assistant");
    EXPECT_FALSE(assistant.runs);
    EXPECT_EQ(assistant.saved, 1);
    EXPECT_EQ(rig.Told(), "autoPlay.commitAutoDraftToCore(1) autoPlay.syncAutoStateFromCore()");
}

static void AddSystemMenu(GameFolder& folder) {
    for (const std::string name : {"thoatgame", "tuychon", "uythac", "trolai"})
        folder.AddLoose("spr/ui3/" + name + ".spr", TestSprite{.width = 100, .height = 30}.Bytes());
}

TEST(SystemMenu, ItsFourChoices) {
    StandInRig rig(AddSystemMenu);
    const auto choose = [&](const char* name) {
        // Pressed twice on purpose: the menu must not appear a second time on top of itself.
        Take(rig, "settings");
        Take(rig, "settings");
        ASSERT_EQ(rig.stage.findAll(name).size(), 1u);
        // While the menu is up, other windows are kept from opening.
        EXPECT_FALSE(TheWindows().CanOpenUI());
        rig.stage.tap(name);
        rig.Frames();
        EXPECT_FALSE(rig.stage.find(name));
    };
    Take(rig, "settings");
    // The four choices stand 38 apart around the middle at 292.5, so the top one is 1.5 steps up,
    // at 349.5.
    EXPECT_EQ(rig.stage.find("leave game")->worldBounds().center(), (engine::Vec2{520, 292.5f + 1.5f * 38}));
    rig.Forget();
    // The upper two choices are 30 high and centred 57 and 19 above the middle, which leaves a gap
    // from 34 to 42. The tap at 38 falls into it and must not reach the ground behind.
    rig.Tap({480, 292.5f + 38});
    EXPECT_TRUE(rig.sent.empty()) << "the character walks to a gap";

    choose("back");
    EXPECT_TRUE(TheWindows().CanOpenUI());
    choose("options");
    EXPECT_EQ(rig.Shown(), "settingsWindow:55");
    rig.Forget();
    choose("offline");
    EXPECT_EQ(SentIds(rig), std::vector{ClientMessageId::Offline});
    // Has to be the last choice, as it leaves the game for the front scene.
    choose("leave game");
    EXPECT_TRUE(rig.stage.find("front"));
}

TEST(SystemMenu, StaysAwayWhenAPictureIsMissing) {
    StandInRig rig([](GameFolder& folder) {
        AddSystemMenu(folder);
        // Replaces one of the four good pictures. A single bad one keeps the whole menu away, and
        // CanOpenUI() must stay true, or an unseen menu would block the other windows.
        folder.AddLoose("spr/ui3/uythac.spr", "damaged");
    });
    Take(rig, "settings");
    EXPECT_FALSE(rig.stage.find("back"));
    EXPECT_TRUE(TheWindows().CanOpenUI());
}

TEST(OldHud, UpgradingSaysWhatHindersIt) {
    StandInRig rig;
    struct Assistant : AssistantPort {
        bool IsSwitchedOn() const override { return true; }
    };
    rig.Plug<Assistant>(g_pAssistant);
    const auto inState = [](int skill) -> Step {
        return [skill] { OwnNpc()->SetStateSkillEffect(skill, 1, {}, 100, 0); };
    };
    const std::pair<Step, const char*> rows[] = {// each weighs more than the one before
                                                 {inState(1706), "UPGRADE_INVALIDE_AUTO_WARM"},
                                                 {inState(1705), "UPGRADE_INVALIDE_AUTO_EXP"},
                                                 {[] { OwnNpc()->m_bAutoPlay = true; }, "UPGRADE_INVALIDE_AUTO_ON"}};
    Take(rig, "items");
    // Earlier hindrances stay in force, so each row shows that the new one outranks them. One box
    // at the end means the new message replaces the old.
    for (const auto& [hindrance, key] : rows) {
        Take(rig, hindrance);
        OldHud::qiangItemCallback(rig.world());
        EXPECT_TRUE(rig.stage.shows(translate(strCoreInfo[key]))) << key;
        EXPECT_EQ(rig.Shown(), "bag:55 box:58");
    }
}

TEST(OldHud, ItsButtonsStillWork) {
    StandInRig rig;
    KgameWorldVN& world = rig.world();
    const engine::Ref<engine::MenuItem> button = engine::MenuItem::create(engine::Size{10, 10}, {});
    const auto sort = [&](int tag) -> Step {
        // One callback serves both sides and tells them apart by the button's tag: 1 is left and 2
        // is right.
        return [&, tag] { button->setTag(tag), OldHud::mianSortSillCallback(world, *button); };
    };
    const Step sell = [&] { OldHud::playerSellCallback(world); }, upgrade = [&] { OldHud::qiangItemCallback(world); };
    // clang-format off
    Check(rig, {
        {{"items", [&] { OldHud::mItemExCallback(world); }}, "gridPartnerBag()", "gridPartnerBag:5 state 2"},
        {{sort(1)}, "leftSkillSort()", "leftSkillSort:5"},
        {{sort(1), sort(2)}, "rightSkillSort()", "rightSkillSort:5"},
        {{sell, sell}, "", "ownStall:5 state 9"},
        {{"items", sell}, "", "bag:55"},
        {{kGive, upgrade}, "give.recoverGiveItemsToInventory()", ""},
        {{kShop, upgrade}, "", "npcShop:55 bag:55 state 7"},
        {{[&] { OldHud::hideTaskCallback(world, *button); }}, "tracker.setCurVisible(1)", ""},
    });
    // clang-format on

    const bool ran = ClientPlayer().m_bRun;
    OldHud::mRunModelCallback(*button);
    EXPECT_NE(ClientPlayer().m_bRun, ran);

    engine::Node* const menu = engine::Node::create();
    // The first call hides the menu. The second places it 184 from the right edge of the 1040 wide
    // stage, at 856.
    OldHud::menuCallback(*button, *menu);
    EXPECT_FALSE(menu->isVisible());
    OldHud::menuCallback(*button, *menu);
    EXPECT_EQ(menu->position().x, 1040 - 184);

    const int own = ClientPlayer().m_nNpcIndex;
    EXPECT_FALSE(OldHud::isPlayerInPKMode(own));
    Npc[own].m_nPKState = 1;
    EXPECT_TRUE(OldHud::isPlayerInPKMode(own));
    // The quotation mark inside an entry has to be escaped, or the text would no longer be valid
    // JSON.
    EXPECT_EQ(OldHud::convertListToJsonString(std::vector<std::string>{"a", "b\""}), R"(["a","b\""])");
}
