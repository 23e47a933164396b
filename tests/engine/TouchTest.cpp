/*
 * Builds small scenes on a simulated stage, sends fingers, wheel turns and keys through them, and
 * compares who was reached with a short written record. Nodes append their name and a sign to one
 * shared string, so a single comparison checks both who heard something and in which order: + for
 * began, ~ for moved, - for ended and x for cancelled. Tests that change the scene in the middle
 * of a touch take a step of the stage first, so that the earlier events have arrived by then.
 */
#include "engine/app/FrameLoop.h"
#include "engine/input/TextInput.h"
#include "engine/node/Callback.h"
#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Panel.h"

#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

/// A box that takes touches one by one and writes down what it hears.
struct Box : Node {
    bool init(std::string name, const Rect& place, std::string* heard = nullptr) {
        setName(name);
        setPosition(place.origin);
        setContentSize(place.size);
        setTouchMode(TouchMode::OneByOne);
        m_heard = heard;
        return true;
    }
    void say(const char* what) {
        if (m_heard) *m_heard += name() + what + ' ';
    }
    // The callback runs before the answer is given, and claims is read after it. A callback may
    // thus take the box out of the scene, as long as the node itself lives until this returns. An
    // unset callback is called as well and has to do nothing.
    bool touchBegan(const Touch& touch) override {
        if (!hit(touch.point)) return false;
        say("+");
        onDown();
        return claims;
    }
    void touchMoved(const Touch&) override { say("~"); }
    void touchEnded(const Touch&) override { say("-"); }
    void touchCancelled(const Touch&) override { say("x"); }

    using Node::setSwallows;
    using Node::setTouchMode;
    bool claims = true;
    Callback<void()> onDown;
    std::string* m_heard = nullptr;
};

/// A layer that takes all touches at once.
struct World : Layer {
    bool init(std::string* heard) {
        setName("world");
        m_heard = heard;
        setTouch();
        return Layer::init();
    }
    void say(const char* what, std::span<const Touch> touches) {
        *m_heard += name() + what + std::to_string(touches.front().id) + ' ';
    }
    bool touchBegan(const Touch&) override { return true; }  // never asked
    void touchesBegan(std::span<const Touch> touches) override { say("+", touches); }
    void touchesMoved(std::span<const Touch> touches) override { say("~", touches); }
    void touchesEnded(std::span<const Touch> touches) override { say("-", touches); }
    void touchesCancelled(std::span<const Touch> touches) override { say("x", touches); }

    std::string* m_heard = nullptr;
};

constexpr Rect kPlace{{100, 100}, {100, 100}};
constexpr Vec2 kInside{150, 150}, kElsewhere{400, 400};

struct Clipping : Node {
    bool clipsChildren() const override { return true; }
};

}  // namespace

