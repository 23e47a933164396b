/*
 * Takes Fireball from its first spent point to its cast: the skill window raises it, puts it on a
 * button and sets its aim, and a drag on that button then fires it. Each stage needs the one
 * before, as the empty button opens the window and later holds the skill. Levels and points are
 * compared on the client and on the server, and the whole runs once for each display.
 */
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissleSet.h"
#include "core/player/KPlayer.h"
#include "game/KgameWorldVN.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillInputMode.h"
#include "sample/Ids.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/Road.h"

using namespace engine;
using sample::SkillId::Fireball;

namespace {

class SkillsRoad : public Road, public testing::WithParamInterface<Size> {
protected:
    // The window numbers its cells from 1 while positions start at 0, so a skill at position 0 has
    // the button "plus_1". The own character must exist when this is called.
    static std::string Cell(const std::string& part, int skill) {
        return part + std::to_string(OwnNpc()->m_SkillList.GetSkillPosition(skill) + 1);
    }
    void TapOn(const Node* node) { Tap(node->worldBounds().center()); }
};

}  // namespace

TEST_P(SkillsRoad, SpendsPointsPutsASkillOnAButtonChoosesItsAimAndCastsIt) {
    const std::string character = "VanPhong";
    UseDisplay(GetParam());
    server.Calm();
    ASSERT_TRUE(EnterAsNew("VanPhong"));
    server.Put(character, sample::MapId::Field, server.PlaceOf(sample::MapId::Field, "arrival"));
    // 40 steps of 50 ms give the change of map two seconds.
    stage.step(50ms, 40);

    TapOn(g_GameWorld->skills().slots()[2].button);  // empty: it opens the window, and gets the skill
    ASSERT_TRUE(Reaches("skill-points"));
    EXPECT_EQ(stage.textOf("skill-points"), "5");
    // Two taps cost one point: Fireball rises to 2 and the points fall from 5 to 4, while the
    // other skill takes nothing.
    for (const int skill : {Fireball, sample::SkillId::Steal}) Tap(Cell("plus_", skill));  // the second cannot grow
    stage.step(50ms, 5);
    EXPECT_EQ(stage.textOf(Cell("point_", Fireball)), "2+0");
    EXPECT_EQ(stage.textOf("skill-points"), "4");
    SavePicture("skills");

    TapOn(stage.find(Cell("skill_", Fireball)));
    SavePicture("skills-description");
    // In this order the description's buttons add a point, put the skill on the free button and
    // choose its aim. Fireball goes from 2 to 3 and the points from 4 to 3, which is the pair the
    // server must hold.
    for (const char* const button : {"addpoint.spr", "extra.spr", "chidinh.spr"}) Tap(button);
    stage.step(50ms, 5);
    EXPECT_EQ(OwnNpc()->m_SkillList.GetLevel(Fireball), 3);
    server.Do(character, [](practice::Realm&, practice::Player& player) {
        EXPECT_EQ(std::pair(player.skills.at(Fireball), player.skillPoints), std::pair(3, 3));
    });
    EXPECT_EQ(ZqGetSkillInputMode(Fireball), SkillInputMode::ManualTarget);
    Tap(Vec2{100, 300});
    TapOn(stage.find(Cell("skill_", sample::SkillId::ManyAttack)));
    SavePicture("skills-limits");
    Tap(Vec2{100, 300});
    Tap("close");

    // Confirms that the button which was empty at the start now holds Fireball, before the finger
    // is put on it.
    ASSERT_EQ(g_GameWorld->skills().GetAuxiliarySkill(2), Fireball);
    const Vec2 button = g_GameWorld->skills().slots()[2].button->worldBounds().center();
    // The press, the short drag to the left and the wait must not yet create a missile; the lift
    // at the end does.
    stage.down(button);
    stage.move(button + Vec2{-40, 0});
    stage.step(50ms, 5);
    EXPECT_EQ(MissleSet.GetCount(), 0);  // it only aims until the finger lifts
    stage.up();
    EXPECT_TRUE(stage.until([] { return MissleSet.GetCount() > 0; }, 2s));
    EXPECT_EQ(OwnNpc()->m_nActiveSkillId, Fireball);
    ExpectNoComplaints();
}
INSTANTIATE_TEST_SUITE_P(Displays, SkillsRoad, testing::ValuesIn(kDisplays));
