#pragma once

#include "core/market/MapNames.h"
#include "core/market/MarketSession.h"
#include "core/market/StallSession.h"

// What the files of ZqStallMarketplace share among themselves.

namespace ZqStallMarketplace {

struct State {
    StallSession stall;
    std::string stallAdvert;
    std::vector<StallSession::Price> appliedPrices;  ///< the draft as the items show it
    uint32_t pendingNearbySeller = 0;                ///< waits for the channel
    bool nearbyViewOpen = false;

    MarketSession market;
    std::string marketStatus;
    bool marketVisible = false, refreshWanted = false;
    MapNames mapNames;

    uint32_t generation = 0;
};
extern State g_state;

void TickStalls();
bool ReceiveForStalls(std::span<const uint8_t> frame);
void TickMarket();
void ReceiveForMarket(std::span<const uint8_t> frame);

}  // namespace ZqStallMarketplace
