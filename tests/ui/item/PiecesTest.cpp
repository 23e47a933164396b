/*
 * Checks the pieces that item windows are put together from: a cell's coloured border, the grid,
 * the equipment boxes, the cell list and the money input. ItemPieces gives the item tests a frame
 * at half scale, so mixing up frame and world coordinates shows as a wrong number. Give puts an
 * item in the global Item pool, At wraps its index as a UI object, and the piece under test draws
 * it or answers for a point. The money test goes on to the server's bag, where a confirmed amount
 * has to arrive.
 */
#include "base/text/CoreStrings.h"
#include "core/shell/GameDataKind.h"
#include "engine/widget/EditBox.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "ui/item/EquipBoxes.h"
#include "ui/item/ItemCellList.h"
#include "ui/item/ItemGrid.h"
#include "ui/item/KuigetMoney.h"

using namespace engine;

TEST(KuiEffect, TwoLightsRunHalfALapApartAndTheBorderPulses) {
    test::Stage stage;
    KuiEffect* const cell = KuiEffect::create({100, 100}, {40, 20}, {0, 0, 0, 0});
    stage.show(cell);
    EXPECT_FALSE(stage.find("border"));

    cell->upItemColor(ItemCellQuality::Green);
    // Exactly two trails must exist, and their order counts: swapped lights would fail.
    const auto lightsAre = [&](Vec2 first, Vec2 second) {
        const auto trails = stage.findAll("trail");
        const auto near = [](Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) < 0.1f; };
        return trails.size() == 2 && near(trails[0]->position(), first) && near(trails[1]->position(), second);
    };
    const auto brightness = [&] { return stage.pixel({130.5f, 100.5f}).g; };
    EXPECT_TRUE(lightsAre({0, 0}, {40, 20}));
    stage.step(0ms);
    const int dim = brightness();
    stage.step(250ms, 3);
    EXPECT_GT(brightness(), dim + 20);
    stage.step(250ms);
    // Setting the same quality again must not restart the lights. Measured from (0, 0) along x =
    // 0, the first has gone 30 of the 120 units round the 40 by 20 border, which is (10, 20); the
    // second, 60 ahead, is at 90, which is (30, 0). Resizing to 20 by 20 keeps these distances and
    // wraps them at 80, so 30 is still (10, 20) while 90 becomes 10, which is (0, 10).
    cell->upItemColor(ItemCellQuality::Green);
    EXPECT_TRUE(lightsAre({10, 20}, {30, 0}));
    cell->setDialogSize({20, 20});
    EXPECT_TRUE(lightsAre({10, 20}, {0, 10}));

    // The value 7 is taken as None, and None removes both the border and the lights.
    cell->upItemColor(ItemCellQuality{7});
    EXPECT_EQ(cell->quality(), ItemCellQuality::None);
    EXPECT_FALSE(stage.find("border") || stage.find("trail"));
}

TEST(ItemLook, QualityIsOfEquipmentAloneAndPurpleWins) {
    using enum ItemCellQuality;
    // The rows fix the precedence: a point of 2 beats gold id and platinum flag, and the flag
    // turns Gold into Platinum. The medicine row repeats the purple values, so only its genre can
    // make it None.
    const struct {
        ItemGenre genre;
        int point, gold;
        bool platinum;
        ItemCellQuality quality;
    } cases[] = {
        {ItemGenre::Equipment, KItem::kBluePoint, 0, false, None},
        {ItemGenre::Equipment, 0, 4, false, Gold},
        {ItemGenre::Equipment, 0, 4, true, Platinum},
        {ItemGenre::Equipment, 2, 4, true, Purple},
        {ItemGenre::Medicine, 2, 4, true, None},
    };
    for (const auto& c : cases) {
        KItem item;
        item.m_Genre = c.genre, item.m_Point = c.point, item.m_GoldId = c.gold, item.m_Platinum = c.platinum;
        EXPECT_EQ(ItemLook::Quality(item), c.quality) << &c - cases;
    }
}

