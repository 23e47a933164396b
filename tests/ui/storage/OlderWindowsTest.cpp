// The windows that the scene can make, although nothing in the game asks for them.

#include "core/item/ZqPartnerBag.h"
#include "core/player/KPlayer.h"
#include "tests/ui/storage/WorkshopTest.h"
#include "ui/storage/unopened/ExpansionWindows.h"
#include "ui/storage/unopened/KuistoreBox_old.h"

using enum WorldWindowTag;

namespace {

// Used to show that the old crafting window sends no such message.
constexpr uint8_t kCraftRequest = 146;
constexpr int kOverTheChat = 55;

struct OlderWindows : WorkshopTest {
    OlderWindows() {
        for (const std::string name : {"储物箱/储物箱更新", "增加储物箱/储藏箱增加"})
            AddSprite("spr/ui3/" + name, 220, 400, 1);
        for (const std::string name :
             {"主界面/图标/取_3", "主界面/图标/弃_3", "主界面/图标/整", "增加储物箱/关闭", "增加储物箱/一",
              "增加储物箱/二", "增加储物箱/三", "储物箱/储藏箱－取钱", "储物箱/储藏箱－关闭", "储物箱/扩展储物箱"})
            AddSprite("spr/ui3/" + name, 20, 20);
        AddPicture(rig.folder, "close.png", 20, 20);
    }

    /// -1: it has gone.
    int PlaceOf(uint32_t itemId) {
        // Gives the server a second to carry out a move; the place is then read from the server's
        // bag and not from the client's items.
        Pass(1s);
        const practice::OwnedItem* const item = server.bag.Find(itemId);
        return item ? int(item->spot.place) : -1;
    }
    // Leaves the item chosen but the tooltip closed: the second tap, at a free point, dismisses
    // it, and a button can then act on the choice.
    void Choose(engine::Node& window, int item) {
        TapItem(window, item);
        // A failure here leaves only this helper; the test itself goes on.
        ASSERT_TRUE(stage.find("tooltip"));
        Tap(Vec2{700, 500});
    }
    void Drag(engine::Node& window, int item, Vec2 to) {
        stage.drag(PictureIn(window, item)->worldBounds().center(), to);
        rig.Frames(8);
    }
};

}  // namespace

TEST_F(OlderWindows, ThePartnerBagGivesItsItemsUpOnlyWhileItIsOpen) {
    rig.folder.AddLoose("settings/partner/partner_bag.ini", "[Level]\nLevel1=6,10\n");
    Pass(2s);  // a press in second 0 of the game counts as none
    // Both forms of the bag go through the same steps, so a turn has to leave the two cells empty
    // and the window closed for the next.
    for (const auto& make : {g_StorageWindows.gridPartnerBag, g_StorageWindows.listPartnerBag}) {
        const int first = Give(kPotions, {0, 0}, 1, ItemPlace::PartnerBag);
        const uint32_t firstId = Item[first].m_ID;
        // At level 0 the bag shows its items but a tap on one brings an error, and nothing gets
        // chosen, so the button that follows reports a missing item.
        ClientPlayer().m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, 0);
        engine::Node& bag = *world.windows().Open(PartnerBag, make);
        // Given after the window has opened, unlike the first, so the bag must also pick up an
        // item that arrives later.
        const int second = Give(kArmor, {2, 0}, 40, ItemPlace::PartnerBag);
        TapItem(bag, first);
        EXPECT_EQ(TakeBox(), KeyText("Item_Bag_Error"));
        Tap("take");
        EXPECT_EQ(TakeBox(), KeyText("Item_Miss_Error"));

        ClientPlayer().m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, 1);
        // Being bound forbids throwing the item away, though the bag is now open.
        Item[second].m_Bound = 1;
        Choose(bag, second);
        Tap("discard");
        EXPECT_EQ(TakeBox(), KeyText("Item_Throw_Error"));

        Choose(bag, first);
        Tap("take");
        EXPECT_EQ(PlaceOf(firstId), int(ItemPlace::Bag));
        EXPECT_FALSE(PictureIn(bag, first));
        Choose(bag, second);
        Tap("take");  // too soon
        EXPECT_EQ(PlaceOf(Item[second].m_ID), int(ItemPlace::PartnerBag));

        // The point tapped to dismiss tooltips must not belong to the bag, or Choose would be
        // tapping the window itself.
        EXPECT_NE(stage.whoGets({700, 500}), &bag);
        // Clears cell {2, 0}, which the next turn fills again.
        rig.Receive(server.bag.Take(Item[second].m_ID).at(0));
        Tap("close");
    }
}

TEST_F(OlderWindows, AnItemThatIsDraggedOutIsThrownAwayUnlessTheStorageIsLocked) {
    g_StorageWindows.storeBox = KuistoreBox_old::create;
    const int item = Give(kPotions, {3, 3}, 1, ItemPlace::Storage);
    const uint32_t id = Item[item].m_ID;
    server.SetMoney(0, 77);
    // 0x300 opens the storage locked; the 0x100 sent later unlocks it. The same drag to the ground
    // is tried in both states.
    TellStorage(0x300, practice::GameAnswer::OpenStoreBox);
    engine::Node& box = Window(StoreBox);
    EXPECT_EQ(stage.textOf("stored money"), "77");

    constexpr Vec2 kGround{620, 300}, kOnTheBag{830, 300};
    Drag(box, item, kGround);
    EXPECT_EQ(PlaceOf(id), int(ItemPlace::Storage));
    TellStorage(0x100);
    // A drop on the bag is neither a throw nor a move: the item stays in storage.
    Drag(box, item, kOnTheBag);
    EXPECT_EQ(PlaceOf(id), int(ItemPlace::Storage));

    // A drop inside the box moves the item, here from cell {3, 3} to {0, 0}. The next drag starts
    // from the picture's new position.
    Drag(box, item, box.child("frame")->position());
    Pass(1s);
    EXPECT_EQ(server.bag.Find(id)->spot, (practice::Spot{ItemPlace::Storage, 0, 0}));
    Drag(box, item, kGround);
    EXPECT_EQ(PlaceOf(id), -1);
}

