/*
 * Checks the shared controls on a simulated stage: action buttons, the docking of tooltip menus,
 * the combo box, coloured labels and the names of currencies. The fixture puts one scene on the
 * stage, and tests add their control to it, then send touches and step time. Touches take effect
 * together with the steps, so a test steps before it looks at the outcome. The label and currency
 * tests read results without touching anything.
 */
#include "base/ClientState.h"
#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "scene/draw/ImageStore.h"
#include "tests/scene/GlyphPictures.h"
#include "tests/scene/Pictures.h"
#include "tests/scene/SceneRig.h"
#include "widgets/ComboBox.h"
#include "widgets/CustomRichLabel.h"
#include "widgets/MoneyDescType.h"
#include "widgets/MyTableView.h"
#include "widgets/ZqActionButton.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ZqActionButton;

namespace {

// The image store is global, so it is emptied first. Otherwise a picture from an earlier test
// could stand in for a file that this folder lacks.
class Controls : public testing::Test {
protected:
    Controls() {
        m_ImageStore.Free();
        GlyphPictures{packagedFolder()};
        AddPicture(folder, "ui/interaction/button_a_0.png", 40, 40);
        stage.show(scene);
    }

    // The time is given to the step after the release, and so counts towards the length of the
    // tap. Another finger can be named to press beside one that is already down.
    void Press(Vec2 point, Seconds time, int finger = 1) {
        stage.down(point, finger);
        stage.step();
        stage.up(finger);
        stage.step(time);
    }

