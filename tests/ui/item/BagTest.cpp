/*
 * Drives the inventory and the partner bag as a player would, by taps and drags, against a test
 * server that can be told to refuse or ignore requests. A test gives items through the server,
 * opens a window, acts on it, lets time pass so that the answer comes in and is drawn, and then
 * looks at the views, the item list, the requests sent and the messages. Points are worked out
 * from the grid of the open window, so a window has to be open before its cells can be touched.
 */
#include "base/text/CoreStrings.h"
#include "core/item/ClientItemMove.h"
#include "core/item/PendingItemMove.h"
#include "core/item/ZqPartnerBag.h"
#include "engine/widget/Menu.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowKinds.h"
#include "game/windows/WindowRegistry.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "ui/item/KuiItemVN.h"
#include "ui/item/KuiItemdescVN.h"

#include <random>

using namespace engine;

namespace {

struct BagWindows : ItemWindowTest {
    static constexpr Vec2 kOutside{300, 300};

    BagWindows() { AddPicture(rig.folder, "ui/interaction/button_a_0.png", 60, 40); }
    // Runs after each test, also after those with a silent or refusing server: whatever went wrong
    // on the way, the server must find nothing to report at the end.
    void TearDown() override { EXPECT_EQ(server.Differences(), ""); }

    KuiItemVN& Open(BagKind kind = BagKind::Plain) {
        world.openers().openItemsPadForKind(kind);
        rig.Frames();
        return Bag();
    }
    // The level is stored before the tap, because the window opens its cells by it. The tests call
    // Open first, so that there is a button to tap.
    KuiItemVN& OpenPartner(int level) {
        ClientPlayer().m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, level);
        Tap("inventory-expand");
        return Bag(WorldWindowTag::PartnerBag);
    }
    // The window must be open, as the result of the search is used unchecked. A window of another
    // class makes the cast throw std::bad_cast.
    KuiItemVN& Bag(WorldWindowTag tag = WorldWindowTag::Inventory) {
        return dynamic_cast<KuiItemVN&>(*world.windows().Find(tag));
    }
    // The middle of one cell in world coordinates, from where the window stands now. A point kept
    // from before a window moved no longer belongs to its cell.
    static Vec2 PointOf(const KuiItemVN& bag, GridCell cell) {
        return bag.frame().toWorld(bag.grid().PlaceOf(cell.x, cell.y, 1, 1).center());
    }
    Vec2 PointOf(GridCell cell) { return PointOf(Bag(), cell); }
    // Throws if the grid has no view of this item, so the call also proves that the item is shown.
    const ItemView& ViewOf(int item) { return Bag().grid().Views().at(item); }
    static std::string CountOf(const ItemView& view) { return view.Picture().child("stack")->shownText(); }
    bool Asked() const { return !rig.Wire(practice::GameRequest::MoveItem.id).empty(); }

    // Earlier traffic is forgotten first, so Asked afterwards speaks of this drag alone. The
    // closing Pass gives the server time to answer, which is why the tests can check the new cell
    // at once.
    void Drag(Vec2 from, Vec2 to) {
        rig.Forget();
        stage.drag(from, to);
        rig.Frames(8);
        Pass();
    }
    /// Taps the item there, and then a button of its tooltip.
    void Press(const std::string& button, Vec2 item) {
        Tap(item);
        Tap(button);
        Pass();
    }
};

}  // namespace

