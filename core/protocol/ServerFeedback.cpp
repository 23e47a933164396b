/*
 * Keeps a record of the server's latest reports and hands out copies of it. The reporting
 * functions take the time, lock the one shared state and note what came; Read takes the same lock
 * and turns the stored times into ages. Figures of the own character sit in one Sample, those of
 * other characters in a table of 512 slots. SetContext must name the own character first, since
 * until then positions and casts refresh only the time of the last message.
 */
#include "core/protocol/ServerFeedback.h"

#include "core/FreshAtStart.h"
#include "core/Revision.h"
#include "engine/app/Clock.h"

#include <algorithm>
#include <array>
#include <climits>
#include <mutex>
#include <optional>

using namespace std::chrono_literals;

namespace ZqAutoServerFeedback {
namespace {

using Time = engine::Clock::Steady;
using LastTime = std::optional<Time>;

constexpr uint32_t kLongestPingMs = 60'000;
constexpr auto kPingLife = 15s, kPositionLife = 10s;
constexpr int kLeastTolerance = 64;
constexpr uint32_t kMostMismatches = 3;

// Gives -1 both for what never happened and for a time after now. The second can occur because
// callers read the clock before they take the lock, so another thread may have stored a later time
// meanwhile.
int Age(LastTime then, Time now) {
    if (!then || now < *then) return -1;
    return static_cast<int>(std::min<int64_t>((now - *then) / 1ms, INT_MAX));
}

// An age of -1 is never within a life, so what has not happened counts as expired.
bool IsWithin(int age, std::chrono::milliseconds life) { return age >= 0 && age <= life.count(); }

struct TargetFeedback {
    uint32_t id = 0;
    uint32_t revision = 0;
    LastTime updated;
    uint32_t acceptedCasts = 0;
    uint32_t lifeRevision = 0, lifeProgressRevision = 0;
    int life = 0, maxLife = 0;
    LastTime lifeReported;
};

struct State {
    // Ids 5 and 517 both fall on slot 5, and each displaces the other.
    std::array<TargetFeedback, 512> targets;  ///< by the low bits of the id: the latest character takes the slot
    uint32_t ownId = 0;
    int mapId = 0;
    LastTime received, pinged, positioned, rejected;
    Sample own;  ///< the figures of the own character; ages and target are filled in on reading

    bool IsOwn(uint32_t id) const { return ownId != 0 && id == ownId; }

    // Gives the slot to this id. If another held it, everything known of that one is dropped and
    // all counts start from 0 again.
    TargetFeedback& Claim(uint32_t id) {
        TargetFeedback& target = targets[id % targets.size()];
        if (target.id != id) target = {.id = id};
        return target;
    }

