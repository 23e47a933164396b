#pragma once

#include "net/bridge/KStallPriceWire.h"

#include <cstdint>
#include <span>
#include <string_view>

/// An invitation to the wager game, the player's own or another's.
struct WagerInvitation {
    enum class Phase { None, Inviting, Invited };
    enum class Answer { Accept = 2, Decline = 3, Withdraw = 9 };  ///< as the server numbers them

    uint64_t session = 0;  ///< ids count anew in each
    uint32_t id = 0;       ///< 0: none
    Phase phase = Phase::None;
    bool answered = false;
    std::string_view name;  ///< of the other player, TCVN3
};

/// Stalls with prices in two currencies, the marketplace and the wager game. By default the server has no price types, and
/// frames are consumed without effect.
struct MarketPort {
    virtual ~MarketPort() = default;

    virtual bool UsesPriceTypes() const { return false; }

    // --- The own stall ---
    virtual bool SetPrice(uint32_t /*itemId*/, int /*price*/, int /*currency*/) { return false; }
    virtual const KStallPriceWire::Price* DraftPrice(uint32_t /*itemId*/) const { return nullptr; }
    virtual void SetStallName(std::string_view) {}
    virtual bool StartStall() { return false; }
    virtual void CancelPendingStart() {}
    virtual int PricedItemCount() const { return 0; }

    // --- Another player's stall ---
    virtual bool RequestNearby(uint32_t /*sellerId*/) { return false; }
    virtual bool BuyNearby(uint32_t /*sellerId*/, uint32_t /*itemId*/) { return false; }
    virtual void CloseNearby() {}
    virtual std::span<const KStallPriceWire::ViewRow> NearbyItems() const { return {}; }
    virtual const KStallPriceWire::ViewRow* NearbyQuote(uint32_t /*itemId*/) const { return nullptr; }

    // --- The wager game ---
    virtual void TickWager(bool /*inWorld*/) {}            ///< its time-outs, in each frame
    virtual bool IsWagerVisible() const { return false; }  ///< its window must show
    virtual WagerInvitation CurrentInvitation() const { return {}; }
    virtual bool AnswerInvitation(WagerInvitation::Answer) { return false; }  ///< false: it could not be sent
    /// Asked when a trade begins. True: it is the exchange of a wager's stakes, and stays the wager's until it ends.
    virtual bool OwnsNativeTrade(uint32_t /*partnerId*/) { return false; }
    virtual bool HasNativeOwnership() const { return false; }
    virtual void NativeTradeEnded() {}

    // --- The marketplace ---
    virtual void RefreshMarket() {}  ///< asks anew for its first page, with the filter as it is

    // --- The session ---
    /// A whole extension frame of stalls or marketplace. True: it brought the goods of the stall that is being viewed.
    virtual bool Receive(std::span<const uint8_t> /*frame*/) { return false; }
    virtual void ReceiveWager(std::span<const uint8_t> /*frame*/) {}
    virtual void Tick() {}  ///< time-outs
    virtual void Reset() {}
};
extern MarketPort* g_pMarket;  ///< never null
