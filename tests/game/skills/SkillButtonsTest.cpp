/*
 * Checks the main skill button and the ring of slots around it: how slots fill and empty, what is
 * stored, and what returns at the next login. Shown() reads the ring from the buttons' tags and
 * Stored() from the settings, so comparing them shows whether screen and storage agree. Further
 * tests cover the attack on the nearest enemy, the trap laid at the last tap, the cool-down mask,
 * icons that fail to load and the file of input modes. SkillScene supplies the character and its
 * skills.
 */
#include "core/world/KSubWorld.h"
#include "game/GameLink.h"
#include "game/ports/RolePort.h"
#include "game/skills/SkillStore.h"
#include "game/skills/ZqSkillButtonVisual.h"
#include "scene/draw/Kgetinidata.h"
#include "tests/game/skills/SkillScene.h"

namespace {

struct Buttons : SkillScene {
    // A test sets a window function that refers to its own local counter, so the table must be
    // emptied before the next test.
    ~Buttons() override { g_RoleWindows = {}; }

    using Ring = std::array<int, SkillButtons::kRingSlots>;
    static Ring Shown() {
        Ring ring;
        for (int slot = 0; slot < SkillButtons::kRingSlots; slot++) ring[slot] = skills().slots()[slot].button->tag();
        return ring;
    }
    static Ring Stored() {
        Ring ring;
        for (int slot = 0; slot < SkillButtons::kRingSlots; slot++) ring[slot] = SkillStore::ReadRing(slot).skill;
        return ring;
    }
    void LogInAgain() {
        g_GameWorld->link()._quitGame(false);
        rig.Frames();
        rig.Play({}, {{kBlow}, {kFireball}, {kVigour}, {kAura}, {kBlessing}});
        rig.Frames(100);  // they come back after the own character was drawn 90 times
    }
};

}  // namespace

TEST_F(Buttons, FillTheLowestSlotOrThatOfTheTappedPlus) {
    int windows = 0;
    g_RoleWindows.skills = [&](OnClose) { return windows++, nullptr; };
    // Tapping an empty slot opens the skill window and marks that slot as the place for the next
    // skill.
    rig.Tap(MiddleOf("ring_3"));
    EXPECT_EQ(windows, 1);

    // The fireball takes the tapped slot 3 and the blessing the lowest free one, 0. The second
    // fireball, 0 and 2000 change nothing.
    for (const int skill : {kFireball, kBlessing, kFireball, 0, 2000}) PutOnRing(skill);
    EXPECT_EQ(Shown(), (Ring{kBlessing, 0, 0, kFireball}));
    // The aura and vigour fill slots 1 and 2. That leaves no room for the blow, which must not
    // push another skill out.
    for (const int skill : {kAura, kVigour, kBlow}) PutOnRing(skill);
    EXPECT_EQ(Shown(), (Ring{kBlessing, kAura, kVigour, kFireball}));
    EXPECT_EQ(Stored(), Shown());
    EXPECT_EQ(ZqGetSkillInputMode(kFireball), SkillInputMode::AutoTarget);
}

TEST_F(Buttons, AnAuraAndAPassiveSkillWorkWhileTheyAreOnTheRing) {
    PutOnRing(kAura);
    PutOnRing(kVigour);
    EXPECT_EQ(OwnNpc()->m_nAuraSkill, kAura);
    const int life = OwnNpc()->m_nLifeMaxNormal;

    rig.Tap(MiddleOf("ring_0"));
    // A tap does not switch the aura off; only taking it from the ring does.
    EXPECT_EQ(OwnNpc()->m_nAuraSkill, kAura);
    EXPECT_FALSE(range().IsUp());

    // With true as the last argument the call takes the skill off the ring, where PutOnRing()
    // passes false.
    for (const int skill : {kAura, kVigour}) skills().setaauxiliaryskillInfo(skill, 7, kIcon, true);
    EXPECT_EQ(OwnNpc()->m_nAuraSkill, 0);
    EXPECT_EQ(OwnNpc()->m_nLifeMaxNormal, life - 100);
    EXPECT_EQ(Shown(), Ring{});
    EXPECT_EQ(Stored(), Ring{});
}

