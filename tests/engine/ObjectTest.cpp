/*
 * Checks how long objects live: a fresh one stays until emptyBin, and after that only while a Ref
 * holds it. The fixture compares the number of living objects before and after, so a test also
 * fails when it leaves one behind.
 */
#include "engine/node/Object.h"

#include <gtest/gtest.h>
#include <memory>

using namespace engine;

namespace {

struct Thing : Object {
    bool init(bool works = true) { return works; }
    Ref<Thing> next;
};

class ObjectTest : public testing::Test {
protected:
    void TearDown() override {
        Object::emptyBin();
        EXPECT_EQ(Object::alive(), m_before);
    }
    // The bin is emptied before counting, so that leftovers of earlier tests do not enter the
    // number.
    const std::size_t m_before = (Object::emptyBin(), Object::alive());
};

}  // namespace

TEST_F(ObjectTest, LivesToTheEndOfTheFrameAndThenOnlyWhenHeld) {
    make<Thing>();
    Ref<Thing> held = make<Thing>();
    EXPECT_EQ(Object::alive(), m_before + 2);
    Object::emptyBin();
    EXPECT_EQ(Object::alive(), m_before + 1);

    Thing* const gone = held.get();
    held = nullptr;
    EXPECT_EQ(gone->next.get(), nullptr);  // still valid to the end of the frame
    held = gone;                           // and may be taken up again
    Object::emptyBin();
    EXPECT_EQ(Object::alive(), m_before + 1);
}

TEST_F(ObjectTest, FailedInitGivesNull) { EXPECT_EQ(make<Thing>(false), nullptr); }

TEST_F(ObjectTest, WeakTurnsNullWithTheLastReference) {
    Weak<Thing> fresh = make<Thing>();
    EXPECT_TRUE(fresh);  // belongs to nobody yet
    Ref<Thing> held = fresh.get();
    const Weak<Thing> copy = fresh;
    held = nullptr;
    // Both turn null as soon as held lets go, without waiting for emptyBin.
    EXPECT_FALSE(fresh || copy);

    Weak<Thing> neverHeld = make<Thing>();
    Object::emptyBin();
    EXPECT_FALSE(neverHeld);
}

TEST_F(ObjectTest, ALongChainGoesInOneBin) {
    Ref<Thing> first = make<Thing>();
    for (int i = 0; i < 200'000; ++i) {
        Thing* const thing = make<Thing>();
        thing->next = first;
        first = thing;
    }
    // Each thing holds the one made before it, so the chain comes apart link by link; destructors
    // nested 200,000 deep could exhaust the stack. TearDown empties the bin once and expects all
    // of them gone.
    first = nullptr;
}
