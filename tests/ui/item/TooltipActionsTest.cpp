/*
 * Checks which buttons an item's tooltip offers and what each does to the client's item list and
 * the server's bag. The buttons depend on the item, its container and the windows open at that
 * time, so tests open an OtherWindow under a tag to set the scene. Press then opens the tooltip,
 * taps a caption and lets the server answer, after which the test looks at places, locks, counts
 * or sent messages. Where an exchange takes longer, Settle has to run before client and server are
 * compared.
 */
#include "base/text/CoreStrings.h"
#include "core/item/ZqPartnerBag.h"
#include "core/player/KSellItem.h"
#include "core/ports/MarketPort.h"
#include "game/chat/ItemLink.h"
#include "game/ports/StoragePort.h"
#include "game/windows/WindowRegistry.h"
#include "net/ClientMessageId.h"
#include "tests/ui/item/TooltipTest.h"
#include "ui/item/ChatItemLink.h"
#include "ui/item/ItemActions.h"
#include "ui/item/TooltipButtons.h"

using namespace TestItems;
using Tag = WorldWindowTag;

namespace {

/// Stands for any other window. As the foundry it takes equipment alone.
struct OtherWindow : engine::Node, StoreBoxWindow, FoundryWindow {
    bool pageAvailable = true;
    int removed = 0;

    bool storePageAvailable() const override { return pageAvailable; }
    // Slot 0 accepts and -1 refuses, which is why the potion row with the Compound window below
    // has no buttons.
    int getPadTargetSlot(int item, bool) override { return Item[item].IsEquipment() ? 0 : -1; }
    void removeSelectedFoundryItem() override { removed++; }
};

struct TooltipActions : TooltipTest {
    // The cast holds only for a window built by this lambda, so a tag must not already be taken by
    // a real window.
    OtherWindow& OpenWindow(Tag tag) {
        return static_cast<OtherWindow&>(
            *world.windows().Open(tag, [](OnClose) { return engine::make<OtherWindow>(); }));
    }
    static std::string Buttons(int item, In container) {
        std::string all;
        for (const TooltipButton& button : TooltipButtonsFor(Shown(item, container)))
            all.append(all.empty() ? "" : ", ").append(button.caption);
        return all;
    }
    /// Opens the item's tooltip, presses the button and lets the server answer.
    void Press(const std::string& button, const KUiItemdObject& object, int openerValue = 1) {
        Open(object, Mode::Bag, openerValue);
        // Clears the record after opening, so that Said and Sent speak for the button alone.
        rig.Forget();
        Tap(button);
        Pass();
    }
    // Goes by where the list holds the item now, not by the cell in a shown object; the item must
    // be in the list.
    ITEM_POSITION PlaceOf(int item) const { return list.Slot(list.FindSame(item)).pos.place; }
    // The first byte of a message is its id.
    bool Sent(ClientMessageId id) const {
        return std::ranges::any_of(rig.sent, [&](const auto& message) { return message[0] == uint8_t(id); });
    }
};

}  // namespace

TEST_F(TooltipActions, TheOpenWindowAndTheContainerChooseTheButtons) {
    const int sword = Make(kSword), gold = Make(kGoldHelm, GenerationKind::Gold), potion = Make(kLifePotion);
    // The captions mean: Sử dụng use, Rao link in the chat, Ném throw away, Tách split, Gộp merge,
    // Phím pin to a key, Tháo ra take off, Lấy ra take out, Đặt vào put in, Cất vào store, Chuyển
    // qua move over, Bán sell, Mua buy. Their order is part of the check, since Buttons joins them
    // as they come.
    const struct {
        std::optional<Tag> window;
        int item;
        In container;
        const char* buttons;
    } rows[] = {
        {{}, sword, In::Bag, "Sử dụng, Rao, Ném"},
        {{}, gold, In::Bag, "Sử dụng, Rao"},
        {{}, potion, In::Bag, "Sử dụng, Rao, Ném, Tách, Gộp, Phím 1, Phím 2, Phím 3"},
        {{}, sword, In::Equipment, "Tháo ra"},
        {{}, sword, In::Expansion2, "Lấy ra"},
        {{}, sword, In::None, ""},
        {Tag::ViewRoleState, sword, In::Equipment, ""},
        {Tag::Compound, sword, In::Bag, "Đặt vào"},
        {Tag::Compound, potion, In::Bag, ""},
        {Tag::NpcShop, sword, In::Bag, "Bán"},
        {Tag::NpcShop, sword, kShopGoodsContainer, "Mua"},
        {Tag::PlayerShop, sword, In::Bag, ""},
        {Tag::PlayerTrade, sword, In::PartnerOffer, ""},
        {Tag::PartnerBag, sword, In::Bag, "Sử dụng, Rao, Ném, Chuyển qua"},
        {Tag::Inventory, sword, In::PartnerBag, "Lấy ra"},
        {Tag::StoreBox, sword, In::Bag, "Cất vào"},
        {Tag::StoreBox, sword, In::Storage, "Lấy ra"},
    };
    for (const auto& row : rows) {
        if (row.window) OpenWindow(*row.window);
        EXPECT_EQ(Buttons(row.item, row.container), row.buttons) << &row - rows;
        // An open window changes the buttons, so it must be gone before the next row.
        if (row.window) world.windows().Remove(*row.window);
    }
}

