/*
 * Draws a character's picture and checks which sprites appear, in which frame and order, how high
 * things over its head lie, and what it sounds like. The fixture enters a world with the own
 * character; tests change its looks, action, effects or title and compare the names that Draw
 * returns. Time is the game's frame counter, which tests advance by hand, while trails fade with
 * the steps of the stage. Some display switches are global, so a test that turns one off turns it
 * on again.
 */
#include "base/DisplaySettings.h"
#include "base/file/KPakFile.h"
#include "base/text/Literals.h"
#include "core/DisplayOptions.h"
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/ports/PlacePort.h"
#include "core/ports/SoundPort.h"
#include "core/world/KSubWorld.h"
#include "engine/app/Alert.h"
#include "scene/draw/DrawQueue.h"
#include "scene/draw/OverheadNode.h"
#include "scene/draw/Overheads.h"
#include "scene/npc/KNpcRes.h"
#include "tests/base/Damage.h"
#include "tests/scene/Drawn.h"
#include "tests/scene/FigureFiles.h"
#include "tests/scene/Pictures.h"
#include "tests/scene/SceneRig.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace std::chrono_literals;
using Names = std::vector<std::string>;

namespace {

// The sprites a drawing is searched for. Results come in the order of drawing, not of this list,
// and a sprite that is not listed here goes unnoticed.
const Names kBody = {"hero/shadow", "hero/head0",   "hero/head1",  "hero/body0",  "hero/body1",  "hero/shoot0",
                     "hero/shoot1", "hero/weapon1", "hero/horse0", "hero/horse1", "goblin/body", "goblin/bodyb"};
// The body is included to show which effects lie behind it and which in front.
const Names kEffects = {"state1", "state2", "state6", "state7", "state8", "state9", "flash", "sign2", "hero/body0"};

/// The own character's picture, driven by hand. Its feet are in the middle of the screen.
class Figure : public testing::Test {
protected:
    Figure() {
        rig.Tick();
        picture.ClearSpecialSpr();
        Wear({});
    }

    void Wear(const NpcFeature& feature) { picture.ChangeFeature("MainMan", feature); }
    void States(const std::vector<uint8_t>& graphics) { picture.SetState(graphics); }

    /// What of these sprites one drawing shows, without their folders.
    Names Draw(Names sprites, int dir = 0, int frames = 10, int frame = 0) {
        rig.Paint([&] { picture.Draw(Npc[own], dir, frames, frame); });
        for (auto& sprite : sprites) std::ranges::replace(sprite, '/', '\\');
        Names drawn = Drawn(rig.stage, sprites);
        // For a name without a folder, find returns npos and adding 1 wraps to 0, so nothing is
        // erased.
        for (auto& name : drawn) name.erase(0, name.find('\\') + 1);
        return drawn;
    }
    // Effects take their step from this counter, so drawing twice without advancing it shows the
    // same frame.
    Names DrawNextFrame(const Names& sprites) {
        SubWorld.m_dwFrame++;
        return Draw(sprites);
    }

    /// How far up the screen an effect's lower edge was drawn.
    int EffectRise() const {
        for (int y = 0; y < 200; y++)
            if (rig.stage.pixel({520.5f, 292.5f + y}) == engine::Color{255, 0, 255}) return y;
        return -1;
    }
    /// To two pixels.
    int EffectHeight() const { return EffectRise() * 1024 / 887; }

    // The members below are initialised from one another in this order: the view and the character
    // need the rig, and the picture needs the character's index.
    SceneRig rig{[](GameFolder& folder) {
        folder.AddLoose("settings/playertitle.txt", "TitleName\tSpeicalGraphic\nhero\t9\n");
        AddPicture(folder, "ui/state/life_normal.png", 40, 4);
        folder.AddLoose("spr/sign1.spr",
                        TestSprite{.width = 40, .height = 8, .color = {255, 0, 255}, .centred = false}.Bytes());
    }};
    WorldView& view = rig.ShowWorld();
    const int own = rig.EnterWorld();
    KNpcRes& picture = NpcRes(own);
};

}  // namespace

