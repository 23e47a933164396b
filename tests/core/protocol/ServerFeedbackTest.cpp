/*
 * Drives the record of what the server has reported lately, without any messages: pings, the life
 * of targets, the own position and the own casts go in by direct calls and come out as one sample
 * per target. Ages follow the clock of the rig, and -1 stands for something that has not been
 * heard. Position and casts count only for the character named by SetContext, which therefore has
 * to come first.
 */
#include "core/protocol/ServerFeedback.h"
#include "tests/core/CoreRig.h"

#include <climits>
#include <gtest/gtest.h>

using namespace std::chrono_literals;
using namespace ZqAutoServerFeedback;

TEST(ServerFeedback, APingCountsForFifteenSeconds) {
    CoreRig rig;
    // One millisecond over the limit of 60000 drops the ping altogether; not even the time of
    // receipt is noted.
    Ping(60001);
    EXPECT_EQ(Read(0).receiveAge, -1);
    EXPECT_EQ(Read(0).roundTrip, -1);
    Ping(60000);
    rig.Wait(15s);
    EXPECT_EQ(Read(0).roundTrip, 60000);
    // The value expires just after 15 seconds, while the ages go on counting.
    rig.Wait(1ms);
    EXPECT_EQ(Read(0).roundTrip, -1);
    EXPECT_EQ(Read(0).pingAge, 15001);
    EXPECT_EQ(Read(0).receiveAge, 15001);
}

TEST(ServerFeedback, LifeThatFallsOrHasANewMaximumIsProgress) {
    CoreRig rig;
    const struct {
        int life, maximum;
        uint32_t reports, progress;
    } rows[] = {
        {60, 100, 1, 1}, {50, 100, 2, 2},  {60, 100, 3, 2}, {60, 120, 4, 3},
        {-1, 100, 4, 3}, {101, 100, 4, 3}, {0, 0, 4, 3},
    };
    // Progress is a first report, a fall such as 60 to 50, or another maximum. The rise back to 60
    // is a report only. Life below 0 or above the maximum, and a maximum of 0, are no reports.
    for (const auto& row : rows) {
        NpcLife(5, row.life, row.maximum);
        EXPECT_EQ(Read(5).targetLifeRevision, row.reports) << row.life << "/" << row.maximum;
        EXPECT_EQ(Read(5).targetLifeProgressRevision, row.progress) << row.life << "/" << row.maximum;
    }
    EXPECT_EQ(Read(5).targetLifeAge, 0);
    EXPECT_EQ(Read(5).targetAge, -1);
    EXPECT_EQ(Read(5).receiveAge, -1);

    // Ids that are 512 apart share a slot. The newcomer evicts 5 and must not inherit its life
    // reports.
    ZqAutoServerFeedback::Npc(5 + 512);  // takes the slot
    EXPECT_EQ(Read(5).targetId, 0u);
    EXPECT_EQ(Read(517).targetRevision, 1u);
    EXPECT_EQ(Read(517).targetLifeRevision, 0u);
}

TEST(ServerFeedback, MismatchesOfTheOwnPositionAreCountedInARow) {
    CoreRig rig;
    SetContext(7, 1);
    const struct {
        int dx, dy;
        uint32_t mismatches;
    } rows[] = {{64, 0, 0}, {65, 0, 1}, {50, 50, 2}, {INT_MAX, INT_MIN, 3}, {0, -99, 3}, {0, 0, 0}, {99, 0, 1}};
    // A distance of 64 is still allowed, and 50 with 50 exceeds it although neither does alone.
    // The extreme integers must not overflow. The count stops at 3, and one match sets it back to
    // 0.
    for (const auto& row : rows) {
        Position(7, row.dx, row.dy, 0, 0, 30);
        EXPECT_EQ(Read(0).mismatchCount, row.mismatches) << row.dx << " " << row.dy;
    }
    Position(8, 1, 1, 1, 1, 30);
    EXPECT_EQ(Read(0).positionRevision, std::size(rows));
    EXPECT_EQ(Read(0).serverX, 99);

    // Mismatches lapse after ten seconds, so the next one starts again at 1.
    rig.Wait(10001ms);
    EXPECT_EQ(Read(0).mismatchCount, 0u);
    Position(7, 99, 0, 0, 0, 30);
    EXPECT_EQ(Read(0).mismatchCount, 1u);
}

TEST(ServerFeedback, OwnCastsCountUntilTheContextChanges) {
    CoreRig rig;
    Cast(0, 3, false, 9);  // nobody is the own character yet
    EXPECT_EQ(Read(9).castRevision, 0u);

    SetContext(7, 1);
    // Three of these five casts count, but just one as accepted against 9: skill 0 is not, and the
    // last is refused. The cast on 7 himself leaves no record of a target.
    Cast(7, 3, false, 9);
    Cast(7, 3, false, 7);
    Cast(7, 0, false, 9);
    Cast(8, 3, false, 9);
    Cast(7, 4, true, 9);
    rig.Wait(20ms);
    // Setting the same context again keeps everything; only the changed second value below clears
    // it.
    SetContext(7, 1);
    const Sample sample = Read(9);
    EXPECT_EQ(sample.castRevision, 3u);
    EXPECT_EQ(sample.targetAcceptedCasts, 1u);
    EXPECT_TRUE(sample.lastCastRefused);
    EXPECT_EQ(sample.rejectRevision, 1u);
    EXPECT_EQ(sample.rejectSkill, 4);
    EXPECT_EQ(sample.rejectAge, 20);
    EXPECT_EQ(Read(7).targetId, 0u);

    SetContext(7, 2);
    EXPECT_EQ(Read(9).castRevision, 0u);
    EXPECT_EQ(Read(9).receiveAge, -1);
    EXPECT_EQ(Read(9).targetId, 0u);
}
