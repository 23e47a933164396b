#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "game/ports/ItemPort.h"
#include "game/ports/RolePort.h"
#include "game/skills/KuiMyMenu.h"
#include "game/skills/SkillButtons.h"
#include "game/windows/WindowKinds.h"
#include "tests/game/windows/Cases.h"

using enum WorldWindowTag;

TEST(WindowRegistry, WhatOpenWindowsAllow) {
    StandInRig rig;
    const struct {
        std::vector<Step> steps;
        bool canOpen, blocksTaps;
    } rows[] = {
        {{}, true, false},
        {{"items", kQuestion}, true, true},
        {{"items", "skills"}, false, true},
        {{kTrade}, false, true},
        {{"task", "chotroi", "friend"}, true, false},
        {{"task", kStall}, true, false},  // its bag does not count
    };
    for (const auto& row : rows) {
        rig.Reset();
        for (const Step& step : row.steps) Take(rig, step);
        EXPECT_EQ(TheWindows().CanOpenUI(), row.canOpen) << rig.Shown();
        EXPECT_EQ(TheWindows().BlocksTaps(), row.blocksTaps) << rig.Shown();
    }
    // These checks use what the last row left open, so that row has to stay last. Its stall
    // brought a bag, which counts for isItemsLayerOpen but not for CheckOpenUI(Inventory), and the
    // stall has closed the task log.
    EXPECT_TRUE(TheWindows().CheckOpenUI(PlayerShop));
    EXPECT_TRUE(TheOpeners().isItemsLayerOpen());
    EXPECT_FALSE(TheWindows().CheckOpenUI(Inventory));
    EXPECT_FALSE(TheWindows().CheckOpenUI(TaskInfo));
    // A window hangs in the world under its tag as a number; the next test relies on this to
    // remove one by hand.
    EXPECT_EQ(rig.world().child(int(PlayerShop)), TheWindows().Find(PlayerShop));
}

// The state follows the windows that remain: with storage and sheet open, forcing the sheet shut
// brings back state 10, forcing the storage shut leaves state 8. CloseOpenUI does not close the
// skill window. A sheet that cannot be made leaves the open shop and its state 7 as they were.
TEST(WindowRegistry, WhatAWindowDoesToOthersEndsWithIt) {
    StandInRig rig;
    const auto forcing = [](WorldWindowTag tag) -> Step { return [tag] { TheWindows().CloseOpenUI(tag); }; };
    // With false the team preview, the assistant's settings and the task log stay open; with true
    // they are closed too.
    const auto dialogs = [](bool all) -> Step { return [all] { TheWindows().closeDialog(all); }; };
    const Step assistant = [&] { TheOpeners().autoCallback_(&rig.world()); };
    // Takes the trade's node away without telling the registry. After some frames the menus it had
    // switched off must be back.
    const Step vanishing = [&] {
        rig.world().removeChild(int(PlayerTrade));
        rig.Frames();
    };
    // clang-format off
    Check(rig, {
        {{kShop, forcing(NpcShop)}, "", "bag:55"},
        {{"role", forcing(RoleState)}, "", ""},
        {{kStorage, "role", forcing(RoleState)}, "", "storeBox:55 bag:55 state 10"},
        {{kStorage, "role", forcing(StoreBox)}, "", "bag:55 sheet:55 state 8 no skills"},
        {{"role", kTrade, Id::TradeEnd{}, "items"}, "bag(1)", "bag:55"},
        {{kTrade, forcing(PlayerTrade)}, "", ""},
        {{"skills", forcing(Skills)}, "", "skillWindow:55"},
        {{kTrade, vanishing}, "", ""},
        {{"bxh", "role", Closing(rig, "sheet")}, "", "activityGuide:55 no skills"},

        {{kPreview, assistant, "task", kFoundry, dialogs(false)}, "foundry.ForceClearFoundryItems()",
         "teamPreview:5 autoPlay:55 taskLog:55"},
        {{kPreview, assistant, "role", kQuestion, dialogs(true)}, "", ""},
        {{kStall, dialogs(false)}, "", "bag:55"},
        {{"shop", kStall, kTalk, [] { TheWindows().CloseShopUI(); }}, "list._removeDelegate(1)", ""},

        {{"shop", Without(rig, "sheet"), "role"}, "", "treasureShop:55 state 7"},
        {{Without(rig, "npcShop"), kShop}, "", ""},
    });
    // clang-format on
}

