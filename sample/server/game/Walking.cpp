/*
 * Moves beings over their maps step by step and takes a client's requests to walk, run, sit or
 * ride. AddWalking enters both in the rules. A request to walk or run checks its goal and calls
 * GoTo, which only records goal and pace; Advance then carries the being on in later steps, by
 * WalkOn or by the strides left of a jump. A position is whole pixels in at plus 1024ths in
 * way.fraction, so the two have to change together.
 */
#include "sample/server/game/Walking.h"

#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Reports.h"
#include "sample/server/game/Sight.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace practice {

// --- Directions: 64 of them, 0 south and 16 west --------------------------------------------------------------------

constexpr int kDirections = 64, kEighth = kDirections / 8;

/// A step of one pixel in each direction.
static const std::array<Point, kDirections> kUnit = [] {
    std::array<Point, kDirections> unit;
    for (int direction = 0; direction < kDirections; direction++) {
        const double angle = 2 * std::numbers::pi * direction / kDirections;
        unit[direction] = {static_cast<int>(-kFine * std::sin(angle)), static_cast<int>(kFine * std::cos(angle))};
    }
    return unit;
}();

/// By the southward share of a way, -1024 to 1024, the western direction whose own share is nearest.
static const std::array<uint8_t, 2 * kFine + 1> kByShare = [] {
    // Runs down from due south and goes on to the next direction once that one's share is nearer;
    // a tie stays with the former. Directions 0 and 1 have shares of 1024 and 1019, so 1022 still
    // gives 0 and 1021 gives 1.
    std::array<uint8_t, 2 * kFine + 1> byShare;
    for (int share = kFine, direction = 0; share >= -kFine; share--) {
        if (direction < kDirections / 2 && share - kUnit[direction + 1].y < kUnit[direction].y - share) direction++;
        byShare[share + kFine] = direction;
    }
    return byShare;
}();

static int Distance(Point a, Point b) { return static_cast<int>(std::sqrt(static_cast<float>(SquareDistance(a, b)))); }

// Looks up the way as if it led west and mirrors it for the east: due west is 16, due east 64 - 16
// = 48. The remainder turns 64, for due south, back into 0. Two equal points have a share of 0 and
// count as east.
static int DirectionTo(Point from, Point to) {
    const int share = (to.y - from.y) * kFine / std::max(Distance(from, to), 1);
    const int western = kByShare[std::clamp(share, -kFine, kFine) + kFine];
    return to.x < from.x ? western : (kDirections - western) % kDirections;
}

/// In 1024ths.
static Point Stride(int direction, int pixels) {
    // The mask takes sums outside 0 to 63, which WayRound can return: -8 becomes 56 and 64 becomes
    // 0.
    const Point unit = kUnit[direction & (kDirections - 1)];
    return {unit.x * pixels, unit.y * pixels};
}

// Both round down, below zero too, so the parts add up: -1 in 1024ths is -1 pixel and a fraction
// of 1023.
static Point WholePixels(Point fine) { return {fine.x >> 10, fine.y >> 10}; }
static Point Fraction(Point fine) { return {fine.x & (kFine - 1), fine.y & (kFine - 1)}; }

// The fraction carries over, or slanting ways would drift. Direction 1 is (-100, 1019), so 10
// pixels from a fraction of 0 move at by (-1, 9) and leave (24, 974); the next such step moves it
// by (-1, 10).
static void StepOn(Being& being, int direction, int pixels) {
    const Point fine = being.way.fraction + Stride(direction, pixels);
    being.at = being.at + WholePixels(fine);
    being.way.fraction = Fraction(fine);
}

// --- Walking: straight on, or else along the obstacle ---------------------------------------------------------------

static bool CanStep(const Being& being, int direction, int speed) {
    // Has to reckon just as StepOn does, since WalkOn steps on the strength of this answer.
    const Point fine = being.way.fraction + Stride(direction, speed);
    return being.map->IsFree(being.at + WholePixels(fine), Fraction(fine));
}

