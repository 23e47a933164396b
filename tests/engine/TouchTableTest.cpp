#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "engine/text/Label.h"
#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Panel.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

constexpr Vec2 kPoint{200, 200};  // where the finger goes down
constexpr Vec2 kFar{800, 200};

/// What hears touches writes its name: + down, ~ moved, - lifted, x taken away.
std::string g_heard;

void hear(const Node& node, const char* what) { g_heard += node.name() + what + ' '; }

template <class T>
T* listening(T* widget, const char* name, Vec2 middle = kPoint) {
    widget->setName(name);
    widget->onTouch([](Widget& w, TouchPhase phase, const Touch&) {
        constexpr const char* kSigns[] = {"+", "~", "-", "x"};
        hear(w, kSigns[int(phase)]);
    });
    widget->setAnchor({0.5, 0.5});
    widget->setPosition(middle);
    return widget;
}

Button* button(const char* name, Vec2 middle = kPoint) {
    auto* const made = listening(Button::create(), name, middle);
    made->setContentSize({100, 100});
    return made;
}

/// A layer that writes down what it hears and, one by one, claims everything.
struct Ground : Layer {
    static Ground* create(const char* name, TouchMode mode) { return make<Ground>(name, mode); }
    bool init(const char* name, TouchMode mode) {
        setName(name);
        setTouch(mode);
        return Layer::init();
    }
    bool touchBegan(const Touch&) override {
        hear(*this, "+");
        return true;
    }
    void touchEnded(const Touch&) override { hear(*this, "-"); }
    void touchesBegan(std::span<const Touch>) override { hear(*this, "+"); }
    void touchesMoved(std::span<const Touch>) override { hear(*this, "~"); }
    void touchesEnded(std::span<const Touch>) override { hear(*this, "-"); }
};

/// Goes away when it is touched, and lets the touch pass.
struct Bubble : Node {
    bool init() {
        setTouchListener({.began = [this](const Touch&) {
            remove();
            return false;
        }});
        return true;
    }
};

/// A list around the point with one row, which ends 20 points below it, and one that begins there.
ListView* list(Node* row) {
    auto* const made = listening(ListView::create({200, 200}), "list");
    made->append(row);
    made->append(Panel::create({200, 500}));
    return made;
}

Panel* rowWith(Node* child) {
    auto* const row = listening(Panel::create({200, 120}), "row");
    child->setPosition(100, 20);
    row->add(child);
    return row;
}

}  // namespace

TEST(Touch, FollowsTheTable) {
    using Build = std::function<void(Node & root)>;
    const struct {
        const char* what;
        Build build;
        std::string heard;
        std::function<void(Stage&)> touch = [](Stage& stage) { stage.tap(kPoint); };
    } rows[] = {
        {"two buttons, one above the other",
         [](Node& root) {
             root.add(button("below"));
             root.add(button("above"));
         },
         "above+ above- "},
        {"what takes no touch, above a button",
         [](Node& root) {
             root.add(button("button"));
             auto* const label = Label::create("text", "", 100);
             label->setPosition(kPoint);
             root.add(label);
             root.add(ColorLayer::create({}));
         },
         "button+ button- "},
        {"a disabled button on a row that takes touches",
         [](Node& root) {
             auto* const disabled = button("button");
             disabled->setEnabled(false);
             auto* const row = rowWith(disabled);
             row->setTouch(true);
             root.add(list(row));
         },
         "row+ row- "},
        {"a disabled button on a row that takes none",
         [](Node& root) {
             auto* const disabled = button("button");
             disabled->setEnabled(false);
             root.add(list(rowWith(disabled)));
         },
         "list+ list- "},
        {"a button with opacity 0",
         [](Node& root) {
             root.add(button("button"));
             root.child("button")->setOpacity(0);
         },
         "button+ button- "},
        {"a button in a hidden panel",
         [](Node& root) {
             auto* const panel = Panel::create({500, 500});
             panel->add(button("hidden"));
             panel->setVisible(false);
             root.add(panel);
         },
         "world+ world- "},
        {"a disabled menu",
         [](Node& root) {
             auto* const menu = Menu::create({MenuItem::create(Size{100, 100}, nullptr)});
             menu->setPosition(kPoint);
             menu->setEnabled(false);
             root.add(button("behind"));
             root.add(menu);
         },
         "behind+ behind- "},
        {"the half of a row that its list clips away",
         [](Node& root) {
             root.add(button("behind"));
             auto* const row = listening(Panel::create({200, 120}), "row");
             row->setTouch(true);
             auto* const view = list(row);
             view->setPosition(200, 80);  // its upper edge lies at 180
             view->jumpToPercent(10);
             root.add(view);
             EXPECT_TRUE(row->hit(kPoint));
         },
         "behind+ behind- "},
        {"a button on a panel with z -1, in a layer that claims everything",
         [](Node& root) {
             auto* const window = Ground::create("window", TouchMode::OneByOne);
             auto* const panel = Panel::create({300, 300});
             panel->add(button("button"));
             window->add(panel, -1);
             root.add(window);
         },
         "button+ button- "},
        {"the free space beside that panel",
         [](Node& root) {
             auto* const window = Ground::create("window", TouchMode::OneByOne);
             window->add(Panel::create({100, 100}), -1);
             root.add(window);
         },
         "window+ window- "},
        {"a layer with plain touch whose `touchBegan` claims",
         [](Node& root) { root.add(Ground::create("layer", TouchMode::All)); }, "layer+ world+ layer- world- "},
        {"a box that removes itself and lets the touch pass",
         [](Node& root) {
             root.add(button("behind"));
             root.add(make<Bubble>());
         },
         "behind+ behind- "},
        {"a button inside a list that moves 9 points up", [](Node& root) { root.add(list(rowWith(button("button")))); },
         "button+ buttonx ",
         [](Stage& stage) {
             stage.drag(kPoint, kPoint + Vec2{0, 9}, 1);
         }},
        {"the joystick, while another finger holds a skill button",
         [](Node& root) {
             root.add(button("skill"));
             root.add(button("stick", kFar));
         },
         "skill+ stick+ stick~ skill- stick- ",
         [](Stage& stage) {
             stage.down(kPoint, 1);
             stage.down(kFar, 2);
             stage.move(kFar + Vec2{9, 0}, 2);
             stage.up(1);
             stage.up(2);
         }},
        {"the world, and moves over a button", [](Node& root) { root.add(button("button", kFar)); },
         "world+ world~ world- ", [](Stage& stage) { stage.drag(kPoint, kFar, 1); }},
    };
    Stage stage;
    for (const auto& row : rows) {
        auto* const root = Node::create();
        root->add(Ground::create("world", TouchMode::All));
        row.build(*root);
        stage.show(root);
        g_heard.clear();
        row.touch(stage);
        stage.step();
        EXPECT_EQ(g_heard, row.heard) << row.what;
    }
}
