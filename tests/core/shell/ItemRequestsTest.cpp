/*
 * Sends item, forge and foundry requests through the shell and checks what comes back: the
 * request's result, the notices told to the player, the message boxes and the bytes on the wire.
 * ShellRig supplies a player with items, and a test may plug its own game world into g_pGameWorld
 * to record what the shell calls there. Reading Told() or Sent() also empties it, so a check sees
 * just what has come since the last look, and the order of the requests matters.
 */
#include "base/text/Literals.h"
#include "core/Texts.h"
#include "core/shell/OperationKind.h"
#include "net/BridgePort.h"
#include "tests/core/shell/ShellRig.h"

using namespace OperationKind;
using namespace TestItems;

static KUiObjAtContRegion InBag(int item, int x = 0, int y = 0) {
    return {{{UiObjKind::Item, item}, x, y, Item[item].m_Width, Item[item].m_Height}, ItemContainerKind::Bag};
}

// The carried money is read right after the request, with no server answer in between. The player
// starts with 1000 carried and 300 stored: -5 moves nothing, 9999 is cut to the stored 300, which
// gives 1300, and storing 1200 leaves 100.
TEST(ItemRequests, MoneyMovesAsFarAsThereIsAny) {
    ShellRig rig;
    const auto carriedAfter = [&](ExchangeMoney request) {
        Request(request);
        return rig.items.GetEquipmentMoney();
    };
    EXPECT_EQ(carriedAfter({.toStorage = true, .amount = -5}), 1000);
    EXPECT_EQ(carriedAfter({.toStorage = false, .amount = 9999}), 1300);
    rig.own.m_bAutoPlay = true;
    EXPECT_EQ(carriedAfter({.toStorage = true, .amount = 1200}), 100);
    EXPECT_EQ(rig.Told(), Lines{Tcvn3(Texts::kAssistantStoredMoney)});
    EXPECT_EQ(rig.Wire(115).size(), 2u);
}

TEST(ItemRequests, UseNamesThePlaceOfItsContainer) {
    ShellRig rig;
    const int potion = rig.Own(kLifePotion, {pos_immediacy, 2}, 5);
    Request(UseItem{InBag(potion, 2), ItemContainerKind::OwnOffer});
    Request(UseItem{{{UiObjKind::ShopGoods, potion}, 2}, ItemContainerKind::QuickUse});
    Request(UseItem{{{UiObjKind::Item, 1024}}, ItemContainerKind::Bag});
    EXPECT_EQ(rig.Sent(), Lines{});
    Request(UseItem{InBag(potion, 2), ItemContainerKind::QuickUse});
    EXPECT_EQ(rig.wire.at(0).at(7), 7);  // the server's number of the bar
}

TEST(ItemRequests, ASplitSaysWhyItCannotStart) {
    ShellRig rig;
    const int stack = rig.Own(kLifePotion, {pos_equiproom}, 5), stored = rig.Own(kLifePotion, {pos_repositoryroom}, 5);
    const int strange = ItemSet.Add(Item[stack]);
    Item[strange].m_ID = 999;
    const auto refusal = [&](int item, int amount) {
        EXPECT_FALSE(Request(SplitItemStack{item, amount}));
        const Lines told = rig.Told();
        return told.empty() ? "" : told[0];
    };
    EXPECT_EQ(refusal(rig.Own(kRing, {pos_equiproom, 1}), 1), "");
    // An amount must be at least 1 and leave something behind: of 5 potions, 0 and 5 are refused,
    // and 4 passes below.
    EXPECT_EQ(refusal(stack, 0), "Khong du vat pham tach!");
    EXPECT_EQ(refusal(stack, 5), "Khong du vat pham tach!");
    EXPECT_EQ(refusal(strange, 1), "Khong tim thay vi tri vat pham!");
    EXPECT_EQ(refusal(stored, 1), "Chi co the tach vat pham trong hanh trang!");

    EXPECT_TRUE(Request(SplitItemStack{stack, 4}));
    EXPECT_EQ(rig.Wire(133).size(), 1u);
    // The split above has had no answer, so a second one has to wait. From here the obstacles pile
    // up and are not removed: the full bag is named before the pending split, and the item in hand
    // before both.
    EXPECT_EQ(refusal(stack, 1), "Khong the bat dau tach vat pham luc nay!");
    rig.FillBag();
    EXPECT_EQ(refusal(stack, 1), "Hanh trang khong du o trong de tach vat pham!");
    rig.Own(kRing, {pos_hand});
    EXPECT_EQ(refusal(stack, 1), "Dang co vat pham tren tay, hay dat xuong truoc khi tach!");
}

