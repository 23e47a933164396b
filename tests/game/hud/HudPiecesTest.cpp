#include "base/common/KStrBase.h"
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "engine/node/Sprite.h"
#include "game/hud/KuiNpcTargetInfoVN.h"
#include "game/hud/KuiStateSkillControlVN.h"
#include "game/hud/KuiTopControl.h"
#include "game/hud/KuiTopControlVN.h"
#include "game/hud/StateDescription.h"
#include "tests/core/Allocations.h"
#include "tests/core/SkillTables.h"
#include "tests/scene/GlyphPictures.h"
#include "tests/scene/Pictures.h"
#include "tests/scene/SceneRig.h"

#include <gtest/gtest.h>

using namespace engine;
using enum HudStatusKind;

namespace {

void AddFiles(GameFolder& folder) {
    GlyphPictures{packagedFolder()};
    AddPicture(folder, "ui/spr/UiToolsControlBar/maumana_frame_000.png", 530, 32);
    for (const std::string bar : {"statelife", "exp"})
        AddPicture(folder, "ui/spr/UiToolsControlBar/" + bar + ".png", 8, 5);
    AddPicture(folder, "ui/selnpc/he_0.png", 33, 20);
    for (const std::string part : {"新血条面板", "生命条", "经验条"})
        folder.AddLoose(g_StrLower(Gbk("spr/ui3/主界面/" + part + ".spr")), TestSprite{}.Bytes());

    SkillTables().Skill(2, {{"SkillName", "Haste"}}).Level(2, "skill_desc", "'Runs ' .. level .. ' times'")(folder);
    folder.AddLoose("spr/icon.spr", TestSprite{.width = 32, .height = 32}.Bytes());
    std::string states = "[BuffList]\nBuffCount=2000000000\nBuff_10_ID=50\nBuff_10_Image=\\spr\\missing.spr\n";
    for (int id = 1; id <= 9; id++) {
        const std::string key = "Buff_" + std::to_string(id);
        states += key + "_ID=" + std::to_string(id) + "\n" + key + "_Image=\\spr\\icon.spr\n";
    }
    folder.AddLoose("ui/ui3/skillstate.ini", states + "Buff_1_Name=Shield\nBuff_1_Desc=Hard<enter><b>to hurt\n");
}

class HudPieces : public testing::Test {
protected:
    HudPieces() { stage.show(scene); }

    KuiStateSkillControlVN& ShowStrip() {
        auto* strip = KuiStateSkillControlVN::create_(own.m_nPoolIndex);
        auto* bar = KuiTopControlVN::create_();
        scene->add(bar);
        bar->attachSkillStateControl(strip);
        stage.step(16ms, 2);
        return *strip;
    }
    Node* Icon(int skill) { return stage.find("icons")->child(skill); }