TEST(Touch, GoesToTheFrontMostThatClaimsIt) {
    using Build = std::function<void(Node & root, Box & box)>;
    const auto another = [](const char* name) { return make<Box>(name, kPlace); };
    const struct {
        const char* what;
        Build build;  // the box "behind" stands in the scene already
        const char* expected;
    } rows[] = {
        {"the one drawn last", [&](Node& root, Box&) { root.add(another("front")); }, "front"},
        {"what has a lower z lies behind", [&](Node& root, Box&) { root.add(another("front"), -1); }, "behind"},
        {"pictures in front take nothing", [&](Node& root, Box&) { root.add(ColorLayer::create({})); }, "behind"},
        {"a branch comes before its own node, whatever its z",
         [&](Node&, Box& box) {
             box.add(make<Box>("child", Rect{{}, kPlace.size}), -1);
         },
         "child"},
        {"an invisible branch takes nothing",
         [&](Node& root, Box&) {
             auto* const hidden = Node::create();
             hidden->setVisible(false);
             hidden->add(another("hidden"));
             root.add(hidden);
         },
         "behind"},
        {"a transparent one takes touches",
         [&](Node& root, Box&) {
             root.add(another("clear"));
             root.child("clear")->setOpacity(0);
         },
         "clear"},
        {"what is clipped away there",
         [&](Node& root, Box&) {
             auto* const clip = make<Clipping>();
             // The clip ends at y 140 and the touch is at y 150. The box inside reaches from 100
             // to 200, so its own test would accept the touch, and only the clip keeps it away.
             clip->setContentSize({1040, 140});
             clip->add(another("clipped"));
             root.add(clip);
         },
         "behind"},
        {"a box that removes itself and lets go",
         [&](Node& root, Box&) {
             auto* const box = another("gone");
             box->claims = false;
             box->onDown = [box] { box->remove(); };
             root.add(box);
         },
         "behind"},
        {"a box that hides the one behind it",
         [&](Node& root, Box& box) {
             auto* const front = another("front");
             front->claims = false;
             // The box behind is hidden after the search began but before its turn, so visibility
             // has to count at that moment. A list of takers made in advance would still offer it
             // the touch.
             front->onDown = [&box] { box.setVisible(false); };
             root.add(front);
         },
         "nobody"},
        {"a node with a touch listener",
         [&](Node& root, Box&) {
             auto* const node = Node::create();
             node->setName("listener");
             node->setTouchListener({.began = [](const Touch&) { return true; }});
             root.add(node);
         },
         "listener"},
    };
    Stage stage;
    for (const auto& row : rows) {
        auto* const root = Node::create();
        auto* const box = make<Box>("behind", kPlace);
        root->add(box);
        row.build(*root, *box);
        stage.show(root);
        const Node* const got = stage.whoGets(kInside);
        EXPECT_EQ(got ? got->name() : "nobody", row.expected) << row.what;
    }
}

TEST(Touch, StaysWithItsClaimer) {
    std::string heard;
    Stage stage;
    auto* const root = Node::create();
    root->add(make<World>(&heard));
    auto* const box = make<Box>("box", kPlace, &heard);
    root->add(box);
    stage.show(root);
    // Presses inside the box, lets meanwhile change the scene, then moves far outside and lifts.
    // The string is returned as a copy, so the next call may clear it.
    const auto follow = [&](const std::function<void()>& meanwhile) {
        heard.clear();
        stage.down(kInside);
        stage.step();
        meanwhile();
        stage.move(kElsewhere);
        stage.step();
        stage.up();
        stage.step();
        return heard;
    };
    EXPECT_EQ(follow([] {}), "box+ box~ box- ");
    // The new box covers the whole stage in front of the old one, yet the finger is already
    // claimed and the newcomer hears nothing.
    EXPECT_EQ(follow([&] { root->add(make<Box>("new", Rect{{}, {1040, 585}}, &heard)); }), "box+ box~ box- ");
    root->removeChild("new");
    // A claimer that can no longer take touches hears one cancel, and neither the move nor the
    // lift after it.
    EXPECT_EQ(follow([&] { box->setVisible(false); }), "box+ boxx ");
    box->setVisible(true);
    EXPECT_EQ(follow([&] { box->setTouchMode(TouchMode::None); }), "box+ boxx ");
    box->setTouchMode(TouchMode::OneByOne);
    // Removal differs from hiding: the box hears nothing more, not even a cancel.
    EXPECT_EQ(follow([&] { box->remove(); }), "box+ ");
    EXPECT_EQ(follow([] {}), "world+1 world~1 world-1 ");
}

TEST(Touch, WhatNobodySwallowsGoesToAllLayersThatTakeAllAtOnce) {
    std::string heard;
    Stage stage;
    auto* const root = Node::create();
    auto* const box = make<Box>("box", kPlace, &heard);
    root->add(make<World>(&heard));
    root->add(box);
    root->add(make<World>(&heard));
    root->children().back()->setName("sky");
    stage.show(root);

    // Without swallowing, the box still hears first, although sky lies in front of it: nodes that
    // take touches one by one come before layers that take all at once. The layers then follow
    // from front to back.
    box->setSwallows(false);
    stage.drag(kInside, kElsewhere, 1);
    stage.step();
    EXPECT_EQ(heard, "box+ sky+1 world+1 box~ sky~1 world~1 box- sky-1 world-1 ");

    heard.clear();
    box->setSwallows(true);
    // Finger 1 is swallowed by the box and does not reach the layers. Finger 2 lands outside the
    // box, so both layers get it and later its cancel.
    stage.down(kInside, 1);
    stage.down(kElsewhere, 2);  // each finger finds its own
    stage.up(1);
    stage.cancel(2);
    stage.step();
    EXPECT_EQ(heard, "box+ sky+2 world+2 box- skyx2 worldx2 ");
}

