/*
 * Drives list and scroll views with simulated fingers and wheel turns, and checks where their rows
 * lie and what they report. The fixture shows a list with a fixed place and size and turns its
 * scroll events into letters, so a whole movement can be compared as one short string. Positions
 * follow one rule: the inner node stands at view height minus inner height when the top is shown,
 * and at 0 at the bottom. Many tests build on the state their earlier steps left, so the order of
 * the steps matters.
 */
#include "engine/test/Stage.h"
#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Panel.h"
#include "tests/engine/HeardTest.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

/// A row of the given height that counts how often it is drawn.
struct Row : Panel {
    bool init(std::string_view name, float height) {
        setName(name);
        return Panel::init({200, height});
    }
    // Replaces the panel's drawing with a count, which tells whether the row was reached. A brief
    // row takes itself out in the middle of its parent's drawing.
    void draw(Renderer&) override {
        ++drawn;
        if (isBrief) remove();
    }
    int drawn = 0;
    bool isBrief = false;
};

Row* row(std::string_view name, float height = 20) { return make<Row>(name, height); }

// The centre of the fixture's list, which covers x 100 to 300 and y 100 to 200.
constexpr Vec2 kMiddle{200, 150};

/// A list of 200 x 100 points with its lower left corner at (100, 100).
struct ListTest : HeardTest {
    ListTest() {
        list->setPosition(100, 100);
        list->onScroll([this](ScrollView&, ScrollView::Event event) {
            // The event's number picks the letter, so the string must follow the order of the
            // enum.
            const char letter = "BMTUE"[int(event)];  // began, moved, past top, past bottom (under), ended
            // Movements in a row are written as one M, so the result does not depend on how many
            // frames they took.
            if (letter != 'M' || heard.empty() || heard.back() != 'M') heard += letter;
        });
        stage.show(list);
    }
    void fill(int count) {
        for (int i = 0; i < count; ++i) list->append(row(std::to_string(i)));
    }
    /// A finger that moves so many points in each frame, and lifts while it moves.
    void flick(float pace) {
        // The positions are counted from the start: a pace of 10 ends 50 points higher. The finger
        // lifts right after the last move, without resting, so the list keeps its speed.
        stage.down(kMiddle);
        for (int i = 1; i <= 5; ++i) {
            stage.move(kMiddle + Vec2{0, pace * float(i)});
            stage.step();
        }
        stage.up();
        stage.step();
    }
    /// From the list's lower left corner.
    Vec2 at(int index) { return list->row(index)->worldBounds().origin - list->position(); }

    // Held here, so the list outlives a test that takes it out of its scene.
    const Ref<ListView> list = ListView::create({200, 100});
};

}  // namespace

TEST_F(ListTest, RowsLieBelowEachOtherAsSoonAsSomebodyAsks) {
    list->setPadding(5);
    list->setGap(2);
    for (const Vec2 anchor : {Vec2{0, 0}, Vec2{0.5, 0.5}, Vec2{1, 0}}) {
        auto* const node = row("", 10);
        node->setAnchor(anchor);
        node->setScale(0.5, 2);
        list->append(node);
    }
    // The rows are 10 * 2 = 20 high. The first lies at 100 - 5 - 20 = 75 and each next one 22
    // lower, at 53 and 31. Their anchors differ, but the layout places their rectangles, so that
    // does not show.
    EXPECT_EQ(at(0), (Vec2{0, 75}));
    EXPECT_EQ(at(2), (Vec2{0, 31}));

    list->row(0)->setContentSize({200, 15});
    list->setRowAlign(Align::Right);
    // The first row is now 30 high, which moves the third to 100 - 5 - 30 - 22 - 22 = 21. Scaled
    // by 0.5 it is 100 wide, so it starts at x = 100 when aligned right.
    EXPECT_EQ(at(2), (Vec2{100, 21}));
    list->insert(1, row("new", 10));
    EXPECT_EQ(at(1), (Vec2{0, 53}));
    EXPECT_EQ(at(3), (Vec2{100, 9}));
    EXPECT_EQ(list->indexOf(list->child("new")), 1);

    list->row(0)->remove();  // a row may go by itself
    // No call asks for a new layout: reading a row brings it up to date, and the new first row
    // lies at 100 - 5 - 10 = 85.
    EXPECT_EQ(at(0), (Vec2{0, 85}));
    EXPECT_EQ(list->count(), 3);
    list->clear();
    EXPECT_EQ(list->row(0), nullptr);
}