    SceneRig rig{AddFiles};
    test::Stage& stage = rig.stage;
    Ref<Node> scene = Node::create();
    KNpc& own = Npc[rig.EnterWorld()];
};

TEST_F(HudPieces, TheStatusBarShowsItsValues) {
    auto* bar = KuiTopControlVN::create_();
    scene->add(bar);
    const struct {
        HudStatusKind kind;
        double current, maximum;
        const char *text, *fill;
        float width;
    } rows[] = {
        {Life, 250, 1000, "250/1000", "statelife.png", 26},
        {Life, 7, 0, "7/0", "statelife.png", 26},  // the fill stays as it was
        {Experience, 1, 3, "33.33%", "exp.png", 104.f / 3},
        {Experience, -50, 100, "-50.00%", "exp.png", 0},
        {Experience, 0, 0, "0.00%"},
        {Mana, 3, 4, "3/4"},  // it has no picture here
        {Level, 42, 0, "42"},
        {Rank, 3, 0, "3"},
        {Rank, 0, 0, "?"},
    };
    for (const auto& row : rows) {
        bar->upRoleInfo(row.current, row.maximum, row.kind);
        EXPECT_TRUE(stage.shows(row.text)) << row.text;
        EXPECT_NEAR(row.fill ? stage.find(row.fill)->bounds().size.width : 0, row.width, 0.01) << row.text;
    }
    EXPECT_EQ(stage.find("statelife.png")->worldBounds().origin, (Vec2{520 - 265 + 59, 585 - 13.5f}));

    bar->upRoleInfo(123456789, 123456789, Life);
    for (const Node* part : stage.find("exp.png")->parent()->children())
        EXPECT_LE(part->shownText().empty() ? 0 : part->bounds().size.width, 104.01f);
    EXPECT_EQ(AllocationsIn([&] { bar->upRoleInfo(123456789, 123456789, Life); }), 0u);
}

TEST_F(HudPieces, TheOlderStatusBarShowsItsValues) {
    auto* bar = KuiTopControl::create_();
    scene->add(bar);
    for (const auto kind : {Life, Mana, Experience, Level, Rank}) bar->upRoleInfo(30, 120, kind);
    for (const char* text : {"30/120", "%25", "C?p: 30"}) EXPECT_TRUE(stage.shows(text)) << text;
}

TEST_F(HudPieces, TheBuffStripShowsListedStatesInRowsOfEight) {
    own.m_StateSkills = {{.skillId = 99, .time = 18}, {.skillId = 50, .time = 18}};  // not listed; no picture
    for (int id = 1; id <= 9; id++) own.m_StateSkills.push_back({.skillId = id, .time = id == 2 ? 64800 : 18});
    KuiStateSkillControlVN& strip = ShowStrip();
    EXPECT_EQ(stage.find("icons")->children().size(), 9u);
    EXPECT_EQ(Icon(1)->worldBounds(), (Rect{{255, 585 - 34 - 28}, {28, 28}}));
    EXPECT_NEAR(Icon(3)->position().x, 38 + (7 * 12 * 0.66 + 2) + 10 + 14, 0.01) << "behind 1:00:00";
    EXPECT_EQ(Icon(9)->position(), (Vec2{14, -72}));

    own.m_StateSkills.back().time = 17;
    EXPECT_EQ(AllocationsIn([&] { strip.refreshStateIcons(); }), 0u);
    own.m_StateSkills = {{.skillId = 3, .time = -1}, {.skillId = 4, .time = 0}};
    stage.step();
    EXPECT_EQ(stage.find("icons")->children().size(), 1u);
    EXPECT_TRUE(stage.shows("N/A"));
}

TEST_F(HudPieces, ATapOnABuffOpensItsDescriptionThoughItsTimeTicks) {
    own.m_StateSkills = {{.skillId = 1, .level = 3, .time = 180}};
    ShowStrip();
    stage.down(Icon(1)->worldBounds().center());
    stage.step();
    own.m_StateSkills[0].time -= 18;
    stage.step();
    stage.up();
    stage.step();
    const Node* box = stage.find("stateDescription");
    ASSERT_TRUE(box);
    EXPECT_EQ(box->parent(), scene.get());
    EXPECT_EQ(box->worldBounds().origin, (Vec2{269 - 130, 537 - 166}));
    for (const char* line : {"Shield Lv.3  09", "Hard", "to hurt"}) EXPECT_TRUE(stage.shows(line)) << line;

    for (const auto& [point, stays] : {std::pair{box->worldBounds().center(), true}, {{900, 50}, false}}) {
        stage.down(point);
        stage.up();
        stage.step();
        EXPECT_EQ(stage.find("stateDescription") != nullptr, stays);
    }
    stage.tap(Icon(1));
    stage.step();
    own.m_StateSkills.clear();
    stage.step();
    EXPECT_FALSE(stage.find("stateDescription"));
}

TEST_F(HudPieces, ABuffWithoutTextsOfItsOwnTakesThoseOfItsSkill) {
    own.m_StateSkills = {{.skillId = 2, .level = 3, .time = -1}};
    ShowStrip().showStateSkillDesc(*Icon(2));
    for (const char* line : {"Haste Lv.3  N/A", "Runs 3 times"}) EXPECT_TRUE(stage.shows(line)) << line;
}

TEST(StateDescription, TimesAndLines) {
    for (const auto& [frames, text] : {std::pair{-1, "N/A"},
                                       {17, "01"},
                                       {1062, "59"},
                                       {1063, "1:00"},
                                       {64783, "1:00:00"},
                                       {108000, "1:40:00"},
                                       {108001, "1:40"},
                                       {INT_MAX, "33140:10"}})
        EXPECT_EQ(formatStateTimeLeft(frames), text);

    const auto x = [](size_t count) { return std::string(count, 'x'); };
    const std::pair<std::string, std::vector<std::string>> rows[] = {
        {" a <c=red>b\n\n c < d", {"a b", "c < d"}},
        {x(5) + " " + x(54), {x(5) + " " + x(32), x(22)}},
        {x(19) + " " + x(30), {x(19), x(30)}},
        {x(37) + "ạx", {x(37), "ạx"}},
    };
    for (const auto& [text, lines] : rows) EXPECT_EQ(StateDescriptionLines(text), lines);
}

TEST_F(HudPieces, TheTargetFrameFollowsItsCharacterUntilAMonsterDies) {
    KNpc& goblin = Npc[rig.Meet()];
    goblin.m_nCurLife = 150, goblin.m_nCurLifeMax = 600, goblin.m_cSeries = 7;
    int closed = 0;
    auto* frame = KuiNpcTargetInfoVN::create("", goblin.m_nPoolIndex, [&](Node*) { closed++; });
    scene->add(frame);
    EXPECT_EQ(stage.textOf("targetName"), "goblin");
    EXPECT_EQ(stage.textOf("targetLife"), "150/600");
    EXPECT_EQ(stage.find("targetFill")->bounds().size, (Size{33, 8}));
    EXPECT_EQ(stage.find("targetSeries")->bounds().size.width, 66);
    EXPECT_EQ(frame->getPortraitPath(), "ui/selnpc/0-0.png");

    goblin.m_nCurLife = 700, goblin.m_szName = "STATE_POISON";  // a key of the string table
    stage.step(60ms);
    EXPECT_EQ(stage.textOf("targetLife"), "150/600");
    stage.step(60ms, 2);
    EXPECT_EQ(stage.textOf("targetLife"), "700/600");
    EXPECT_EQ(stage.find("targetFill")->bounds().size.width, 132);
    EXPECT_EQ(stage.textOf("targetName"), "Độc");

    goblin.m_nCurLife = 0, goblin.m_cKind = NPCKIND::Player;
    stage.step(110ms);
    EXPECT_EQ(closed, 0) << "the scene closes a dead player's";
    goblin.m_cKind = NPCKIND::Fighter;
    stage.step(110ms);
    EXPECT_EQ(closed, 1);
    goblin.m_nCurLife = 1;
    rig.Receive(ServerSays::Gone(goblin.m_dwServerId));
    ASSERT_EQ(rig.Meet({.id = 20009}), goblin.m_nPoolIndex) << "takes its place";
    stage.step(110ms);
    EXPECT_EQ(closed, 2);
    EXPECT_FALSE(KuiNpcTargetInfoVN::create("nobody", 0, {}));
}

}  // namespace
