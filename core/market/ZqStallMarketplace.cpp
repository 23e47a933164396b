/*
 * Hands incoming frames and ticks on to the stalls and to the marketplace, and owns the state with
 * its generation number.
 */
#include "core/market/ZqStallMarketplace.h"

#include "core/FreshAtStart.h"
#include "core/market/MarketState.h"
#include "engine/app/Clock.h"
#include "net/ServerProfile.h"

namespace ZqStallMarketplace {

State g_state;
static const FreshAtStart l_fresh(g_state);

bool UsesPriceTypes() { return ServerProfile::usesStallPriceTypes(); }
uint32_t Generation() { return g_state.generation; }
MarketTime Now() { return engine::clock().steady(); }

bool Receive(std::span<const uint8_t> frame) {
    ReceiveForMarket(frame);
    return ReceiveForStalls(frame);
}

void Tick() {
    TickStalls();
    TickMarket();
}

void Reset() {
    // The number survives the reset and moves on, so whoever remembers the old one notices the
    // change.
    const uint32_t generation = g_state.generation;
    g_state = {};
    g_state.generation = generation + 1;
}

}  // namespace ZqStallMarketplace
