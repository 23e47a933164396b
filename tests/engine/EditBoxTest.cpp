/*
 * Drives edit boxes with taps, keys, typed text and compositions, and checks their text and the
 * order of their events. The fixture's handlers append a word to `heard` for each event of the
 * first box, and `after` gives back what an input added there. The second box records nothing; it
 * is there to take over the input. One box at most is open at a time, so opening one closes the
 * other.
 */
#include "engine/input/TextInput.h"
#include "engine/test/Stage.h"
#include "engine/widget/Button.h"
#include "engine/widget/EditBox.h"
#include "tests/engine/HeardTest.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::test::Stage;

namespace {

using Mode = EditBox::Mode;

/// Two boxes, one above the other; the first writes down its events.
struct EditBoxTest : HeardTest {
    EditBoxTest() {
        box->setPosition(200, 200);
        other->setPosition(200, 100);
        box->onBegin([this](EditBox&) { heard += "begin "; });
        box->onChange([this](EditBox&, const std::string& text) { heard += '"' + text + "\" "; });
        // The reason is written as its number, so the expected strings depend on the order of the
        // values in End: 0 for Return, 1 for Escape, 2 for a touch elsewhere, 3 for the rest.
        box->onEnd([this](EditBox&, EditBox::End why) { heard += "end" + std::to_string(int(why)) + ' '; });
        box->onReturn([this](EditBox&) { heard += "return "; });
        auto* const root = Node::create();
        root->add(box, 0, "box");
        root->add(other, 0, "other");
        stage.show(root);
    }

    // These references keep the boxes alive after a test has removed one from its parent.
    const Ref<EditBox> box = EditBox::create({200, 30}), other = EditBox::create({200, 30});
};

}  // namespace

TEST_F(EditBoxTest, TellsWhatHappensInOrder) {
    EXPECT_EQ(after([&] {
                  stage.tap("box");
                  stage.type("hi");
                  stage.key(Key::Return);
              }),
              "begin \"hi\" end0 return ");
    EXPECT_FALSE(box->isOpen());

    // Replaces the handler that wrote "return". The box has closed by the time this one runs, so
    // the box it opens must stay open.
    box->onReturn([this](EditBox&) { other->open(); });
    box->open();
    EXPECT_EQ(after([&] { stage.key(Key::Return); }), "end0 ");
    EXPECT_EQ(EditBox::openBox(), other);
    // Text set by code is no input and causes no event.
    EXPECT_EQ(after([&] { box->setText("by code"); }), "");
    EXPECT_EQ(box->text(), "by code");
}

TEST_F(EditBoxTest, ClosesInManyWays) {
    int clicks = 0;
    auto* const button = Button::create();
    button->setContentSize({50, 50});
    button->setPosition(600, 300);
    button->onClick([&](Widget&) { ++clicks; });
    box->parent()->add(button);

    // The row that removes the box has to be last, since the loop reaches the parent through the
    // box. Removal is also the one way of closing that sends no event.
    const struct {
        const char* what;
        std::function<void()> input;
        const char* heard;
    } rows[] = {
        {"Return", [&] { stage.key(Key::Return); }, "end0 return "},
        {"Escape", [&] { stage.key(Key::Back); }, "end1 "},
        {"a touch elsewhere", [&] { stage.tap(button); }, "end2 "},
        {"another box", [&] { other->open(); }, "end3 "},
        {"code", [&] { box->close(); }, "end3 "},
        {"hidden", [&] { box->parent()->setVisible(false); }, "end3 "},
        {"disabled", [&] { box->setEnabled(false); }, "end3 "},
        {"removed", [&] { box->remove(); }, ""},
    };
    for (const auto& row : rows) {
        // Undoes what the rows "hidden" and "disabled" left behind; the box has to be shown and
        // enabled to open.
        box->parent()->setVisible(true);
        box->setEnabled(true);
        box->open();
        EXPECT_TRUE(box->isOpen()) << row.what;
        EXPECT_EQ(after(row.input), row.heard) << row.what;
        EXPECT_FALSE(box->isOpen()) << row.what;
    }
    EXPECT_EQ(clicks, 1);  // the touch went on to whoever it met
    // The keyboard has been let go, even though the last box was removed rather than closed.
    EXPECT_EQ(textInput(), nullptr);
}

