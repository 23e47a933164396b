/*
 * Checks the ellipse that shows a skill's reach and the marker under the locked target. A passing
 * range fades by itself, a persistent one follows the character while its target lives, and the
 * assistant's stays until it is hidden. Covers() asks whether a point, given as an offset from the
 * start position, lies in the visible ellipse, so it only fits while the character stands there.
 */
#include "tests/core/Allocations.h"
#include "tests/game/skills/SkillScene.h"

using namespace std::chrono_literals;

namespace {

struct Range : SkillScene {
    engine::Node& Ellipse() const { return *rig.stage.find(68); }
    bool Covers(Vec2 away) const { return Ellipse().isVisible() && Ellipse().hit(rig.PointOf(kHome) + away); }
};

}  // namespace

TEST_F(Range, APassingOneHasTheSkillsReachAndFades) {
    range().showSkillAttackRange(kFireball, false);
    rig.stage.step(100ms, 5);
    // A reach of 300 is 300 across but only 150 up on the stage, so 298 and 148 are inside while
    // 303 and 153 are not.
    EXPECT_TRUE(Covers({298, 0}) && Covers({0, 148}));
    EXPECT_FALSE(Covers({303, 0}) || Covers({0, 153}));
    EXPECT_EQ(Ellipse().opacity(), 185);
    rig.stage.step(100ms, 10);
    EXPECT_FALSE(Ellipse().isVisible());

    range().showSkillAttackRange(kAura, false);
    // The aura has no range to show, so nothing appears, not even a passing one.
    EXPECT_FALSE(range().IsUp() || Ellipse().isVisible());
}

TEST_F(Range, APersistentOneFollowsTheCharacterUntilItsTargetIsGone) {
    const int goblin = rig.Meet();
    ClientPlayer().m_nSelectedNpc = goblin;
    range().showSkillAttackRange(kFireball, true);
    OwnNpc()->SendSerCommand(NPCCMD::Run, kHome.x + 400, kHome.y);
    rig.Frames(40);
    EXPECT_NEAR(Ellipse().position().x, rig.PointOf(OwnNpcIndex()).x, 12);
    // This update belongs to the frame loop, so it must not allocate, not even just after the
    // character has moved.
    EXPECT_EQ(AllocationsIn([] {
                  OwnNpc()->DoSpecial4(OwnNpc()->GetMpsPos().x, kHome.y + 1);
                  range().updatePersistentSkillAttackRange(16ms);
              }),
              0u);

    // The range keeps the target it was opened with, so dropping the selection does not close it.
    // The death does, after a delay of between 14 and 17 frames.
    ClientPlayer().m_nSelectedNpc = 0;
    rig.Frames(30);
    EXPECT_EQ(range().PersistentSkill(), kFireball) << "its target still lives";
    Npc[goblin].DoDeath();
    rig.Frames(14);
    EXPECT_TRUE(range().IsUp());
    rig.Frames(3);
    EXPECT_FALSE(range().IsUp());
}

TEST_F(Range, OnlyTheAssistantsStaysWithoutATarget) {
    range().showSkillAttackRange(kFireball, true);
    // Hides only the assistant's range, so this one stays. Having no target, it closes by itself
    // between the 20th and 23rd frame.
    range().hideSkillAttackRangeAuto();
    rig.Frames(20);
    EXPECT_TRUE(range().IsUp());
    rig.Frames(3);
    EXPECT_FALSE(range().IsUp());

    range().showSkillAttackRangeAuto(kFireball);
    rig.Frames(60);
    EXPECT_TRUE(range().IsUp());
    range().hideSkillAttackRangeAuto();
    EXPECT_FALSE(range().IsUp());
}

TEST_F(Range, ATappedSkillCoversThePersistentOneUntilTheFingerLifts) {
    PutOnRing(kBlessing);
    range().showSkillAttackRangeAuto(kFireball);
    rig.Frames();
    rig.stage.down(MiddleOf("ring_0"));
    rig.Frames(3);
    // The blessing reaches 60, so 55 is covered and 70 is not. After the lift 290 is covered
    // again, which only the fireball's 300 can do.
    EXPECT_TRUE(Covers({55, 0}) && !Covers({70, 0}));
    rig.stage.up();
    rig.Frames();
    EXPECT_TRUE(Covers({290, 0}));
}

TEST_F(Range, TheMarkerTurnsUnderTheTarget) {
    const int goblin = rig.Meet();
    const auto* const marker = g_GameWorld->view().root().child<engine::Sprite>(TargetMarker::kTag);
    OwnNpc()->m_nAttackTarget = goblin;
    // The marker's picture has three frames; collecting textures in a set shows that each turns up
    // within 12 drawn frames.
    std::set<const engine::Texture*> pictures;
    for (int frame = 0; frame < 12; frame++) {
        rig.Frames();
        pictures.insert(marker->texture());
    }
    EXPECT_TRUE(marker->isVisible());
    EXPECT_EQ(pictures.size(), 3u);
    EXPECT_NEAR(marker->worldBounds().bottom(), rig.PointOf(Npc[goblin].GetMpsPos()).y, 6);

    OwnNpc()->m_nAttackTarget = 0;
    rig.Frames();
    EXPECT_FALSE(marker->isVisible());
}
