/*
 * Hands the port's calls on to the functions of ZqStallMarketplace. Their state is global, so an
 * object of this class holds none of it.
 */
#include "core/market/MarketClients.h"

#include "core/market/ZqStallMarketplace.h"

namespace Client = ZqStallMarketplace;

bool MarketClients::UsesPriceTypes() const { return Client::UsesPriceTypes(); }

bool MarketClients::SetPrice(uint32_t itemId, int price, int currency) {
    // The cast checks nothing. A number that is neither Money nor Coins is refused further on,
    // with a message.
    return Client::SetPrice(itemId, price, static_cast<StallPriceCurrency>(currency));
}
const KStallPriceWire::Price* MarketClients::DraftPrice(uint32_t itemId) const { return Client::DraftPrice(itemId); }
void MarketClients::SetStallName(std::string_view advert) { Client::SetStallName(advert); }
bool MarketClients::StartStall() { return Client::StartStall(); }
void MarketClients::CancelPendingStart() { Client::CancelPendingStart(); }
int MarketClients::PricedItemCount() const { return Client::PricedItemCount(); }

bool MarketClients::RequestNearby(uint32_t sellerId) { return Client::RequestNearby(sellerId); }
bool MarketClients::BuyNearby(uint32_t sellerId, uint32_t itemId) { return Client::BuyNearby(sellerId, itemId); }
void MarketClients::CloseNearby() { Client::CloseNearby(); }
std::span<const KStallPriceWire::ViewRow> MarketClients::NearbyItems() const { return Client::NearbyItems(); }
const KStallPriceWire::ViewRow* MarketClients::NearbyQuote(uint32_t itemId) const {
    return Client::NearbyQuote(itemId);
}

// Starts the filter in use again at page 0. The result is dropped: while a request is out or the
// last is under a second old, nothing is sent.
void MarketClients::RefreshMarket() { Client::QueryMarket(Client::Market().filter, 0, true); }

bool MarketClients::Receive(std::span<const uint8_t> frame) { return Client::Receive(frame); }
void MarketClients::Tick() { Client::Tick(); }

void MarketClients::Reset() {
    Client::Reset();
    // The override replaces the base's Reset, which would not run without this call.
    WagerPort::Reset();
}