// A circle has 64 directions and these sprites have 8, with two frames each. Direction 60 rounds
// up and wraps to 0. Direction 4 rounds to 1, whose frames are 2 and 3, and time 5 of 10 picks the
// second. Direction 32 is 4, so time 4 of 10 gives frame 8. A time past the end stays on the
// direction's last frame, and direction -1 draws nothing.
TEST_F(Figure, PartsShowTheFrameOfDirectionAndTimeInTheOrderOfTheDirection) {
    Wear({.helm = 1, .weapon = 1});
    EXPECT_EQ(Draw(kBody, 60), (Names{"shadow", "head1", "body0", "weapon1"}));
    EXPECT_EQ(Draw(kBody, 4, 10, 5), (Names{"shadow#3", "head1#3", "body0#3", "weapon1#3"}));
    EXPECT_EQ(Draw(kBody, 32, 10, 4), (Names{"shadow#8", "weapon1#8", "head1#8", "body0#8"}));
    EXPECT_EQ(Draw(kBody, 0, 10, 50), (Names{"shadow#1", "head1#1", "body0#1", "weapon1#1"})) << "beyond its end";
    EXPECT_EQ(Draw(kBody, -1), Names{});

    nIsShowShadow = false;
    EXPECT_EQ(Draw(kBody), (Names{"head1", "body0", "weapon1"}));
    nIsShowShadow = true;
}

// With a length of 0 the step comes from the game's frame counter instead of the frame passed in.
// Direction 8 of 64 is the sprite's direction 1, hence frames 2 and 3.
TEST_F(Figure, WithoutALengthEachSpriteTurnsAndThenSteps) {
    EXPECT_EQ(Draw({"hero/body0"}, 8, 0), Names{"body0#2"});
    SubWorld.m_dwFrame++;
    EXPECT_EQ(Draw({"hero/body0"}, 8, 0), Names{"body0#3"});
}

// The action asked for is kept apart from the one shown. A weapon turns the attack into the
// shooting sprite, mounting replaces that with the riding body, and dismounting brings it back
// without another SetAction.
TEST_F(Figure, WeaponAndMountChooseTheAction) {
    picture.SetAction(NpcAction::Attack1);
    EXPECT_EQ(picture.Action(), 9);
    Wear({.armor = 1, .weapon = 1});
    EXPECT_EQ(Draw(kBody), (Names{"shadow", "head0", "shoot1", "weapon1"}));

    picture.SetRideHorse(true);  // riders only have an action for standing
    EXPECT_EQ(Draw(kBody), (Names{"shadow", "horse0", "head0", "body1", "weapon1"}));
    picture.SetHorse(1);
    EXPECT_EQ(Draw(kBody)[1], "horse1");
    picture.SetRideHorse(false);
    EXPECT_EQ(Draw(kBody), (Names{"shadow", "head0", "shoot1", "weapon1"}));
}

// A failed Init does not leave the goblin in place: the picture is then empty, and changing its
// action or drawing it shows nothing.
TEST_F(Figure, AnOrdinaryKindShowsItsOneSpriteWhateverItWearsAndAnUnknownOneNothing) {
    ASSERT_TRUE(picture.Init("goblin"));
    picture.ChangeFeature("goblin", {1, 1, 1, 1, 1});
    EXPECT_EQ(Draw(kBody), (Names{"bodyb", "body"}));
    EXPECT_FALSE(picture.Init("ghost"));
    picture.SetAction(NpcAction::Run);
    EXPECT_EQ(Draw(kBody), Names{});
}