TEST_F(Buttons, ComeBackAtTheNextLoginAndCloseRanks) {
    skills().setattackSprInfo(kFireball, 7, kIcon, true);
    for (const int skill : {kAura, kVigour, kBlessing}) PutOnRing(skill);
    skills().setaauxiliaryskillInfo(kVigour, 7, kIcon, true);
    // Restoring within a session keeps the gap that vigour left in slot 1. Only the login below
    // moves the blessing up from slot 2 to 1, and writes the closed ring back.
    skills().RestoreSkills();  // as after a switch of servers
    EXPECT_EQ(Shown(), (Ring{kAura, 0, kBlessing, 0}));

    LogInAgain();
    EXPECT_EQ(ClientPlayer().m_nLeftSkill, kFireball);
    EXPECT_EQ(rig.stage.find("main_skill")->tag(), kFireball);
    EXPECT_EQ(Shown(), (Ring{kAura, kBlessing, 0, 0}));
    EXPECT_EQ(Stored(), Shown());
    // The genre moves along with its skill; 7 is what PutOnRing() passed.
    EXPECT_EQ(SkillStore::ReadRing(1).genre, 7);
}

TEST_F(Buttons, TheMainOneRefusesWhatWasNotLearnedAndReturnsToTheWeapon) {
    skills().setattackSprInfo(kFireball, 7, kIcon, true);
    skills().setattackSprInfo(kUnlearned, 7, kIcon, true);
    EXPECT_EQ(ClientPlayer().m_nLeftSkill, kFireball);
    EXPECT_EQ(SkillStore::ReadMain().skill, kFireball);

    // Skill 0 clears the choice. The character falls back to the blow, but 0 is stored, not the
    // blow, so a fallback is not mistaken for a choice.
    skills().setattackSprInfo(0, 0, "", true);
    EXPECT_EQ(ClientPlayer().m_nLeftSkill, kBlow);
    EXPECT_EQ(SkillStore::ReadMain().skill, 0);
    EXPECT_TRUE(rig.stage.find("main_skill")->child("zq.skill.artwork"));
}

TEST_F(Buttons, TheMainOneAttacksTheNearestEnemy) {
    rig.Meet({.x = kHome.x + 64, .y = kHome.y});
    rig.Tap(MiddleOf("main_skill"));
    rig.Frames(20);
    ASSERT_FALSE(Casts().empty());
    EXPECT_EQ(Casts()[0].skill, kBlow);
    // For a cast at a character, y carries its id and not a coordinate.
    EXPECT_EQ(Casts()[0].y, 20001);
    EXPECT_EQ(range().PersistentSkill(), kBlow);
}

TEST_F(Buttons, ATrapIsLaidWhereTheGroundWasTappedAtAnyZoom) {
    constexpr Vec2 kTapped{148, 400};  // too far aside to walk there
    PutOnRing(kTrap);
    rig.Frames(30);
    for (const float zoom : {1.f, 0.5f, 2.f}) {
        g_GameWorld->view().setCameraZoom(zoom);
        rig.Tap(kTapped);
        // The tap comes before Forget() and the cast after it, so only the trap's own message is
        // counted while the tapped place is still remembered.
        rig.Forget();
        skills().auxiliaryskillCallback(0);
        ASSERT_EQ(Casts().size(), 1u) << zoom;
        const Vec2 laid = rig.PointOf(MapPoint{Casts()[0].x, Casts()[0].y});
        EXPECT_NEAR(laid.x, kTapped.x, 2) << zoom;
        EXPECT_NEAR(laid.y, kTapped.y, 2) << zoom;
        rig.Step(40);
    }
}

