/*
 * Steps a test stage frame by frame and checks what one frame does and in which order: input,
 * posted work, actions, updates, timers and drawing, with a scene change falling between update
 * and drawing. Nodes append a word to a shared string when a hook reaches them, so a test compares
 * one string with the expected order. Other tests change the tree from inside a hook, a timer or a
 * drawing, and check what stays. The stage's own show() enters a node at once, while keys and
 * posted work wait for the next step.
 */
#include "engine/app/AlertView.h"
#include "engine/app/App.h"
#include "engine/app/FrameLoop.h"
#include "engine/app/Timers.h"
#include "engine/node/Action.h"
#include "engine/node/Callback.h"
#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "engine/text/Label.h"
#include "tests/Folders.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

/// Writes down what it hears.
struct Witness : Layer {
    // The string is only borrowed: say() writes through the pointer unchecked, so it must be set
    // before the node enters a stage and the string must outlive the node.
    bool init(std::string name, std::string& heard) {
        setName(name);
        m_heard = &heard;
        setUpdating(true);
        return Layer::init();
    }
    void say(const std::string& what) { *m_heard += name() + what + ' '; }

    void onEnter() override { say("+"); }
    void onExit() override { say("-"); }
    void update(Seconds) override { say(".update"); }
    void draw(Renderer&) override { say(".draw"); }

    std::string* m_heard = nullptr;
};

}  // namespace

TEST(Frame, GoesInItsOrder) {
    std::string heard;  // outlives the stage, whose end is heard too
    Stage stage;
    auto* const a = make<Witness>("a", heard);
    stage.show(a);
    a->onKey([&](const KeyEvent& key) {
        if (key.down) a->say(".key");
        if (key.down) post([a] { a->say(".posted"); });
        return true;
    });
    // With an interval of 0s the timer is due in the very next step, so it shows its place in that
    // frame.
    a->every("timer", 0s, [a](Seconds) { a->say(".timer"); });
    a->run(forever(call([a] { a->say(".action"); })));
    // The key is only queued here. Were it delivered at once, its word would be wiped by the clear
    // below, which is there to drop the "a+ " of entering.
    stage.key(Key::A);
    heard.clear();
    stage.step();
    EXPECT_EQ(heard, "a.key a.posted a.action a.update a.timer a.draw ");
}

TEST(Frame, PostedWorkRunsInOrderAndWhatItPostsWaits) {
    std::string heard;
    Stage stage;
    post([&] {
        heard += "1";
        // Posted while posted work is running, so it belongs to the next step: the first one ends
        // with "12", and "3" follows in the second.
        post([&] { heard += "3"; });
    });
    post([&] { heard += "2"; });
    // Empty work is accepted and leaves no trace in the order.
    post(nullptr);
    stage.step();
    EXPECT_EQ(heard, "12");
    stage.step();
    EXPECT_EQ(heard, "123");
}

TEST(Frame, SceneChangesBetweenTimeAndDrawing) {
    std::string heard;
    Stage stage;
    const auto sceneWith = [&](const char* name) {
        auto* const scene = Scene::create();
        scene->add(make<Witness>(name, heard));
        return scene;
    };
    stage.show(sceneWith("old"));
    heard.clear();
    // Posted work runs before the updates, yet the old scene still gets its update. Only then does
    // it leave and the new one enter, which is drawn in the same frame but updated for the first
    // time in the next.
    post([&] {
        app().show(sceneWith("lost"));  // the last request wins
        app().show(sceneWith("new"));
        // Null does not cancel the request before it: "new" is still shown. "lost" never enters,
        // so it leaves no word.
        app().show(nullptr);
    });
    stage.step();
    EXPECT_EQ(heard, "old.update old- new+ new.draw ");
    heard.clear();
    stage.step();
    EXPECT_EQ(heard, "new.update new.draw ");
    EXPECT_EQ(stage.find("old"), nullptr);
}

TEST(Frame, HooksRunParentsFirstInAndChildrenFirstOut) {
    std::string heard;
    Stage stage;
    // The reference keeps the three nodes alive after remove(), because c is still asked below
    // whether it is running.
    const Ref<Witness> a = make<Witness>("a", heard);
    auto *const b = make<Witness>("b", heard), *const c = make<Witness>("c", heard);
    a->add(b);
    b->add(c);
    stage.show(a);
    a->remove();
    EXPECT_EQ(heard, "a+ b+ c+ c- b- a- ");
    EXPECT_FALSE(c->isRunning());
}

TEST(Frame, WhoGoesBackToItsParentOnTheWayOutStays) {
    struct Returner : Node {
        void onExit() override {
            // The exchange empties m_home before adding, so the node goes home once. The second
            // remove() finds null and is final.
            if (Node* const home = std::exchange(m_home, nullptr)) home->add(this);
        }
        Node* m_home = nullptr;
    };
    Stage stage;
    auto* const root = Node::create();
    stage.show(root);
    auto* const node = make<Returner>();
    root->add(node);
    // Set once the node is in place, so that the first remove() calls onExit() with a home to
    // return to, while the parent is still busy removing it.
    node->m_home = root;
    node->remove();
    EXPECT_EQ(node->parent(), root);
    EXPECT_TRUE(node->isRunning());
    node->remove();
    EXPECT_EQ(node->parent(), nullptr);
}

