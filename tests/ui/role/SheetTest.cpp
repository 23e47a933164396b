/*
 * Checks the role sheet: spending attribute points, the switch of the worn mantle, the name and
 * ratings it shows, and the tooltips of worn pieces. Sheet has the window open before a test
 * begins and looks at the messages sent to the server. SheetOpening leaves the opening to the
 * test, so that the character and its equipment can be prepared first, or the frame picture be
 * left out.
 */
#include "base/text/Literals.h"
#include "core/item/KItem.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/widget/CheckBox.h"
#include "tests/game/GameRig.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/role/KuiRoleStateVN.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Sheet : public testing::Test, public GameRig {
protected:
    Sheet()
        : GameRig([](GameFolder& files) {
              files.AddLoose("ui/rolestate/rolestate.spr", TestSprite{600, 520}.Bytes());
              for (const std::string name : {"task/btn_confirm_small", "task/btn_cancel_small", "common/check_box_3"})
                  files.AddLoose("ui/" + name + ".spr", TestSprite{20, 20}.Bytes());
          }) {
        Play().add(KuiRoleStateVN::create({}), 55);
        Frames();
    }
};

struct SheetOpening : ItemWindowTest {
    KuiRoleStateVN& Open() {
        rig.folder.AddLoose("ui/rolestate/rolestate.spr", TestSprite{600, 520}.Bytes());
        rig.folder.AddLoose("ui/common/btn_close_4.spr", TestSprite{20, 20}.Bytes());
        auto* const sheet = KuiRoleStateVN::create({});
        world.add(sheet, 55);
        rig.Frames();
        return *sheet;
    }
};

}  // namespace

TEST_F(Sheet, OnlyAmountsThatThePlayerHasAreAskedFor) {
    constexpr int kRefused = -1;
    const struct {
        int tag, unspent;
        const char* typed;
        // The number in the request differs from the button's tag: tag 3 asks for attribute 1 and
        // tag 4 for 3. One request takes at most 250 points, so 251 is refused even with 300
        // unspent, as is 6 out of 5. 4294967297 is 2^32 + 1 and would pass as 1 if it were cut to
        // 32 bits.
        int attribute;
    } rows[] = {{2, 5, "5", 2},
                {3, 5, "1", 1},
                {4, 300, "250", 3},
                {1, 5, "6", kRefused},
                {1, 300, "251", kRefused},
                {1, 5, "4294967297", kRefused}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.typed);
        ClientPlayer().m_nAttributePoints = row.unspent;
        // Lets the sheet take up the new number of points before its button is tapped.
        Frames();
        Forget();
        Tap(stage.find("role-controls")->child(row.tag)->worldBounds().center());
        stage.setEdit("input", row.typed);
        stage.tap("btn_confirm_small");
        Frames(2);
        const auto asked = Wire(87);
        // No message at all counts as refused; otherwise the second byte names the attribute.
        EXPECT_EQ(asked.empty() ? kRefused : asked[0][1], row.attribute);
        if (row.attribute == kRefused) Tap({900, 100});  // the box that says why
    }
}

TEST_F(Sheet, TheSwitchOfAWornMantleAsksOnceAndThenRests) {
    auto& mantle = static_cast<CheckBox&>(*stage.find("role-mantle-check"));
    // Nothing is worn yet, so there is nothing to switch.
    EXPECT_FALSE(mantle.isEnabled() || mantle.isSelected());

    const int item = ItemSet.AddCilentItem({.detail = int(EquipmentKind::Pifeng)});
    Item[item].m_ID = 50;
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(item, {pos_equip, int(EquipPart::Pifeng), 0}));
    Frames();
    EXPECT_TRUE(mantle.isEnabled() && mantle.isSelected());
    Forget();
    stage.tap(&mantle);
    Frames();
    EXPECT_EQ(Wire(124).size(), 1u);
    // Disabled after the tap, so that a second one cannot send the request again.
    EXPECT_FALSE(mantle.isEnabled());
}

TEST_F(SheetOpening, NoFrameNoWindow) { EXPECT_FALSE(KuiRoleStateVN::create({})); }

TEST_F(SheetOpening, ShowsThePlainNameAndADashForEachMissingSkill) {
    // The colour marks are dropped, the TCVN3 letters become Unicode, and the byte D9 becomes a
    // space.
    OwnNpc()->m_szName = "<color=red>" + Tcvn3("Vân") + "\xD9Phong<color>";
    ClientPlayer().m_nLeftSkill = ClientPlayer().m_nRightSkill = 0;
    Open();
    EXPECT_EQ(stage.textOf("role-name"), "Vân Phong");
    EXPECT_EQ(stage.textOf("role-attack-rating"), "-/-");
}

TEST_F(SheetOpening, ATapOnAWornPieceOpensItsTooltipWhereverTheSheetWasDragged) {
    Give(kArmor, {int(EquipPart::Body), 0}, 1, ItemPlace::Worn);
    // Counted before the sheet opens, so that the sheet and its tooltip both have to be gone at
    // the end.
    const size_t objects = stage.objects();
    KuiRoleStateVN& sheet = Open();
    const Vec2 home = sheet.frame().position(), grip = sheet.frame().toWorld({20, 300});
    stage.drag(grip, grip + Vec2{100, 0});
    rig.Frames();
    EXPECT_NEAR(sheet.frame().position().x, home.x + 100, 1);
    // The drag itself must not count as a tap on a piece.
    EXPECT_FALSE(sheet.IsDialogOpen(kItemTooltipTag));

    // The point is given within the frame and converted after the drag, so it moves along with the
    // sheet. The frame is 520 high and y is counted from its lower edge.
    rig.Tap(
        sheet.frame().toWorld({300 + 89 + 68, 520 - 55 - 94 - 2}));  // just inside the upper right corner of its box
    EXPECT_TRUE(sheet.IsDialogOpen(kItemTooltipTag));
    EXPECT_EQ(stage.find("Cloth")->color(), TextColor::kRed);

    rig.Tap({1000, 300});  // the tooltip's
    Tap("close");
    EXPECT_EQ(stage.objects(), objects);
}