TEST_F(TooltipActions, AnItemIsUsedWhereItLiesNowAndNeverInPlaceOfOneThatWent) {
    // The potions lie in (2, 3) while the shown object says (0, 0), so using them succeeds only if
    // the item is looked up afresh.
    const int potions = Give(kPotions, {2, 3}, 5);
    const KUiItemdObject shown = Shown(potions);  // in cell (0, 0)
    Press("Sử dụng", shown);
    EXPECT_EQ(Item[potions].m_StackCount, 4);
    EXPECT_EQ(closings, 1);

    server.Say(server.bag.Take(shown.itemId));
    Pass();
    // The new potions must land in the same pool index, or the stale object would not point at a
    // living item and the test would prove nothing. Index and container still match then; only the
    // copied itemId tells the two apart.
    ASSERT_EQ(Give(kManaPotions, {0, 0}, 5), potions) << "the same record of the pool";
    for (const char* button : {"Sử dụng", "Ném", "Rao", "Phím 1"}) {
        Press(button, shown);
        EXPECT_TRUE(Said(strCoreInfo["Item_Error"]) && IsOpen()) << button;
    }
    EXPECT_EQ(server.bag.Items().at(0).amount, 5);
}

TEST_F(TooltipActions, APieceIsWornReplacedAndTakenOff) {
    const int first = Give(kArmor, {0, 0}, 40), second = Give(kArmor, {3, 4}, 30);
    const struct {
        const char* button;
        int item;
        In container;
        // The pool index expected on the body afterwards, with 0 for none. The second step wears a
        // piece over another, and the hand must be empty again once the swap has settled.
        int worn;
    } steps[] = {{"Sử dụng", first, In::Bag, first},
                 {"Sử dụng", second, In::Bag, second},
                 {"Tháo ra", second, In::Equipment, 0}};
    for (const auto& step : steps) {
        Press(step.button, Shown(step.item, step.container));
        server.Settle();
        EXPECT_EQ(list.GetEquipment(EquipPart::Body), step.worn) << &step - steps;
        EXPECT_EQ(list.Hand(), 0);
        EXPECT_EQ(server.Differences(), "");
    }
    EXPECT_EQ(PlaceOf(first), pos_equiproom);
    EXPECT_EQ(PlaceOf(second), pos_equiproom);
}

TEST_F(TooltipActions, ThrowingAwaySparesWhatIsBoundOrLocked) {
    const int armor = Give(kArmor, {0, 0});
    Item[armor].m_Bound = 1;
    Press("Ném", Shown(armor));
    EXPECT_TRUE(Said(strCoreInfo["ThrowError1"]));
    // The binding is lifted first, so the next refusal can only come from the storage lock. The
    // single item left in the bag covers both refusals.
    Item[armor].m_Bound = 0;
    ClientPlayer().m_bStorageCodeSet = true;
    Press("Ném", Shown(armor));
    EXPECT_TRUE(Said(strCoreInfo["Chest_NotUnlockYet"]));
    EXPECT_EQ(server.bag.Items().size(), 1u);

    ClientPlayer().m_bStorageUnlocked = true;
    Press("Ném", Shown(armor));
    server.Settle();
    EXPECT_TRUE(server.bag.Items().empty());
}

