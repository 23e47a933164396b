#pragma once

#include "core/records/PlayerRecords.h"
#include "net/BuySellInfo.h"

#include <cstdint>

/// Nothing calls this yet: an item that somebody has linked for others to look at.
struct KUiLianItem {
    int item = 0;  ///< pool index
};

namespace CoreDataChangedId {

/// An NPC's shop opens, or its dynamic goods have changed. The player's BuySellInfo says which.
struct NpcShopOpen {
    static constexpr int kNumber = 19;
    int shop = 0;            ///< only from KBuySell::OpenCSale
    bool goodsOnly = false;  ///< opens only a treasure shop
};

/// The equipment of another player has arrived.
struct ViewPlayerState {
    static constexpr int kNumber = 51;
    KUiPlayerItem player{};
};

/// All goods of another player's stall have arrived.
struct PlayerShopView {
    static constexpr int kNumber = 60;
    KUiPlayerItem seller{};
};

struct PlayerShopClose {
    static constexpr int kNumber = 62;
};

// Nothing calls these yet.

struct MarketOpen {
    static constexpr int kNumber = 45;
    int shop = 0;
};

struct SuperShopOpen {
    static constexpr int kNumber = 78;
    BuySellInfo shops{};
    int kind = 0;
};

/// The goods of the viewed stall have changed.
struct PlayerShopData {
    static constexpr int kNumber = 61;
};

struct ItemLink {
    static constexpr int kNumber = 65;
    KUiLianItem link{};
};

/// So many goods are left in the viewed stall.
struct PlayerShopItems {
    static constexpr int kNumber = 1004;
    uint32_t sellerId = 0;
    int count = 0;
};

}  // namespace CoreDataChangedId