namespace {

/// A frame at half its size: its point (x, y) lies at (100 + x / 2, 100 + y / 2).
struct ItemPieces : ItemWindowTest {
    ItemPieces() {
        frame->setContentSize({400, 400});
        frame->setScale(0.5f);
        frame->setPosition({100, 100});
        world.add(frame, 100);
    }
    static KUiObjAtRegion At(int item, int x, int y) {
        return {{UiObjKind::Item, item}, x, y, Item[item].m_Width, Item[item].m_Height};
    }
    Node* frame = Node::create();
};

}  // namespace

TEST_F(ItemPieces, APictureHasItsStandInsAndShrinksToItsPlace) {
    // The large picture comes down to 37, which is 41 less the margin of 2 on both sides.
    ItemGrid grid(*frame, {6, 10, 0, 0, 41, 1}, ItemContainerKind::Bag, {.fitMargin = 2});
    const int item = Give(kPotions, {0, 0});
    const struct {
        const char* path;
        int durability;
        float width;
    } cases[] = {{"\\spr\\item\\Test.spr", 1, kPictureSide},
                 {"\\spr\\item\\test.spr", 0, kScrapSide},
                 {"", 1, kQuestionSide},
                 {"\\spr\\item\\large.spr", 1, 37},
                 {"\\spr\\item\\lost.spr", 1, kQuestionSide}};
    // The rows add the same item again and again, so Add has to draw from the record as it stands
    // at that moment.
    for (const auto& [path, durability, width] : cases) {
        Item[item].m_ImagePath = path, Item[item].m_Durability = durability;
        EXPECT_FLOAT_EQ(grid.Add(At(item, 0, 0))->Picture().contentSize().width, width) << path;
    }
    EXPECT_FALSE(grid.Add({{UiObjKind::Item, kMaxItem}}));
}

TEST_F(ItemPieces, AGridLeavesNothingOfAnItemWhoseSlotWasReused) {
    ItemGrid grid(*frame, {6, 10, 0, 0, 41, 1}, ItemContainerKind::Bag);
    const int item = Give(kArmor, {0, 0});
    Item[item].m_GoldId = 1;
    grid.Add(At(item, 0, 0));
    EXPECT_EQ(frame->children().size(), 3u);
    // A new m_ID in the same slot stands for the pool handing the record to another item. What was
    // drawn under the old id must go, or the count of 3 would grow. The id changes once more
    // before Remove, so removal cannot depend on a key computed from the record at that time.
    Item[item].m_ID++;
    grid.Add(At(item, 1, 1));
    EXPECT_EQ(frame->children().size(), 3u);
    EXPECT_TRUE(frame->child(ItemView::KeyOf(Item[item])));
    Item[item].m_ID++;
    grid.Remove(item);
    EXPECT_TRUE(frame->children().empty());
}

TEST_F(ItemPieces, BoxesAnswerByWhatIsDrawnAndFollowWhatIsWorn) {
    static constexpr EquipBox kBoxes[] = {{4, "Cloth", 2, 3, 10, 20}, {6, "Ring1", 1, 1, 100, 20}};
    EquipBoxes boxes(*frame, {.boxes = kBoxes, .origin = {200, 345}});
    const int armor = Give(kArmor, {0, 0}), token = Give(kToken, {3, 0});
    // The y of an entry is matched with the number that opens an EquipBox, 4 for Cloth and 6 for
    // Ring1. No box has 15, so the third entry finds no place.
    std::vector worn{At(armor, 0, 4), At(token, 0, 6), At(armor, 0, 15)};
    boxes.Show(worn);

    // The armor's box starts at x = 200 + 10 = 210 and y = 345 - 20 - 3 * 35 = 220 in the frame,
    // and measures 70 by 105. Halved and moved by 100, that is (205, 210) with 35 by 52.5, so this
    // point lies just inside its corner.
    const auto hit = boxes.Select({206, 211});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->obj.id, armor);
    EXPECT_EQ(hit->container, ItemContainerKind::Equipment);
    EXPECT_EQ(hit->rect, (Rect{{205, 210}, {35, 52.5f}}));
    EXPECT_FALSE(boxes.ObjectAt({255, 255})) << "a piece without a picture is not there";

    Item[armor].m_RequireAttribs[0].value1 = 99;  // its level
    boxes.Show(worn);
    EXPECT_EQ(boxes.Find(4)->Cell().getDialogColor(), ItemLook::kUnwearable);
    EXPECT_EQ(boxes.Find(4)->Picture().color(), (Color{255, 0, 0}));
    // An entry with an empty object clears its box, both the drawn node and the answer to a touch.
    worn[0].obj = {};
    boxes.Show(worn);
    EXPECT_FALSE(frame->child("Cloth") || boxes.ObjectAt({206, 211}));
}

