#pragma once

#include "core/market/MarketSession.h"
#include "core/market/PreviewItem.h"
#include "core/send/StallPrices.h"

#include <string>

/// The client of stalls whose prices name a currency, and of the marketplace, which lists the goods of all stalls. Refusals
/// and time-outs of stalls are told among the system's lines; those of the marketplace by its status text.
namespace ZqStallMarketplace {

bool UsesPriceTypes();  ///< else the chosen server has only the older stalls

// --- The own stall. Prices are a draft until it opens ---

bool PrepareStall();  ///< asks for the channel; true when that is open already
bool SetPrice(uint32_t itemId, int price, StallPriceCurrency);  ///< 0 takes the price away
const KStallPriceWire::Price* DraftPrice(uint32_t itemId);
int PricedItemCount();
void SetStallName(std::string_view advert);
bool CanStartStall();
bool StartStall();  ///< true: the request is out, or goes out when the channel opens
void CancelPendingStart();

// --- Another player's stall ---

bool RequestNearby(uint32_t sellerId);
std::span<const KStallPriceWire::ViewRow> NearbyItems();
const KStallPriceWire::ViewRow* NearbyQuote(uint32_t itemId);
bool BuyNearby(uint32_t sellerId, uint32_t itemId);
void CloseNearby();

// --- The marketplace ---

void SetMarketVisible(bool);  ///< only then is an outdated page asked for again
const MarketSession& Market();
/// The list is asked for once it is open: by this filter, which is kept also when no request goes out now.
bool OpenMarket(const KMarketplaceWire::Filter& = Market().filter);
bool QueryMarket(const KMarketplaceWire::Filter&, uint32_t page, bool fresh);
bool BuyMarket(uint32_t listingId, uint32_t itemId);
const std::string& MarketStatus();
std::string MarketplaceMapName(int mapId);
inline PreviewItem BuildPreviewItem(const KStallPriceWire::ViewRow& row) { return PreviewItem(row); }
inline PreviewItem BuildMarketplacePreviewItem(const KMarketplaceWire::ItemData& data) { return PreviewItem(data); }

// --- The session ---

/// A whole frame of either protocol. True: it brought the goods of the stall that is being viewed.
bool Receive(std::span<const uint8_t> frame);
void Tick();  ///< time-outs, and the requests that had to wait
void Reset();
uint32_t Generation();  ///< changes with everything that a window shows
MarketTime Now();

}  // namespace ZqStallMarketplace