    Sample Read(uint32_t targetId, Time now) const;
};

// Works on a copy: expired figures are blanked in the sample while the stored ones stay. If the
// slot belongs to another id, the target fields keep their defaults, and targetId 0 tells the
// caller so.
Sample State::Read(uint32_t targetId, Time now) const {
    Sample sample = own;
    sample.receiveAge = Age(received, now);
    sample.pingAge = Age(pinged, now);
    sample.positionAge = Age(positioned, now);
    sample.rejectAge = Age(rejected, now);
    if (!IsWithin(sample.pingAge, kPingLife)) sample.roundTrip = -1;
    if (!IsWithin(sample.positionAge, kPositionLife)) sample.mismatchCount = 0;

    const TargetFeedback& target = targets[targetId % targets.size()];
    if (target.id != targetId) return sample;
    sample.targetId = target.id;
    sample.targetRevision = target.revision;
    sample.targetAge = Age(target.updated, now);
    sample.targetAcceptedCasts = target.acceptedCasts;
    sample.targetLifeRevision = target.lifeRevision;
    sample.targetLifeProgressRevision = target.lifeProgressRevision;
    sample.targetLifeAge = Age(target.lifeReported, now);
    return sample;
}

Time Now() { return engine::clock().steady(); }

// Tests a circle, after a square that keeps the products within 64 bits. At tolerance 64 an offset
// of (40, 49) is near, as 4001 is at most 4096, but (40, 50) gives 4100 and is not.
bool IsNear(int64_t dx, int64_t dy, int64_t tolerance) {
    return std::abs(dx) <= tolerance && std::abs(dy) <= tolerance && dx * dx + dy * dy <= tolerance * tolerance;
}

std::mutex l_mutex;  // held over each whole access to the state; no other lock is taken inside it
State l_state;
const FreshAtStart l_fresh(l_state);

}  // namespace

void Receive() {
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    l_state.received = now;
}

void Ping(uint32_t ms) {
    // Such a value is dropped entirely and does not even count as a sign that messages come.
    if (ms > kLongestPingMs) return;
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    l_state.received = l_state.pinged = now;
    l_state.own.roundTrip = static_cast<int>(ms);
}

void Npc(uint32_t id) {
    // Id 0 marks an empty slot and so cannot be a character.
    if (id == 0) return;
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    TargetFeedback& target = l_state.Claim(id);
    l_state.received = target.updated = now;
    Bump(target.revision);
}

void NpcLife(uint32_t id, int life, int maxLife) {
    // Impossible figures are refused before a slot is claimed, so they cannot displace another
    // character.
    if (id == 0 || maxLife <= 0 || life < 0 || life > maxLife) return;
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    TargetFeedback& target = l_state.Claim(id);
    // From 80 of 100, a report of 70 of 100 counts as progress, while 80 or 90 of 100 raises only
    // lifeRevision. The first report always counts, because the stored maximum starts at 0 and a
    // valid one is above it.
    if (maxLife != target.maxLife || life < target.life) Bump(target.lifeProgressRevision);  // also the first report
    target.life = life;
    target.maxLife = maxLife;
    target.lifeReported = now;
    Bump(target.lifeRevision);
}

void Position(uint32_t id, int x, int y, int clientX, int clientY, int tolerance) {
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    l_state.received = now;
    if (!l_state.IsOwn(id)) return;

    Sample& own = l_state.own;
    // After a gap of more than 10 seconds the row of mismatches starts anew, so old ones do not
    // add to this report.
    if (!IsWithin(Age(l_state.positioned, now), kPositionLife)) own.mismatchCount = 0;
    // Widened before subtracting, since the difference of two ints may not fit an int.
    const bool matches = IsNear(int64_t{x} - clientX, int64_t{y} - clientY, std::max(tolerance, kLeastTolerance));
    own.mismatchCount = matches ? 0 : std::min(own.mismatchCount + 1, kMostMismatches);
    own.serverX = x;
    own.serverY = y;
    Bump(own.positionRevision);
    l_state.positioned = now;
}

void Cast(uint32_t casterId, int skillId, bool refused, uint32_t targetId) {
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    l_state.received = now;
    if (!l_state.IsOwn(casterId) || skillId <= 0) return;

    Sample& own = l_state.own;
    own.lastCastSkill = skillId;
    own.lastCastRefused = refused;
    Bump(own.castRevision);
    // A refusal is noted with its skill and time. An accepted cast is credited to its target,
    // unless there is none or it is the caster; then it shows only in castRevision.
    if (refused) {
        own.rejectSkill = skillId;
        Bump(own.rejectRevision);
        l_state.rejected = now;
    } else if (targetId != 0 && targetId != casterId) {
        Bump(l_state.Claim(targetId).acceptedCasts);
    }
}

void SetContext(uint32_t ownId, int mapId) {
    const std::lock_guard lock(l_mutex);
    // Calling again with the same pair changes nothing. A different one replaces the whole state,
    // the times of the last message and ping included.
    if (ownId != l_state.ownId || mapId != l_state.mapId) l_state = {.ownId = ownId, .mapId = mapId};
}

Sample Read(uint32_t targetId) {
    const Time now = Now();
    const std::lock_guard lock(l_mutex);
    return l_state.Read(targetId, now);
}

}  // namespace ZqAutoServerFeedback
