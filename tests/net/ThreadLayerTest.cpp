/*
 * Checks events between threads and buffers that return to a pool. An event has to be created
 * before use; after that its first constructor argument decides whether it stays set until Reset
 * or is used up by one wait.
 */
#include "net/IOBuffer.h"
#include "net/ThreadLayer.h"

#include <gtest/gtest.h>
#include <thread>

TEST(CEventThreads, WakesWhoWaits) {
    CEvent go(false), done(true);
    ASSERT_TRUE(go.CreateEvent() && done.CreateEvent());
    int value = 0;
    // The events alone order the access to value: it becomes 1 before go is set and 2 before done
    // is. The worker refers to locals, so it is joined before they end.
    std::thread worker([&] {
        EXPECT_TRUE(go.Wait(-1));
        value++;
        done.Set();
    });
    EXPECT_FALSE(done.Wait(10));
    value = 1;
    go.Set();
    EXPECT_TRUE(done.Wait(10000));
    EXPECT_EQ(value, 2);
    worker.join();

    EXPECT_FALSE(go.Wait(0));  // the worker took the signal
    // The earlier wait did not use up done, which was made with true.
    EXPECT_TRUE(done.Wait(0));
    done.Reset();
    EXPECT_FALSE(done.Wait(0));
}

TEST(CEvent, DoesNothingBeforeItIsCreated) {
    CEvent event(false, true);
    EXPECT_FALSE(event.Set());
    EXPECT_FALSE(event.Reset());
    // Returns at once despite the endless timeout.
    EXPECT_FALSE(event.Wait(-1));
    event.CreateEvent();
    EXPECT_TRUE(event.Wait(0));
}

TEST(CIOBuffer, GoesBackToItsPool) {
    // Each buffer holds 8 bytes, and the pool keeps one spare.
    CIOBuffer::Allocator pool(8, 1);
    auto first = pool.Allocate();
    auto second = pool.Allocate();
    const std::vector<uint8_t> five{1, 2, 3, 4, 5}, three{6, 7, 8};
    EXPECT_TRUE(first->AddData(five));
    EXPECT_FALSE(first->AddData(five));  // nothing of it, rather than a part
    EXPECT_EQ(first->Data().size(), 5u);
    EXPECT_TRUE(first->AddData(three));
    EXPECT_TRUE(first->Window().empty());

    const auto* const block = first->Data().data();
    // The order matters: the first buffer returned fills the only place, so its block is the one
    // handed out again, emptied.
    first.reset();
    second.reset();  // one too many to keep
    first = pool.Allocate();
    EXPECT_EQ(first->Data().data(), block);
    EXPECT_TRUE(first->Data().empty());
    EXPECT_EQ(first->Window().size(), 8u);
}