TEST(Frame, WhatDrawingAddsAndRemovesIsMinded) {
    struct Painter : Witness {
        void draw(Renderer&) override {
            say(".draw");
            onDraw();
        }
        Callback<void()> onDraw;
    };
    std::string heard;
    Stage stage;
    auto* const root = Node::create();
    stage.show(root);
    auto* const a = make<Painter>("a", heard);
    root->add(a, 1);
    root->add(make<Witness>("b", heard), 2);
    root->add(make<Witness>("c", heard), 3);
    a->onDraw = [&] {
        // The callback empties its own slot while it runs and goes on using its captures, so
        // Callback has to keep the running closure alive until the call returns.
        a->onDraw = {};
        root->removeChild("b");
        root->add(make<Witness>("early", heard), 0);
        root->add(make<Witness>("late", heard), 4);
        a->remove();  // and goes on running
        a->setNumber(7);
    };
    stage.step();
    heard.clear();
    // Of a, b and c only c is left, and "early" and "late" have joined it.
    EXPECT_EQ(root->children().size(), 3u);
    stage.step();
    // Updates follow the order in which the nodes came (c, early, late), drawing follows their z
    // order (0, 3, 4).
    EXPECT_EQ(heard, "c.update early.update late.update early.draw c.draw late.draw ");
}

TEST(Frame, TimeIsThatSinceTheLastFrame) {
    struct Clocked : Node {
        void update(Seconds time) override { times.push_back(time.count()); }
        std::vector<float> times;
    };
    Stage stage;
    auto* const node = make<Clocked>();
    node->setUpdating(true);
    stage.show(node);
    stage.step(250ms);
    stage.step(0ms);
    // A whole hour arrives uncut: no upper limit is put on the time of a frame.
    stage.step(3600s);
    app().stopFrames();
    stage.step(5s);
    app().startFrames();
    stage.step(5s);  // the pause does not count
    // Five steps give four entries: the one between stopFrames() and startFrames() updates nothing
    // and is not counted as a frame, and the first one after the pause gets 0 instead of 5 or 10
    // seconds.
    EXPECT_EQ(node->times, (std::vector<float>{0.25f, 0, 3600, 0}));
    EXPECT_EQ(app().frameCount(), 4);
}

TEST(Frame, AWindowLeavesNothingBehind) {
    Stage stage;
    auto* const root = Node::create();
    stage.show(root);
    stage.step();
    // Counted after a first step with the bare root, so only what the window brings can make a
    // difference later.
    const auto before = stage.objects();
    auto* const window = Layer::create();
    window->setTouch();
    window->add(Label::create("a text"));
    textures().addPixels("kept for the next time", std::vector<uint8_t>(4), 1, 1);
    window->every("tick", 1ms, [window](Seconds) { window->remove(); });  // in the middle of its own timer
    root->add(window);
    // A weak reference shows when the window is gone without keeping it alive. The timer is due in
    // the first of the two 16 ms frames.
    const Weak<Node> watched = window;
    stage.step(16ms, 2);
    EXPECT_FALSE(watched);
    EXPECT_EQ(stage.objects(), before);
}

TEST(Frame, TheScreenIsMeasuredInPointsFromTheLowerLeftCorner) {
    Stage stage;
    // The safe area runs from x = 40 to 760 and does not narrow the visible one, which stays the
    // full 800 x 600.
    stage.setScreen({800, 600}, {{40, 0}, {720, 600}});
    EXPECT_EQ(screen().visible, (Rect{{}, {800, 600}}));
    EXPECT_EQ(screen().safe.left(), 40);
    stage.show(ColorLayer::create({255, 0, 0, 255}, {400, 600}));
    stage.step();
    // The layer is 400 points wide from the left edge, so 399 is still red and 401 is already
    // background.
    EXPECT_EQ(stage.pixel({399, 300}), (Color{255, 0, 0, 255}));
    EXPECT_EQ(stage.pixel({401, 300}), (Color{0, 0, 0, 255}));
}

TEST(Frame, AlertsLieAboveEverySceneUntilTheyAreTapped) {
    Stage stage;
    alerts().setRecording(false);
    frameLoop().setOverlay(AlertView::create());
    int taps = 0;
    auto* const layer = ColorLayer::create({40, 90, 60, 255});
    // The count is at least 1 after the increment, so the listener claims each touch that reaches
    // it. An alert that let one through would show up in taps.
    layer->setTouchListener({.began = [&](const Touch&) { return ++taps > 0; }});
    alert("The server does not answer. Try again in a few minutes, or choose another one from the list.",
          "No connection");
    alert("Second");
    stage.show(layer);
    stage.step();
    stage.savePicture(BuildFolder() + "/pictures/alert.png");
    EXPECT_TRUE(stage.shows("does not answer"));
    const Vec2 onAlert{screen().visible.center().x, screen().visible.top() - 5};
    // The first tap closes the long alert and brings up "Second", the second closes that one.
    // Neither reaches the layer below, so taps is still 0 afterwards, and only the third tap at
    // the same point gets there.
    for (const char* text : {"Second", ""}) {
        stage.tap(onAlert);
        stage.step();
        EXPECT_TRUE(stage.shows(text));
        EXPECT_FALSE(stage.shows("does not answer"));
    }
    EXPECT_EQ(taps, 0);
    stage.tap(onAlert);
    stage.step();
    EXPECT_EQ(taps, 1);
}