TEST(Touch, TellsWhereItCameFrom) {
    Stage stage;
    auto* const node = Node::create();
    Touch last;
    const auto note = [&](const Touch& touch) { last = touch; };
    node->setTouchListener({.began = [](const Touch&) { return true; }, .moved = note, .ended = note});
    stage.show(node);
    stage.down({10, 10}, 3);
    stage.move({20, 10}, 3);
    // Both moves wait for the same step. The delta still runs from the move before, (20, 10) to
    // (20, 15), and not from the start of the touch or from the last step.
    stage.move({20, 15}, 3);
    stage.step();
    EXPECT_EQ(last.id, 3);
    EXPECT_EQ(last.start, (Vec2{10, 10}));
    EXPECT_EQ(last.delta(), (Vec2{0, 5}));
    // View points count from the top of the 585 high stage, so y 15 becomes 570.
    EXPECT_EQ(last.viewPoint(), (Vec2{20, 570}));
    stage.up(3);
    stage.step();
    EXPECT_EQ(last.delta(), Vec2{});  // it lifts where it was
}

TEST(Touch, AViewAroundTheClaimerMayTakeItOver) {
    struct View : Box {
        bool watchesTouches() const override { return true; }
        void watchBegan(const Touch&, Node* claimer) override { *m_heard += name() + '<' + claimer->name() + ' '; }
        // Answering true takes the touch away from its claimer, here once it is more than 8 points
        // above its start.
        bool watchMoved(const Touch& touch) override { return touch.point.y - touch.start.y > 8; }
        void watchEnded(const Touch&) override { say("."); }
    };
    std::string heard;
    Stage stage;
    auto* const outer = make<View>("outer", Rect{{}, {500, 500}}, &heard);
    auto* const inner = make<View>("inner", Rect{{}, {500, 500}}, &heard);
    auto* const box = make<Box>("box", kPlace, &heard);
    outer->add(inner);
    inner->add(box);
    stage.show(outer);
    const auto drag = [&](float way) {
        heard.clear();
        stage.drag(kInside, kInside + Vec2{0, way}, 2);
        stage.step();
        return heard;
    };
    // The two moves rise 4 and 8 points. Neither is more than 8, so the box keeps its touch and
    // the views only watch. They are told from the inside out.
    EXPECT_EQ(drag(8), "box+ inner<box outer<box box~ box~ box- inner. outer. ");
    // The first move rises 9 points, so inner, asked first, takes over and the box is cancelled.
    // The move that decided this is not handed to inner. Only the second, at 18, gives inner~, and
    // both views still hear the end.
    EXPECT_EQ(drag(18), "box+ inner<box outer<box boxx inner~ inner- inner. outer. ");

    heard.clear();
    stage.down(kInside);
    stage.step();
    box->remove();  // then only the views still follow it
    // The removed box gets no cancel. This single move of 250 points makes inner take over, so
    // inner has no ~ and goes straight to the lift.
    stage.move(kElsewhere);
    stage.up();
    stage.step();
    EXPECT_EQ(heard, "box+ inner<box outer<box inner- inner. outer. ");
}

TEST(Touch, AMenuKeepsItsTouchInAList) {
    int runs = 0;
    Stage stage;
    auto* const list = ListView::create({200, 200});
    auto* const menu = Menu::create({MenuItem::create(Size{200, 500}, [&](MenuItem&) { ++runs; })});
    menu->setContentSize({200, 500});
    menu->child(-1)->setPosition(100, 250);
    list->append(menu);
    stage.show(list);
    const float top = list->inner()->position().y;
    stage.drag({100, 50}, {100, 150});
    stage.step();
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(list->inner()->position().y, top);
}