/// Takes only the eight main directions, and keeps to the side to which it first turned.
static std::optional<int> WayRound(Being& being, int straight, int speed) {
    const int nearest = (straight + kEighth / 2) / kEighth * kEighth, towardsNearest = nearest < straight ? -1 : 1;
    int& turn = being.way.turn;
    // With a side chosen only that side is searched, or the being could swing to and fro before a
    // wall. The nearest main direction is left out if it lies on the other side: with 18 straight
    // on and a turn of 1, the search begins at 24, not 16.
    if (turn) {
        for (int angle = turn == towardsNearest ? 0 : kEighth; angle < kDirections; angle += kEighth)
            if (CanStep(being, nearest + turn * angle, speed)) return nearest + turn * angle;
        return {};
    }
    // Without a side both are tried at widening angles: for 18 that is 16, 24, 8, 32, 0 and so on.
    for (int angle = 0; angle <= kDirections / 2; angle += kEighth) {
        for (const int side : {1, -1}) {
            if (!CanStep(being, nearest + side * angle, speed)) continue;
            turn = angle ? side : towardsNearest;
            return nearest + side * angle;
        }
    }
    return {};
}

static void SetGoal(Way& way, Point goal) {
    way.goal = goal;
    way.turn = way.vainSteps = 0;
    way.nearest = INT32_MAX;
}

/// The client gives up the run of its own player then.
static bool IsInVain(Being& being) {
    constexpr int kMostVainSteps = 180;
    Way& way = being.way;
    // Only a gain of a whole kCell on the best distance so far counts as progress. After SetGoal
    // the first call passes this test and records the real distance.
    if (const int distance = Distance(being.at, way.goal); distance <= way.nearest - kCell) {
        way.nearest = distance;
        way.vainSteps = 0;
    }
    return ++way.vainSteps >= kMostVainSteps;
}

static void WalkOn(Being& being) {
    if (being.kind == BeingKind::Player && IsInVain(being)) {
        // GoTo keeps the count for an unchanged goal, so without this the same request again would
        // end at its first step.
        SetGoal(being.way, being.way.goal);
        return Halt(being);
    }
    // The client lets nobody be slower than a player.
    const int speed = being.doing == Doing::Run ? std::max(being.gait.runSpeed, 10) : std::max(being.gait.walkSpeed, 5);
    std::optional<int> direction;
    // It stops short rather than step past the goal: at speed 10 it still walks from 10 pixels
    // away, but not from 9.
    if (SquareDistance(being.at, being.way.goal) < speed * speed) {
        SetGoal(being.way, being.way.goal);
    } else if (direction = DirectionTo(being.at, being.way.goal); CanStep(being, *direction, speed)) {
        being.way.turn = 0;
    } else {
        direction = WayRound(being, *direction, speed);
    }
    if (direction)
        StepOn(being, *direction, speed);
    else
        being.doing = Doing::Stand;
}

void GoTo(Being& being, Point goal, Doing pace) {
    // The same goal again keeps the chosen side and the count of vain steps, so a repeated request
    // does not start the way afresh.
    if (goal != being.way.goal) SetGoal(being.way, goal);
    being.doing = pace;
    being.busy = being.way.jumpLeft = 0;
    if (!being.watchers.empty()) TellOthers(being, Report::Motion(being));
}

void Halt(Being& being, Doing rest) {
    if (being.doing == rest || !being.IsAlive()) return;
    Interrupt(being);
    // Comes after Interrupt, which sets Stand and would undo a Sit.
    being.doing = rest;
    TellOthers(being, Report::Motion(being));
}

void Interrupt(Being& being) {
    if (being.IsAlive()) being.doing = Doing::Stand;
    being.busy = being.way.jumpLeft = 0;
    being.interruptions++;
}

void Ride(Realm& realm, Player& player, bool rides) {
    player.rides = rides && WornAt(realm, player, BodyPart::Mount);
    TellAll(player, Report::Looks(realm, player));
}

// --- Jumps and pushes end before the first obstacle -----------------------------------------------------------------

constexpr int kJumpSpeed = 12;
constexpr Steps kLongestJump = 40;

static int FreeStrides(const Being& being, int direction, int pixels, int most) {
    int strides = 0;
    while (strides < most && being.map->IsFree(being.at + WholePixels(Stride(direction, (strides + 1) * pixels))))
        strides++;
    return strides;
}