TEST(ItemRequests, OnlySomeItemsMoveToTheQuickUseBar) {
    struct Scene : RecordingGameWorld {
        bool CheckImmediacyBox(ItemGenre genre, int, int) const override { return genre == ItemGenre::Medicine; }
    };
    ShellRig rig;
    const auto& scene = rig.Plug<Scene>(g_pGameWorld);
    const int token = rig.Own(kToken), ring = rig.Own(kRing, {pos_equiproom, 1});
    Item[ring].m_QuickUse = 1;
    for (const int item : {rig.Own(kLifePotion, {pos_equiproom, 2}), rig.Own(kLetter, {pos_equiproom, 3}), ring})
        Request(AutoMoveItem{InBag(item), room_immediacy});
    for (const int room : {-1, 16, 17}) Request(AutoMoveItem{InBag(token), ItemRoom{room}});
    EXPECT_EQ(scene.boxes, (Lines{Tcvn3(Texts::kAlreadyOnQuickUseBar), "Vat pham khong the them vao phim tat",
                                  "Vat pham khong the them vao phim tat!", "Khong tim thay vi tri phu hop!"}));
    EXPECT_EQ(rig.Sent(), Lines{});

    Request(AutoMoveItem{InBag(token), room_immediacy});
    EXPECT_EQ(rig.wire.at(0).at(3), pos_equiproom);
}

// The lock is the number of the place where the item is shown, 14 or 16, and 0 leaves it unlocked.
// The item keeps its cell in the bag and the server hears nothing.
TEST(ItemRequests, ALockedItemShowsElsewhereAndStaysInTheBag) {
    struct Scene : RecordingGameWorld {
        std::vector<std::array<int, 3>> shown;
        void upItemDataUi(const KUiObjAtRegion&, const KUiObjAtRegion& at, ITEM_POSITION place) override {
            shown.push_back({at.x, at.y, place});
        }
    };
    ShellRig rig;
    const auto& scene = rig.Plug<Scene>(g_pGameWorld);
    const std::pair<ItemRoom, int> rows[] = {
        {room_give, 14}, {room_give, 14}, {room_tonequip, 16}, {room_cailiao, 0}, {ItemRoom{16}, 0}};
    for (int x = 0; const auto& [room, lock] : rows) {
        const int sword = rig.Own(kSword, {pos_equiproom, x, 5});
        Request(LockItem{InBag(sword, x, 5), room});
        EXPECT_EQ(rig.items.getLock(sword), lock) << room;
        EXPECT_EQ(rig.items.ItemAt({pos_equiproom, x++, 5}), sword);
    }
    // Swords for room_give are shown in row 0, though they lie in row 5 of the bag; the one for
    // room_tonequip keeps its bag cell 2, 5.
    EXPECT_EQ(scene.shown, (std::vector<std::array<int, 3>>{{0, 0, 14}, {1, 0, 14}, {2, 5, 16}}));
    EXPECT_EQ(scene.boxes.size(), 1u);
    EXPECT_EQ(rig.Sent(), Lines{});
}

TEST(Forge, ChecksRoomMoneyAndFragments) {
    ShellRig rig;
    const auto refusal = [&](ForgeItem request) {
        const bool passes = Request(request);
        const Lines told = rig.Told();
        EXPECT_EQ(passes, told.empty());
        return passes ? "" : told.at(0);
    };
    EXPECT_EQ(refusal({0, 1}), "Load duanzhao config failed");
    rig.folder.AddLoose("settings/duanzhao.txt", TabText(7).Row({}).Row({}).At(5, {"7|1000", "8|1", "1|1001"}).Text());
    // The stacks hold 3 + pos.x fragments: 3 and 4 in the bag, 3 more in storage. The cell 7|1000
    // passes and 8|1 is refused, so the bag's 7 count and the 3 in storage do not. 1|1001 then
    // fails on money, by one.
    for (const ItemPos& pos : {ItemPos{pos_equiproom, 0}, {pos_equiproom, 1}, {pos_repositoryroom}})
        Item[rig.Own(kToken, pos, 3 + pos.x)].m_DetailType = 425;
    EXPECT_EQ(refusal({1, 1}), "");
    EXPECT_EQ(refusal({1, 2}), Tcvn3(Texts::kForgingCostsFragments) + "8");
    EXPECT_EQ(refusal({1, 3}), Tcvn3(Texts::kForgingCostsMoney) + "1001");
    rig.FillBag();
    EXPECT_EQ(refusal({1, 1}), "Need at least 12 empty slots");

    const int ring = rig.Own(kRing, {pos_repositoryroom, 1});
    for (const auto& [level, blue] : {std::pair{3, false}, {2, true}, {3, true}}) {
        Item[ring].m_Level = level;
        Item[ring].m_MagicAttribs[0] = blue ? KMagicAttrib{MagicAttribId::lifemax_v, 1} : KMagicAttrib{};
        EXPECT_EQ(Request(DismantleItem{ring}), level == 3 && blue);
    }
}

