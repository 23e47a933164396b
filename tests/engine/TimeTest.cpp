#include "engine/node/Action.h"
#include "engine/node/Sprite.h"
#include "engine/test/Stage.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

// --- Timers ---------------------------------------------------------------------------------------------------------------

TEST(Timers, CallOnceAFrameAndCarryTheRestOver) {
    Stage stage;
    auto* const node = Node::create();
    stage.show(node);
    std::vector<float> calls;
    node->every("tick", 100ms, [&](Seconds time) { calls.push_back(time.count()); });
    const struct {
        Seconds step;
        std::vector<float> calls;  // so far
    } rows[] = {
        {60ms, {}},
        {60ms, {0.12f}},               // 20 ms over
        {80ms, {0.12f, 0.08f}},        // which count
        {200ms, {0.12f, 0.08f, 0.2f}}  // one call a frame
    };
    for (const auto& row : rows) {
        stage.step(row.step);
        ASSERT_EQ(calls.size(), row.calls.size());
        for (std::size_t i = 0; i < calls.size(); ++i) EXPECT_NEAR(calls[i], row.calls[i], 1e-6);
    }
}

TEST(Timers, OneNameOneTimer) {
    std::string heard;
    Stage stage;
    auto* const node = Node::create();
    stage.show(node);
    const auto say = [&](const char* what) { return [&heard, what] { heard += what; }; };
    node->once("a", 0s, say("lost "));
    node->once("a", 0s, [&] {
        heard += "a ";
        node->once("a", 0s, say("again "));  // from the next frame on
        node->cancel("b");                   // its turn would come
        node->cancel("nobody");
    });
    node->once("b", 0s, say("b "));
    node->once("c", 10s, say("c "));
    stage.step();
    EXPECT_EQ(heard, "a ");
    stage.step(16ms, 3);
    EXPECT_EQ(heard, "a again ");
}

TEST(Timers, SleepWithTheirNodeAndEndWithItsRemoval) {
    std::string heard;
    Stage stage;
    auto* const root = Node::create();
    stage.show(root);
    for (const char* name : {"a", "b", "c"}) {
        auto* const node = Node::create();
        node->setName(name);
        node->every("tick", 0s, [&heard, name](Seconds) { heard += name; });  // started before it is added
        root->add(node);
    }
    const Ref<Node> a = root->child("a"), b = root->child("b");
    stage.step();
    EXPECT_EQ(heard, "abc");
    a->detach();
    b->remove();
    stage.step();
    EXPECT_EQ(heard, "abcc");
    root->add(a);
    root->add(b);
    stage.step();
    EXPECT_EQ(heard, "abccac");  // in the order in which they were started
}

TEST(Timers, TimeBeforeTheStartDoesNotCount) {
    Stage stage;
    auto* const node = Node::create();
    stage.show(node);
    bool rang = false;
    node->onKey([&](const KeyEvent&) {
        node->once("bell", 1s, [&] { rang = true; });
        return true;
    });
    stage.key(Key::A);
    stage.step(5s);  // a long frame, at whose end the key is heard
    EXPECT_FALSE(rang);
    stage.step(1s);
    EXPECT_TRUE(rang);
}

// --- Actions --------------------------------------------------------------------------------------------------------------

TEST(Actions, ChangeANodeOverTime) {
    struct State {
        Vec2 position, scale;
        int opacity, red, green;
        bool operator==(const State&) const = default;
    };
    const State start{{10, 20}, {1, 1}, 200, 100, 100};
    const auto with = [&](auto change) {
        State state = start;
        change(state);
        return state;
    };
    const struct {
        const char* what;
        Action action;
        State half, end;
    } rows[] = {
        {"moveTo", moveTo(1s, {30, 0}), with([](State& s) {
             s.position = {20, 10};
         }),
         with([](State& s) {
             s.position = {30, 0};
         })},
        {"moveBy", moveBy(1s, {2, 4}), with([](State& s) {
             s.position = {11, 22};
         }),
         with([](State& s) {
             s.position = {12, 24};
         })},
        {"scaleTo", scaleTo(1s, 2, 0), with([](State& s) {
             s.scale = {1.5, 0.5};
         }),
         with([](State& s) {
             s.scale = {2, 0};
         })},
        {"fadeTo", fadeTo(1s, 100), with([](State& s) { s.opacity = 150; }), with([](State& s) { s.opacity = 100; })},
        {"fadeOut", fadeOut(1s), with([](State& s) { s.opacity = 100; }), with([](State& s) { s.opacity = 0; })},
        {"tintBy", tintBy(1s, -300, 200, 0), with([](State& s) { s.red = 0, s.green = 200; }),
         with([](State& s) { s.red = 0, s.green = 255; })},
    };
    Stage stage;
    for (const auto& row : rows) {
        auto* const node = Node::create();
        node->setPosition(start.position);
        node->setOpacity(uint8_t(start.opacity));
        node->setColor({uint8_t(start.red), uint8_t(start.green), 0});
        stage.show(node);
        const auto state = [node] {
            return State{
                node->position(), {node->scaleX(), node->scaleY()}, node->opacity(), node->color().r, node->color().g};
        };
        node->run(row.action);
        stage.step(500ms);
        EXPECT_EQ(state(), row.half) << row.what;
        EXPECT_TRUE(node->hasActions());
        stage.step(700ms);
        EXPECT_EQ(state(), row.end) << row.what;
        EXPECT_FALSE(node->hasActions());
    }
}