// Effects are drawn in an order of their own, not in that of the list, and 0 stands for none.
// Setting a list again does not restart the effects that stay: state9 goes on to frame 2 and is
// back at 0 after four game frames. state8 lies behind the body in the first half of its loop and
// in front of it in the second.
TEST_F(Figure, EffectsLoopAndOneOnTheBodyGoesRoundIt) {
    States({9, 8, 1});
    EXPECT_EQ(Draw(kEffects), (Names{"state1", "state8", "state9", "body0"}));
    DrawNextFrame(kEffects);
    States({1, 0, 8, 9});
    EXPECT_EQ(DrawNextFrame(kEffects), (Names{"state1#2", "state9#2", "body0", "state8#2"}));
    DrawNextFrame(kEffects);
    States({9});
    EXPECT_EQ(DrawNextFrame(kEffects), (Names{"state9", "body0"}));
    EXPECT_TRUE(picture.HasActiveMobileCombatVisual());
    States({});
    EXPECT_FALSE(picture.HasActiveMobileCombatVisual());
}

// Effects 1 to 6 fill the places over the head, so 7 is lost. 9 belongs elsewhere on the body and
// still shows, and 200 shows nothing. 3, 4 and 5 are missing from the result only because kEffects
// does not list them.
TEST_F(Figure, ASeventhEffectOverTheHeadIsDropped) {
    States({1, 2, 3, 4, 5, 6, 7, 9, 200});
    EXPECT_EQ(Draw(kEffects), (Names{"state1", "state2", "state6", "state9", "body0"}));
}

// SetSprState goes through the title table, whose first row names graphic 9, while SetStateGraphic
// takes the graphic itself. Either one replaces the title before it. A number beyond the table
// leaves no title at all.
TEST_F(Figure, ItHasOneTitleAtATimeWhichThePlayerMaySwitchOff) {
    picture.SetSprState(1);
    EXPECT_EQ(Draw(kEffects), (Names{"state9", "body0"}));
    picture.SetStateGraphic(2);
    EXPECT_EQ(Draw(kEffects), (Names{"body0", "state2"}));
    picture.SetStateGraphic(8);
    for (const Names& shown : {Names{"state8#1", "body0"}, {"body0", "state8#2"}, {"body0", "state8#3"}})
        EXPECT_EQ(DrawNextFrame(kEffects), shown);
    nIsShowTitle = false;
    EXPECT_EQ(Draw(kEffects), Names{"body0"});
    nIsShowTitle = true;
    picture.SetSprState(INT_MAX);
    EXPECT_EQ(Draw(kEffects), Names{"body0"});
}

TEST_F(Figure, WhatIsOverItsHeadRisesAndSinksWithIt) {
    KNpc& npc = Npc[own];
    for (const PartGroup group : {PartGroup::Helm, PartGroup::Armor})
        picture.SetPartInfo(0, group, 9);  // none in the way
    // The rows build on each other, as no change is taken back: the third is still sitting and the
    // fifth still has its guild and rank.
    const struct {
        std::function<void()> change;
        int effect, title;
    } rows[] = {
        {[] {}, 70, 32},
        {[&] { picture.SetAction(NpcAction::Sit); }, 50, 12},
        {[&] { npc.m_szTongDisplay = "Guild"; }, 78, 32},
        {[&] { npc.m_bGameMaster = true; }, 98, 52},
        {[&] { picture.SetRideHorse(true); }, 126, 80},
        {[&] { npc.m_bActionIcon = npc.m_bTongLift = true; }, 90, 76},
    };
    for (const auto& row : rows) {
        row.change();
        // Effect and title use the same magenta sprite, so one is taken away before the other is
        // measured.
        States({1});
        picture.SetStateGraphic(0);
        Draw({});
        EXPECT_NEAR(EffectHeight(), row.effect, 2) << &row - rows;
        States({});
        picture.SetStateGraphic(1);
        Draw({});
        EXPECT_NEAR(EffectHeight(), row.title, 2) << &row - rows;
    }

    picture.SetMenuStateSpr(MenuState::TradeOpen);
    rig.Paint([&] { picture.DrawMenuState(npc, 100); });
    EXPECT_NEAR(EffectHeight(), 100 + 45 + 20, 2);

    // The lines must be drawn first, as LinesTop is read from them. The height of 0 passed below
    // would put the picture among the lines; instead it is raised to just above them, whichever
    // picture it is.
    view.overheads().DrawPrimitives_NpcOther(own, NPCKIND::Player);
    const float lines = view.overheads().Find(own)->LinesTop();
    EXPECT_GT(lines, 100);
    for (const MenuState state : {MenuState::TradeOpen, MenuState::TeamOpen}) {  // the latter's picture hangs lower
        picture.SetMenuStateSpr(state);
        rig.Paint([&] { picture.DrawMenuState(npc, 0); });
        EXPECT_NEAR(EffectRise(), lines + 2, 1) << "no line lies over it";
    }
}

