/*
 * Checks the queue of messages with a clock that is held and moved by hand, so no real time
 * passes. Queue and clock are shared by the whole program; each case therefore clears the one and
 * sets the other running again.
 */
#include "engine/app/Alert.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct AlertTest : testing::Test {
    void SetUp() override {
        engine::clock().hold();
        engine::alerts().clear();
    }
    void TearDown() override {
        engine::alerts().setRecording(false);
        engine::alerts().clear();
        engine::clock().run();
    }

    static std::string shown() {
        const auto message = engine::alerts().current();
        return message ? message->text : "";
    }
};

TEST_F(AlertTest, MessagesAreShownOneAfterTheOther) {
    engine::alert("first", "title");
    engine::alert("second");
    engine::alert("third");
    engine::alert("second");  // waits already
    // Waiting unseen costs no time: "first" gets its ten seconds from the moment it is first asked
    // for. The repeated "second" is not queued twice, so nothing follows "third".
    engine::clock().advance(1min);
    EXPECT_EQ(engine::alerts().current(), (engine::AlertMessage{"first", "title"}));
    engine::clock().advance(9900ms);
    EXPECT_EQ(shown(), "first");
    engine::clock().advance(100ms);
    EXPECT_EQ(shown(), "second");
    engine::alerts().dismiss();
    EXPECT_EQ(shown(), "third");
    engine::clock().advance(10s);
    EXPECT_EQ(shown(), "");

    engine::alert("second");  // gone by now, so it is news again
    EXPECT_EQ(shown(), "second");
}

TEST_F(AlertTest, RecordedMessagesAreNotShown) {
    engine::alerts().setRecording(true);
    engine::alert("text", "title");
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(engine::alerts().recorded(), (std::vector<engine::AlertMessage>{{"text", "title"}}));
}

}  // namespace