TEST(Touch, TapsThatSomethingElseGetsFail) {
    Stage stage;
    auto* const root = Node::create();
    root->add(make<Box>("covered", kPlace));
    root->add(make<Box>("cover", kPlace));
    root->child("cover")->add(Node::create(), 0, "picture");
    stage.show(root);
    stage.tap("picture");  // a part of the cover
    stage.step();
    // The macro passes only if the block raises exactly one non-fatal failure whose text contains
    // "went to". Unlike the macro for fatal failures, it may use local variables such as stage.
    EXPECT_NONFATAL_FAILURE(
        {
            stage.tap("covered");
            stage.step();
        },
        "went to");

    auto* const disabled = Panel::create(kPlace.size);
    disabled->setTouch(true);
    disabled->setEnabled(false);
    // It lies in the cover just as the picture does, but it was set to take touches itself and
    // then disabled. A tap on it must therefore fail and may not pass as a tap on a part of the
    // cover.
    root->child("cover")->add(disabled, 0, "disabled");
    EXPECT_NONFATAL_FAILURE(
        {
            stage.tap("disabled");
            stage.step();
        },
        "went to");
}

TEST(Touch, WheelAndKeysGoFrontToBackUntilOneEndsThem) {
    std::string heard;
    Stage stage;
    auto* const root = Node::create();
    const auto add = [&](const char* name, const Rect& place, bool ends) {
        auto* const node = Node::create();
        node->setPosition(place.origin);
        node->setContentSize(place.size);
        node->onWheel([&heard, name, ends](const Wheel& wheel) {
            heard += name + std::to_string(int(wheel.amount)) + ' ';
            return ends;
        });
        node->onKey([&heard, name, ends](const KeyEvent& event) {
            if (event.down) heard += name + std::string("K ");
            return ends;
        });
        root->add(node);
    };
    add("a", {{}, {500, 500}}, true);
    add("b", {{}, {500, 500}}, true);
    add("c", {{}, {500, 500}}, false);
    add("d", {{300, 300}, {50, 50}}, true);
    stage.show(root);
    stage.wheel(kInside, 2);
    stage.step();
    // d is in front but does not lie under the wheel at (150, 150). c hears it and lets it pass, b
    // ends it and a is not reached.
    EXPECT_EQ(heard, "c2 b2 ");
    heard.clear();
    stage.key(Key::Back);
    stage.step();
    // A key has no place, so d comes first despite its small area.
    EXPECT_EQ(heard, "dK ");
}

TEST(Touch, KeysAndTextBelongToTheOpenTextInput) {
    struct Field : TextInput {
        void type(std::string_view text) override { heard += text; }
        void compose(std::string_view text, int) override { heard += '[' + std::string(text) + ']'; }
        void key(const KeyEvent& event) override { heard += event.down ? "<" : ">"; }
        void touchBegan(const Touch&) override { heard += "tap "; }
        Rect area() const override { return kPlace; }
        std::string heard;
    } field;
    Stage stage;
    auto* const node = Node::create();
    node->onKey([](const KeyEvent&) {
        ADD_FAILURE();
        return true;
    });
    stage.show(node);
    setTextInput(&field);
    stage.tap(kInside);
    stage.compose("e");
    stage.type("é");
    stage.key(Key::Return);
    stage.step();
    setTextInput(nullptr);
    EXPECT_EQ(field.heard, "tap [e]é<>");
}

TEST(Touch, AKeyIsLiftedWhereItWasPressed) {
    struct Field : TextInput {
        void type(std::string_view) override {}
        void compose(std::string_view, int) override {}
        void key(const KeyEvent&) override { setTextInput(nullptr); }
        void touchBegan(const Touch&) override {}
        Rect area() const override { return {}; }
    } field;
    std::string heard;
    Stage stage;
    auto* const node = Node::create();
    node->onKey([&](const KeyEvent& event) {
        heard += event.down ? "down " : "up ";
        return true;
    });
    stage.show(node);
    // Keys go straight to the input here, without a step, so that a press and its lift can be sent
    // apart, with a change of text input between them.
    Input& input = frameLoop().input();
    input.key({Key::Left, true});
    setTextInput(&field);
    input.key({Key::Left, false});
    EXPECT_EQ(heard, "down up ");
    input.key({Key::Back, true});  // closes the field
    // The field took the press and closed itself. The lift must not fall through to the node,
    // which did not see this key go down.
    input.key({Key::Back, false});
    EXPECT_EQ(heard, "down up ");
}