TEST_F(TooltipActions, AStackIsSplitByATypedCount) {
    const int potions = Give(kPotions, {0, 0}, 10);
    // For a stack of 10 the count must be from 1 to 9: 0 splits nothing and 10 would leave nothing
    // behind. Trailing letters and a number too large for 32 bits are refused with the same
    // message, and no request is sent.
    for (const char* typed : {"", "0", "10", "1a", "99999999999"}) {
        rig.Forget();
        EXPECT_FALSE(ItemActions({Shown(potions)}).splitCountCallBackFunc(typed));
        EXPECT_TRUE(Said(Tcvn3("<c=red>Số lượng tách vượt quá giới hạn<c>")) && rig.sent.empty()) << typed;
    }
    Press("Tách", Shown(potions));
    stage.setEdit("input", "3");
    Tap("btn_confirm_small");
    server.Settle();
    EXPECT_EQ(Item[potions].m_StackCount, 7);
    EXPECT_EQ(list.GetItemCount(), 2);
    EXPECT_FALSE(IsOpen());
}

TEST_F(TooltipActions, MergingPrefersTheTopmostStackWithRoom) {
    const int potions = Give(kPotions, {0, 5}, 10);
    Press("Gộp", Shown(potions));
    EXPECT_TRUE(Said("Khong co vat pham cung loai de gop!"));

    // The stack of 195 lies highest but is passed over, as it has no room for 10 more. Of the two
    // single potions, the one in row 1 wins over the one in row 2 although its column is further
    // right, and ends at 1 + 10 = 11.
    Give(kPotions, {0, 0}, 195);
    const int topmost = Give(kPotions, {4, 1}, 1);
    Give(kPotions, {0, 2}, 1);
    Press("Gộp", Shown(potions));
    server.Settle();
    EXPECT_EQ(Item[topmost].m_StackCount, 11);
    EXPECT_EQ(server.Differences(), "");
}

TEST_F(TooltipActions, AnItemIsPinnedOnceAndLinkedInTheChat) {
    const int potions = Give(kPotions, {0, 0}, 10);
    Press("Phím 2", Shown(potions));
    // The second pin must leave the first alone: Phím 2 fills index 1, and index 2 stays 0.
    Press("Phím 3", Shown(potions));
    EXPECT_NE(ClientPlayer().m_ItemShortcuts[1], 0u);
    EXPECT_EQ(ClientPlayer().m_ItemShortcuts[2], 0u);

    Press("Rao", Shown(potions));
    EXPECT_EQ(nlinkItemData.itemId, Item[potions].m_ID);
    // PutInto swaps the name in angle brackets for the full item link and leaves the text around
    // it. The data is global, so it is cleared to keep it out of later tests.
    EXPECT_EQ(nlinkItemData.PutInto("see <" + nlinkItemData.name + ">"), "see " + ChatItemLink(Item[potions]));
    nlinkItemData.clear();
}

TEST_F(TooltipActions, ItemsGoToStorageAndPartnerBagAndBack) {
    const int potions = Give(kPotions, {1, 1}, 10);
    OtherWindow& box = OpenWindow(Tag::StoreBox);
    // With no storage page available, the press must leave the item in the bag.
    box.pageAvailable = false;
    Press("Cất vào", Shown(potions));
    EXPECT_EQ(PlaceOf(potions), pos_equiproom);
    box.pageAvailable = true;
    Press("Cất vào", Shown(potions));
    EXPECT_EQ(PlaceOf(potions), pos_repositoryroom);
    Press("Lấy ra", Shown(potions, In::Storage));
    EXPECT_EQ(PlaceOf(potions), pos_equiproom);
    world.windows().Remove(Tag::StoreBox);

    OpenWindow(Tag::PartnerBag);
    Press("Chuyển qua", Shown(potions));
    EXPECT_TRUE(Said(Tcvn3("Túi mở rộng chưa kích hoạt hoặc đã hết hạn.")));
    // A level in this task value is what opens the partner bag; before it is set, the move ends
    // with the message above.
    ClientPlayer().m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, 1);
    Press("Chuyển qua", Shown(potions));
    EXPECT_EQ(PlaceOf(potions), pos_partnerroom);
    EXPECT_EQ(server.Differences(), "");
}

