// The own character obeys at once, and the server a little later. In whatever haste its orders come, both must end up alike.

#include "core/npc/ai/Pursuit.h"
#include "core/player/Errand.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Fighting.h"
#include "sample/server/game/Loot.h"
#include "sample/server/game/Monsters.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/strain/Length.h"
#include "tests/flow/strain/RoughRoad.h"

#include <sstream>

using practice::Being;
using practice::BeingKind;
using practice::Doing;
using practice::Realm;

namespace {

// Each round goes through Prepare, Give and EndAlike in that order: the server sets the scene,
// random orders go in through the client's screen, and then both sides must come to rest and
// agree. The character is kept from round to round, so Prepare mends what the last round left
// instead of starting afresh.
class HastyOrders : public RoughRoad {
protected:
    void Prepare();
    void Give(int orders);
    testing::AssertionResult EndAlike();

private:
    void TapGround();
    void TapOne(BeingKind);
    void PullStick();
    void Wait(int frames);
    bool IsAtRest();

    static constexpr int kAround = 300;  ///< map pixels: less than half a screen
    engine::Seconds m_frameTime{};
    // Frames since Give began, as counted by Wait alone; the frames that Press passes by itself
    // are not in it.
    int m_frame = 0;
    std::ostringstream m_given;
};

/// In the rocky field, with foes, loot and a person nearby.
void HastyOrders::Prepare() {
    // The longer step equals kFrame, which is two logic frames, so the shorter one lets touches
    // fall between single logic frames.
    m_frameTime = chance.OneIn(3) ? 110ms : 55ms;
    server.Calm(chance.OneIn(2));
    Have([&](Realm& realm, practice::Player& own) {
        constexpr int kFoes = 3, kThings = 3, kRange = 700;
        practice::Map& field = realm.MapOf(sample::MapId::Field);
        const Point home = field.PlaceOf("goblin").at;
        if (!own.IsAlive()) Revive(realm, own);
        Restore(own, own.mostLife, own.mostMana);
        // Someone already in the field and within 700 of the goblins' place stays there. This must
        // come before near is called, since near reads own.at at each call and would otherwise
        // look around the old place.
        if (own.map != &field || !IsWithin(own.at, home, kRange)) Travel(realm, own, field, home);

        const auto near = [&] { return realm.FreePointNear(field, own.at, kAround); };
        // Three new foes come each round without a count of those present, because EndAlike
        // removes the monsters of the map. The person is not removed there, hence the count below.
        for (int foe = 0; foe < kFoes; foe++) Spawn(realm, realm.tables.FigureOf("goblin"), field, near());
        if (std::ranges::count(field.beings, BeingKind::Person, &Being::kind) == 0)
            Spawn(realm, realm.tables.FigureOf("healer"), field, home);
        for (int things = field.things.size(); things < kThings; things++) DropMoney(realm, field, near(), 1);
    });
}

// --- The hand --------------------------------------------------------------------------------------------------------

void HastyOrders::Wait(int frames) {
    // Steps the stage directly and not through Frame, because Frame has a fixed length and would
    // ignore m_frameTime.
    stage.step(m_frameTime, frames);
    m_frame += frames;
}

void HastyOrders::TapGround() {
    stage.down({chance.Between(150, 800), chance.Between(210, 450)});
    stage.up();
}

// The server tells who is near, but the tap needs the client's own view of that being. If nobody
// of the kind is within reach, or the client does not know the chosen one, the ground is tapped
// instead, though m_given still names the intended order.
void HastyOrders::TapOne(BeingKind kind) {
    std::vector<uint32_t> ids;
    server.Do(character, [&](Realm&, practice::Player& own) {
        for (const Being* being : own.map->beings)
            if (being->kind == kind && being != &own && IsWithin(being->at, own.at, kAround)) ids.push_back(being->id);
    });
    const KNpc* const one = ids.empty() ? nullptr : Known(chance.Of(ids));
    if (!one) return TapGround();
    stage.down(OnScreen(PointOf(*one), 30));
    stage.up();
}

void HastyOrders::PullStick() {
    HoldStick({chance.Between(-1, 1), chance.Between(-1, 1)});
    Wait(1 + chance.Below(12));
    stage.up();
}

void HastyOrders::Give(int orders) {
    // The tap on the ground stands twice, which gives it two of the nine entries to draw from.
    static constexpr std::pair<const char*, void (*)(HastyOrders&)> kOrders[] = {
        {"tap on the ground", [](HastyOrders& hand) { hand.TapGround(); }},
        {"tap on the ground", [](HastyOrders& hand) { hand.TapGround(); }},
        {"tap on a foe", [](HastyOrders& hand) { hand.TapOne(BeingKind::Monster); }},
        {"tap on a player", [](HastyOrders& hand) { hand.TapOne(BeingKind::Player); }},
        {"tap on a person", [](HastyOrders& hand) { hand.TapOne(BeingKind::Person); }},
        {"stick", [](HastyOrders& hand) { hand.PullStick(); }},
        {"pick", [](HastyOrders& hand) { hand.Press("pick"); }},
        {"sit", [](HastyOrders& hand) { hand.Press("sit"); }},
        {"attack", [](HastyOrders& hand) { hand.Press("main_skill"); }},
    };
    m_given.str({});
    for (m_frame = 0; orders > 0; orders--) {
        const auto& [name, give] = chance.Of(kOrders);
        // Noted before it is given, so the number is the frame in which the order begins. If a
        // stick is held for 5 frames from frame 0 and a pause of 3 follows, the next order is
        // noted in frame 8.
        m_given << "in frame " << m_frame << " " << name << "\n";
        give(*this);
        // The pause may be zero frames, and then the next order comes with no step in between.
        Wait(chance.Below(chance.OneIn(2) ? 6 : 30));
    }
}

// --- Both sides ------------------------------------------------------------------------------------------------------

bool HastyOrders::IsAtRest() {
    // The client is asked first, and the server only if nothing is pending there. One true answer
    // proves little, as a message may still be under way, so EndAlike wants many in a row.
    if (!HasSettled() || ClientPlayer().m_WaitingOrder || ZqPersonInteractionPending() || ZqManualPickupActive())
        return false;
    bool rests = false;
    server.Do(character, [&](Realm&, practice::Player& own) { rests = !own.IsMoving() && !own.busy; });
    return rests;
}

testing::AssertionResult HastyOrders::EndAlike() {
    constexpr int kMostApart = 180;  // map pixels on each axis: from there on the client moves the character
    constexpr int kMostFrames = 500;
    constexpr int kReport = 12;  // frames in which the server says at least once where the character is
    server.Calm();
    ForgetTargets(Own());  // or it may strike at who is gone, and the server hears of no blow
    server.Do(character, [](Realm& realm, practice::Player& own) {
        // The loop walks a copy of the list, so that removing a being cannot upset it.
        for (Being* const being : std::vector(own.map->beings))
            if (being->kind == BeingKind::Monster) realm.Remove(*being);
    });
    int frames = 0, atRest = 0;
    // One restless frame sets the count back to zero, even after 11 quiet ones. The limit of 500
    // frames is 55 seconds of game time.
    for (; atRest < kReport && frames < kMostFrames; frames++) {
        Frame();
        atRest = IsAtRest() ? atRest + 1 : 0;
    }

    Point there;
    Doing doing{};
    server.Do(character, [&](Realm&, practice::Player& own) { there = own.at, doing = own.doing; });
    const int does = static_cast<int>(Own().m_nActionState);
    const Point apart = Here() - there;
    // Running out of frames fails even if the places agree. Each axis is judged alone: 180 on both
    // passes, 181 on one does not. The actions are compared as numbers, so both enums must keep
    // the same values.
    if (atRest == kReport && does == static_cast<int>(doing) && std::abs(apart.x) <= kMostApart &&
        std::abs(apart.y) <= kMostApart)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "the client does " << does << " at " << testing::PrintToString(Here())
                                       << ", the server " << static_cast<int>(doing) << " at "
                                       << testing::PrintToString(there) << " after\n"
                                       << m_given.str();
}

INSTANTIATE_TEST_SUITE_P(, HastyOrders, testing::Values(0), PlayRoad::SexName);

}  // namespace

TEST_P(HastyOrders, LeaveTheCharacterInOnePlaceAndStateOnBothSides) {
    for (int round = 0; round < BriefOrLong(20, 2000); round++) {
        Prepare();
        Give(1 + chance.Below(5));
        ASSERT_TRUE(EndAlike()) << "round " << round;
        // Orders may have opened windows, which would catch the taps of the next round.
        CloseWindows(/*byTaps=*/false);
    }
}