TEST_F(BagWindows, FollowsTheCoreRestsWhenNothingChangesAndLeavesNothingBehind) {
    const int potions = Give(kPotions, {1, 2}, 7);
    server.SetMoney(12345, 0);
    rig.Frames(2);
    // Counted before the window opens and compared after it has closed: an object left behind
    // would raise the number.
    const size_t objects = stage.objects();
    Open();
    EXPECT_EQ(CountOf(ViewOf(potions)), "7");
    EXPECT_EQ(ViewOf(potions).Cell().getDialogPosition(), (Vec2{80, 433}));
    EXPECT_EQ(stage.textOf("money"), MoneyText(12345, 0));

    const Node* const picture = &ViewOf(potions).Picture();
    const int token = Give(kToken, {0, 0});
    server.Say(server.bag.SetAmount(Item[potions].m_ID, 6));
    Pass(100ms);
    // The same node must still be there after the amount fell from 7 to 6: only its text changes,
    // the picture is not built anew.
    EXPECT_EQ(&ViewOf(potions).Picture(), picture);
    EXPECT_EQ(CountOf(ViewOf(potions)), "6");
    server.Say(server.bag.Take(Item[token].m_ID));
    Pass(100ms);
    EXPECT_EQ(Bag().grid().Views().size(), 1u);
    rig.Frames();
    // With no change in the bag, drawing on must not lay out any text again.
    EXPECT_EQ(stage.counters().textsLaidOut, 0);

    Tap("close");
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(BagWindows, ALockedItemLiesUnderBlueUntilARebuild) {
    const int item = Give(kPotions, {0, 0});
    list.setLock(item, 1);
    Open(BagKind::BesideFoundry);
    EXPECT_FALSE(stage.find("close"));
    EXPECT_EQ(ViewOf(item).Cell().getDialogColor(), ItemLook::kLocked);
    EXPECT_GT(ViewOf(item).Cell().z(), ViewOf(item).Picture().z());
    // Nothing here takes the lock off. The new piece of armour makes the grid build its views
    // again, and the potions come back in the normal colour.
    Give(kArmor, {2, 2}, 40);
    EXPECT_EQ(ViewOf(item).Cell().getDialogColor(), ItemLook::kNormal);
}

TEST_F(BagWindows, ATapOpensTheTooltip) {
    const int item = Give(kPotions, {0, 0});
    Open();
    // An empty cell brings no tooltip; the tap on the item then does, and tints its picture red.
    Tap(PointOf({1, 0}));
    EXPECT_FALSE(Bag().IsDialogOpen(kItemTooltipTag));
    Tap(PointOf({0, 0}));
    EXPECT_TRUE(Bag().IsDialogOpen(kItemTooltipTag));
    EXPECT_EQ(ViewOf(item).Picture().color(), (Color{255, 0, 0}));
    world.windows().clearFoundryItemAction();
    EXPECT_FALSE(Bag().IsDialogOpen(kItemTooltipTag));
}

TEST_F(BagWindows, ADraggedItemLandsWhereItIsHeldAndFits) {
    const int armor = Give(kArmor, {0, 0}, 40);
    Give(kPotions, {0, 9});
    Open();
    // Each row starts where the last one left the armour, which is 2 wide and 3 high, so their
    // order matters. The cell by which it is held counts: held at (1,2) while lying at (0,0) and
    // dropped on (3,4), it lands at (2,2). A place over the edge is pulled back in: dropped on
    // column 5 of 0 to 5, it lands at 4, and the last row would give (-1,-2) but ends at (0,0).
    const struct {
        GridCell from, to, lands;
        bool asks;
    } drags[] = {
        {{1, 2}, {3, 4}, {2, 2}, true},   // held by its last cell
        {{2, 2}, {5, 2}, {4, 2}, true},   // it would stick out
        {{4, 2}, {5, 2}, {4, 2}, false},  // its own place
        {{4, 2}, {0, 7}, {4, 2}, false},  // the potions are in the way
        {{5, 4}, {0, 0}, {0, 0}, true},
    };
    for (const auto& drag : drags) {
        Drag(PointOf(drag.from), PointOf(drag.to));
        // The number in the message is the row of the table that failed.
        EXPECT_EQ(CellOf(armor), drag.lands) << &drag - drags;
        EXPECT_EQ(Asked(), drag.asks) << &drag - drags;
        EXPECT_EQ(Bag().grid().ObjectAt(PointOf(drag.lands))->obj.id, armor);
        EXPECT_EQ(ViewOf(armor).Cell().getDialogColor().b, ItemLook::kNormal.b);
        EXPECT_FALSE(stage.find("ghost")->isVisible());
    }
}

TEST_F(BagWindows, AMoveThatIsRefusedOrIgnoredEndsWithAMessageAndTheNextOneWorks) {
    const int potions = Give(kPotions, {0, 0}, 5);
    Open();
    // The first round moves from column 0 to 1 and the second from 1 to 2, so the column in a
    // failure message tells which manner was on. A refusal ends with the same message as silence.
    for (const ItemServer::Manners& manners : {ItemServer::Manners{.ignores = true}, {.refusesMoves = true}}) {
        const GridCell from = CellOf(potions), to{from.x + 1, 0};
        server.manners = manners;
        Drag(PointOf(from), PointOf(to));
        server.Settle();
        EXPECT_TRUE(Said(ItemMove::kNoAnswerToMove)) << from.x;
        // The item must lie where it was and in its normal colour, or the next drag would find
        // nothing to pick up.
        EXPECT_TRUE(Bag().grid().ObjectAt(PointOf(from))) << from.x;
        EXPECT_EQ(ViewOf(potions).Cell().getDialogColor(), ItemLook::kNormal);

        server.manners = {};
        Drag(PointOf(from), PointOf(to));
        EXPECT_EQ(CellOf(potions), to);
    }
}

TEST_F(BagWindows, StacksMergeAndWhatDoesNotFitReturns) {
    // A stack holds 200 at most. Of the 30, ten go onto the 190 and 20 return to their cell; the 5
    // dropped on those make 25. One of the four stacks is then used up, which leaves three views.
    const int rest = Give(kPotions, {0, 0}, 30), full = Give(kPotions, {1, 0}, 190);
    Give(kPotions, {2, 0}, 5);
    Give(kManaPotions, {3, 0}, 5);
    Open();
    // Mana potions are other goods, so these two do not merge and no request goes out.
    Drag(PointOf({0, 0}), PointOf({3, 0}));
    EXPECT_FALSE(Asked());
    Drag(PointOf({0, 0}), PointOf({1, 0}));
    EXPECT_EQ(CountOf(ViewOf(full)), "200");
    Drag(PointOf({2, 0}), PointOf({0, 0}));
    EXPECT_EQ(CountOf(ViewOf(rest)), "25");
    EXPECT_EQ(Bag().grid().Views().size(), 3u);
    EXPECT_FALSE(stage.find("ghost")->isVisible());
}

TEST_F(BagWindows, AnItemIsThrownAwayOutsideUnlessSomethingKeepsIt) {
    const int item = Give(kPotions, {0, 0});
    Give(kToken, {1, 0});
    Open();
    const KItem plain = Item[item];
    // Each mark alone must keep the item from being thrown away. The item is put back from the
    // copy after each, so that no mark helps the next.
    const std::function<void(KItem&)> marks[] = {
        [](KItem& i) { i.m_Bound = 1; }, [](KItem& i) { i.m_ExpireYear = 2090; },
        [](KItem& i) { i.m_WireWord1 = 0xFFFD; }, [](KItem& i) { i.m_WireWord1 = i.m_WireFlag3 = true; }};
    for (const auto& mark : marks) {
        mark(Item[item]);
        Drag(PointOf({0, 0}), kOutside);
        EXPECT_FALSE(Asked());
        EXPECT_TRUE(stage.shows(KeyText("Item_Throw_Error"))) << &mark - marks;
        // The box has to go, or the next mark would pass on the text of this one.
        world.removeChild(int(WorldWindowTag::MessageBox));
        Item[item] = plain;
    }
    // With a code set but the storage not unlocked, even an unmarked item stays. Unlocking it
    // clears the way for the cases below, which would otherwise be stopped here.
    ClientPlayer().m_bStorageCodeSet = true;
    Drag(PointOf({0, 0}), kOutside);
    EXPECT_TRUE(Said(strCoreInfo["Chest_NotUnlockYet"]));
    ClientPlayer().m_bStorageUnlocked = true;
    Drag(PointOf({1, 0}), kOutside);
    EXPECT_FALSE(Asked()) << "it has no picture";
    Drag(PointOf({0, 0}), PointOf(OpenPartner(1), {0, 0}));
    EXPECT_FALSE(Asked()) << "over another window";

    Layer* const popup = Layer::create();
    Node* const panel = Node::create();
    panel->setContentSize({20, 20});
    // The panel is 20 by 20 with its middle on the point of the drop, so the drop falls on it
    // wherever its layer is added.
    panel->setPosition(kOutside - Vec2{10, 10});
    popup->add(panel);
    for (const auto& [z, tag] : {std::pair{kWindowZ, -1}, {kLowWindowZ, int(WorldWindowTag::TopControl)}}) {
        world.add(popup, z, tag);
        Drag(PointOf({0, 0}), kOutside);
        EXPECT_FALSE(Asked()) << "over a pop-up or the party's preview: " << tag;
    }
    world.parent()->add(popup, 5);
    Drag(PointOf({0, 0}), kOutside);
    EXPECT_FALSE(Asked()) << "over the tooltip of a linked item";
    // The layer stays where it is and only the panel is hidden. The next drag does throw the item
    // away, so a visible part under the pointer is what counts, not the layer.
    panel->setVisible(false);

    Drag(PointOf({0, 0}), kOutside);
    // The token is what remains.
    EXPECT_EQ(server.bag.Items().size(), 1u);
    EXPECT_FALSE(Bag().frame().child("ghost")->isVisible());
}

TEST_F(BagWindows, AnItemThatGoesDuringItsDragHarmsNoOther) {
    const int item = Give(kPotions, {0, 0});
    Open();
    stage.down(PointOf({0, 0}));
    stage.move(kOutside);
    rig.Frames();
    EXPECT_EQ(ViewOf(item).Cell().getDialogColor(), ItemLook::kDimmed);
    // The server takes the item while it is still held, and other potions then arrive in the cell
    // where the drag began. Letting go must not throw those away instead.
    server.Say(server.bag.Take(Item[item].m_ID));
    Pass(100ms);
    Give(kManaPotions, {0, 0});
    stage.up();
    Pass();
    EXPECT_FALSE(Asked());
}

TEST_F(BagWindows, BesideAWindowThatTakesItemsADragMovesTheWindow) {
    Give(kPotions, {0, 0});
    const Vec2 home = Open().frame().position();
    OpenEmpty(WorldWindowTag::NpcShop);
    // The same gesture on the same item as elsewhere, but with a shop open it shifts the window by
    // 100 and asks the server for nothing.
    Drag(PointOf({0, 0}), PointOf({0, 0}) - Vec2{100, 0});
    EXPECT_FALSE(Asked());
    EXPECT_NEAR(Bag().frame().position().x, home.x - 100, 0.1);
}

TEST_F(BagWindows, ATooltipRaisesItsWindowForAsLongAsItStands) {
    Give(kPotions, {0, 0});
    Open();
    OpenPartner(1);
    OpenEmpty(WorldWindowTag::RoleState);
    // The order of the children is the order of drawing, so the last one lies on top.
    const auto order = [&] { return std::vector(world.children().begin(), world.children().end()); };
    const auto before = order();
    // Two rounds, because the old order must come back each time and not just once.
    for (int tap = 0; tap < 2; tap++) {
        Tap(PointOf({0, 0}));
        EXPECT_EQ(order().back(), &Bag());
        Tap(Vec2{5, 5});
        EXPECT_EQ(order(), before);
    }
    Tap(PointOf({0, 0}));
    // The tooltip is still open here, yet the message box must come above the window that it
    // raised.
    world.openers().ccMessageBox_new("Sold");
    EXPECT_EQ(order().back(), world.child(int(WorldWindowTag::MessageBox)));
}

TEST_F(BagWindows, ThePartnerBagStandsBesideAndOpensWithTheLevel) {
    const int item = Give(kPotions, {0, 0}, 3, ItemPlace::PartnerBag);
    Give(kPotions, {0, 1}, 4, ItemPlace::PartnerBag);
    Open();
    KuiItemVN& partner = OpenPartner(1);
    EXPECT_FLOAT_EQ(partner.frame().bounds().right() + 8, Bag().frame().bounds().left());
    const auto closedCells = [&] { return partner.frame().child("inventory-locked-grid")->children().size(); };
    // The bag has 6 by 10 cells. Level 1 opens 2 by 2 of them and leaves 56 closed; level 2 opens
    // 3 by 4 and leaves 48.
    EXPECT_EQ(closedCells(), 56u);

    const Vec2 home = partner.frame().position();
    // Cell (4,4) is closed at level 1. A drag that begins there must not pull the window along.
    Drag(PointOf(partner, {4, 4}), kOutside);
    EXPECT_EQ(partner.frame().position(), home);
    Drag(PointOf(partner, {0, 0}), kOutside);
    EXPECT_FALSE(Asked());
    // Column 5 is closed, so the item is pulled back to column 1, the last open one.
    Drag(PointOf(partner, {0, 0}), PointOf(partner, {5, 0}));
    EXPECT_EQ(CellOf(item), (GridCell{1, 0}));
    Drag(PointOf(partner, {0, 1}), PointOf(partner, {1, 0}));
    EXPECT_EQ(CountOf(partner.grid().Views().at(item)), "7");

    // The level rises while the window is open, and the closed cells must follow without opening
    // it again.
    ClientPlayer().m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, 2);
    rig.Frames();
    EXPECT_EQ(closedCells(), 48u);
}

