/*
 * Puts the shared window parts, from frames and buttons to lists and tabs, on a test stage and
 * touches them at screen points. Which frame of a sprite a part shows is read from one pixel,
 * since the frames of the test button differ in colour. ColorOf runs the frames before it reads,
 * so a touch has had its effect by then. Callbacks count or collect what they are told, which also
 * catches a call too many.
 */
#include "engine/node/Layer.h"
#include "tests/core/Allocations.h"
#include "tests/game/GameRig.h"
#include "tests/ui/common/StripedSprite.h"
#include "ui/common/Buttons.h"
#include "ui/common/Captions.h"
#include "ui/common/GameWindow.h"
#include "ui/common/RowList.h"
#include "ui/common/Tabs.h"

#include <gtest/gtest.h>
#include <limits>

using namespace engine;

namespace {

constexpr std::string_view kButton = "\\ui\\button.spr";

/// A window of 200 x 100 in the middle of the screen, (520, 292.5).
class Pieces : public testing::Test, public GameRig {
protected:
    Pieces()
        : GameRig([](GameFolder& files) {
              files.AddLoose("ui/button.spr", StripedSprite(2, 40, 20));
              AddPicture(files, "ui/state/plus_two_frames.png", 48, 24);
          }) {}

    GameWindow& Open(const WindowStyle& style = {}) {
        auto* const window = make<GameWindow>(PlainFrame({9, 9, 9}, {200, 100}), style, [this] { closed++; });
        stage.show(window);
        return *window;
    }
    Color ColorOf(const Node& node) {
        Frames();
        return stage.pixel(node.worldBounds().origin + Vec2{2, 2});
    }

    // y grows upwards. The window covers x 420 to 620 and y 242.5 to 342.5, and a title band of 30
    // starts at 312.5: 330 lies in it, 270 below it.
    static constexpr Vec2 kBand{520, 330}, kBody{520, 270}, kBeside{100, 100};
    int closed = 0;
};

}  // namespace

TEST_F(Pieces, NoPictureNoWindow) { EXPECT_FALSE(make<GameWindow>(SprPicture("\\ui\\missing.spr"), WindowStyle{})); }

TEST_F(Pieces, AWindowClaimsAndFollowsWhatItsStyleSays) {
    const struct {
        Claims claims;
        DragBy dragBy;
        std::string claimed, dragged;  // at the band, the body, beside
    } cases[] = {
        {Claims::Frame, DragBy::Nothing, "##.", "..."},
        {Claims::Frame, DragBy::TitleBand, "##.", "#.."},
        {Claims::Everything, DragBy::Frame, "###", "##."},
    };
    for (const auto& c : cases) {
        std::string claimed, dragged;
        // Each point gets a new window, because a drag may have moved the last one. If the frame
        // follows, a drag of 50 takes its centre from 520 to 570.
        for (const Vec2 point : {kBand, kBody, kBeside}) {
            GameWindow& window = Open({.claims = c.claims, .dragBy = c.dragBy, .titleBand = 30});
            claimed += stage.whoGets(point) == &window ? '#' : '.';
            stage.drag(point, point + Vec2{50, 0});
            Frames();
            dragged += window.frame().position().x == 570 ? '#' : '.';
            EXPECT_EQ(window.WasDragged(), dragged.back() == '#');
        }
        EXPECT_EQ(claimed, c.claimed);
        EXPECT_EQ(dragged, c.dragged);
    }
}

TEST_F(Pieces, AScaledFrameFollowsOneFingerAndComesHomeFromOffTheScreen) {
    // The second finger's move to 200 is ignored; the first one's 40 to the right takes the centre
    // from 300 to 340.
    GameWindow& window = Open({.scale = 0.5f, .dragBy = DragBy::Frame});
    window.PlaceFrame({300, 300});
    stage.down({300, 300}, 1);
    stage.down({310, 300}, 2);
    stage.move({200, 300}, 2);
    stage.up(2);
    stage.move({340, 300}, 1);
    stage.up(1);
    Frames();
    EXPECT_EQ(window.frame().position(), (Vec2{340, 300}));

    // 370 to the left would put the centre at -30. The frame goes back to 300, where PlaceFrame
    // put it, not to 340, where the last drag left it.
    stage.drag({380, 300}, {10, 300});
    Frames();
    EXPECT_EQ(window.frame().position(), (Vec2{300, 300}));

    window.SetDraggable(false);
    stage.drag({300, 300}, {400, 300});
    Frames();
    EXPECT_EQ(window.frame().position(), (Vec2{300, 300}));
}