// The limit counts characters and not bytes, and 0 means no limit. The ệ takes three bytes in
// UTF-8, yet "Việ" fits into 3. An e typed with two separate marks is joined into one character
// first, which leaves room for a and b.
TEST_F(EditBoxTest, TakesOnlyWhatFits) {
    const struct {
        const char* what;
        Mode mode;
        int maxLength;
        std::string typed, text;
    } rows[] = {
        {"whole characters count", Mode::Any, 3, "Việt", "Việ"},
        {"a letter and its marks become one", Mode::Any, 3, "e\u0302\u0323ab", "ệab"},
        {"no control characters", Mode::Any, 0, "a\r\nb\tc\x7f", "abc"},
        {"digits and a leading minus", Mode::Numeric, 0, "-1a2-3", "-123"},
        {"phone numbers are not filtered", Mode::Phone, 0, "+84 (9)", "+84 (9)"},
        {"broken bytes", Mode::Any, 0, "a\xff", "a\uFFFD"},
    };
    for (const auto& row : rows) {
        box->setText("");
        box->setMode(row.mode);
        box->setMaxLength(row.maxLength);
        box->open();
        after([&] { stage.type(row.typed); });
        EXPECT_EQ(box->text(), row.text) << row.what;
    }
    box->setMaxLength(2);
    // Text set by code is cut to the limit as well.
    box->setText("mười");
    EXPECT_EQ(box->text(), "mư");
    EXPECT_EQ(after([&] { stage.type("x"); }), "");  // full: nothing has changed
    // The accent joins the ư before it, so the text still has two characters and fits into a full
    // box.
    EXPECT_EQ(after([&] { stage.type("\u0301"); }), "\"mứ\" ");

    box->setMode(Mode::Numeric);
    box->setText("-5");
    // Lifts the limit, so that the refusal below can come from nothing but the place of the caret.
    box->setMaxLength(0);
    EXPECT_EQ(after([&] {
                  stage.key(Key::Home);
                  stage.type("3-");
              }),
              "");  // nothing stands before the minus
}

TEST_F(EditBoxTest, TheFirstDigitReplacesTheNumberThatStoodThere) {
    // Tapping a number box open arms it: the first typing replaces 71, and what follows is added,
    // hence 205. Input that is filtered out changes nothing, and a second tap leaves the box
    // armed. Deleting or moving the caret disarms it, so 20 then goes in at the caret: 720 or
    // 7201.
    const struct {
        const char* what;
        Mode mode;
        std::function<void()> act;
        std::string text;
    } rows[] = {
        {"typed at once", Mode::Numeric, [&] { stage.type("20"), stage.type("5"); }, "205"},
        {"tapped again", Mode::Numeric, [&] { stage.tap(box->worldBounds().center()), stage.type("20"); }, "20"},
        {"no digit", Mode::Numeric, [&] { stage.type("x"); }, "71"},
        {"edited first", Mode::Numeric, [&] { stage.key(Key::Backspace), stage.type("20"); }, "720"},
        {"the caret was placed first", Mode::Numeric, [&] { stage.key(Key::Left), stage.type("20"); }, "7201"},
        {"a text", Mode::Any, [&] { stage.type("20"); }, "7120"},
    };
    for (const auto& row : rows) {
        // Closed first, so that the tap below opens the box afresh for each row.
        box->close();
        box->setMode(row.mode);
        box->setText("71");
        stage.tap(box->worldBounds().center());
        stage.step();
        ASSERT_TRUE(box->isOpen());
        row.act();
        stage.step();
        EXPECT_EQ(box->text(), row.text) << row.what;
    }
}

TEST_F(EditBoxTest, KeysWorkAtTheCaret) {
    box->setText("abcd");
    box->open();
    const auto press = [&](std::initializer_list<Key> keys) {
        for (const Key key : keys) stage.key(key);
        stage.step();
        return box->text();
    };
    EXPECT_EQ(press({Key::Backspace}), "abc");
    // Backspace at the very start does nothing; Delete then takes the a.
    EXPECT_EQ(press({Key::Home, Key::Backspace, Key::Delete}), "bc");
    // Keys and text must take effect in the order they came. The caret steps over ô as one
    // character, though it has two bytes, so the minus lands before it.
    after([&] {
        stage.key(Key::Right);
        stage.type("ô");
        stage.key(Key::Left);
        stage.type("-");
    });
    EXPECT_EQ(box->text(), "b-ôc");
    stage.tap(Vec2{290, 200});  // behind the text
    stage.step();
    // Right at the end of the text does nothing, so Backspace takes the c.
    EXPECT_EQ(press({Key::Right, Key::Backspace}), "b-ô");
}