TEST_F(ItemPieces, AListFillsItsFirstFreeCellAndAScrollIsNoTap) {
    ItemCellList cells(*frame, {.place = {{0, 0}, {170, 55}}, .rows = 2, .columns = 2}, ItemContainerKind::Bag);
    std::vector<int> items, tapped;
    cells.OnTap([&](const KUiItemdObject& object) { tapped.push_back(object.obj.id); });
    // Four cells face five items, so only the last Add may return null. Removing items[1] frees
    // the second cell, which items[4] then takes.
    for (int x = 0; x < 5; x++) items.push_back(Give(x ? kPotions : kToken, {x, 0}));
    for (const int item : items) EXPECT_EQ(cells.Add(At(item, 0, 0)) != nullptr, item != items.back());
    cells.Remove(items[1]);
    cells.Add(At(items[4], 0, 0));
    rig.Frames();

    // In the frame these are (20, 20), (80, 20) and (140, 20): the first cell, the second, and a
    // spot beyond both columns that reports nothing.
    for (const Vec2 point : {Vec2{110, 110}, Vec2{140, 110}, Vec2{170, 110}}) rig.Tap(point);
    EXPECT_EQ(tapped, (std::vector{items[0], items[4]}));
    EXPECT_FALSE(cells.ObjectAt({110, 90})) << "the second row is clipped away";
    stage.drag({110, 102}, {110, 124});
    rig.Frames(10);
    EXPECT_EQ(tapped.size(), 2u);
}

TEST_F(ItemPieces, TheMoneyInputMovesOnlyASoundAmount) {
    server.SetMoney(1000, 0);
    int closed = 0;
    rig.Frames(2);
    // Taken before the window opens and compared at the end, so anything left behind by a closed
    // window or message box raises the count.
    const size_t objects = stage.objects();
    world.add(KuigetMoney::create(KuigetMoney::Direction::ToStorage, [&] { closed++; }), 100, "input");
    // A null key means refusal in silence: 000 brings up no message, yet the window stays open.
    const std::pair<const char*, const char*> refused[] = {
        {"", "G_GET_MONEY_INVALID_MIN"}, {"-5", "Input_Invalid_Number"}, {"000", nullptr}};
    for (const auto& [typed, key] : refused) {
        stage.setEdit("amount", typed);
        Tap("btn_confirm_small");
        EXPECT_EQ(stage.find(int(WorldWindowTag::MessageBox)) != nullptr, key != nullptr) << typed;
        EXPECT_TRUE(!key || stage.shows(KeyText(key))) << typed;
        world.removeChild(int(WorldWindowTag::MessageBox));
    }
    EXPECT_EQ(closed, 0);
    stage.setEdit("amount", "300");
    // While a storage code is set and not unlocked, the deposit is refused and the window stays,
    // so the 300 already typed goes through once the flag is cleared.
    ClientPlayer().m_bStorageCodeSet = true;
    rig.Forget();
    Tap("btn_confirm_small");
    EXPECT_TRUE(Said(strCoreInfo["Chest_NotUnlockYet"]) && stage.find("input"));
    ClientPlayer().m_bStorageCodeSet = false;
    Tap("btn_confirm_small");
    Pass();
    EXPECT_FALSE(stage.find("input"));
    EXPECT_EQ(server.bag.money.stored, 300);

    world.add(KuigetMoney::create(KuigetMoney::Direction::FromStorage, [&] { closed++; }), 100);
    stage.setEdit("amount", "100");
    // Cancelling runs the close callback just as confirming did, hence 2 closings, but moves no
    // money.
    Tap("btn_cancel_small");
    Pass();
    EXPECT_EQ(closed, 2);
    EXPECT_EQ(stage.objects(), objects);
    EXPECT_EQ(server.bag.money.stored, 300);
}