TEST_F(ListTest, AppendThenJumpToTheBottom) {
    fill(7);
    // Seven rows of 20 are 140 high, 40 more than the view.
    EXPECT_EQ(list->inner()->position().y, -40);  // the top
    list->jumpToBottom();
    EXPECT_EQ(list->inner()->position().y, 0);
    list->append(row("last"));
    // The jump must count the row appended just before it, though no frame has passed.
    list->jumpToBottom();
    EXPECT_EQ(at(7), (Vec2{0, 0}));
    list->removeRow(0);
    EXPECT_EQ(at(6), (Vec2{0, 0}));
    list->jumpToPercent(50);
    // Half of the 40 points that do not fit.
    EXPECT_EQ(list->inner()->position().y, -20);
    EXPECT_EQ(heard, "");  // what code does calls nobody back
}

TEST_F(ListTest, ScrollsNoFurtherThanToShowTheRows) {
    fill(20);
    // The steps build on each other, with five rows in view. Showing 4 to 7 puts row 7 at the
    // lower edge, which leaves 3 to 7 in view, so row 2 then has to come down to the upper edge at
    // 80. Rows 4 to 12 do not fit, so the first of them decides. Row 20 does not exist, and the
    // list stays where it was.
    const struct {
        int first, last, row;
        float bottom;  // where that row then lies
    } steps[] = {
        {1, 3, 0, 80},    // in view already
        {4, 7, 7, 0},     // below
        {2, 5, 2, 80},    // above
        {4, 12, 4, 80},   // higher than the view
        {18, 19, 19, 0},  // the end
        {5, 20, 19, 0},   // no such row
    };
    for (const auto& step : steps) {
        list->show(step.first, step.last);
        EXPECT_EQ(at(step.row).y, step.bottom) << step.first;
    }
}

TEST_F(ListTest, RowsOutOfViewAreNotVisited) {
    fill(3);
    stage.step();
    const int few = stage.counters().nodesVisited;
    list->clear();
    fill(1000);
    list->row(501)->setZ(-1);
    list->row(500)->add(row("picture"), 0);  // hangs down over the next row, though outside its own rectangle
    list->jumpToPercent(50);
    stage.step();
    // Half way, six rows are at least partly in view, 497 to 502. That is three more than in the
    // short list, and the picture is the fourth.
    EXPECT_LE(stage.counters().nodesVisited, few + 4);
    std::string drawn;
    for (Node* child : list->child("0")->parent()->children())
        if (static_cast<Row*>(child)->drawn) drawn += child->name() + ' ';
    // The counts only say whether a row was drawn; the order is that of the children, where z = -1
    // puts 501 first.
    EXPECT_EQ(drawn, "501 497 498 499 500 502 ");
    stage.tap("500");
    stage.step();
}

TEST_F(ListTest, RowsMayGoWhileTheyAreDrawn) {
    // The references keep the two rows that remove themselves, so that their counts can still be
    // read.
    std::vector<Ref<Row>> rows;
    for (int i = 0; i < 4; ++i) {
        rows.push_back(row(std::to_string(i)));
        rows.back()->isBrief = i < 2;
        list->append(rows.back());
    }
    stage.step();
    // A row that leaves during the drawing must not make its neighbour be skipped or drawn twice.
    for (const Row* each : rows) EXPECT_EQ(each->drawn, 1) << each->name();
    EXPECT_EQ(list->count(), 2);
}

