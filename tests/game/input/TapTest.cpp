/*
 * Taps the game stage and checks what comes of it: a walk, a locked target, an action menu, a
 * noted stall or nothing. Walks() is the shared probe: it clears the own character's command, taps
 * while no time passes and reads the command back. The fixture puts its own action menu into a
 * global table, where it notes the tapped NPC in menuFor, and empties the tables when it goes. The
 * later tests put something in the finger's way, such as a trade, a locked button or a bar being
 * dragged, and check when the tap still gets through.
 */
#include "base/ClientState.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/world/KObjSet.h"
#include "game/hud/Hud.h"
#include "game/hud/HudButtons.h"
#include "game/input/WorldTouch.h"
#include "game/ports/SocialPort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "tests/core/world/WorldFiles.h"
#include "tests/game/GameRig.h"

#include <gtest/gtest.h>

using engine::Vec2;
using namespace std::chrono_literals;

namespace {

constexpr Vec2 kGround{400, 400};

class Tapping : public testing::Test, public GameRig {
protected:
    Tapping() : GameRig(AddObjectTable) {
        // The lambda captures this, so the destructor has to empty the table before the fixture is
        // gone. It opens no window and only records whom the menu was meant for.
        g_SocialWindows.actionMenu = [this](std::string_view, int npc, int, const OnClose&) {
            menuFor = npc;
            return nullptr;
        };
        Frames(30);
    }
    ~Tapping() override {
        g_SocialWindows = {};
        g_ItemWindows = {};
    }

    /// Whether the character is sent to the very point. No time passes.
    bool Walks(Vec2 point) {
        // A leftover command would pass for a new walk. The two parameters are not cleared, so the
        // kind must be checked together with them below.
        own.m_nCmdKind = NPCCMD::None;
        stage.down(point);
        stage.up();
        stage.step(0ms);
        // The command holds whole map points, so it is converted back to the stage before
        // comparing, and a difference of up to 2 is let through.
        const Vec2 miss = PointOf(MapPoint{own.m_nCmdParam1, own.m_nCmdParam2}) - point;
        return own.m_nCmdKind != NPCCMD::None && std::abs(miss.x) <= 2 && std::abs(miss.y) <= 2;
    }

    // These are initialised in this order and before the constructor's body: Play() has to start
    // the world before OwnNpc() can be dereferenced, and both have to come before the 30 frames.
    KgameWorldVN& world = Play();
    KNpc& own = *OwnNpc();
    int menuFor = 0;
};

}  // namespace

TEST_F(Tapping, TheGroundIsWalkedToInsideTheWalkAreaAtAnyZoom) {
    for (const float zoom : {1.f, 0.5f, 2.f}) {
        world.view().setCameraZoom(zoom);
        // Two opposite corners of the walk area, which spans 150 to 800 across and 210 to 450 up,
        // so the edges belong to it. It is fixed on the stage; the zoom must not shift it.
        for (const Vec2 inside : {Vec2{150, 450}, {800, 210}}) EXPECT_TRUE(Walks(inside)) << zoom << " " << inside.x;
    }
    // Each point misses a single edge by a tenth. The zoom is still 2 here, left over from the
    // loop above.
    for (const Vec2 outside : {Vec2{149.9f, 400}, {800.1f, 250}, {400, 209.9f}, {400, 450.1f}})
        EXPECT_FALSE(Walks(outside)) << outside.x << ", " << outside.y;
}

TEST_F(Tapping, TheGroundClearsBothLocks) {
    own.m_nAttackTarget = Meet();
    own.m_nObjectTarget = 1;
    // At x 100 the tap is left of the walk area, which begins at 150, so no walk is expected and
    // the result is ignored. The locks have to go all the same.
    Walks({100, 400});
    EXPECT_EQ(own.m_nAttackTarget + own.m_nObjectTarget, 0);
}

TEST_F(Tapping, WhoIsTappedDecidesOnMenuAndWalk) {
    auto foe = ServerSays::OtherPlayer(20001, "Foe");
    foe.camp = 2;
    const struct {
        const char* who;
        ServerSays::Npc npc;
        bool stall, menu, walks;
    } rows[] = {
        {"monster", {}, false, false, true},
        {"person", {.row = 1, .kind = 3, .camp = 6}, false, true, false},
        {"friend", ServerSays::OtherPlayer(20001, "Friend"), false, true, false},
        {"foe", foe, false, false, false},
        {"seller", ServerSays::OtherPlayer(20001, "Seller"), true, false, false},
    };
    // The own side is camp 1 and the foe camp 2. Fight mode and PK state are the same in every
    // row, so only the NPC's data and its stall can make the results differ.
    own.m_cCamp = own.m_cCurrentCamp = NpcCamp{1};
    own.m_nPKState = 1;
    for (const auto& r : rows) {
        const int npc = Meet(r.npc);
        Npc[npc].m_cStallOpen = r.stall;
        Npc[npc].m_cFightMode = true;
        Npc[npc].m_nPKState = 1;
        menuFor = 0;
        EXPECT_EQ(Walks(PointOf(npc)), r.walks) << r.who;
        EXPECT_EQ(menuFor, r.menu ? npc : 0) << r.who;
        EXPECT_EQ(world.touch().TappedStall().title, r.stall ? "Seller" : "") << r.who;
        // The rows share server id 20001, so each NPC has to leave before the next one arrives.
        Receive(ServerSays::Gone(20001));
    }
}