TEST_F(Pieces, TheOwnerHearsOfClosingOnce) {
    // The Ref keeps the window usable after it has closed, so that a second call of its handler
    // can show that the owner is not told again.
    Ref<GameWindow> window = &Open();
    window->AddCloseButton(kButton, {100, 20});
    stage.tap("close");
    Frames();
    window->buttonCallBackFunc();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(window->parent());

    window = &Open();
    window->CloseAtNextUpdate();
    EXPECT_TRUE(window->parent());
    Frames();
    EXPECT_EQ(closed, 2);

    // closePopLayer takes the window away at once and without a word to the owner, so the count
    // stays at 2.
    Open().closePopLayer();
    EXPECT_EQ(closed, 2);
    EXPECT_FALSE(stage.find("frame"));
}

TEST_F(Pieces, OneDialogATagAndNoFlagToForget) {
    GameWindow& window = Open();
    window.OpenDialog(1001, Node::create());
    Node* const second = window.OpenDialog(1001, Node::create());
    EXPECT_EQ(stage.findAll(1001), std::vector{second});
    // The dialog leaves without the window being asked, and IsDialogOpen must still notice, so its
    // answer cannot rest on a flag set on opening.
    second->remove();
    EXPECT_FALSE(window.IsDialogOpen(1001));
    window.OpenDialog(1001, nullptr);
    EXPECT_FALSE(window.IsDialogOpen(1001));
}

TEST_F(Pieces, ButtonsHaveTheirSizeAndACaptionThatFits) {
    GameWindow& window = Open();
    EXPECT_EQ(WindowButton(kButton, {}, {48, 22})->pressedNode()->contentSize(), (Size{48, 22}));
    // The picture of 48 x 24 holds two frames side by side, so one is 24 x 24, and 12 x 12 at half
    // scale.
    EXPECT_EQ(ZqCreatePlusButton({}, 0.5f)->bounds().size, (Size{12, 12}));
    EXPECT_FALSE(CaptionedButton("Đóng", {.normal = "missing.png"}, {}));

    int taps = 0;
    const ButtonSkin skin{.normal = kButton, .size = {60, 30}};
    Node* const item = window.AddButton(CaptionedButton("Đóng", skin, [&] { taps++; }), {40, 50});
    Node* const widget = CaptionedWidget("Đóng", skin, [&] { taps++; });
    widget->setPosition({140, 50});
    window.frame().add(widget);
    for (Node* const button : {item, widget}) {
        stage.down(button->worldBounds().center());
        EXPECT_EQ(ColorOf(*button), kFrameColors[1]);
        stage.up();
        EXPECT_EQ(ColorOf(*button), kFrameColors[0]);
        EXPECT_NEAR(SetButtonCaption(*button, "Một dòng chữ rất dài")->bounds().size.width, 50, 0.01);
    }
    EXPECT_EQ(taps, 2);
    EXPECT_FALSE(stage.shows("Đóng"));
}

TEST_F(Pieces, ACheckBoxShowsTheFramesOfItsSprite) {
    std::vector<bool> told;
    // Starting checked is not reported; only the tap adds to `told`.
    CheckBox* const box = SprCheckBox(kButton, true, [&](bool checked) { told.push_back(checked); });
    box->setPosition({100, 50});
    Open().frame().add(box);
    EXPECT_EQ(ColorOf(*box), kFrameColors[1]);
    stage.tap(box);
    EXPECT_EQ(ColorOf(*box), kFrameColors[0]);
    EXPECT_EQ(told, std::vector{false});
}

TEST_F(Pieces, AButtonRestsForWholeGameSeconds) {
    EnterWorld();
    Step(18);
    const Ref<Node> button = Node::create();
    std::string accepted;
    // 18 steps make a game second. After the press at 0, the one at 3 is still refused, since more
    // than three whole seconds must have gone by; 4 is accepted.
    for (int second = 0; second < 6; second++, Step(18)) accepted += checkCooldown(*button, 3s) ? '#' : '.';
    EXPECT_EQ(accepted, "#...#.");

    // The node's number keeps the time of the last accepted press. A time ahead of the clock must
    // not lock the button, so the press counts.
    button->setNumber(button->number() + 1000);  // the clock went back
    EXPECT_TRUE(checkCooldown(*button, 3s));
}