TEST_F(EditBoxTest, AnInputMethodAtWorkIsSeenButNotHeard) {
    box->setText("ab");
    box->open();
    // Unfinished text is shown at the caret, between a and b, but is neither part of `text` nor
    // reported.
    EXPECT_EQ(after([&] {
                  stage.key(Key::Left);
                  stage.compose("vie");
              }),
              "");
    EXPECT_EQ(box->text(), "ab");
    EXPECT_TRUE(stage.shows("avieb"));
    // The finished word takes the place of the composition instead of following it.
    EXPECT_EQ(after([&] { stage.type("việ"); }), "\"aviệb\" ");
    // A touch elsewhere first takes the unfinished t into the text, so the change is heard before
    // the end.
    EXPECT_EQ(after([&] {
                  stage.compose("t");
                  stage.tap(Vec2{600, 300});
              }),
              "\"aviệtb\" end2 ");
}

TEST_F(EditBoxTest, ShowsThePartAroundTheCaret) {
    box->setPlaceholder("your name");
    EXPECT_TRUE(stage.shows("your name"));
    box->setText(std::string(100, 'm'));
    EXPECT_FALSE(stage.shows("your name"));
    // Reaches through the box to the node of its text, whose left edge tells how far the text is
    // scrolled.
    const auto textLeft = [&] { return box->children()[0]->children()[0]->worldBounds().left(); };
    const float closed = textLeft();
    box->open();
    // Opening puts the caret at the end, and the long text slides left to show it. Home brings
    // back the view of the closed box.
    EXPECT_LT(textLeft(), closed - 1000);
    after([&] { stage.key(Key::Home); });
    EXPECT_EQ(textLeft(), closed);

    box->setPassword(true);
    EXPECT_FALSE(stage.shows("mm*"));
    EXPECT_TRUE(stage.shows("***"));
    EXPECT_EQ(box->text(), std::string(100, 'm'));

    other->setContentSize({200, 100});
    // The tall box breaks its text into lines that fit its 200 points, until the single-line mode
    // lets the text run past them.
    other->setText("several words that need more than one line");
    EXPECT_LT(other->children()[0]->children()[0]->bounds().size.width, 200);
    other->setMode(Mode::SingleLine);
    EXPECT_GT(other->children()[0]->children()[0]->bounds().size.width, 200);
}

TEST_F(EditBoxTest, TheStageTypesAsByHand) {
    // Goes the way of typed text: the line break is dropped and the change is heard, unlike with
    // `setText`.
    stage.setEdit("box", "x\ny");
    EXPECT_EQ(heard, "\"xy\" ");
    stage.setEdit("box", "");
    EXPECT_EQ(heard, "\"xy\" \"\" ");
}

// From top to bottom the boxes stand at 200, 150, 100 and 50. Tab skips the hidden one at 150, and
// going back from the topmost leads round to the lowest.
TEST_F(EditBoxTest, TabGoesRoundTheShownBoxes) {
    auto* const hidden = EditBox::create({200, 30});
    auto* const lowest = EditBox::create({200, 30});
    hidden->setPosition(200, 150);
    hidden->setVisible(false);
    lowest->setPosition(200, 50);
    box->parent()->add(hidden);
    box->parent()->add(lowest, -1);

    stage.tap("box");
    stage.type("name");
    stage.key(Key::Tab);
    stage.type("secret");
    stage.step();
    EXPECT_EQ(box->text(), "name");
    EXPECT_EQ(other->text(), "secret");

    // Sent straight to the box, because this event has to carry the shift key.
    other->key({.key = Key::Tab, .shift = true});
    EXPECT_TRUE(box->isOpen());
    box->key({.key = Key::Tab, .shift = true});
    EXPECT_TRUE(lowest->isOpen());
}
