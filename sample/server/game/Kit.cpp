// What a new character finds in its bag when the realm is generous: something for every window to show, in half of the cells.

#include "sample/server/game/Items.h"
#include "sample/server/game/Realm.h"

namespace practice {

static void GiveKit(Realm& realm, Player& player) {
    using namespace sample::ItemId;
    constexpr uint8_t kPurple = 2;
    constexpr int kPlatinumSword = 1;  // the table's first piece has the gold id 0, and so looks plain
    constexpr int32_t kEmptySocket = -1;
    constexpr int kNearlyBroken = 3;  // for who tries a repair
    constexpr uint32_t kYear2036 = 2'082'758'400;
    constexpr int kMoney = 20'000, kCoins = 500;  // enough to try every shop
    if (!realm.givesKits) return;
    const auto plain = [&](sample::ItemKind kind) { return realm.items.Plain(kind).goods; };

    Goods purple = plain(Amulet), timed = plain(Pendant);
    purple.generation = kPurple;
    purple.magicLevels = {kEmptySocket, kEmptySocket};
    timed.expiry = kYear2036;
    // The gold and the platinum pieces ask for a level that it has not.
    for (const Goods& goods :
         {plain(Cape), Blue(plain(Boots), player.id), realm.items.Gold(sample::GoldIndex::Helm).goods, purple, timed,
          realm.items.Gold(sample::GoldIndex::Ring).goods, realm.items.Platinum(kPlatinumSword).goods, plain(Mask),
          plain(Ore)})
        GiveItem(realm, player, goods);
    GiveItem(realm, player, plain(LifePotion), 5);
    player.bag.Give(plain(Cuff), kNearlyBroken);
    player.bag.money.carried = kMoney;
    player.bag.money.coins = kCoins;
}

void AddKit(Rules& rules) { rules.atCreation.push_back(GiveKit); }

}  // namespace practice