// Both sprites last three frames, 0 to 2, and are gone on the fourth.
TEST_F(Figure, SpecialSpritesPlayOnce) {
    Npc[own].SetInstantSpr(1);
    picture.SetFrameSpr("\\spr\\sign2.spr", {5400, 10700}, 0, 100);
    EXPECT_EQ(Draw(kEffects), (Names{"flash", "body0", "sign2"}));
    DrawNextFrame(kEffects);
    EXPECT_EQ(DrawNextFrame(kEffects), (Names{"flash#2", "body0", "sign2#2"}));
    EXPECT_EQ(DrawNextFrame(kEffects), Names{"body0"});
    EXPECT_FALSE(picture.HasActiveMobileCombatVisual());

    Npc[own].SetInstantSpr(1);
    // Time runs from the moment the effect was set, not from its first drawing, so two undrawn
    // frames lead straight to frame 2.
    SubWorld.m_dwFrame += 2;  // it was not drawn
    EXPECT_EQ(Draw(kEffects), (Names{"flash#2", "body0"}));
    // Long enough for the effect to run out without being drawn. Setting the same one again must
    // then start at frame 0, not go on from the old start.
    SubWorld.m_dwFrame += 20;
    Npc[own].SetInstantSpr(1);
    EXPECT_EQ(Draw(kEffects), (Names{"flash", "body0"})) << "the next one begins anew";
}

// The title stands for all that is left out at this distance of 400 pixels. Becoming the own
// character's attack target brings it back without either of them moving.
TEST_F(Figure, AFarPlayerIsOnlyItsBodyUnlessItIsTheTarget) {
    const int far = rig.Meet(ServerSays::OtherPlayer(10002, "Bo", 5376 + 400, 10752));
    rig.Tick();
    NpcRes(far).SetStateGraphic(9);
    const auto showsTitle = [&] {
        rig.Paint([&] { Npc[far].Paint(); });
        return !Drawn(rig.stage, {"state9"}).empty();
    };
    EXPECT_FALSE(showsTitle());
    Npc[own].m_nAttackTarget = far;
    EXPECT_TRUE(showsTitle());
}

// An action of three frames makes no sound. With eight, repeated frames and later ones stay quiet
// within a round; the fall from 7 back to 1 begins a new round and sounds a second time.
TEST_F(Figure, AnActionSoundsOnceEarlyInEachRound) {
    struct Sounds : SoundPort {
        Names heard;
        void PlayFileSound(std::string_view path, bool) override { heard.emplace_back(path); }
        void StopFileSound(std::string_view path) override { heard.push_back("stop " + std::string(path)); }
    };
    AddFigureTable(rig.folder, "PlayerSound.txt", "Action\tMainLady\nact00\thum.wav\n");
    picture.Init("MainLady");
    Names& heard = rig.Plug<Sounds>(g_pSound).heard;
    for (const int frame : {0, 1, 2}) Draw({}, 0, 3, frame);
    EXPECT_EQ(heard, Names{}) << "too short";
    for (const int frame : {0, 0, 1, 2, 7, 1, 1}) Draw({}, 0, 8, frame);
    picture.StopSound();
    EXPECT_EQ(heard, (Names{"\\sound\\hum.wav", "\\sound\\hum.wav", "stop \\sound\\hum.wav"}));
}