TEST_F(BagWindows, AnItemGoesToThePartnerBagAndBackIsPinnedAndDrunkFromTheBar) {
    const int potions = Give(kPotions, {3, 3}, 5);
    const size_t objects = stage.objects();
    Open();
    KuiItemVN& partner = OpenPartner(1);
    const auto itemsShown = [&] { return std::pair(Bag().grid().Views().size(), partner.grid().Views().size()); };
    // The button in the tooltip moves the item across. Afterwards the hand must be empty, since an
    // item left there would be in neither bag.
    Press("Chuyển qua", PointOf({3, 3}));
    EXPECT_EQ(itemsShown(), std::pair(size_t{0}, size_t{1}));
    EXPECT_EQ(server.Differences(), "");
    Press("Lấy ra", PointOf(partner, CellOf(potions)));
    EXPECT_EQ(itemsShown(), std::pair(size_t{1}, size_t{0}));
    EXPECT_EQ(list.Hand(), 0);
    world.windows().Close({WorldWindowTag::PartnerBag, WorldWindowTag::Inventory});
    rig.Frames(2);
    EXPECT_EQ(stage.objects(), objects);

    Open();
    // The cell is asked for again, as the item need not have come back to (3,3).
    Press("Phím 3", PointOf(CellOf(potions)));
    Tap("close");
    // The pinned stack is used from the bar with the bag closed, which takes one of the five.
    Tap(stage.find("color_3")->parent());
    Pass();
    EXPECT_EQ(stage.textOf("stack_3"), "4");
}

