// Fighting by the HUD's buttons.

#include "core/npc/Directions.h"
#include "core/world/KSubWorld.h"
#include "game/KgameWorldVN.h"
#include "game/hud/Captions.h"
#include "game/skills/SkillButtons.h"
#include "game/skills/SkillInputMode.h"
#include "game/skills/SkillRange.h"
#include "sample/server/game/Realm.h"
#include "scene/draw/WorldView.h"
#include "tests/flow/Errands.h"
#include "tests/flow/screen/ScreenRoad.h"

using engine::Vec2;
using practice::Point;
using namespace sample::MapId;
using namespace sample::SkillId;

// The marker is taken to exist even when there is no target. It is hidden rather than removed, so
// the tests ask isShown.
static engine::Node& Marker() { return *g_pWorldView->root().child(TargetMarker::kTag); }
static bool IsFramed() { return g_GameWorld->captions().isTargetInfoOpen(); }
static bool ShowsRange() { return g_GameWorld->skillRange().IsUp(); }
// The mask shrinks from the full height of 1 as the cooldown runs down, so its vertical scale is
// the share that is left.
static float CooldownLeft(int slot) { return g_GameWorld->skills().slots()[slot].mask->scaleY(); }

TEST_P(PlayRoad, FightsByTheButtonsAndPicksUp) {
    PutAt(Field, "arrival");
    const Point start = Here();
    // The order matters: Shield is put on first and lands on ring_0, which is tapped for the buff
    // below.
    for (const int skill : {Shield, Frost, Fireball}) PressForSkill(stage, skill, "extra.spr");
    const auto hasBuff = [&] { return stage.find("icons")->child(Shield) != nullptr; };

    EXPECT_FALSE(hasBuff());
    Tap("ring_0");
    ASSERT_TRUE(Until(hasBuff, 2s));
    EXPECT_GT(CooldownLeft(0), 0.8f);
    Pass(1s);

    const KNpc& foe = PlaceMonster("goblin_elite", 150);
    // Neither the frame nor the marker may be there before the first attack, or their presence
    // later would say nothing about it.
    EXPECT_FALSE(IsFramed() || Marker().isShown());
    Tap("main_skill");
    // The number over a wounded character is named by its pool index, so this waits for damage to
    // this foe and not to another.
    const auto showsNumber = [&] { return stage.find("blood_" + std::to_string(foe.m_nPoolIndex)) != nullptr; };
    ASSERT_TRUE(Until(showsNumber, 5s));
    Pass(0.15s);
    EXPECT_TRUE(IsFramed() && Marker().isShown() && ShowsRange());
    EXPECT_TRUE(stage.shows(std::to_string(foe.m_nCurLife) + "/" + std::to_string(foe.m_nCurLifeMax)));

    // The normal zoom of 1 comes last, so the rest of the test goes on with it.
    for (const auto& [zoom, name] : {std::pair{0.5f, "0.5"}, {2.f, "2"}, {1.f, "1"}}) {
        SCOPED_TRACE(zoom);
        g_pWorldView->setCameraZoom(zoom);
        // The capture keeps the life as it was when the wait began. A further loss proves that the
        // fight goes on at this zoom.
        ASSERT_TRUE(Until([&, life = foe.m_nCurLife] { return foe.m_nCurLife < life; }, 2s));
        Pass(0.15s);
        // Both points are brought to the display before they are compared, so the limit of 2 means
        // the same at each zoom.
        const Vec2 off = g_pWorldView->worldRootToScreenPoint(Marker().position()) - OnScreen(PointOf(foe));
        EXPECT_LT(std::hypot(off.x, off.y), 2);
        SavePicture(std::string("screen-fight-zoom-") + name);
    }

    // Leaves the foe a single point on the server, so the next hit kills it however much life it
    // had.
    server.Do([&](practice::Realm& realm) { realm.Find(foe.m_dwServerId)->life = 1; });
    ASSERT_TRUE(Until([&] { return foe.IsDead(); }, 2s));
    EXPECT_LE(foe.m_nStateFrame, 1);  // the whole fall is seen
    Pass(1.5s);
    EXPECT_FALSE(IsFramed() || Marker().isShown() || ShowsRange());
    EXPECT_LT(CooldownLeft(0), 0.5f);

    Tap(stage.find("icons")->child(Shield));
    EXPECT_TRUE(stage.find("stateDescription"));
    SavePicture("screen-loot");
    // Ends when nothing is left. A tap may take one thing or several, but the number must fall
    // within five seconds, or the assertion leaves the test instead of looping on.
    while (const size_t left = Loot().size()) {
        Tap("pick");
        ASSERT_TRUE(Until([&] { return Loot().size() < left; }, 5s));
        Pass(0.2s);
    }
    EXPECT_GT(ClientPlayer().m_ItemList.GetEquipmentMoney(), 0);
    EXPECT_FALSE(stage.find("pick")->isShown());
    PutAt(Field, start);
}