TEST_F(Tapping, AThingIsLockedButNotByWhoKeepsAStall) {
    const MapPoint place{own.GetMpsPos().x + 100, own.GetMpsPos().y};
    practice::Message sword(ServerSays::Answer::SyncObject, 41);
    Receive(sword.Put(4, 30001).Put<int>(8, kSword).Put(12, place.x).Put(16, place.y).Text(35, "sword"));
    const int thing = ObjSet.FindID(30001);
    ASSERT_TRUE(thing);
    // The stall here is the player's own. The same tap is made twice, so the stall alone explains
    // why the first one locks nothing.
    own.m_cStallOpen = true;
    Walks(PointOf(place) + Vec2{0, 5});
    EXPECT_EQ(own.m_nObjectTarget, 0);
    own.m_cStallOpen = false;
    Walks(PointOf(place) + Vec2{0, 5});
    EXPECT_EQ(own.m_nObjectTarget, thing);
}

TEST_F(Tapping, NothingHappensWhileSomethingElseHasThePlayer) {
    struct Wager : MarketPort {
        bool visible = false;
        bool IsWagerVisible() const override { return visible; }
    };
    auto& wager = Plug<Wager>(g_pMarket);
    g_ItemWindows.bag = [](const auto&...) { return engine::Node::create(); };
    // Each entry switches one obstacle on or off. It has to undo itself fully, because the tap
    // after it and the rows that follow count on a free stage.
    const std::function<void(bool)> rows[] = {
        [&](bool on) { sessionUp = !on; },
        [&](bool on) { ClientPlayer().m_MenuState.m_State = on ? MenuState::Trading : MenuState::Normal; },
        [&](bool on) { wager.visible = on; },
        [&](bool on) {
            // Finger 2 holds the stick, which leaves the default finger free for the tap in
            // Walks().
            on ? stage.down({100, 150}, 2) : stage.up(2);
        },  // the stick
        [&](bool on) { on ? world.openers().mItemsCallback() : world.windows().closeDialog(false); },
    };
    for (const auto& set : rows) {
        set(true);
        EXPECT_FALSE(Walks(kGround)) << &set - rows;
        set(false);
        EXPECT_TRUE(Walks(kGround)) << &set - rows;
    }

    own.m_nCmdKind = NPCCMD::None;
    stage.down(kGround);  // a wager that comes and goes under the finger
    // The wager is gone again by the time the finger lifts, so looking only at the lift would let
    // the walk through. The step in between gives the touch a chance to notice it.
    wager.visible = true;
    stage.step(0ms);
    wager.visible = false;
    stage.up();
    stage.step(0ms);
    EXPECT_EQ(own.m_nCmdKind, NPCCMD::None);
}

TEST_F(Tapping, NobodyIsMetBehindALockedButton) {
    const int person = Meet({.row = 1, .kind = 3, .camp = 6});
    // A shown button keeps the tap from the person even while it is locked. The hidden one in the
    // second row must not, so there the menu opens.
    for (const auto& [name, shown] : {std::pair{"exchange", true}, {"exchange", false}, {"cave", true}}) {
        SCOPED_TRACE(name);
        menuFor = 0;
        engine::Node* const button = stage.find(name);
        // A node's position is in its parent's space, so the person's stage point is converted
        // first.
        button->setPosition(button->parent()->toLocal(PointOf(person)));
        button->setVisible(shown);
        world.hud().buttons().setDialogEnble(false);
        stage.down(PointOf(person));
        stage.step(0ms);
        world.hud().buttons().setDialogEnble(true);  // the touch closes what has locked them, such as a player's card
        stage.up();
        stage.step(0ms);
        EXPECT_EQ(menuFor, shown ? 0 : person);
    }
}

TEST_F(Tapping, AFingerOnTheQuickUseBarDragsItOnceItIsUnlockedAndIsNoTap) {
    struct Bar : engine::Node, QuickUseBarWindow {
        bool touched = false, unlocked = false;
        Vec2 moved;
        bool isTouched() const override { return touched; }
        bool isUnlocked() const override { return unlocked; }
        // Sums the steps, so the total does not depend on how many moves report the drag.
        void moveLayer(Vec2 to, Vec2 from) override { moved = moved + to - from; }
        void EndedLayer() override { touched = false; }
    };
    auto* const bar = engine::make<Bar>();
    world.windows().Open(WorldWindowTag::QuickUseBar, [bar](const OnClose&) { return bar; });
    own.m_nCmdKind = NPCCMD::None;
    for (const bool unlocked : {false, true}) {
        // EndedLayer() clears the flag when a touch ends, so each pass sets it anew. Were it to
        // stay set, the walk at the end of the test would fail.
        bar->touched = true;
        bar->unlocked = unlocked;
        stage.down(kGround);
        stage.move(kGround + Vec2{30, 10});
        stage.up();
        stage.step(0ms);
        // The sum runs on over both passes: the locked one must add nothing, or the second would
        // not end at exactly (30, 10).
        EXPECT_EQ(bar->moved, unlocked ? Vec2(30, 10) : Vec2());
        EXPECT_EQ(own.m_nCmdKind, NPCCMD::None);
    }
    EXPECT_TRUE(Walks(kGround)) << "the end of the touch has freed the bar";
}
