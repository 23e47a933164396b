#include "sample/server/game/Deal.h"

#include <gtest/gtest.h>

using practice::Currency;
using practice::Deal;
using practice::DealResult;

TEST(Deal, IsCarriedOutWholeOrNotAtAll) {
    using Side = practice::Player;
    constexpr practice::Goods kFillsABag{.detail = 1, .width = 6, .height = 10}, kRing{.detail = 3};
    const struct {
        void (*spoil)(Deal&, Side& ann, Side& bob);
        DealResult result;
    } rows[] = {
        {[](Deal&, Side&, Side&) {}, DealResult::Done},  // what leaves makes room for what comes
        {[](Deal& deal, Side&, Side&) { deal.deliveries[0].item.amount++; }, DealResult::GoodsGone},
        {[](Deal& deal, Side&, Side&) { deal.deliveries.push_back(deal.deliveries[1]); }, DealResult::GoodsGone},
        {[](Deal& deal, Side&, Side&) { deal.payments[0].quoted = 29; }, DealResult::PriceChanged},
        {[](Deal&, Side& ann, Side&) { ann.bag.money.offered = 71; }, DealResult::PurseShort},
        {[](Deal&, Side& ann, Side&) { ann.bag.money.coins = INT32_MAX; }, DealResult::PurseFull},
        {[](Deal& deal, Side&, Side&) { deal.deliveries.erase(deal.deliveries.begin()); }, DealResult::NoRoom},
    };
    for (const auto& r : rows) {
        Side ann, bob;
        bob.bag = practice::Bag(100);
        ann.bag.Give(kFillsABag);
        bob.bag.Give(kRing);
        ann.bag.money.carried = 100;
        bob.bag.money.coins = 5;
        Deal deal{.deliveries = {{&ann, &bob, ann.bag.Items()[0]}, {&bob, &ann, bob.bag.Items()[0]}},
                  .payments = {{&ann, &bob, 30}, {&bob, &ann, 5, Currency::Coins}}};
        r.spoil(deal, ann, bob);

        const bool done = r.result == DealResult::Done;
        bool announced = false;
        SCOPED_TRACE(&r - rows);
        EXPECT_EQ(CarryOut(deal, [&] { announced = true; }), r.result);
        EXPECT_EQ(announced, done);
        EXPECT_EQ(ann.bag.Items().at(0).goods, done ? kRing : kFillsABag);
        EXPECT_EQ(bob.bag.Items().at(0).goods, done ? kFillsABag : kRing);
        EXPECT_EQ(ann.bag.money.carried, done ? 70 : 100);
        EXPECT_EQ(bob.bag.money.carried, done ? 30 : 0);
        EXPECT_EQ(bob.bag.money.coins, done ? 0 : 5);
    }
}