TEST_P(ScreenRoad, AFightEndsWithTheMapOrTheServerAndTheButtonsStay) {
    PressForSkill(stage, Fireball, "extra.spr");
    // The three ways lead from Field to Mine, back to Field and on to Village. The order matters,
    // since each must end on another map than it began on for the wait below to succeed. The first
    // moves the character on the server, the other two go through a switch.
    const std::function<void()> partings[] = {
        [&] { server.Put(character, Mine, server.PlaceOf(Mine, "arrival")); },
        [&] { server.Switch(character, Field); },
        [&] { server.Switch(character, Village); },
    };
    PutAt(Field, "arrival");
    for (const auto& part : partings) {
        // The distance from the array's start is the index, 0 to 2, which names the parting that
        // failed.
        SCOPED_TRACE(&part - partings);
        // The reference is read only before the parting; after it the place in the array may no
        // longer stand for this foe.
        const KNpc& foe = PlaceMonster("minotaur", 120);
        Tap("ring_0");
        ASSERT_TRUE(Until([&] { return foe.m_nCurLife < foe.m_nCurLifeMax; }, 2s));
        EXPECT_TRUE(IsFramed() && Marker().isShown() && ShowsRange());

        // Noted before the parting, so that the wait compares with the map being left.
        const int map = SubWorld.m_nMapId;
        part();
        ASSERT_TRUE(Until([&] { return SubWorld.m_nMapId != map; }, 1s));
        ASSERT_TRUE(ReachesWorld());
        Pass(5s);  // the stored skills are put on anew
        EXPECT_FALSE(IsFramed());
        EXPECT_FALSE(Marker().isShown());
        EXPECT_FALSE(ShowsRange());
        EXPECT_EQ(Ring(), (std::array{Fireball, 0, 0, 0}));
        if (SubWorld.m_nMapId == Mine) SavePicture("screen-mine");
    }
}

