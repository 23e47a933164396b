/*
 * Spends three of the ten free points on vitality through the character sheet and checks that the
 * sheet's figures follow and that its greatest life agrees with the server's.
 */
#include "base/text/Literals.h"
#include "sample/server/game/Being.h"
#include "tests/flow/Road.h"

class SheetRoad : public Road, public testing::WithParamInterface<engine::Size> {};

TEST_P(SheetRoad, ASpentPointChangesTheFiguresOnBothSides) {
    UseDisplay(GetParam());
    ASSERT_TRUE(EnterAsNew("Vân Phong"));
    Tap("role");
    SavePicture("sheet");
    EXPECT_EQ(stage.textOf("role-points"), "10");
    EXPECT_GT(std::stoi(stage.textOf("role-left-damage")), 0);
    const int vitality = std::stoi(stage.textOf("role-vitality-value"));

    // The button at index 2 belongs to vitality, as the value checked below shows.
    Tap(stage.find("role-attribute-buttons")->child(2));
    Type("input", "3");
    Tap("btn_confirm_small");
    // The points fall from 10 to 7 after a while, so this waits; the other figures are read after
    // it.
    ASSERT_TRUE(stage.until([&] { return stage.textOf("role-points") == "7"; }));
    EXPECT_EQ(stage.textOf("role-vitality-value"), std::to_string(vitality + 3));
    int mostLife = 0;
    server.Do(character, [&](practice::Realm&, practice::Player& own) { mostLife = own.mostLife; });
    EXPECT_TRUE(stage.textOf("role-life").ends_with("/" + std::to_string(mostLife))) << stage.textOf("role-life");

    Tap("close");
    EXPECT_FALSE(stage.find("role-points"));
    ExpectNoComplaints();
}
INSTANTIATE_TEST_SUITE_P(Displays, SheetRoad, testing::ValuesIn(kDisplays));
