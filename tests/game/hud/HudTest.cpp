#include "base/LoginChoices.h"
#include "base/text/DamagedTexts.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/node/Sprite.h"
#include "game/hud/Captions.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "tests/core/Allocations.h"
#include "tests/game/GameRig.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

void AddFiles(GameFolder& folder) {
    for (const std::string name : {"btn_di", "btn_chay", "attack", "attack_sel", "exchange", "exchange_sel",
                                   "expand_new", "collapse_new", "btn_auto_normal", "btn_auto_active"})
        AddPicture(folder, "ui/buttons/" + name + ".png", 50, 50);
    AddPicture(folder, "ui/buttons/btn_pick_item.png", 72, 72);
    AddPicture(folder, "ui/at/mr-1.png", 70, 70);
    AddPicture(folder, "attack/attack_0.png", 8, 8);
    AddPicture(folder, "map/default_vn.png", 130, 130);
    folder.AddLoose("spr/ui3/activityguide/guidebutton.spr", TestSprite{27, 27}.Bytes());
    folder.AddLoose("ui/btn/mess.spr", TestSprite{52, 52}.Bytes());
    folder.AddLoose("ui/chatlist/expbar.spr", TestSprite{100, 6}.Bytes());
}

struct HudScene : testing::Test {
    bool Wears(std::string_view button, const std::string& picture) const {
        const auto* const face = static_cast<Sprite*>(static_cast<MenuItem*>(rig.stage.find(button))->normal());
        return face->texture() == textures().find("ui/buttons/" + picture + ".png");
    }
    bool TakesTouches(std::string_view button) const {
        const Node* const node = rig.stage.find(button);
        return rig.stage.whoGets(node->worldBounds().center()) == node->parent();
    }

    GameRig rig{AddFiles};
};

}  // namespace

TEST_F(HudScene, NoButtonCoversAnotherOrLeavesTheScreen) {
    for (const Size size : {Size{1040, 585}, Size{1040, 468}}) {
        rig.stage.show(Scene::create());
        rig.stage.setScreen(size);
        rig.Play();
        std::vector<std::pair<std::string_view, Rect>> pictures{{"minimap", rig.stage.find("minimap")->worldBounds()}};
        for (const std::string_view name :
             {"role",      "items",  "skills",      "task",    "settings",  "shop",    "friend",
              "team",      "battle", "bxh",         "chotroi", "expand",    "cave",    "guide",
              "world_map", "pick",   "attack_mode", "mount",   "assistant", "message", "talk",
              "exchange",  "run",    "sit",         "ring_0",  "ring_1",    "ring_3",  "main_skill"}) {
            const Rect picture = static_cast<MenuItem*>(rig.stage.find(name))->normal()->worldBounds();
            EXPECT_TRUE(screen().visible.contains(picture.origin) &&
                        screen().visible.contains({picture.right(), picture.top()}))
                << name;
            for (const auto& [other, bounds] : pictures)
                EXPECT_FALSE(bounds.intersects(picture)) << name << ", " << other;
            pictures.emplace_back(name, picture);
        }
    }
}

TEST_F(HudScene, ButtonsShowTheStatesThatTheySwitch) {
    Hud& hud = rig.Play().hud();
    ClientPlayer().m_bRun = false;
    rig.Frames();
    EXPECT_TRUE(Wears("run", "btn_di") && Wears("attack_mode", "attack") && Wears("exchange", "exchange"));

    rig.Tap(rig.stage.find("run")->worldBounds().center());
    ClientPlayer().m_PK.SetNormalPKState(PKState::Murder, false);
    OwnNpc()->SetMenuState(MenuState::TradeOpen);
    hud.buttons().ShowAssistantRunning(true);
    rig.Frames();
    EXPECT_TRUE(Wears("run", "btn_chay") && Wears("attack_mode", "attack_sel") && Wears("exchange", "exchange_sel"));
    EXPECT_TRUE(Wears("assistant", "btn_auto_active"));
    EXPECT_EQ(rig.stage.find("run")->contentSize(), (Size{30, 30})) << "its tap area stays";
}

TEST_F(HudScene, APressedButtonGleamsWhereItIs) {
    rig.Play();
    const auto* const gleam = static_cast<Sprite*>(rig.stage.find("button_flash"));
    for (const std::string_view name : {"sit", "talk", "mount"}) {
        const Vec2 middle = rig.stage.find(name)->worldBounds().center();
        rig.Tap(middle);
        rig.Frames();
        EXPECT_TRUE(gleam->texture()) << name;
        EXPECT_EQ(gleam->position(), middle) << name;
    }
    rig.Frames(25);
    EXPECT_FALSE(gleam->texture());
}