TEST_F(Figure, ATrailLeavesFadingCopiesInThePlace) {
    // A copy is recognised by its faded green over black. The sample lies 8.5 pixels beside the
    // place and 50 above the feet.
    const auto ghostAt = [&](int x) {
        const engine::Color seen = rig.stage.pixel({x + 8.5f, 293 + 50});
        return seen.g > 55 && seen.g < 75 && seen.r == 0;
    };
    const auto moveTo = [&](int x) {  // without the view
        PlaceNpc(own, Place::At({x, 10752}));
        picture.SetPos(own, {x, 10752}, 0, false);
    };
    picture.SetBlur(true);
    rig.stage.step();
    moveTo(5376 + 100);
    rig.stage.step();
    // Map x 5376 is screen x 520, so this looks at the place that the character has just left.
    EXPECT_TRUE(ghostAt(520));
    // The copies have to fade by the stage's steps alone, without the character being drawn.
    g_pPlace->RemoveObject(SceneObjectKind::Npc, own);  // nobody draws it
    rig.stage.step(16ms, 3);
    EXPECT_FALSE(ghostAt(520));

    for (int x = 0; x < 30; x++) {  // more copies than it has slots
        moveTo(5376 + 100 - 10 * x);
        rig.stage.step();
    }
    picture.SetBlur(false);
    rig.stage.step(16ms, 7);
    // The one body left is the character itself; every copy is gone after seven steps.
    EXPECT_EQ(Drawn(rig.stage, {"hero\\body0"}).size(), 1u);
}

TEST_F(Figure, WhatNoCharacterAsksForWorksToo) {
    picture.SetLook(PartGroup::Helm, 1);
    Draw({});
    rig.Paint([&] { picture.DrawBorder(); });
    EXPECT_EQ(Drawn(rig.stage, {"hero\\head1", "hero\\shadow"}), Names{"hero\\head1"});
    EXPECT_EQ(picture.GetNormalNpcStandDir(20), 16);
}

// Nothing is compared here: the test passes if loading and drawing get through each damaged table
// without crashing or hanging.
TEST_F(Figure, DamagedTablesLeaveGaps) {
    engine::alerts().clear();
    const auto useAll = [&] {
        g_NpcResList.Init();
        for (const char* kind : {"MainMan", "goblin"}) {
            picture.Init(kind);
            picture.SetRideHorse(true);
            picture.ChangeFeature(kind, {1, 1, 1, 1, 1});
            States({1, 8, 9});
            SubWorld.m_dwFrame++;
            // The drawing is queued and then dropped, so the drawing code runs without painting a
            // frame for each table.
            view.queue().BeginMobileRepresentFrame();
            for (const int frames : {0, 10}) picture.Draw(Npc[own], 63, frames, 9);
            view.queue().CancelMobileRepresentFrame();
        }
    };
    for (const char* name : {"NpcResKind.txt", "parts.txt", "ride.txt", "order.ini", "状态图形对照表.txt"}) {
        const std::string path = "settings/npcres/" + Gbk(name), good(engine::asText(*KPakFile::ReadBytes(path)));
        int count = 0;
        WithDamagedCopies(good, [&](const std::string& bytes) {
            // Uses one damaged copy in 23, beginning with the first, to keep the run short.
            if (count++ % 23) return;
            rig.folder.AddLoose(path, bytes);
            useAll();
        });
        // Puts the good table back, so that only one table is damaged at a time.
        rig.folder.AddLoose(path, good);
    }
    // The numbers are frames, directions and interval. They try zero as a divisor, negative
    // counts, and products that do not fit into an int.
    for (const std::string numbers :
         {"0,0,0", "-5,-5,-5", "2147483647,65,1", "2147483647,2147483647,0", "2147483647,1,1"}) {
        std::string table = "Kind\tact00\tact01\ngoblin";
        AddFigureTable(rig.folder, "NpcNormalSprInfo.txt", table + "\t" + numbers + "\t" + numbers + "\n");
        useAll();
    }
}