TEST_F(ListTest, TakesTheTouchOfAWidgetOnceItHasMovedFarEnough) {
    // The digits are the phases the button hears and "!" is its click. The list takes over from 8
    // points on, along its own direction only: the button then gets phase 3 instead of 1 and 2,
    // and no click. After that the list has followed the whole way, including the points that were
    // needed to decide. A widget that does not hand its touch up keeps it.
    const struct {
        const char* what;
        Vec2 way;
        bool handsUp, scrolls;
        const char* phases;
    } rows[] = {
        {"a little", {0, 7}, true, false, "012!"},
        {"8 points", {0, 8}, true, true, "03"},
        {"across", {20, 0}, true, false, "012!"},
        {"a widget that keeps its touch", {0, 9}, false, false, "012!"},
    };
    fill(10);
    auto* const button = Button::create();
    std::string phases;
    button->setContentSize({200, 40});
    button->onTouch([&](Widget&, TouchPhase phase, const Touch&) { phases += char('0' + int(phase)); });
    button->onClick([&](Widget&) { phases += '!'; });
    list->insert(0, button);
    for (const auto& r : rows) {
        phases.clear();
        list->jumpToTop();
        button->setHandsUp(r.handsUp);
        after([&] { stage.drag({200, 180}, Vec2{200, 180} + r.way, 1); });
        EXPECT_EQ(phases, r.phases) << r.what;
        // The button of 40 and ten rows of 20 make 240 points, so the top is at -140.
        EXPECT_EQ(list->inner()->position().y, -140 + (r.scrolls ? r.way.y : 0)) << r.what;
    }
}

TEST_F(ListTest, MayBeToldToLeaveATouchThatHasBegun) {  // as when a long press picks up what lies in a row
    fill(10);
    auto* const button = Button::create();
    button->setContentSize({200, 40});
    list->insert(0, button);
    // The second way first undoes what the first has set, so that switching off the list's touch
    // is tested alone.
    const std::function<void()> rows[] = {
        [&] { button->setHandsUp(false); },
        [&] {
            button->setHandsUp(true);
            list->setTouch(false);
        },
    };
    for (const auto& meanwhile : rows) {
        stage.down({200, 180});
        stage.step();
        meanwhile();
        // 15 points are well over the 8 at which the list would otherwise take the touch.
        EXPECT_EQ(after([&] { stage.move({200, 195}); }), "");
        EXPECT_TRUE(button->isPressed());
        stage.up();
        stage.step();
    }
}

TEST_F(ListTest, ATurnedOneScrollsAlongItself) {
    fill(10);
    list->setRotation(90);  // its rows lie side by side, from right to left, below the list's place
    const float top = list->inner()->position().y;
    // Turned like this, the list's own up points to the right on the screen. Moving down by 40 is
    // therefore across the list and does nothing, while 20 to the right scrolls by 20.
    EXPECT_EQ(after([&] { stage.drag({150, 50}, {150, 10}, 1); }), "");
    after([&] { stage.drag({150, 50}, {170, 50}, 1); });
    EXPECT_NEAR(list->inner()->position().y, top + 20, 0.01f);
}

TEST_F(ListTest, OneThatGoesWhenItBeginsToMoveStandsStill) {
    fill(10);
    const Ref<Node> scene = list->parent();
    // Leaves the scene inside the first event. The rest of that movement must not be applied, so
    // the list comes back still at its top, -100.
    list->onScroll([](ScrollView& view, ScrollView::Event) { view.detach(); });
    after([&] { stage.drag(kMiddle, {200, 110}, 1); });
    scene->add(list);
    EXPECT_EQ(list->inner()->position().y, -100);
}

TEST_F(ListTest, ADragOnAMenuDoesNotScroll) {
    fill(10);
    // The menu lies in row 2, which covers y 140 to 160, so the drag begins on its item. The menu
    // keeps such a touch, even over 40 points.
    auto* const menu = Menu::create({MenuItem::create(Size{100, 20}, nullptr)});
    menu->setPosition(100, 10);
    list->row(2)->add(menu);
    EXPECT_EQ(after([&] { stage.drag(kMiddle, {200, 190}); }), "");
}