TEST_F(BagWindows, ArrangingCrowdedBagsEndsAndLosesNothing) {
    std::mt19937 random(14);
    for (int round = 0; round < 6 && !HasFailure(); round++) {
        for (int tries = 0; tries < 8 + 4 * round; tries++) {
            const bool isLarge = random() % 2;
            const Goods& goods = isLarge ? kArmor : kPotions;
            const GridCell at{int(random() % (7 - goods.width)), int(random() % (11 - goods.height))};
            // Only free places are filled, so a round starts from a valid bag. With armour 2 by 3
            // the cell is drawn from columns 0 to 4 and rows 0 to 7, so it cannot stick out.
            if (list.Room(room_equiproom).CheckRoom(at.x, at.y, goods.width, goods.height))
                Give(goods, at, 1 + int(random() % 3));
        }
        const std::vector<practice::OwnedItem> before = server.bag.Items();
        const auto& button = dynamic_cast<MenuItem&>(*Open().menu().child("inventory-arrange"));
        Tap(&button);
        EXPECT_FALSE(button.isEnabled()) << round;
        int carried = 0;
        // The button comes back on when the arranging has ended. The limit of 1000 steps turns an
        // endless one into a failure instead of a test that hangs.
        for (int waits = 0; waits < 1000 && !button.isEnabled(); waits++) {
            server.Run(50ms);
            rig.Frames();
            const Node& ghost = *Bag().frame().child("ghost");
            // The ghost is looked at after each step: its middle must stay inside the grid, and it
            // must have been seen at least once.
            carried += ghost.isVisible();
            EXPECT_TRUE(!ghost.isVisible() || Bag().grid().Contains(ghost.worldBounds().center())) << round;
        }
        EXPECT_GT(carried, 0) << round;
        EXPECT_TRUE(button.isEnabled()) << round;
        EXPECT_EQ(server.Differences(), "") << round;
        EXPECT_EQ(list.Hand(), 0);
        EXPECT_EQ(Bag().grid().Views().size(), before.size()) << round;
        // Arranging moves stacks but does not merge them, so each number must still be there with
        // its old amount. The items are then taken away, so that the next round starts with an
        // empty bag.
        for (const practice::OwnedItem& item : before) {
            const practice::OwnedItem* const now = server.bag.Find(item.id);
            EXPECT_TRUE(now && now->amount == item.amount) << "stacks stay apart; round " << round;
            server.Say(server.bag.Take(item.id));
        }
        Pass(100ms);
        Tap("close");
    }
}