TEST_F(Buttons, AMaskShrinksWithTheCoolDown) {
    PutOnRing(kFireball);
    const SkillButtonSlot& slot = skills().slots()[0];
    skills().customSkillAttack(kFireball, {700, 285});
    ASSERT_TRUE(rig.stage.until([&] { return slot.nextUseFrame != 0; }));
    EXPECT_NEAR(slot.mask->scaleY(), 1, 0.03);

    // The fireball's cool-down is 36 frames, so with 9 left the mask stands at 9 / 36 = 0.25. At 0
    // left the slot's nextUseFrame is reset as well.
    SubWorld.m_dwFrame = slot.nextUseFrame - 9;
    skills().UpdateCooldowns();
    EXPECT_FLOAT_EQ(slot.mask->scaleY(), 0.25f);
    SubWorld.m_dwFrame += 9;
    skills().UpdateCooldowns();
    EXPECT_EQ(slot.mask->scaleY(), 0);
    EXPECT_EQ(slot.nextUseFrame, 0u);

    // The full length is taken from the moment the time is set: 72 frames, of which 18 pass,
    // leaving 54 / 72 = 0.75.
    skills().setSkillNextUseTime(SubWorld.m_dwFrame + 72, kFireball);  // a higher level may take longer than the first
    SubWorld.m_dwFrame += 18;
    skills().UpdateCooldowns();
    EXPECT_FLOAT_EQ(slot.mask->scaleY(), 0.75f);
    SubWorld.m_dwFrame -= 5000;  // the next server's clock
    skills().UpdateCooldowns();
    // A jump of the clock must clear the mask, not stretch it or leave the button covered for
    // thousands of frames.
    EXPECT_EQ(slot.mask->scaleY(), 0);
}

TEST_F(Buttons, ASkillWithoutItsIconHoldsASlotButIsNotStored) {
    skills().setaauxiliaryskillInfo(kFireball, 7, "", false);
    EXPECT_FALSE(skills().InAuxiliary(kFireball)) << "without even a path the plus stays";

    skills().setaauxiliaryskillInfo(kFireball, 7, "\\spr\\lost.spr", false);
    // The icon's file does not exist, yet the slot has to stand a tap, a cool-down and a drawn
    // frame.
    skills().auxiliaryskillCallback(0);
    skills().setSkillNextUseTime(5000, kFireball);
    rig.Frames();
    EXPECT_TRUE(skills().InAuxiliary(kFireball));
    EXPECT_EQ(Stored(), Ring{});

    // The skill is found by its number, so it can be taken off even though the icon differs from
    // the one it was added with.
    skills().setaauxiliaryskillInfo(kFireball, 7, kIcon, true);
    EXPECT_EQ(Shown(), Ring{});
}

TEST_F(Buttons, ThePlateTakesTheColourOfTheRoundIcon) {
    engine::Node* const face = ZqSkillButtonVisual::Create(_getinidata.findinidata_one(kIcon, 0), 200);
    face->setPosition(500, 300);
    g_GameWorld->add(face, 100);
    rig.Frames();
    EXPECT_EQ(rig.stage.pixel({500, 300}), (engine::Color{255, 0, 0}));

    // The face is 200 wide around (500, 300). The point is 80 off both ways: inside the half width
    // of 100, but about 113 from the middle and so outside the circle.
    const engine::Color plate = rig.stage.pixel({580, 380});  // in the icon's square, outside its circle
    EXPECT_NEAR(plate.r, 199, 2);
    EXPECT_NEAR(plate.g, 20, 2);
}

TEST_F(Buttons, InputModesAreReadOnceAndADamagedFileIsLeftAlone) {
    rig.folder.AddLoose("SkillSettings.ini",
                        "[ManualTargetSkill]\nskill10=1\nskill11=1\n[NavigationSkill]\nskill10=1\n");
    // Both skills already have a mode in the file, so the automatic one must not replace it. Skill
    // 10 stands in both sections, and Navigation wins.
    ZqEnsureAuxiliarySkillAutoTarget(11);
    EXPECT_EQ(ZqGetSkillInputMode(10), SkillInputMode::Navigation);
    EXPECT_EQ(ZqGetSkillInputMode(11), SkillInputMode::ManualTarget);

    rig.folder.AddLoose("SkillSettings.ini", "PACK cut short");
    // Setting a mode would normally write the file. One that cannot be read is left byte for byte
    // as it is, and the modes already in memory stay until the cache is refreshed.
    ZqEnsureAuxiliarySkillAutoTarget(12);
    EXPECT_EQ(engine::asText(engine::readFile(engine::storage() + "SkillSettings.ini")), "PACK cut short");
    EXPECT_EQ(ZqGetSkillInputMode(10), SkillInputMode::Navigation);
    _refreshSkillModeCache();
    EXPECT_EQ(ZqGetSkillInputMode(10), SkillInputMode::None);
}