    test::Stage stage;
    GameFolder folder;
    Ref<Node> scene = Node::create();
};

TEST_F(Controls, AnActionButtonBearsASlipOf18Points) {
    int fired = 0;
    auto* button = CreateForLegacyPath("\\ui\\icon\\store2.spr", [&](MenuItem&) { fired++; });
    button->setPosition(200, 200);
    scene->add(button);
    EXPECT_EQ(button->shownText(), "Rương 2");
    EXPECT_EQ(CaptionForLegacyPath("Store2.spr"), "Chọn");

    // The farthest slip decides, not where the finger ends: both rows return to the start, yet 19
    // points lose the tap and 18 do not. The second number is also what isPressed must give before
    // the release.
    for (const auto& [slip, fires] : {std::pair{18.f, 1}, {19.f, 0}}) {
        fired = 0;
        stage.down({200, 200});
        stage.move({200 + slip, 200});
        stage.move({200, 200});
        Press({210, 200}, 16ms, 2);
        EXPECT_EQ(fired, 0) << "a second finger does nothing";
        EXPECT_EQ(button->isPressed(), fires);
        stage.up();
        stage.step();
        EXPECT_EQ(fired, fires);
        EXPECT_FALSE(button->isPressed());
    }
    stage.down({200, 200});
    stage.cancel();
    stage.step();
    EXPECT_EQ(fired, 0);
    button->setEnabled(false);
    EXPECT_NE(stage.whoGets({200, 200}), button);
}

TEST_F(Controls, ActionButtonsDockBesideATooltipAndStayOnTheScreen) {
    // Buttons start 8 beside the tooltip: 100 + 200 + 8 = 308. Three of 48 with gaps of 6 take
    // 156, so above a margin of 6 their top is 162. Twelve take 642 and are shrunk to 573, which
    // puts the top at 579.
    const struct {
        Vec2 tooltip;
        int buttons;
        Vec2 upperLeft;
        float height;
    } rows[] = {
        {{100, 200}, 2, {308, 300}, 48},
        {{700, 200}, 2, {560, 300}, 48},                // no room on the right
        {{100, 0}, 3, {308, 162}, 48},                  // nor below
        {{100, 200}, 12, {308, 579}, 48 * 573.f / 642}  // too many
    };
    // Moves the scene so that its coordinates differ from those of the screen. Docking that mixed
    // up the two would be off by 30 or 40.
    scene->setPosition(30, 40);
    for (const auto& row : rows) {
        Node* tooltip = ColorLayer::create({}, {200, 100});
        tooltip->setPosition(scene->toLocal(row.tooltip));
        Menu* menu = Menu::create();
        for (int i = 0; i < row.buttons; i++) menu->add(CreateUtf8("Bán", {}));
        scene->add(tooltip);
        scene->add(menu);
        DockTooltipMenu(menu, tooltip);
        const Rect first = menu->children()[0]->worldBounds();
        EXPECT_NEAR(first.left(), row.upperLeft.x, 0.01) << row.buttons;
        EXPECT_NEAR(first.top(), row.upperLeft.y, 0.01) << row.buttons;
        EXPECT_NEAR(first.size.height, row.height, 0.01) << row.buttons;
    }
}

TEST_F(Controls, AComboBoxTakesTheRowOfAQuickTap) {
    ComboBox* box = ComboBox::create("none", {.buttonNormal = "ui/interaction/button_a_0.png"});
    box->setPosition(20, 20);
    scene->add(box);
    box->setComboBoxDataFromContinuousInt(1, 10, 3);
    // A range that runs backwards and a step of 0 add nothing; the latter would otherwise never
    // reach its end. The other calls append, so whole numbers and fractions share one list.
    box->setComboBoxDataFromContinuousInt(5, 1, 1);
    box->setComboBoxDataFromContinuousInt(1, 5, 0);
    box->setComboBoxDataFromContinuousFloat(0.5f, 1, 0.5f);
    EXPECT_EQ(box->dataList(), (std::vector<std::string>{"1", "4", "7", "10", "0.500000", "1.000000"}));

    stage.tap(box);
    stage.step();
    const Rect row = static_cast<MyTableView*>(stage.find("comboBoxList"))->row(2)->worldBounds();
    EXPECT_EQ(row.size.height, 31);
    Press(row.center(), 151ms);
    // A second finger rests 50 points away during an otherwise quick tap, which must spoil it. The
    // list stays open after both failures, so the same row can be tried again.
    stage.down(row.center() + Vec2{50, 0}, 2);
    Press(row.center(), 16ms);
    stage.up(2);
    stage.step();
    EXPECT_EQ(box->getLabel(), "none") << "too slow, and then two fingers";
    Press(row.center(), 148ms);
    EXPECT_EQ(box->getLabel(), "7");
    EXPECT_FALSE(stage.find("comboBoxList"));

    // Opens the list again and removes the box under it. The list must go too, as a tap on its row
    // would have no box to report to.
    box->touchUpInside();
    box->remove();
    stage.step();
    Press(row.center(), 16ms);
    EXPECT_FALSE(stage.find("comboBoxList")) << "it has outlived its box";
}

TEST_F(Controls, ARichLabelHasColouredRunsAndPictures) {
    folder.AddLoose("spr/face.spr", TestSprite{.frames = 2}.Bytes());
    constexpr Color kPlain{1, 2, 3};
    // Unknown <bclr> tags vanish, while <u> and the unfinished "(:x" stay as text. The existing
    // picture becomes an element without text, and the missing one leaves none.
    const RichText* label =
        CustomRichLabel("<color=255,0,0>A</color><bclr=red>B<u>(:\\spr\\face.spr)(:gone)<c=Fire>1<2 (:x", "", 14,
                        {300, 0}, kPlain, false);
    std::vector<std::pair<std::string, Color>> runs;
    for (const auto& element : label->elements()) runs.emplace_back(element.text, element.color);
    EXPECT_EQ(runs, (decltype(runs){{"A", {255, 0, 0}}, {"B<u>", kPlain}, {"", {}}, {"1<2 (:x", {255, 90, 60}}}));

    // Spaces and quotes are stripped, and parts are limited to 0 to 255, so 300 becomes 255 and -5
    // becomes 0. Two parts instead of three, or nothing between the quotes, fall back to the plain
    // colour.
    const std::pair<const char*, Color> values[] = {
        {" 'Fire' ", {255, 90, 60}}, {"300,-5,20", {255, 0, 20}}, {"1,2", kPlain},  {"#FF8000", {255, 128, 0}},
        {"5", {234, 189, 11}},       {"44", {0, 0, 44}},          {"\"\"", kPlain}, {"pink", {255, 0, 255}},
    };
    for (const auto& [value, color] : values) EXPECT_EQ(RichLabelColor(value, kPlain), color) << value;
}

TEST_F(Controls, CurrenciesAreNamedByTheDictionary) {
    folder.AddPackaged("units.xml", "<plist><dict><key>CLIENT_UI_Unit_11</key><string>gem</string></dict></plist>");
    // The language file is a global that later tests read too. It is put back at the end, which is
    // reached even if a check fails, since EXPECT does not leave the test.
    const std::string before = std::exchange(language_mobile, "units.xml");
    EXPECT_EQ(MoneyDescType(7), "gem");
    EXPECT_EQ(MoneyDescType(5), "None");
    language_mobile = before;
}

}  // namespace
