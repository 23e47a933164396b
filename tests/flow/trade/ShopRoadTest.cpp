// Buying, selling and repairs, at the village's shops and in the treasure shop.

#include "base/common/KStrBase.h"
#include "base/text/ZqTextEncoding.h"
#include "core/item/KBuySell.h"
#include "core/player/KPlayer.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/PlayRoad.h"

#include <random>

using namespace practice;
using namespace sample;
using engine::Node;

namespace {

/// What the player has, by the server's books. Pieces are counted by their names.
struct Wealth {
    int money = 0, coins = 0;
    std::map<std::string, int> pieces;

    bool operator==(const Wealth&) const = default;
    Wealth After(int moneyPaid, int coinsPaid, const std::string& name = {}, int count = 0) const {
        Wealth after{money - moneyPaid, coins - coinsPaid, pieces};
        if (count && !(after.pieces[name] += count)) after.pieces.erase(name);
        return after;
    }
    friend void PrintTo(const Wealth& wealth, std::ostream* out) {
        *out << wealth.money << " money, " << wealth.coins << " coins";
        for (const auto& [name, count] : wealth.pieces) *out << ", " << count << " " << name;
    }
};

class ShopRoad : public PlayRoad {
protected:
    void SetUp() override {
        PlayRoad::SetUp();
        Refit(50'000, 500);
    }

    /// With an empty bag.
    void Refit(int money, int coins) {
        server.Do(character, [&](Realm&, practice::Player& own) {
            for (const OwnedItem& item : std::vector(own.bag.Items()))
                if (item.spot.place == ItemPlace::Bag) own.Send(own.bag.Take(item.id));
            GiveMoney(own, money - own.bag.money.carried);
            GiveCoins(own, coins - own.bag.money.coins);
        });
        Pass(0.2s);
    }
    Wealth Books() {
        Wealth wealth;
        server.Do(character, [&](Realm& realm, practice::Player& own) {
            wealth = {own.bag.money.carried, own.bag.money.coins};
            for (const OwnedItem& item : own.bag.Items())
                wealth.pieces[ZqTextEncoding::Tcvn3ToUtf8(realm.items.Of(item.goods).name)] +=
                    item.goods.largestStack ? item.amount : 1;
        });
        return wealth;
    }
    void ExpectSettled(const Wealth& expected) {
        Pass(0.3s);
        EXPECT_TRUE(Until([] { return !IsClientShopBuyPending() && !ClientPlayer().m_ItemList.IsLockOperation(); }));
        EXPECT_EQ(Books(), expected);
        EXPECT_EQ(Differences(), "");
    }

    void Press(const Node* node) {
        ASSERT_TRUE(node);
        Tap(node->worldBounds().center());
        Pass(0.1s);
    }
    void Visit(const std::string& person, std::string_view answer) {
        PutAt(MapId::Village, server.PlaceOf(MapId::Village, person) + Point{0, 70});
        TapCharacter(*Known(IdOf(server, character, person)));
        ASSERT_TRUE(Until([] { return g_GameWorld->windows().IsOpen(WorldWindowTag::NpcDialog); }));
        SavePicture("shop-" + person + "-talk");
        Press(Saying(*g_GameWorld->windows().Find(WorldWindowTag::NpcDialog), answer));
        ASSERT_TRUE(Until([&] { return stage.find("shop buy"); }));
    }
    static const Node* Saying(const Node& branch, std::string_view text) {
        if (TextOf(&branch).find(text) != std::string::npos) return &branch;
        for (const Node* child : branch.children())
            if (const Node* found = Saying(*child, text)) return found;
        return nullptr;
    }
    static std::string TextOf(const Node* node) { return node ? node->shownText() : ""; }
    const Node* Goods(int shop, int column) {
        return stage.find("color_" + std::to_string(BuySell.GetItemIndex(shop, column) + 1));
    }
    void BuyByTooltip(std::string_view count) {
        Tap("Mua");
        Type("input", count);
        Tap("btn_confirm_small");
    }

    void OpenTreasureShop() {
        Tap("shop");
        ASSERT_TRUE(Until([] { return g_GameWorld->windows().IsOpen(WorldWindowTag::Inventory); }));
        Pass(0.6s);
        SavePicture("treasure-opened");
        g_GameWorld->windows().PressClose(WorldWindowTag::Inventory);
    }
    void ChooseTab(int tab) {
        Press(stage.findAll("tab").at(tab));
        Pass(0.2s);
    }
    void AskFor(int card, int count) {
        Press(stage.findAll("card").at(card)->child("buy"));
        stage.setEdit("quantity", std::to_string(count));
    }
    std::string InDialog(std::string_view label) { return TextOf(stage.find("purchase")->child(label)); }
};

class TroubledShopRoad : public ShopRoad {};

}  // namespace

TEST_P(ShopRoad, ThePlayerBuysSellsAndRepairsInTheVillage) {
    Visit("grocer", "Xem tạp hóa");
    SavePicture("shop-grocer");
    Wealth wealth = Books();
    Press(Goods(1, 0));
    EXPECT_NE(TextOf(stage.find("terms")).find("100 lượng"), std::string::npos);
    BuyByTooltip("3");
    ExpectSettled(wealth = wealth.After(300, 0, "Bùa về thành", 3));

    Tap("shop next");
    EXPECT_FALSE(Goods(1, 0));
    Press(Goods(1, 22));
    SavePicture("shop-tooltip");
    Tap(engine::Vec2{520, 20});  // closes the tooltip, and the goods stay selected
    Tap("shop buy");
    ExpectSettled(wealth = wealth.After(1200, 0, "Giáp thép", 1));

    const uint32_t armor = Item[InBag(ItemId::PlateArmor).item].m_ID;
    server.Do(character, [&](Realm&, practice::Player& own) { own.Send(own.bag.SetAmount(armor, 7)); });
    Pass(0.2s);
    const int index = InBag(ItemId::PlateArmor).item, price = Item[index].GetRepairPrice();
    EXPECT_GT(price, 0);
    g_pCoreShell->OperationRequest(OperationKind::RepairItem{index});
    ExpectSettled(wealth = wealth.After(price, 0));
    EXPECT_EQ(Item[index].m_Durability, Item[index].GetMaxDurability());

    Press(stage.find("item_" + std::to_string(armor)));
    SavePicture("shop-selling");
    Tap("Bán");
    ExpectSettled(wealth = wealth.After(-600, 0, "Giáp thép", -1));
    Tap("shop close");

    Visit("healer", "Mua thuốc");
    Press(Goods(0, 6));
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
    ExpectSettled(wealth = wealth.After(200, 0, "Bùa về thành", 2));

    Refit(5000, 500);
    wealth = Books();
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
    server.Tell(GameRequest::Buy, Conduct::Serve);
    Pass(1s);
    ExpectSettled(wealth);

    g_GameWorld->windows().PressClose(WorldWindowTag::DynamicShop);
    OpenTreasureShop();
    ChooseTab(1);
    AskFor(0, 3);
    Tap("confirm");
    ExpectSettled(wealth.After(0, 30, "Kiếm sắt", 3));
    Tap("close");
}

TEST_P(TroubledShopRoad, EachPurchaseHappensAsTheScreenShowedItOrNotAtAll) {
    constexpr Conduct kConducts[] = {Conduct::Serve, Conduct::Serve,  Conduct::Serve,
                                     Conduct::Delay, Conduct::Refuse, Conduct::StaySilent};
    std::mt19937 chance(16);
    const auto figureIn = [](std::string text) {
        std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
        return std::stoi(text);
    };
    OpenTreasureShop();
    for (int deal = 0; deal < 40 && !HasFailure(); deal++) {
        SCOPED_TRACE(deal);
        if (deal % 3 == 0) Refit(9000, 900);
        ChooseTab(chance() % 3);
        const int count = 1 + chance() % 2;
        AskFor(chance() % 5, count);
        const std::string name(TrimCopy(InDialog("name"))), total = InDialog("total");
        const int pieces = count * figureIn(InDialog("batch"));
        const bool inCoins = total.ends_with("xu");
        const Wealth before = Books(),
                     after = before.After(inCoins ? 0 : figureIn(total), inCoins ? figureIn(total) : 0, name, pieces);

        const Conduct conduct = kConducts[chance() % std::size(kConducts)];
        server.Tell(GameRequest::Buy, conduct);
        const engine::Vec2 confirm = stage.find("confirm")->worldBounds().center();
        for (int taps = 1 + chance() % 2; taps > 0; taps--) {
            stage.down(confirm);
            stage.up();
        }
        Pass(conduct == Conduct::Delay ? 2.5s : 0.1s);
        ExpectSettled(conduct == Conduct::Serve || conduct == Conduct::Delay ? after : before);
    }
    Tap("close");
}

INSTANTIATE_TEST_SUITE_P(Players, ShopRoad, testing::Values(0, 1), PlayRoad::SexName);
INSTANTIATE_TEST_SUITE_P(Players, TroubledShopRoad, testing::Values(0), PlayRoad::SexName);
