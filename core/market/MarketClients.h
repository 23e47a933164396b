/*
 * Puts stalls and marketplace behind the virtual functions of WagerPort, so code that holds only
 * the port can reach them.
 */
#pragma once

#include "core/wager/WagerPort.h"

/// The market's port as the program has it: stalls and marketplace beside the wager game.
struct MarketClients : WagerPort {
    bool UsesPriceTypes() const override;

    bool SetPrice(uint32_t itemId, int price, int currency) override;
    // Points into the draft, so it is good only until the draft changes, be it by SetPrice or by a
    // list from the server.
    const KStallPriceWire::Price* DraftPrice(uint32_t itemId) const override;
    void SetStallName(std::string_view) override;
    bool StartStall() override;
    void CancelPendingStart() override;
    int PricedItemCount() const override;

    bool RequestNearby(uint32_t sellerId) override;
    bool BuyNearby(uint32_t sellerId, uint32_t itemId) override;
    void CloseNearby() override;
    std::span<const KStallPriceWire::ViewRow> NearbyItems() const override;
    // Null if no row has the item; otherwise it points into rows that the next request or answer
    // may replace.
    const KStallPriceWire::ViewRow* NearbyQuote(uint32_t itemId) const override;

    void RefreshMarket() override;

    bool Receive(std::span<const uint8_t> frame) override;
    void Tick() override;
    void Reset() override;
};