TEST_F(OlderWindows, TheExpansionsTakeThePlaceOfTheBagAndShowOneBox) {
    g_StorageWindows.storeBox = KuistoreBox_old::create;
    TellStorage(0x1, practice::GameAnswer::OpenStoreBox);
    Tap("expansion");
    EXPECT_FALSE(world.windows().IsOpen(Inventory));
    // Both items have the same cell in different expansions, so only the choice of box can tell
    // which one is shown.
    const int first = Give(kPotions, {0, 0}, 1, ItemPlace::Expansion1),
              second = Give(kPotions, {0, 0}, 1, ItemPlace::Expansion2);
    EXPECT_TRUE(PictureIn(Window(StoreBox), first) && !PictureIn(Window(StoreBox), second));
    world.windows().closeDialog(false);

    // This window is created and added by hand instead of through the registry, and it has to
    // switch between the boxes itself.
    engine::Node* const asList = KuiItemKuo::create({});
    world.add(asList, 100);
    Tap("box_2");
    EXPECT_FALSE(PictureIn(*asList, first));
    Choose(*asList, second);
    Tap("take");
    EXPECT_EQ(PlaceOf(Item[second].m_ID), int(ItemPlace::Bag));
}

TEST_F(OlderWindows, TheCraftingWindowReturnsItsItemsByEveryRoadAndSendsNothing) {
    for (const std::string name : {"ui3/铸造装备/底图", "ui3/铸造装备/分页合成", "ui3/铸造装备/分页打造",
                                   "ui3/铸造装备/分页图谱", "ui4/主界面/物品铸造/打造页面"})
        AddSprite("spr/" + name, 420, 303, 1);
    for (const std::string name :
         {"提炼分页图标", "提取分页图标", "打造分页图标", "镶嵌分页图标", "图谱分页图标", "关闭"})
        AddSprite("spr/ui3/铸造装备/" + name, 70, 20);
    const int pieces[] = {Blue(kRing), Blue(kAmulet), Blue(kPendant)};
    world.openers().OpenWenItemDialog();
    Window(WenGamgItem).setZ(kOverTheChat);

    // Each turn puts the same three pieces in again, which works only if the button before has
    // released them.
    for (const char* button : {"action", "cancel", "Atlas"}) {
        for (const int piece : pieces) PutIn(piece);
        EXPECT_TRUE(PictureIn(Window(WenGamgItem), pieces[2])) << button;
        Tap(button);
        EXPECT_TRUE(AllIsFree() && TakeBox().empty()) << button;
    }
    // Covers the action button too: it gives the pieces back without asking the server.
    EXPECT_TRUE(rig.Wire(kCraftRequest).empty());

    // Alike as they are, six ordinary materials are taken; a name is searched for the bytes of a label as it is displayed.
    for (int i = 0; i < 6; i++) PutIn(Named("Huyền tinh"));
    // Six ordinary materials fill the window, so the seventh is refused.
    EXPECT_FALSE(world.windows().getPadCondition(Named("Gỗ"), false));
    EXPECT_EQ(TakeBox(), KeyText("Compount_EnoughMaterial"));
    // Gets in although the ordinary places are full, because its name holds the label's own bytes
    // and it counts as another kind.
    const int luck = Named("");
    Item[luck].m_Name = KeyText("Label_PhucDuyen");
    PutIn(luck);
    EXPECT_TRUE(PictureIn(Window(WenGamgItem), luck));
    world.windows().closeDialog(false);
    EXPECT_TRUE(AllIsFree());
}

TEST_F(OlderWindows, ForgingShowsTheCostsOfALevelAndClosesOnceTheyAreMet) {
    AddSprite("spr/ui4/主界面/密码相关/修改密码", 200, 240, 1);
    for (const std::string name : {"主界面/锻造/覆盖底板", "common/关闭", "common/大按钮二字"})
        AddSprite("spr/ui4/" + name, 24, 24);
    // The costs stand in the last row, and the window opened with 1 reads them from there. Each
    // pair is pieces and money: 3 and 10 for level 1, none and 25 for level 2.
    rig.folder.AddLoose("settings/duanzhao.txt",
                        TabText(14).Row({"sword"}).Row({"dart"}).At(5, {"3|10", "0|25"}).Text());
    // Exactly the price of level 2, so meeting the cost to the last coin must be enough.
    server.SetMoney(25, 0);
    world.openers().OpenWindow_DuanZhao(1);
    Window(Forging).setZ(kOverTheChat);

    // An entry of 11 shows the 3 pieces of level 1. They are not held, so the tap on forge leaves
    // the window open for the next entry.
    stage.setEdit("level", "11");
    Tap("forge");
    EXPECT_EQ(stage.textOf("pieces"), "3");
    stage.setEdit("level", "2");
    rig.Frames();
    EXPECT_TRUE(stage.textOf("cost").ends_with(" 25"));
    Tap("forge");
    EXPECT_FALSE(world.windows().IsOpen(Forging));
}