TEST_F(Pieces, FiguresCostNothingUntilTheyChange) {
    static constexpr Caption kRows[] = {{"life", {10, 10}}, {"money", {10, 40}}};
    CaptionTable captions;
    captions.AddTo(Open().frame(), kRows);
    const auto show = [&](int life) {
        captions["life"].Show(life, 2'000'000'000);
        captions["money"].ShowMoney(12345, 0);
    };
    show(1'000'000'000);
    EXPECT_EQ(AllocationsIn([&] { show(1'000'000'000); }), 0u);
    show(7);
    EXPECT_EQ(stage.textOf("life"), "7/2000000000");
    // A text set directly must make the caption forget its figures, or the same 7 would pass for
    // no change and "-" would stay.
    captions["life"].Show("-");
    show(7);
    EXPECT_EQ(stage.textOf("life"), "7/2000000000");
}

TEST_F(Pieces, MoneyIsCountedInTenThousands) {
    // A part that is zero is left out: 10000 gives no figure after "vạn", while 12345 gives 1 and
    // 2345. The second argument picks the unit.
    EXPECT_EQ(MoneyText(9999, 0), "9999 lượng ");
    EXPECT_EQ(MoneyText(10000, 0), "1 vạn lượng ");
    EXPECT_EQ(MoneyText(12345, 1), "1 vạn 2345 xu ");
}

// TypedNumber reads the leading digits and stops at the largest int; ExactNumber gives nothing
// unless the whole text is a number that fits. 4294967297 is 2^32 + 1 and would wrap to 1.
TEST(TypedNumbers, NeverWrap) {
    constexpr int kLargest = std::numeric_limits<int>::max();
    const struct {
        std::string_view text;
        int typed;
        std::optional<int> exact;
    } cases[] = {{"", 0, {}},
                 {"007", 7, 7},
                 {"12a", 12, {}},
                 {"-5", 0, {}},
                 {"2147483647", kLargest, kLargest},
                 {"4294967297", kLargest, {}}};
    for (const auto& c : cases) {
        EXPECT_EQ(TypedNumber(c.text), c.typed) << c.text;
        EXPECT_EQ(ExactNumber(c.text), c.exact) << c.text;
    }
}

TEST_F(Pieces, AListTellsATapFromAScroll) {
    auto* const list = RowList::create({100, 100});
    auto* const indicator = ScrollIndicator::create(*list, {5, 100});
    stage.show(list);
    list->setInertia(false);
    list->MarkChosen(kFrameColors[2]);
    std::vector<int> pressed, tapped;
    list->OnPress([&](int row, Vec2) { pressed.push_back(row); });
    list->OnTap([&](int row, Vec2 point) {
        tapped.push_back(row);
        EXPECT_EQ(point, (Vec2{30, 10}));
    });
    // One row of 50 fits into 100, so there is no thumb. Four rows make 200, so the thumb takes
    // half the bar, and with y growing upwards it stands at 50 for the top of the list.
    list->AddRow(50);
    EXPECT_EQ(indicator->Thumb(), Rect{});
    for (int i = 0; i < 3; i++) list->AddRow(50);
    list->jumpToTop();
    EXPECT_EQ(indicator->Thumb(), (Rect{{0, 50}, {5, 50}}));
    list->jumpToBottom();
    EXPECT_EQ(indicator->Thumb(), (Rect{{0, 0}, {5, 50}}));
    list->jumpToTop();

    Tap({30, 10});
    EXPECT_EQ(ColorOf(*list->row(1)), kFrameColors[2]);
    // This presses row 0 and scrolls by 40, which brings row 2 under y 5 for the next drag. That
    // one pulls beyond the limit of 100, and the tap on the way back neither presses nor taps a
    // row.
    stage.drag({30, 55}, {30, 95});
    Frames();
    stage.drag({30, 5}, {30, 95});  // past its end
    Frames();
    Tap({30, 50});  // while it springs back
    EXPECT_EQ(pressed, (std::vector{1, 0, 2}));
    EXPECT_EQ(tapped, std::vector{1});

    // The choice stays with its row, so the chosen row 1 becomes row 0.
    list->removeRow(0);
    EXPECT_EQ(list->Chosen(), 0);
    list->clear();
    EXPECT_EQ(list->Chosen(), -1);
}

TEST_F(Pieces, TheChosenTabStaysDownAndShowsItsPage) {
    GameWindow& window = Open();
    Tabs tabs;
    MenuItem* buttons[2];
    Node* pages[2];
    for (int i = 0; i < 2; i++) {
        window.frame().add(pages[i] = Node::create());
        tabs.Add(buttons[i] = window.AddButton(WindowButton(kButton, {}), {50.f + 60 * i, 50}), pages[i]);
    }
    std::vector<int> told;
    tabs.OnChoose([&](int tab) { told.push_back(tab); });
    // Choosing by code is not told, nor is a second press on the chosen tab, so `told` holds the
    // one tap. Let go elsewhere, that tab must still show its pressed frame.
    tabs.Choose(0);
    stage.tap(buttons[1]);
    stage.drag(buttons[1]->worldBounds().center(), kBeside);  // pressed again, and let go elsewhere
    EXPECT_EQ(ColorOf(*buttons[0]), kFrameColors[0]);
    EXPECT_EQ(ColorOf(*buttons[1]), kFrameColors[1]);
    EXPECT_FALSE(pages[0]->isVisible());
    EXPECT_TRUE(pages[1]->isVisible());
    EXPECT_EQ(told, std::vector{1});
}