TEST_F(ListTest, TellsAboutEachMovementOnce) {
    fill(10);  // 100 points more than fit
    EXPECT_EQ(after([&] { stage.drag(kMiddle, {200, 190}); }), "BME");
    // The drag goes 100 points down from -60, which leads past the top at -100. The second M is
    // the way back, and the 60 frames give it time to end.
    EXPECT_EQ(after([&] { stage.drag(kMiddle, {200, 50}); }, 60), "BMTME");
    EXPECT_EQ(list->inner()->position().y, -100);  // it sprang back
    list->setBounce(false);
    // Without bounce nothing moves at the top, so there is no M, but the attempt to go further is
    // still told.
    EXPECT_EQ(after([&] { stage.drag(kMiddle, {200, 50}); }, 60), "BTE");
    EXPECT_EQ(after([&] { stage.wheel(kMiddle, 1); }), "BME");
    // One turn of the wheel moves 48 points.
    EXPECT_EQ(list->inner()->position().y, -52);
    // Two turns would be 96 points, but only 52 are left, so the list stops at the bottom and
    // tells it.
    EXPECT_EQ(after([&] { stage.wheel(kMiddle, 2); }), "BMUE");
    EXPECT_EQ(after([&] { stage.wheel(kMiddle, 1); }), "BUE");
    EXPECT_EQ(list->inner()->position().y, 0);

    list->setTouch(false);
    EXPECT_EQ(after([&] { stage.drag(kMiddle, {200, 50}); }), "");
}

TEST_F(ListTest, GlidesOnUntilItIsStopped) {
    fill(100);
    // Returns how far the list goes by itself: the position is taken after the finger has lifted,
    // so the way made with it is left out. A hundred rows leave 1900 points of room, so the end
    // does not cut the glide short.
    const auto glide = [&] {
        flick(10);
        const float lifted = list->inner()->position().y;
        stage.step(16ms, 20);
        return list->inner()->position().y - lifted;
    };
    EXPECT_GT(glide(), 50);
    stage.down(kMiddle);  // a finger stops it
    stage.step();
    const float held = list->inner()->position().y;
    stage.step(16ms, 20);
    EXPECT_EQ(list->inner()->position().y, held);
    stage.up();
    list->setInertia(false);
    // Exactly 0: without inertia the list stays where the finger left it.
    EXPECT_EQ(glide(), 0);
}

TEST_F(ListTest, AFingerThatStopsItTapsNothing) {
    fill(100);
    std::string told;
    for (int i = 0; i < list->count(); ++i) {
        auto* const row = static_cast<Widget*>(list->row(i));
        row->setTouch(true);
        row->onClick([&](Widget&) { told += "click "; });
    }
    list->onSelect([&](ListView& l, ListView::SelectEvent event, const Touch&) {
        if (event == ListView::SelectEvent::End && !l.dragged()) told += "tap ";
    });
    // The same touch means two things. While the list still moves noticeably, the finger only
    // stops it, and neither the row's click nor the list's selection counts. Once the rest of the
    // way is negligible, it is an ordinary tap. A pace of -10 pulls the list past its top, so it
    // springs back instead of gliding.
    const struct {
        const char* when;
        float pace;  // points a frame
        int frames;
        std::string told;
    } rows[] = {
        {"it glides", 10, 10, ""},
        {"it has all but come to rest", 10, 60, "click tap "},
        {"it rests", 10, 100, "click tap "},
        {"it springs back from past its end", -10, 5, ""},
        {"it is back but for a point or two", -10, 15, "click tap "},
    };
    for (const auto& r : rows) {
        // Gives each case the same start, as the one before has left the list somewhere else.
        list->jumpToTop();
        flick(r.pace);
        stage.step(16ms, r.frames);
        // Drops what the flick itself may have told, so that only the second touch counts.
        told.clear();
        stage.down(kMiddle);
        stage.step(16ms, 5);
        stage.up();
        stage.step();
        EXPECT_EQ(told, r.told) << r.when;
    }
}

