/*
 * Tests the two bag windows that the item port offers as gridBag and listBag, and the plan by
 * which items are arranged. In these windows the player first chooses an item with a tap and then
 * presses a button of the window, so the tests go through Choose and Press and read the answer
 * from the message box or the server. The choice is state that lasts from one press to the next,
 * and much of what is checked is when it ends.
 */
#include "game/chat/ItemLink.h"
#include "game/windows/WindowRegistry.h"
#include "tests/ui/item/ItemWindowTest.h"
#include "ui/common/Captions.h"
#include "ui/item/ItemView.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/unopened/GridArrange.h"
#include "widgets/MessageBox.h"

namespace {

struct OlderBags : ItemWindowTest {
    OlderBags() {
        const auto addSprite = [&](const std::string& name, int width, int height) {
            rig.folder.AddLoose(Gbk("spr/ui3/" + name + ".spr"),
                                TestSprite{.width = width, .height = height, .frames = 2}.Bytes());
        };
        addSprite("道具/道具面板3", 220, 500);
        for (const char* name : {"道具/道具－关闭", "道具/道具－存钱", "主界面/图标/zenglibtn", "主界面/图标/快捷栏",
                                 "道具/道具操作菜单/通用的多种标签", "买卖/新奇珍阁界面/通用的二字标签"})
            addSprite(name, 30, 20);
    }
    // The linked item is global, so it is cleared for the next test.
    ~OlderBags() override { nlinkItemData = {}; }

    // Both kinds of bag open under the same tag, so they are closed and found in the same way.
    void Open(const Maker<BagKind, OnClose>& make) {
        world.windows().Open(WorldWindowTag::Inventory, make, BagKind::Plain);
        rig.Frames();
    }
    // The item must be on show, as its view is looked up by its key and used unchecked.
    void TapItem(int item) { rig.Tap(stage.find(ItemView::KeyOf(Item[item]))->worldBounds().center()); }
    /// The first touch after it only closes the tooltip.
    void Choose(int item) {
        TapItem(item);
        rig.Tap({50, 400});
    }
    /// The text of the box that it brings, which is gone afterwards.
    std::string Press(const std::string& button) {
        Tap(button);
        // The box is read before time passes, and removed so that the next press cannot read it
        // again. Without a box the answer is empty.
        engine::Node* const box = stage.find(KuiWarnInfo::kTag);
        const std::string text = box ? box->shownText() : "";
        if (box) box->remove();
        Pass();
        return text;
    }
};

}  // namespace

TEST_F(OlderBags, ThePlanPutsStacksFirstAndLeavesASolidBlockAlone) {
    const int stack = Give(kPotions, {3, 0}, 5), armor = Give(kArmor, {0, 2}), token = Give(kToken, {5, 5});
    // Takes rows of item, x, y, width and height, and gives back rows of item and target cell. The
    // size comes from the row and not from the goods, but whether something is a stack is not in
    // it, so real items must stand behind the numbers.
    const auto plan = [](const std::vector<std::array<int, 5>>& places) {
        std::vector<KUiObjAtRegion> items;
        for (const auto& [item, x, y, width, height] : places)
            items.push_back({{UiObjKind::Item, item}, x, y, width, height});
        std::vector<std::array<int, 3>> moves;
        for (const auto& [item, to] : GridArrange::Plan(items)) moves.push_back({item.obj.id, to.x, to.y});
        return moves;
    };
    using Moves = std::vector<std::array<int, 3>>;
    EXPECT_EQ(plan({}), Moves{});
    // They already lie side by side, so they stay although they are far from the corner.
    EXPECT_EQ(plan({{stack, 4, 4, 1, 1}, {token, 5, 4, 1, 1}}), Moves{});
    // The stack takes (0,0) and the armour columns 1 and 2. The next place is (3,0), where the
    // token already lies, so it is not in the plan.
    EXPECT_EQ(plan({{token, 3, 0, 1, 1}, {armor, 0, 2, 2, 2}, {stack, 5, 5, 1, 1}}),
              (Moves{{stack, 0, 0}, {armor, 1, 0}}));
    // The armour fills 8 by 8 cells from row 1 on. Only the stack moves; the token stays at column
    // 7 although cells before it are free.
    EXPECT_EQ(plan({{token, 7, 0, 1, 1}, {armor, 0, 1, 8, 8}, {stack, 5, 0, 1, 1}}), (Moves{{stack, 0, 0}}));
}