TEST_F(TooltipActions, AnOfferChangesOnlyWhileNobodyHasLocked) {
    const int potions = Give(kPotions, {1, 1}, 10);
    server.StartTrade();
    Pass();
    OpenWindow(Tag::PlayerTrade);
    Press("Đặt vào", Shown(potions));
    EXPECT_EQ(PlaceOf(potions), pos_traderoom);
    Press("Tháo ra", Shown(potions, In::OwnOffer));
    EXPECT_EQ(PlaceOf(potions), pos_equiproom);
    // From here on the offer is frozen, so the same press that worked before leaves the potions in
    // the bag.
    ClientPlayer().m_Trade.m_bPartnerLocked = true;
    Press("Đặt vào", Shown(potions));
    EXPECT_EQ(PlaceOf(potions), pos_equiproom);
}

TEST_F(TooltipActions, GiveBoxAndFoundryLockTheItemInTheBag) {
    const int armor = Give(kArmor, {2, 2});
    OpenWindow(Tag::Give);
    Press("Đặt vào", Shown(armor));
    EXPECT_EQ(list.getLock(armor), pos_giveroom);
    // Shown always gives a size of 1 by 1, so the armor's real size is filled in before it is
    // taken out. Afterwards both the lock in the bag and the entry in the give room must be gone.
    KUiItemdObject inBox = Shown(armor, In::GiveBox);
    inBox.width = Item[armor].m_Width;
    inBox.height = Item[armor].m_Height;
    Press("Tháo ra", inBox);
    EXPECT_EQ(list.getLock(armor), 0);
    EXPECT_EQ(list.Room(room_give).FindItem(0, 0), 0);

    OtherWindow& foundry = OpenWindow(Tag::Compound);
    Press("Đặt vào", Shown(armor));
    EXPECT_EQ(list.getLock(armor), pos_tonequip);
    // This tooltip is opened on the foundry itself and not through Press, which opens on the
    // world. The press has to reach that window's removeSelectedFoundryItem.
    OpenItemTooltip(foundry, Shown(armor, In::ExtraSlots));
    Tap("Tháo ra");
    EXPECT_EQ(foundry.removed, 1);
}

TEST_F(TooltipActions, SellingRepairingAndBuyingAskTheServer) {
    const int armor = Give(kArmor, {2, 2});
    OpenWindow(Tag::NpcShop);
    Press("Bán", Shown(armor));
    EXPECT_TRUE(Sent(ClientMessageId::Sell));

    server.SetMoney(100'000, 0);
    Item[armor].m_Durability = 5;
    list.UnlockOperation();
    EXPECT_TRUE(ItemActions({Shown(armor)}).xiuCallBackFunc());
    EXPECT_TRUE(Sent(ClientMessageId::Repair));

    KUiItemdObject goods = Shown(Make(kSword));
    goods.obj.kind = UiObjKind::StallGoods;
    // The second seller has its top bit set and becomes negative as an int, so the id must survive
    // the trip through openerValue.
    for (const uint32_t seller : {7u, 0x80000007u}) {
        OpenWindow(Tag::PlayerShop);
        g_cSellItem.ViewTrade(seller);
        Press("Mua", goods, static_cast<int>(seller));
        EXPECT_TRUE(Sent(ClientMessageId::Extension)) << seller;
    }

    struct Market : MarketPort {
        uint32_t bought = 0;
        bool UsesPriceTypes() const override { return true; }
        bool BuyNearby(uint32_t, uint32_t itemId) override { return (bought = itemId) != 0; }
    };
    // With a market plugged in and an opener value of 0, the purchase goes to the port with the
    // item's id. The tooltip stays open.
    const Market& market = rig.Plug<Market>(g_pMarket);
    OpenWindow(Tag::PlayerShop);
    Press("Mua", goods, 0);
    EXPECT_EQ(market.bought, goods.itemId);
    EXPECT_TRUE(IsOpen());
}
