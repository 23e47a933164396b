// The connection is cut with each window open and at each step of the bag's transactions. For deals with shops and players see
// tests/flow/trade/MishapRoadTest.cpp.

#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/send/Foundry.h"
#include "game/KgameWorldVN.h"
#include "game/windows/WindowRegistry.h"
#include "net/CGameClient.h"
#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"
#include "tests/flow/strain/Length.h"
#include "tests/flow/strain/WindowWays.h"
#include "ui/item/KuiItemVN.h"

using namespace sample::ItemId;
using engine::Vec2;
using practice::ItemPlace;
using practice::Realm;

namespace {

class Cuts : public WindowWays {
protected:
    struct Transaction {
        std::string_view name, window;
        std::function<void()> prepare;  ///< in the open window
        std::function<void()> decide;   ///< the touch that sets it off, which waits for the next frame
    };
    std::vector<Transaction> Transactions();
    void ExpectWholeOrNotAtAll(const Transaction&);

    void ExpectFreeHands();

    int cuts = 0;

private:
    enum class Loss { Request, Answer };  ///< what is under way when the line breaks
    void Begin(const Transaction&);
    std::string Layout();
    Wealth Owned();

    static KItemList& Items() { return ClientPlayer().m_ItemList; }
    static ItemPos PlaceOf(uint32_t item) { return Items().Slot(Items().SearchItemsIdx(item)).pos; }
    static Vec2 BagCell(ItemPos);
    void Drag(uint32_t item, ItemPos to) { stage.drag(BagCell(PlaceOf(item)), BagCell(to)); }
    void TapOn(std::string_view name);