TEST_F(OlderBags, TheButtonsOfTheGridBagActOnTheChosenItem) {
    const int potions = Give(kPotions, {2, 1}, 5), armor = Give(kArmor, {0, 3});
    const size_t objects = stage.objects();
    Open(g_ItemWindows.gridBag);
    // Nothing has been chosen yet.
    EXPECT_EQ(Press("Btn_Used"), KeyText("Item_Miss_Error"));
    Choose(armor);
    EXPECT_EQ(Press("Btn_Decay"), KeyText("Item_Decay_Error_2"));
    Press("Btn_Selling");
    EXPECT_EQ(Press("Btn_Split"), KeyText("Item_Split_Error"));
    // The failed split has ended the choice, so the same button now finds no item.
    EXPECT_EQ(Press("Btn_Split"), KeyText("Item_Miss_Error"));

    Choose(potions);
    Press("Btn_Selling");
    // The first link stands: pressing the button for the potions does not replace the armour.
    EXPECT_EQ(nlinkItemData.itemId, Item[armor].m_ID);
    ClientPlayer().m_bStorageCodeSet = true;
    EXPECT_EQ(Press("Btn_Throw"), KeyText("Chest_NotUnlockYet"));
    // The refused throw has kept the choice, so this splits the potions and leaves 4 of the 5 in
    // the old stack.
    Press("Btn_Split");
    server.Settle();
    EXPECT_EQ(Item[potions].m_StackCount, 4);

    Press("arrange");
    server.Settle();
    EXPECT_EQ(CellOf(potions).x, 0);
    EXPECT_EQ(server.Differences(), "");

    world.windows().Close({WorldWindowTag::Inventory});
    rig.Frames(2);
    EXPECT_EQ(stage.objects(), objects);
}

TEST_F(OlderBags, WhichButtonsThereAreDependsOnTheOpenWindow) {
    // The names stand in the order in which the window holds its buttons, each followed by a
    // space, just as the loop below joins them.
    const std::pair<WorldWindowTag, std::string> rows[] = {
        {WorldWindowTag::NpcShop, "Btn_Split Btn_Used Btn_Fixed Btn_Sell "},
        {WorldWindowTag::Give, "Btn_PutInto "},
        {WorldWindowTag::PlayerSell, ""},
        {WorldWindowTag::StoreBox, "Btn_Storage Btn_Storage1 Btn_Storage2 Btn_Storage3 "},
    };
    const int potions = Give(kPotions, {0, 0}, 5);
    for (const auto& [window, buttons] : rows) {
        OpenEmpty(window);
        Open(g_ItemWindows.gridBag);
        std::string names;
        // Two steps up from the close button is the node that holds the parts of the window; the
        // buttons are the children of those parts.
        for (const engine::Node* const part : stage.find("close")->parent()->parent()->children())
            for (const engine::Node* const child : part->children())
                if (child->name().starts_with("Btn_")) names += child->name() + " ";
        EXPECT_EQ(names, buttons);
    }
    Choose(potions);
    Press("Btn_Storage1");
    // Either a request or a message will do, as long as the button does something.
    EXPECT_FALSE(rig.sent.empty() && rig.SystemMessages().empty());
}

TEST_F(OlderBags, APieceIsShownBesideTheOneThatItWouldReplace) {
    // A piece of the same kind is worn, so a second tooltip must come up next to that of the piece
    // in the bag. One touch elsewhere closes both.
    Give(kArmor, {int(EquipPart::Body), 0}, 1, ItemPlace::Worn);
    const int armor = Give(kArmor, {0, 0});
    for (const auto& make : {g_ItemWindows.gridBag, g_ItemWindows.listBag}) {
        Open(make);
        TapItem(armor);
        EXPECT_TRUE(stage.find(kItemTooltipTag) && stage.find(kCompareTooltipTag));
        rig.Tap({50, 400});
        EXPECT_FALSE(stage.find("tooltip"));
    }
}

TEST_F(OlderBags, TheListKeepsWhatHasGoneUntilItIsArrangedButActsOnNoOther) {
    const size_t objects = stage.objects();
    const int potions = Give(kPotions, {0, 0}, 5);
    Open(g_ItemWindows.listBag);
    EXPECT_EQ(Press("Btn_Bag"), KeyText("Item_Miss_Error"));
    Choose(potions);
    EXPECT_EQ(Press("Btn_Bag"), KeyText("Item_Bag_Error"));
    const Vec2 inList = stage.find(ItemView::KeyOf(Item[potions]))->worldBounds().center();
    // A drag on the list scrolls it, and the item that was chosen before is no longer chosen.
    stage.drag(inList, inList - Vec2{0, 40});
    rig.Frames(60);
    EXPECT_EQ(Press("Btn_Throw"), KeyText("Item_Miss_Error")) << "a scroll ends the choice";

    Choose(potions);
    // The chosen item goes and a new one arrives before the button is pressed. The press must end
    // in an error and not throw away the newcomer.
    server.Say(server.bag.Take(Item[potions].m_ID));
    server.Settle();
    const int armor = Give(kArmor, {0, 0});
    EXPECT_EQ(Press("Btn_Throw"), KeyText("Item_Error"));
    // The list does not take in the armour by itself; it appears once the list is arranged.
    EXPECT_FALSE(stage.find(ItemView::KeyOf(Item[armor])));
    Press("arrange");
    EXPECT_TRUE(stage.find(ItemView::KeyOf(Item[armor])));
    Press("close");
    EXPECT_EQ(stage.objects(), objects);
}