TEST(WindowRegistry, AnOldCloseCallbackHarmsNobody) {
    StandInRig rig;
    std::vector<OnClose> callbacks;
    // Keeps the close callback of each sheet, so that the test can call it long after its window
    // is gone.
    g_RoleWindows.sheet = [&](OnClose onClose) {
        callbacks.push_back(onClose);
        return engine::Node::create();
    };
    Take(rig, "role");
    Take(rig, "role");
    // The second press built a new sheet under the same tag, so the first sheet's callback must
    // not close it.
    callbacks[0]();
    EXPECT_TRUE(TheWindows().IsOpen(RoleState));

    Take(rig, kGive);
    TheWindows().Remove(RoleState);
    // The sheet is already removed and the give window has set its own state, which this late call
    // must not reset.
    callbacks[1]();
    EXPECT_EQ(nOpenUiState(), OpenUiState::Give);

    Take(rig, "role");
    rig.stage.show(engine::Scene::create());
    rig.Frames();
    // The scene that held the third sheet has been replaced, so the callback has nothing left to
    // close and must simply return.
    callbacks[2]();
}

template <class... Change>
static std::vector<CoreChange> OneOfEach(const std::variant<Change...>&) {
    // Takes the types from the variant itself, so a change added to it is covered without touching
    // this test.
    return {Change{}...};
}

static void CollectButtons(engine::Node& branch, std::vector<engine::Ref<engine::MenuItem>>& buttons) {
    if (auto* const button = dynamic_cast<engine::MenuItem*>(&branch)) buttons.push_back(button);
    for (engine::Node* const child : branch.children()) CollectButtons(*child, buttons);
}

static void RaiseAndPressEverything(GameRig& rig, const std::function<void()>& afterEach) {
    std::vector<Step> steps = {kTalk, kStall, kPreview, Id::PlayerShopItems{7, 1}, Id::ProgressBar{KUiJinDuTiaoInfo{}}};
    for (const CoreChange& change : OneOfEach(CoreChange{}))
        if (!std::holds_alternative<Id::CoreStopped>(change)) steps.push_back(change);
    // Runs from 0 to the named value, as does the loop over questions below; a kind added behind
    // that value would be left out.
    for (int box = 0; box <= int(ItemContainerKind::ItemDisplay); box++)
        steps.push_back(Id::ItemContainer{{{}, ItemContainerKind(box)}, true});
    for (int kind = 0; kind <= int(QuestionKind::TongApplication); kind++)
        steps.push_back(Id::Question{QuestionKind(kind), EncodedText("text"), "Bob", 7});

    // Collected before the first press and held by reference counts, since pressing a button may
    // rebuild the menu it belongs to.
    std::vector<engine::Ref<engine::MenuItem>> buttons;
    CollectButtons(*g_GameWorld, buttons);
    // Without this lower bound an empty collection would let the test pass with hardly anything
    // pressed.
    ASSERT_GT(buttons.size(), 30u);
    for (const auto& button : buttons) steps.push_back([button] { button->activate(); });
    steps.push_back([] { TheOpeners().mMessageCallback(); });
    steps.push_back([] { TheOpeners().playerfunCallback(); });
    steps.push_back([] { TheOpeners().OpenSelNpcDialog(OwnNpcIndex()); });

    for (const Step& step : steps) {
        SCOPED_TRACE(testing::Message() << "step " << &step - steps.data());
        Take(rig, step);
        afterEach();
    }
    rig.Frames();
}

// Uses the plain GameRig. A window that could not be made must leave no state behind and must not
// keep the menus from taking touches, which is checked after each step.
TEST(WindowRegistry, WithNoWindowRegisteredEverythingIsHarmless) {
    GameRig rig;
    KgameWorldVN& world = rig.Play({.fightStance = false});
    RaiseAndPressEverything(rig, [&] {
        EXPECT_EQ(nOpenUiState(), OpenUiState::None);
        EXPECT_TRUE(world.windows().CanOpenUI() && !world.windows().BlocksTaps());
        EXPECT_TRUE(world.skills().menu().takesTouches());
        for (const char* menu : {"top_bar_1", "left_menu", "right_menu"})
            EXPECT_TRUE(rig.stage.find(menu)->takesTouches()) << menu;
    });
}

TEST(WindowRegistry, ClosedWindowsLeaveNothingBehind) {
    StandInRig rig;
    const auto objectsAfterAll = [&] {
        for (const Step& step :
             {kQuestion, kTalk, kShop, kStall, kStorage, kGive, kFoundry, kCrafting, kTrade, kPreview})
            Take(rig, step);
        for (const char* button : {"role", "items", "skills", "task", "team", "friend", "battle", "bxh", "world_map"})
            Take(rig, button);
        // Many of these windows have already been replaced by later ones, so this also presses
        // close on kinds that are not open. The two kinds left out are not closed here.
        for (const WindowKind& kind : WindowKinds())
            if (kind.tag != QuickUseBar && kind.tag != TaskTrace) TheWindows().PressClose(kind.tag);
        rig.Frames();
        return rig.stage.objects();
    };
    // Counted before any window opens; an object that a closed window leaves behind would make the
    // second count larger.
    const size_t before = rig.stage.objects();
    EXPECT_EQ(objectsAfterAll(), before);
    EXPECT_EQ(rig.Shown(), "");
}