TEST(Actions, JoinAndCarryTheRestOver) {
    std::string heard;
    Stage stage;
    auto* const node = Node::create();
    stage.show(node);
    const auto say = [&](const char* what) { return call([&heard, what] { heard += what; }); };
    const struct {
        const char* what;
        Action action;
        const char* heard;  // in steps of 300 ms
    } rows[] = {
        {"sequence", sequence({say("a"), delay(400ms), say("b"), delay(400ms), say("c")}), "a|b|c||"},
        {"an empty one", sequence({}), "||||"},
        {"repeat", repeat(sequence({delay(200ms), say("a")}), 3), "a|aa|||"},
        {"forever", forever(sequence({delay(200ms), say("a")})), "a|aa|a|aa|"},
        {"what takes no time comes once a frame", forever(say("a")), "a|a|a|a|"},
    };
    for (const auto& row : rows) {
        heard.clear();
        node->run(row.action);
        for (int i = 0; i < 4; ++i) {
            stage.step(300ms);
            heard += '|';
        }
        EXPECT_EQ(heard, row.heard) << row.what;
        node->stopActions();
    }
}

TEST(Actions, StopInTheirMiddle) {
    std::string heard;
    Stage stage;
    auto* const node = Node::create();
    stage.show(node);
    node->run(sequence({call([&] {
                            heard += "a";
                            node->stopActions();
                        }),
                        call([&] { heard += "b"; })}));
    node->run(call([&] { heard += "c"; }));
    stage.step(16ms, 2);
    EXPECT_EQ(heard, "a");
}

TEST(Actions, MovementsAddUp) {
    Stage stage;
    auto* const node = Node::create();
    stage.show(node);
    node->run(moveBy(1s, {10, 0}));
    node->run(moveBy(1s, {0, 10}));
    stage.step(100ms, 10);
    EXPECT_NEAR(node->position().x, 10, 1e-4);
    EXPECT_NEAR(node->position().y, 10, 1e-4);
    EXPECT_FALSE(node->hasActions());
}

TEST(Actions, AnimationsShowOneFrameAfterTheOther) {
    Stage stage;
    const std::vector<uint8_t> pixels(4 * 4 * 4, 255);
    std::vector<Frame> frames;
    for (int i = 0; i < 3; ++i) frames.push_back({textures().addPixels({7, i}, pixels, i + 1, 1)});
    frames.insert(frames.begin() + 1, Frame{});  // left out
    const struct {
        int loops;
        bool restore;
        std::vector<float> widths;  // of the picture, after each 100 ms
    } rows[] = {
        {1, false, {2, 3, 3, 3}},
        {1, true, {2, 3, 4, 4}},
        {2, false, {2, 3, 1, 2, 3, 3}},
        {0, false, {2, 3, 1, 2, 3, 1, 2}},
    };
    for (const auto& row : rows) {
        auto* const sprite = Sprite::create(textures().addPixels("before", pixels, 4, 1));
        stage.show(sprite);
        sprite->run(animate(frames, 100ms, row.loops, row.restore));
        EXPECT_EQ(sprite->contentSize().width, 1);
        std::vector<float> widths;
        for (std::size_t i = 0; i < row.widths.size(); ++i) {
            stage.step(100ms);
            widths.push_back(sprite->contentSize().width);
        }
        EXPECT_EQ(widths, row.widths) << row.loops << row.restore;
    }
}