TEST_F(ListTest, TellsWhichRowWasChosen) {
    fill(10);
    auto* const button = Button::create();
    button->setContentSize({20, 20});
    button->setAnchor({0, 0});
    list->row(1)->add(button);
    static_cast<Widget*>(list->row(1))->setTouch(true);
    static_cast<Widget*>(list->row(3))->setTouch(true);
    std::string events;
    list->onSelect([&](ListView& l, ListView::SelectEvent event, const Touch&) {
        events += event == ListView::SelectEvent::Start ? "start" : l.dragged() ? "dragged" : "end";
        events += std::to_string(l.selected()) + ' ';
    });
    const auto heardAfter = [&](const std::function<void()>& input) {
        events.clear();
        after(input);
        return events;
    };
    EXPECT_EQ(list->selected(), -1);
    EXPECT_EQ(heardAfter([&] { stage.tap("3"); }), "start3 end3 ");
    // A touch on a button inside a row chooses that row too.
    EXPECT_EQ(heardAfter([&] { stage.tap(button); }), "start1 end1 ");
    EXPECT_EQ(heardAfter([&] { stage.tap(Vec2{200, 150}); }), "");  // row 2 takes no touches
    // 15 points are enough to scroll. The end is still told, with the same row, and only dragged()
    // sets it apart from a tap.
    EXPECT_EQ(heardAfter([&] { stage.drag({200, 130}, {200, 145}); }), "start3 dragged3 ");
    list->jumpToTop();
    static_cast<Widget*>(list->row(3))->onClick([](Widget& w) { w.remove(); });
    // The click comes before the end is told. The row has removed itself by then, so the selection
    // is -1 and not the row that moved up.
    EXPECT_EQ(heardAfter([&] { stage.tap("3"); }), "start3 end-1 ");
    EXPECT_EQ(stage.whoGets({210, 170}), list->row(1));
    EXPECT_EQ(events, "start3 end-1 ");  // asking is no touch
}

TEST(ScrollView, TheInnerNodeHoldsTheChildren) {
    Stage stage;
    auto* const view = ScrollView::create({100, 100}, ScrollView::Direction::Both);
    view->setInnerSize({50, 300});
    // The inner node is never narrower than the view, so 50 is raised to 100.
    EXPECT_EQ(view->innerSize(), (Size{100, 300}));
    // A new size shows the top: 100 - 300 = -200.
    EXPECT_EQ(view->inner()->position(), (Vec2{0, -200}));
    view->add(Node::create(), 0, "child");
    // add() and child() both pass on to the inner node, so the caller need not know about it.
    EXPECT_EQ(view->child("child")->parent(), view->inner());
    view->jumpToBottom();
    view->setContentSize({200, 200});
    // A larger view widens the inner node as well, and the height of 300 stays, being enough.
    EXPECT_EQ(view->innerSize(), (Size{200, 300}));
    view->setInnerSize({400, 400});
    stage.show(view);
    stage.drag({100, 100}, {50, 120}, 1);
    stage.step();
    EXPECT_EQ(view->inner()->position().x, -50);
}

TEST(ScrollView, InsideAnotherKeepsTheMovementsItCanFollow) {
    Stage stage;
    auto* const outer = ListView::create({200, 200});
    auto* const across = ScrollView::create({200, 100}, ScrollView::Direction::Horizontal);
    auto* const along = ScrollView::create({200, 100});
    outer->append(across);
    outer->append(along);
    outer->append(row("rest", 200));
    across->setInnerSize({500, 100});
    along->setInnerSize({200, 300});
    stage.show(outer);
    // Brings all three views back to their starts, drags, and names those that moved. If two of
    // them followed the same finger, both names would appear.
    const auto moved = [&](Vec2 from, Vec2 way) {
        outer->jumpToTop();
        across->jumpToLeft();
        along->jumpToTop();
        const float top = outer->inner()->position().y;
        stage.drag(from, from + way, 2);
        stage.step();
        return std::string(outer->inner()->position().y != top ? "outer" : "") +
               (across->inner()->position().x != 0 ? "across" : "") +
               (along->inner()->position().y != -200 ? "along" : "");
    };
    EXPECT_EQ(moved({100, 150}, {-40, 0}), "across");
    // The same point as before, but the inner view can only move sideways, so the list around it
    // takes the movement.
    EXPECT_EQ(moved({100, 150}, {0, 40}), "outer");
    // Both views could follow here, and the inner one goes first.
    EXPECT_EQ(moved({100, 50}, {0, 40}), "along");
}