    uint32_t m_potions = 0, m_morePotions = 0, m_helm = 0;
};

constexpr ItemPos kFreeCell{pos_equiproom, 5, 8};

Vec2 Cuts::BagCell(ItemPos cell) {
    const auto& bag = dynamic_cast<KuiItemVN&>(*g_GameWorld->windows().Find(WorldWindowTag::Inventory));
    return bag.frame().toWorld(bag.grid().PlaceOf(cell.x, cell.y, 1, 1).center());
}

void Cuts::TapOn(std::string_view name) {
    const engine::Node* const node = stage.find(name);
    ASSERT_TRUE(node) << name;
    stage.tap(node->worldBounds().center());
}

/// The HUD, the bag and the world obey.
void Cuts::ExpectFreeHands() {
    ASSERT_TRUE(Opens(WayTo("bag")));
    const ItemListSlot potions = InBag(LifePotion);
    const uint32_t id = Item[potions.item].m_ID;
    const ItemPos to = potions.pos == kFreeCell ? ItemPos{pos_equiproom, 5, 7} : kFreeCell;
    Drag(id, to);
    EXPECT_TRUE(Until([&] { return Items().SearchID(id) && PlaceOf(id) == to; }, 2s)) << "nothing can be dragged";
    ASSERT_TRUE(Closes(WayTo("bag")));

    PutAt(sample::MapId::Village, "arrival");
    EXPECT_TRUE(WalksByTap(FreePointNearby(40)));
}

// --- Transactions ----------------------------------------------------------------------------------------------------

std::vector<Cuts::Transaction> Cuts::Transactions() {
    const auto nothing = [] {};
    const auto taps = [this](const char* button) { return [this, button] { TapOn(button); }; };
    const auto inspects = [this](const uint32_t& item) { return [this, &item] { PressItem(item); }; };
    const auto askSplit = [this] {
        PressItem(m_potions);
        Press("Tách");
        Type("input", "4");
    };
    const auto askDeposit = [this] {
        Press("deposit");
        Type("amount", "700");
    };
    const auto fillFoundry = [this] {
        std::vector<practice::OwnedItem> materials;
        server.Do(character, [&](Realm& realm, practice::Player& own) {
            const size_t before = own.bag.Items().size();
            realm.rules.acts.at("materials")(realm, own, "4");
            materials.assign(own.bag.Items().begin() + before, own.bag.Items().end());
        });
        Press("Forge");
        for (const practice::OwnedItem& material : materials) PutIn(material.id);
    };
    // clang-format off
    return {
        {"move",       "bag",     nothing,                 [this] { Drag(m_helm, kFreeCell); }},
        {"split",      "bag",     askSplit,                taps("btn_confirm_small")},
        {"foundry",    "foundry", fillFoundry,             taps("action")},
        {"merge",      "bag",     nothing,                 [this] { Drag(m_morePotions, PlaceOf(m_potions)); }},
        {"putting on", "bag",     inspects(m_helm),        taps("Sử dụng")},
        {"throwing",   "bag",     inspects(m_helm),        taps("Ném")},
        {"storing",    "storage", inspects(m_helm),        taps("Cất vào")},
        {"deposit",    "storage", askDeposit,              taps("btn_confirm_small")},
    };
    // clang-format on
}

/// With the money in the storage.
Wealth Cuts::Owned() {
    Wealth owned = Books();
    server.Do(character, [&](Realm&, practice::Player& own) { owned.money += own.bag.money.stored; });
    return owned;
}

/// By the server's books, without the ids.
std::string Cuts::Layout() {
    std::set<std::tuple<int, int, int, int>> items;
    int stored = 0;
    server.Do(character, [&](Realm&, practice::Player& own) {
        for (const auto& [id, goods, amount, spot] : own.bag.Items())
            items.emplace(int(spot.place), spot.x, spot.y, amount);
        stored = own.bag.money.stored;
    });
    return testing::PrintToString(std::pair(items, stored));
}

/// Always with the same belongings, up to the deciding touch.
void Cuts::Begin(const Transaction& transaction) {
    server.Do(character, [&](Realm&, practice::Player& own) {
        for (const practice::OwnedItem& item : std::vector(own.bag.Items())) own.Send(own.bag.Take(item.id));
        own.bag.money = {.carried = 100'000};
        own.Send(own.bag.TellMoney());
    });
    m_potions = server.GiveItem(character, LifePotion, 1, 9);
    m_morePotions = server.GiveItem(character, LifePotion, 1, 5);
    m_helm = server.GiveItem(character, LeatherHelm);
    Pass(0.11s);
    ASSERT_TRUE(Opens(WayTo(transaction.window)));
    transaction.prepare();
}

/// The line breaks in each frame in which something is under way. Each time the transaction then works again.
void Cuts::ExpectWholeOrNotAtAll(const Transaction& transaction) {
    constexpr auto kStep = 55ms;
    const auto isBusy = [] {
        return HasPendingClientItemMoveTransaction() || ZqHasPendingThrowAwayStageTransaction() ||
               GetClientFoundryPendingType() || Items().IsLockOperation();
    };
    ASSERT_NO_FATAL_FAILURE(Begin(transaction));
    const Wealth before = Owned();
    const std::string untouched = Layout();
    transaction.decide();
    int frames = 0;
    do stage.step(kStep);
    while (++frames < 50 && isBusy());
    ExpectSettled();
    const Wealth after = Owned();
    const std::string done = Layout();
    ASSERT_NE(done, untouched) << "nothing happens";
    CloseAll();

    for (int frame = 0; frame < frames; frame++)
        for (const Loss loss : {Loss::Request, Loss::Answer}) {
            if (!IsLongStrain() && (loss == Loss::Request || frame != (frames - 1) / 2)) continue;
            SCOPED_TRACE(testing::Message()
                         << "in frame " << frame << (loss == Loss::Answer ? ", answer" : ", request"));
            ASSERT_NO_FATAL_FAILURE(Begin(transaction));
            transaction.decide();
            stage.step(kStep, frame);
            if (loss == Loss::Request) server.Cut(character);
            stage.step(kStep);
            if (loss == Loss::Answer) {
                g_pClient->setBufferEmpty();
                server.Cut(character);
            }
            ASSERT_TRUE(Relinks());
            ExpectSettled();
            if (Owned() != after) {
                EXPECT_EQ(Owned(), before);
            }
            cuts++;

            ASSERT_NO_FATAL_FAILURE(Begin(transaction));
            transaction.decide();
            EXPECT_TRUE(Until([&] { return Layout() == done; }, 3s)) << "it does not work again";
            ExpectSettled();
            CloseAll();
        }
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(As, Cuts, testing::Values(0), PlayRoad::SexName);

TEST_P(Cuts, LeaveEachWindowAndTheBagWorking) {
    for (const Way& way : kWays) {
        if (!IsLongStrain() && (&way - kWays.data()) % 3 != 0) continue;
        SCOPED_TRACE(way.name);
        ASSERT_TRUE(Opens(way));
        const Wealth before = Books();
        server.Cut(character);
        ASSERT_TRUE(Relinks());
        ExpectSettled();
        EXPECT_EQ(Books(), before);
        ASSERT_TRUE(Closes(way));
        ASSERT_NO_FATAL_FAILURE(ExpectFreeHands());
        ASSERT_TRUE(Opens(way)) << "again";
        ASSERT_TRUE(Closes(way)) << "again";
    }
    if (IsLongStrain()) std::cout << kWays.size() << " windows\n";
}

TEST_P(Cuts, LeaveEachTransactionWholeOrUndone) {
    for (const Transaction& transaction : Transactions()) {
        SCOPED_TRACE(transaction.name);
        cuts = 0;
        ASSERT_NO_FATAL_FAILURE(ExpectWholeOrNotAtAll(transaction));
        if (IsLongStrain()) std::cout << transaction.name << ": " << cuts << " cuts\n";
    }
}