TEST_F(HudScene, BarsFoldAwayAndADialogLocksAllButTheSecond) {
    HudButtons& buttons = rig.Play().hud().buttons();
    rig.Tap(rig.stage.find("expand")->worldBounds().center());
    EXPECT_FALSE(TakesTouches("role") || TakesTouches("team"));
    EXPECT_TRUE(Wears("expand", "collapse_new"));
    buttons.hideItemCallback();

    buttons.setDialogEnble(false);
    EXPECT_FALSE(TakesTouches("role") || TakesTouches("cave") || TakesTouches("run"));
    EXPECT_TRUE(TakesTouches("team"));
    buttons.setDialogEnble(true);
    EXPECT_TRUE(TakesTouches("role") && TakesTouches("cave") && TakesTouches("run"));
}

TEST_F(HudScene, TheExperienceBarShowsTheShareOfTheNextLevel) {
    rig.Play();
    const struct {
        int experience, nextLevel;
        std::string_view text;
        float width;
        bool magenta = false;
    } rows[] = {
        {1, 3, "33.33 %", 113.7f},
        {-500, 1000, "50.00 %", 170.5f, true},
        {7, 0, "0.00 %", 0},
        {INT_MIN, 5, "100.00 %", 341, true},
    };
    for (const auto& row : rows) {
        ClientPlayer().m_nExp = row.experience;
        ClientPlayer().m_nNextLevelExp = row.nextLevel;
        rig.Frames();
        EXPECT_EQ(rig.stage.textOf("exp_percent"), row.text);
        EXPECT_NEAR(rig.stage.find("exp_bar")->bounds().size.width, row.width, 0.1);
        EXPECT_EQ(rig.stage.find("exp_bar")->color().g == 0, row.magenta);
    }
}

TEST_F(HudScene, PoolsAreCutToTheirMaximumForWhichTheBaseStandsIn) {
    Hud& hud = rig.Play().hud();
    KNpc& own = *OwnNpc();
    own.m_nCurLife = 1200, own.m_nCurLifeMax = 1000;
    own.m_nCurMana = -4, own.m_nCurManaMax = 0, own.m_nBaseManaMax = 500;
    hud.Refresh();
    EXPECT_TRUE(rig.stage.shows("1000/1000") && rig.stage.shows("0/500"));
}

TEST_F(HudScene, TheClockTellsServerAndLocalTime) {
    std::tm evening{.tm_sec = 7, .tm_min = 5, .tm_hour = 21, .tm_mday = 1, .tm_year = 124, .tm_isdst = -1};
    rig.stage.setWall(std::chrono::system_clock::from_time_t(std::mktime(&evening)));
    m_ClientChoices.serverTitle = "Hoa Son";
    rig.Play();
    EXPECT_EQ(rig.stage.textOf("clock"), "Hoa Son\n21:05:07");
    EXPECT_FALSE(rig.stage.find("clock")->bounds().intersects(rig.stage.find("statistics")->bounds()));
}

TEST_F(HudScene, TheHiddenHeadPictureKeepsTheLifeOfTheTarget) {
    AddPicture(rig.folder, "ui/state/roleheadpic.png", 72, 72);
    AddPicture(rig.folder, "fonts/digits.png", 8, 8);
    rig.folder.AddPackaged(
        "fonts/number_16_w.fnt",
        "common lineHeight=8\npage id=0 file=\"digits.png\"\nchar id=48 width=8 height=8 xadvance=8\n");
    rig.folder.AddLoose(g_SlashPath(DamagedTexts::kHeadPictureStrip), TestSprite{80, 14}.Bytes());
    Hud& hud = rig.Play().hud();
    ASSERT_TRUE(rig.stage.find("target_life"));
    EXPECT_EQ(rig.stage.textOf("target_life"), "null");

    OwnNpc()->m_nAttackTarget = rig.Meet();
    hud.Refresh();
    EXPECT_EQ(rig.stage.textOf("target_life"), "100");
    EXPECT_FALSE(rig.stage.find("target_life")->isShown());
}

TEST_F(HudScene, TheSixthGainTakesTheLabelOfTheFirst) {
    Hud& hud = rig.Play().hud();
    for (int gain = 1; gain <= 6; gain++) hud.addExpLabel("+" + std::to_string(gain));
    rig.stage.step(100ms, 5);
    EXPECT_TRUE(!rig.stage.shows("+1") && rig.stage.shows("+2") && rig.stage.shows("+6"));
    rig.stage.step(100ms, 6);
    EXPECT_FALSE(rig.stage.shows("+6"));
}

TEST_F(HudScene, ARefreshWithoutNewsAllocatesNothing) {
    KgameWorldVN& world = rig.Play();
    rig.Meet({.row = 1, .kind = 3, .name = "somebody with a very long name"});
    rig.Frames(20);
    EXPECT_EQ(AllocationsIn([&] {
                  world.captions().updateNearbyTalkNpc(1s, false);
                  world.captions().updatePickItemName();
                  world.hud().Refresh();
                  world.hud().PaintMinimap();
              }),
              0u);
}
