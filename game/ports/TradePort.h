#pragma once

#include "game/ports/Window.h"

struct BuySellInfo;
struct KUiObjAtRegion;
struct KUiPlayerItem;

struct TreasureShopWindow {
    static constexpr auto kTag = WorldWindowTag::DynamicShop;
    virtual ~TreasureShopWindow() = default;

    virtual void GoodsArrived() {}  ///< those that the server defines at run time
};

/// The stall of another player.
struct StallViewWindow {
    static constexpr auto kTag = WorldWindowTag::PlayerShop;
    virtual ~StallViewWindow() = default;

    virtual void UpdateItem() {}                              ///< all goods, from the core
    virtual void RefreshTypedSeller(const KUiPlayerItem&) {}  ///< and the seller too
};

struct OwnStallWindow {
    static constexpr auto kTag = WorldWindowTag::PlayerSell;
    virtual ~OwnStallWindow() = default;

    virtual void UpdateItem(const KUiObjAtRegion&, bool /*added*/) {}  ///< of the bag
};

struct TradeWindow {
    static constexpr auto kTag = WorldWindowTag::PlayerTrade;
    virtual ~TradeWindow() = default;

    virtual void UpdateItem(const KUiObjAtRegion&, bool /*added*/) {}         ///< of the bag
    virtual void UpdateGiveItem(const KUiObjAtRegion&, bool /*added*/) {}     ///< of the own offer
    virtual void UpdateTarGiveItem(const KUiObjAtRegion&, bool /*added*/) {}  ///< of the partner's, or its money
    virtual void UpdateTradeOperData() {}
    virtual void ClosePad() {}  ///< the trade is over; the scene removes the window afterwards
};

struct TradeWindows {
    Maker<int /*shop*/, OnClose> shop;
    Maker<const BuySellInfo&, OnClose> treasureShop;  ///< a TreasureShopWindow
    Maker<const KUiPlayerItem&, OnClose> stallView;   ///< a StallViewWindow
    Maker<const KUiPlayerItem&, OnClose> trade;       ///< a TradeWindow
    Maker<OnClose> marketplace;

    // The wager's window comes and goes by itself.
    engine::Callback<void(engine::Node& scene)> Reconcile;  ///< in each frame
    engine::Callback<bool()> BlocksWorld;                   ///< taps and the stick do nothing meanwhile

    // Nothing calls these yet.
    Maker<OnClose> ownStall;  ///< an OwnStallWindow
};
inline TradeWindows g_TradeWindows;