TEST_F(BagWindows, ArrangingEndsWhenTheServerIsSilentAndWorksAgainAfterwards) {
    const int armor = Give(kArmor, {0, 0}, 40), potions = Give(kPotions, {4, 4}, 2);
    Open();
    const auto& button = dynamic_cast<MenuItem&>(*stage.find("inventory-arrange"));
    server.manners.ignores = true;
    Tap(&button);
    EXPECT_FALSE(button.isEnabled());
    server.Settle();
    Pass();
    EXPECT_TRUE(button.isEnabled());
    // One request without an answer is enough to end it; no further moves are sent.
    EXPECT_EQ(rig.Wire(practice::GameRequest::MoveItem.id).size(), 1u);
    EXPECT_TRUE(Said(ItemMove::kNoAnswerToMove));

    server.manners = {};
    Tap(&button);
    Pass(1s);
    // The stack comes first, so the armour has to give up (0,0) and moves one row down.
    EXPECT_EQ(CellOf(potions), (GridCell{0, 0}));
    EXPECT_EQ(CellOf(armor), (GridCell{0, 1}));
    rig.Forget();
    // A tap so soon after the last arranging is turned down with a request to wait three seconds.
    Tap(&button);
    EXPECT_TRUE(Said(Tcvn3("Thao tác quá nhanh, chờ 3 giây để thực hiện tiếp")));
}

TEST_F(BagWindows, OpeningItPutsAwayAnItemThatCouldNotBePutDown) {
    server.manners.ignores = true;
    const int potions = Give(kPotions, {}, 5, ItemPlace::Hand);
    NotifyClientHandItemAdded(Item[potions].m_ID);
    server.Settle();
    EXPECT_TRUE(Said("Khong nhan duoc xac nhan dat vat pham tren tay."));
    server.manners = {};
    // Answers come again, but the item stays in the hand: it is not tried a second time until the
    // bag opens.
    server.Settle();
    EXPECT_EQ(list.Hand(), potions);
    Open();
    Pass(1s);
    EXPECT_EQ(list.Hand(), 0);
    EXPECT_TRUE(Bag().grid().ObjectAt(PointOf({0, 0})));
}

TEST_F(BagWindows, WithADamagedFrameThereIsNoBag) {
    // The file is there but is no picture. Opening must then answer false and leave no half-built
    // window in the registry.
    rig.folder.AddPackaged("ui/item/ui_item.png", "no picture");
    EXPECT_FALSE(world.openers().openItemsPadForKind(BagKind::Plain));
    EXPECT_FALSE(world.windows().CheckOpenUI(WorldWindowTag::Inventory));
}