// A goal 100 pixels off gives 100 / 12 = 8 strides, or 96 pixels; 40 strides, 480 pixels, are the
// most. The being has to be kept busy for at least as many steps, since Advance jumps only while
// it is busy.
Steps BeginJump(Being& being, Point goal) {
    Way& way = being.way;
    way.jumpDirection = DirectionTo(being.at, goal);
    const Steps wanted = std::min(Distance(being.at, goal) / kJumpSpeed, kLongestJump);
    return way.jumpLeft = FreeStrides(being, way.jumpDirection, kJumpSpeed, wanted);
}

Point PushedFrom(const Being& being, Point from, int distance) {
    constexpr int kPixels = 8;
    const int direction = DirectionTo(from, being.at);
    return being.at +
           WholePixels(Stride(direction, kPixels * FreeStrides(being, direction, kPixels, distance / kPixels)));
}

// --- Each step ------------------------------------------------------------------------------------------------------

static void Advance(Being& being, Steps now) {
    if (!being.IsMoving() && !being.busy) return;
    // A stun holds up the countdown of busy too. Frost lets only the even steps through, which
    // halves the pace.
    if (being.stunnedUntil > now || (being.frozenUntil > now && now % 2)) return;
    if (being.IsMoving()) return WalkOn(being);
    if (being.way.jumpLeft) {
        being.way.jumpLeft--;
        StepOn(being, being.way.jumpDirection, kJumpSpeed);
    }
    if (--being.busy == 0) being.doing = Doing::Stand;
}

// --- Requests -------------------------------------------------------------------------------------------------------

bool FollowsItsClient(const Player& player) { return player.IsAlive() && !player.link->awaitedPing; }

bool IsOnAnyMap(Point point) {
    constexpr int kFarthest = 1 << 20;  // a way's length in 1024ths still fits 32 bits
    return point.x >= 0 && point.y >= 0 && point.x < kFarthest && point.y < kFarthest;
}

/// In the middle of a cast the client asks too, but stays where it is. Near the end it may be ahead of the server.
static bool IsFreeToMove(const Player& player) {
    constexpr Steps kLead = 2;
    return FollowsItsClient(player) && (player.busy <= kLead || player.doing == Doing::Hurt);
}

template <Doing kPace>
static bool Go(Realm&, Player& player, Request request) {
    const Point goal{Get<int32_t>(request, 1), Get<int32_t>(request, 5)};
    if (!IsOnAnyMap(goal)) return false;
    // Dropped but not refused, as false would say: an honest client can ask at such a moment.
    if (!IsFreeToMove(player)) return true;
    GoTo(player, goal, kPace);
    player.link->askedToMove = true;
    return true;
}

/// A client that pursues somebody only asks, and moves when it is told. It hears of its last wish alone, and of none that a
/// cast has followed: the answer would take the place of what it does by then.
static void AnswerMoves(Realm& realm) {
    for (const Player* player : realm.clients)
        if (std::exchange(player->link->askedToMove, false) && player->IsMoving())
            player->Send(Report::Motion(*player));
}

static bool Sit(Realm&, Player& player, Request request) {
    if (IsFreeToMove(player)) Halt(player, request[1] ? Doing::Sit : Doing::Stand);
    return true;
}

static bool SwitchRide(Realm& realm, Player& player, Request request) {
    const bool wasRiding = request[11];
    Ride(realm, player, !wasRiding);
    return true;
}

void AddWalking(Rules& rules) {
    using Words = ClientSettings::CheckConstants;
    rules.requests.push_back({GameRequest::Walk, Go<Doing::Walk>, {9, &Words::walk}});
    rules.requests.push_back({GameRequest::Run, Go<Doing::Run>, {9, &Words::run}});
    rules.requests.push_back({GameRequest::Sit, Sit});
    rules.requests.push_back({GameRequest::Ride, SwitchRide});
    rules.eachStep.push_back(AnswerMoves);
    rules.eachStep.push_back([](Realm& realm) {
        for (auto& [id, map] : realm.Maps())
            for (Being* being : map.beings) Advance(*being, realm.Now());
    });
}

}  // namespace practice
