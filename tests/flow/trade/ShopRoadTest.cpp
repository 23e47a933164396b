// Buying, selling and repairs, at the village's shops and in the treasure shop.

#include "base/common/KStrBase.h"
#include "core/item/KItem.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/DealRoad.h"

#include <random>

using namespace practice;
using namespace sample;

namespace {

// The tests keep their own books: Books reads the wealth at the start, Wealth::After works out
// what a deal should leave, and ExpectSettled holds the game to that.
class ShopRoad : public DealRoad {
protected:
    void SetUp() override {
        DealRoad::SetUp();
        // Money comes first, coins second. Tests that need other limits call Refit again.
        Refit(50'000, 500);
    }
    // The goods must have been pressed already, because the button tapped here sits in their
    // tooltip.
    void BuyByTooltip(std::string_view count) {
        Tap("Mua");
        AnswerInput(count, 0s);
    }
};

// A suite of its own, so that these tests can run for one parameter while those of ShopRoad run
// for two.
class TroubledShopRoad : public ShopRoad {};

}  // namespace

TEST_P(ShopRoad, ThePlayerBuysSellsAndRepairsInTheVillage) {
    VisitShop("grocer", "Xem tạp hóa");
    SavePicture("shop-grocer");
    Wealth wealth = Books();
    Press(GoodsAt(1, 0));
    EXPECT_NE(TextOf(stage.find("terms")).find("100 lượng"), std::string::npos);
    BuyByTooltip("3");
    // Three at 100 each make 300. The expected wealth is carried from deal to deal instead of
    // being read again, so an early error can't slip into a later baseline.
    ExpectSettled(wealth = wealth.After(300, 0, "Bùa về thành", 3));

    Tap("shop next");
    // Goods keep their number across pages: the second page no longer holds number 0 but does hold
    // 22.
    EXPECT_FALSE(GoodsAt(1, 0));
    Press(GoodsAt(1, 22));
    SavePicture("shop-tooltip");
    Tap(engine::Vec2{520, 20});  // closes the tooltip, and the goods stay selected
    Tap("shop buy");
    ExpectSettled(wealth = wealth.After(1200, 0, "Giáp thép", 1));

    const uint32_t armor = Item[InBag(ItemId::PlateArmor).item].m_ID;
    // For armour the amount is its durability, so the server wears the piece down to 7 and sends
    // the change to the client.
    server.Do(character, [&](Realm&, practice::Player& own) { own.Send(own.bag.SetAmount(armor, 7)); });
    Pass(0.2s);
    // The price has to be read while the armour is still worn, before the repair request changes
    // it.
    const int index = InBag(ItemId::PlateArmor).item, price = Item[index].GetRepairPrice();
    EXPECT_GT(price, 0);
    g_pCoreShell->OperationRequest(OperationKind::RepairItem{index});  // no tooltip offers it
    ExpectSettled(wealth = wealth.After(price, 0));
    EXPECT_EQ(Item[index].m_Durability, Item[index].GetMaxDurability());

    Press(stage.find("item_" + std::to_string(armor)));
    SavePicture("shop-selling");
    Tap("Bán");
    // After takes what is spent, so income is negative: the armour bought for 1200 brings back
    // 600, and its count drops by one.
    ExpectSettled(wealth = wealth.After(-600, 0, "Giáp thép", -1));
    Tap("shop close");

    VisitShop("healer", "Mua thuốc");
    Press(GoodsAt(0, 6));
    Tap("Mua");
    SavePicture("shop-quantity");
    Type("input", "5");
    Tap("btn_confirm_small");
    ExpectSettled(wealth.After(200, 0, "Thuốc bổ khí II", 5));
    Tap("shop close");
    PutAt(MapId::Village, "arrival");
}

TEST_P(ShopRoad, ThePlayerBuysFromEachTabOfTheTreasureShop) {
    OpenTreasureShop();
    Wealth wealth = Books();
    SavePicture("treasure-money");
    // The first figure picks the card, the second says how many lots to buy.
    AskFor(2, 2);
    Tap("confirm");
    ExpectSettled(wealth = wealth.After(200, 0, "Bùa về thành", 2));

    ChooseTab(1);
    Press(stage.findAll("card").at(1)->child("picture"));
    EXPECT_NE(TextOf(stage.find("terms")).find("18 xu"), std::string::npos);
    SavePicture("treasure-tooltip");
    Tap(engine::Vec2{520, 20});
    Tap("next");
    AskFor(1, 1);
    Tap("confirm");
    ExpectSettled(wealth = wealth.After(0, 30, "Rùa ngọc", 1));

    ChooseTab(2);
    SavePicture("treasure-itemdata");
    AskFor(0, 3);
    EXPECT_EQ(InDialog("total"), "15 xu");
    SavePicture("treasure-purchase");
    Tap("confirm");
    // A lot can hold several pieces: three lots at 5 coins cost 15 and bring 60 potions, 20 a lot.
    ExpectSettled(wealth = wealth.After(0, 15, "Thuốc trị thương V", 60));
    AskFor(4, 2);
    Tap("confirm");
    ExpectSettled(wealth.After(0, 80, "Nhẫn Bình Minh", 2));
    Tap("close");
}

TEST_P(TroubledShopRoad, APurchaseStopsWhereThePurseTheBagOrTheTabEnds) {
    Refit(250, 500);
    OpenTreasureShop();
    Wealth wealth = Books();
    AskFor(2, 5);
    Tap("confirm");
    // At 100 apiece, 250 pays for two of the five. Those two stay bought and 50 is left.
    ExpectSettled(wealth = wealth.After(200, 0, "Bùa về thành", 2));

    Refit(5000, 500);
    wealth = Books();
    // With the answer held back, the change of tab comes while the first of five pieces is still
    // under way. That one still arrives, and the other four are not bought.
    server.Tell(GameRequest::Buy, Conduct::Delay);
    AskFor(2, 5);
    Tap("confirm");
    ChooseTab(2);
    Pass(3s);
    ExpectSettled(wealth.After(100, 0, "Bùa về thành", 1));
    server.Tell(GameRequest::Buy, Conduct::Serve);

    Refit(5000, 500);
    wealth = Books();
    ChooseTab(1);
    // The bag sets the limit here: 500 coins would pay for 27 swords at 18 each, but only nine
    // find room.
    AskFor(1, 20);
    Tap("confirm");
    ExpectSettled(wealth.After(0, 9 * 18, "Đại kiếm", 9));  // of 2 x 3 cells
    Tap("close");
}

TEST_P(TroubledShopRoad, AfterACutConnectionTheShopSellsAgain) {
    OpenTreasureShop();
    const Wealth wealth = Books();
    ChooseTab(1);
    server.Tell(GameRequest::Buy, Conduct::HangUp);
    AskFor(0, 3);
    Tap("confirm");
    ASSERT_TRUE(Until([&] { return stage.find("relink"); }));
    ASSERT_TRUE(Until([&] { return !stage.find("relink"); }));
    // Serving resumes before the wait, so a purchase repeated after the reconnection would go
    // through and show up in the wealth.
    server.Tell(GameRequest::Buy, Conduct::Serve);
    Pass(1s);
    ExpectSettled(wealth);

    EXPECT_FALSE(g_GameWorld->windows().IsOpen(WorldWindowTag::DynamicShop));
    OpenTreasureShop();
    ChooseTab(1);
    AskFor(0, 3);
    Tap("confirm");
    ExpectSettled(wealth.After(0, 30, "Kiếm sắt", 3));
    Tap("close");
}

TEST_P(TroubledShopRoad, EachPurchaseHappensAsTheScreenShowedItOrNotAtAll) {
    // Serve fills three of the six places, so about half the deals meet a server that behaves
    // normally.
    constexpr Conduct kConducts[] = {Conduct::Serve, Conduct::Serve,  Conduct::Serve,
                                     Conduct::Delay, Conduct::Refuse, Conduct::StaySilent};
    // The fixed seed makes a failing deal repeatable.
    std::mt19937 chance(16);
    // Drops everything but digits, so "15 xu" gives 15. A text without digits makes stoi throw.
    const auto figureIn = [](std::string text) {
        std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
        return std::stoi(text);
    };
    OpenTreasureShop();
    for (int deal = 0; deal < 40 && !HasFailure(); deal++) {
        SCOPED_TRACE(deal);
        // Refilling every third deal, from the first one on, keeps the purse from running dry.
        if (deal % 3 == 0) Refit(9000, 900);
        ChooseTab(chance() % 3);
        const int count = 1 + chance() % 2;
        AskFor(chance() % 5, count);
        const std::string name(TrimCopy(InDialog("name"))), total = InDialog("total");
        // The batch is the size of one lot and must be multiplied by the count, while the total
        // already covers all lots.
        const int pieces = count * figureIn(InDialog("batch"));
        const bool inCoins = total.ends_with("xu");
        const Wealth before = Books(),
                     after = before.After(inCoins ? 0 : figureIn(total), inCoins ? figureIn(total) : 0, name, pieces);

        const Conduct conduct = kConducts[chance() % std::size(kConducts)];
        server.Tell(GameRequest::Buy, conduct);
        // The point is taken once, so a second tap lands on the same spot even if the first has
        // closed the dialog.
        const engine::Vec2 confirm = stage.find("confirm")->worldBounds().center();
        for (int taps = 1 + chance() % 2; taps > 0; taps--) {
            stage.down(confirm);
            stage.up();
        }
        Pass(conduct == Conduct::Delay ? 2.5s : 0.1s);
        // A late answer still completes the deal, a refused or unanswered one changes nothing, and
        // a double tap must not buy twice.
        ExpectSettled(conduct == Conduct::Serve || conduct == Conduct::Delay ? after : before);
    }
    Tap("close");
}

INSTANTIATE_TEST_SUITE_P(Players, ShopRoad, testing::Values(0, 1), PlayRoad::SexName);
INSTANTIATE_TEST_SUITE_P(Players, TroubledShopRoad, testing::Values(0), PlayRoad::SexName);