// Goes through four input modes, each without and with a held stick, and counts the casts in three
// phases: the press, the hold with a drag, and the lift. It also checks where the character ends
// up looking, whether he has moved and whether the foe was hit.
TEST_P(ScreenRoad, EachInputModeCastsAlsoWhileTheStickIsHeld) {
    using enum SkillInputMode;
    // The two fingers need different numbers, so that lifting one leaves the other on the display.
    constexpr int kStickFinger = 1, kSkillFinger = 2;
    // One row for each mode. AutoTarget casts on the press and once more while held, turned to the
    // foe in the west; ManualTarget casts just on the lift, along the drag to the east.
    const struct {
        SkillInputMode mode;
        int onPress, whileHeld, onLift;  // casts
        Vec2 towards;                    // the foe is west, the drag leads east, the character looks south
    } rows[] = {
        {None, 1, 0, 0, {0, 1}},
        {AutoTarget, 1, 1, 0, {-1, 0}},
        {ManualTarget, 0, 0, 1, {1, 0}},
        {Navigation, 1, 1, 0, {1, 0}},
    };
    PressForSkill(stage, Fireball, "extra.spr");
    const Vec2 button = stage.find("ring_0")->worldBounds().center();
    const Point start = server.PlaceOf(Field, "arrival") + Point{-200, -200};

    // The steps for which the server still holds the player busy. They run down between casts and
    // jump up with a new one.
    const auto busyOnServer = [&] {
        practice::Steps left = 0;
        server.Do(character, [&](auto&, practice::Player& player) { left = player.busy; });
        return left;
    };
    // Looks at the server every 50 ms and counts the rises. Readings of 0, 12, 11, 10, 12 hold two
    // of them and so two casts. Two casts between neighbouring looks would count as one, so the
    // steps must stay short.
    const auto castsIn = [&](engine::Seconds time) {
        int casts = 0;
        for (practice::Steps busy = busyOnServer(); time.count() > 0; time -= 50ms) {
            Pass(50ms);
            // The new reading goes into busy while the old one comes back as before, so each look
            // is compared with the one just ahead of it.
            const practice::Steps before = std::exchange(busy, busyOnServer());
            casts += busy > before;
        }
        return casts;
    };
    for (const bool steers : {false, true})
        for (const auto& row : rows) {
            SCOPED_TRACE(testing::Message() << "mode " << static_cast<int>(row.mode) << (steers ? ", stick" : ""));
            // Set anew for each row, because the mode stays with the skill from one row to the
            // next.
            ASSERT_TRUE(ZqSetSkillInputMode(Fireball, row.mode));
            PutAt(Field, start);
            // Each row casts, so the mana is filled up first; otherwise a later row could miss a
            // cast for want of it.
            server.Do(character, [](auto&, practice::Player& player) { player.mana = player.mostMana; });
            const uint32_t foe = server.PlaceMonster("minotaur", Field, start + Point{-180, 0});
            Pass(0.2s);
            // The stick is pushed in both halves, so the character looks south at the start of
            // each row. Without steering it is let go again before the skill button is pressed.
            HoldStick({0, -1});
            Pass(0.2s);
            if (!steers) stage.up(kStickFinger);
            Pass(0.1s);

            stage.down(button, kSkillFinger);
            EXPECT_EQ(castsIn(0.3s), row.onPress);
            // The drag goes east, away from the foe, so that aiming by the drag and aiming by the
            // target give different directions.
            stage.move(button + Vec2{200, 0}, kSkillFinger);
            EXPECT_EQ(castsIn(1.2s), row.whileHeld);
            if (row.mode == Navigation && steers) SavePicture("screen-aiming");
            // Taken before the lift, to tell whether the walk goes on through the cast and after
            // it.
            const Point held = Here();
            stage.up(kSkillFinger);
            EXPECT_EQ(castsIn(0.1s), row.onLift);
            // The product of the two directions is 1024 when they agree and 0 at a right angle.
            // More than 900 allows about 28 degrees to either side.
            EXPECT_GT(DirX(Own().m_nDir) * row.towards.x + DirY(Own().m_nDir) * row.towards.y, 900);  // of 1024

            Pass(1.2s);
            // With the stick held he must have gone on by more than 20 to the south; without it he
            // must not.
            EXPECT_EQ(Here().y > held.y + 20, steers);
            // The foe stands in the west, so only the mode that turns to him may cost him life.
            EXPECT_EQ(Known(foe)->m_nCurLife < Known(foe)->m_nCurLifeMax, row.mode == AutoTarget);
            if (steers) stage.up(kStickFinger);
            // Removed by its id, so that the next row's AutoTarget does not find this foe beside
            // its own.
            server.Do([&](practice::Realm& realm) { realm.Remove(*realm.Find(foe)); });
        }
    PutAt(Field, start);
}