TEST(Foundry, ARequestNamesItsItemsByTheServersPlaces) {
    ShellRig rig;
    const int a = rig.Own(kRing, {pos_equiproom, 1, 2}), b = rig.Own(kRing, {pos_partnerroom});
    const int bound = rig.Own(kRing, {pos_repositoryroom, 3}), extra = rig.Own(kIronOre, {pos_equiproom, 5});
    const int strange = ItemSet.AddCilentItem(kRing);
    Item[bound].m_Bound = 1;
    EXPECT_FALSE(Request(CompoundMode5{{a, b}}));  // the window is closed
    ASSERT_TRUE(SetClientFoundryResourceScheme(300));

    for (const FoundrySlots& refused :
         {FoundrySlots{a, b}, {a, b, a}, {a, b, strange}, {a, b, 1024}, {a, b, extra, bound}, {a, b, extra, 0, b}})
        EXPECT_FALSE(Request(CompoundMode4{refused}));
    EXPECT_FALSE(Request(CompoundMode7{{a, b, bound}}));
    // The result is true although nothing is sent for the number 4, so true does not prove that a
    // message left. It does not block the next request either.
    EXPECT_TRUE(Request(CompoundMode1to3{{a, b, bound}, 4}));
    EXPECT_EQ(rig.Sent(), Lines{});

    EXPECT_TRUE(Request(CompoundMode6{{a, b, bound, 0, 0, 0, 0, 0, 0, 0, extra, strange}}));
    // An item takes twelve bytes, three 32-bit words for place, column and row: a is 3, 1, 2. The
    // five empty slots after bound make 60 zero bytes. Past the byte 01 the ore comes first, as 3,
    // 5, 0, though it stood eleventh in the request, and the 84 zero bytes are seven empty slots:
    // strange is left out.
    EXPECT_EQ(rig.Sent(), Messages({"92 05 03 00*3  03 00*3 01 00*3 02 00*3  17 00*11  04 00*3 03 00*7  00*60 "
                                    "01  03 00*3 05 00*7  00*84  00*4 01"}));
}

TEST(Foundry, OneRequestIsOutstandingUntilItsAnswer) {
    struct Scene : RecordingGameWorld {
        Lines results;
        void OnFoundryResult(int, uint32_t value, int code) override {
            results.push_back(std::to_string(value) + " " + std::string(GetClientFoundryResultText(code)));
        }
    };
    ShellRig rig;
    const auto& scene = rig.Plug<Scene>(g_pGameWorld);
    const CompoundMode1to3 request{
        {rig.Own(kRing), rig.Own(kRing, {pos_equiproom, 1}), rig.Own(kRing, {pos_equiproom, 2})}, 2};
    SetClientFoundryResourceScheme(2);
    rig.connected = false;
    EXPECT_FALSE(Request(request));
    rig.connected = true;
    EXPECT_TRUE(Request(request));

    rig.ReceiveRecords(MessageBytes("F9 01 07 00*3 0B  F9 02 07 00*3 00"));  // an unknown code, another type
    // Neither answer has ended the wait. For the expression to be false both halves must be: no
    // second request goes out, and the scheme cannot change while one is waiting.
    EXPECT_FALSE(Request(request) || SetClientFoundryResourceScheme(3));
    EXPECT_EQ(GetClientFoundryPendingType(), 1);
    rig.ReceiveRecords(MessageBytes("F9 01 07 00*3 02  F9 01 08 00*3 00"));
    EXPECT_EQ(scene.results, Lines{"7 Khong du tien."});
    EXPECT_EQ(GetClientFoundryResultText(11), "May chu tra ve ket qua khong xac dinh.");

    EXPECT_TRUE(Request(request));
    g_pBridge->SessionReset();
    // SessionReset frees the pending request but keeps the scheme, which is not set again. It is
    // called once more before ShutDown so that the refusal at the end cannot come from a request
    // still waiting.
    EXPECT_TRUE(Request(request));
    g_pBridge->SessionReset();
    g_pBridge->ShutDown();
    EXPECT_FALSE(Request(request) || GetClientFoundryPendingType());
}

TEST(ItemRequests, TakingOffAndClearingARoom) {
    ShellRig rig;
    const int boots = rig.Own(kBoots, {pos_equip, static_cast<int>(EquipPart::Foot)});
    EXPECT_TRUE(g_pCoreShell->AutoChangeItem(boots));
    EXPECT_EQ(rig.Sent().size(), 1u);

    ASSERT_TRUE(rig.items.PlaceItem(0, 0, boots, 2, 2, room_trade));
    g_pCoreShell->ClearClientRoom(room_trade);
    EXPECT_EQ(rig.items.Room(room_trade).FindItem(0, 0), 0);
}
