// The windows in which the player buys and sells.

#include "core/bridge/PushedFiles.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/send/Senders.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/ports/TradePort.h"
#include "game/windows/Openers.h"
#include "game/windows/WindowRegistry.h"
#include "net/ServerProfile.h"

#include <algorithm>

using enum WorldWindowTag;
using engine::Node;

/// Of the windows with the same z.
static void BringToFront(Node& window) {
    const int z = window.z();
    // The detour makes the second call a real change of z: a window at 10 goes to 9 and back to
    // 10, and ends with the value it started with.
    window.setZ(z - 1);
    window.setZ(z);
}

// --- Shops -----------------------------------------------------------------------------------------------------------

static std::span<const int32_t> OfTabs(const BuySellInfo& offer, const BuySellInfo::Words& words) {
    // Entries past `tabCount` do not count as part of the offer. The clamp keeps the span inside
    // the array: a count of -1 gives an empty span, and one above `kTabs` gives all `kTabs`
    // entries.
    return std::span(words).first(size_t(std::clamp(offer.tabCount, 0, int(BuySellInfo::kTabs))));
}

static bool ListsTreasure(const BuySellInfo& offer) {
    return std::ranges::count(OfTabs(offer, offer.shops), ServerProfile::getZarvShopId());
}

static bool HasOwnGoods(const BuySellInfo& offer) {
    return std::ranges::any_of(OfTabs(offer, offer.flags), [](int flag) { return flag != 0; });
}

void Openers::openNpcshop(int shop) {
    const BuySellInfo& offer = ClientPlayer().m_BuyInfo;
    const bool listsTreasure = ListsTreasure(offer);
    // An offer that lists the treasure shop's id decides for any `shop`. Otherwise only shop 0 can
    // be the treasure shop, through flagged goods or because its window is already open; shop 5
    // with flagged goods is still an ordinary one.
    const bool isTreasure = listsTreasure || (shop == 0 && (HasOwnGoods(offer) || windows().IsOpen(DynamicShop)));

    windows().Close({NpcDialog, TalkDialog, NpcShop, Inventory});
    // This comes after the closing, so the old windows are gone even when the shop has to wait for
    // its goods. `ShopGoodsArrived` can then call again with shop 0.
    if (listsTreasure && !ZqZarvHasItemMallSync()) return;
    if (!isTreasure) windows().Close({DynamicShop});
    // For an ordinary shop the first tab of the offer outranks the argument: with `shop` 3 and two
    // tabs 7 and 9, shop 7 opens. With no tabs, 3 does.
    Node* const window = isTreasure
                             ? windows().Open(DynamicShop, g_TradeWindows.treasureShop, offer)
                             : windows().Open(NpcShop, g_TradeWindows.shop, offer.tabCount > 0 ? offer.shops[0] : shop);
    if (window) OpenBagBeside(*window);
}

void Openers::ShopGoodsArrived() {
    // An open treasure shop is renewed in place. Otherwise an offer opens a window only if it is
    // one of the treasure shop and no goods are still due; an ordinary offer does nothing here.
    const BuySellInfo& offer = ClientPlayer().m_BuyInfo;
    if (windows().IsOpen(DynamicShop))
        windows().Get<TreasureShopWindow>().GoodsArrived();
    else if (!AreShopGoodsDue() && (ListsTreasure(offer) || HasOwnGoods(offer)))
        openNpcshop(0);
}

// --- Stalls ----------------------------------------------------------------------------------------------------------

void Openers::OpenPlayerShopDialog(const KUiPlayerItem& seller) {
    windows().Close({NpcDialog, TalkDialog, NpcShop});
    // Noted before either way out, so that `ShowPlayerShop` can later tell the same seller from
    // another one.
    m_viewedSeller = seller.id;
    // Only with price types is an open stall renewed in place; otherwise the registry is asked to
    // open it again.
    if (windows().IsOpen(PlayerShop) && g_pMarket->UsesPriceTypes())
        return windows().Get<StallViewWindow>().RefreshTypedSeller(seller);

    Node* const stall = windows().Open(PlayerShop, g_TradeWindows.stallView, seller);
    if (!stall) return;
    // This must follow `Open`, because a missing bag is made only while a shop or stall counts as
    // open. The stall is then brought forward, as the bag may have been added after it.
    getOrCreateItemsLayer();
    BringToFront(*stall);
}

void Openers::ShowPlayerShop(const KUiPlayerItem& seller) {
    // For an open stall the exchange compares the old id and stores the new one in a single step.
    // Goods of seller 12 after 12 only update the items; goods of 15 after 12 refresh the whole
    // view and leave 15 as the seller.
    if (!windows().IsOpen(PlayerShop))
        OpenPlayerShopDialog(seller);
    else if (std::exchange(m_viewedSeller, seller.id) == seller.id)
        windows().Get<StallViewWindow>().UpdateItem();
    else
        windows().Get<StallViewWindow>().RefreshTypedSeller(seller);
}

void Openers::ClosePlayerShop() {
    // The window and the chat are dealt with even without a core; only the request to it is
    // skipped.
    windows().PressClose(PlayerShop);
    m_scene.chat().setchatDelegate(true);
    if (g_pCoreShell) g_pCoreShell->OperationRequest(OperationKind::ClosePlayerStall{});
}

bool Openers::IsShopping() const { return windows().IsOpen(NpcShop) || windows().IsOpen(PlayerShop); }

/// Such a bag does not count as open: the world can still be tapped, and only the shop's own close button takes it along.
Node* Openers::getOrCreateItemsLayer() {
    // Only a bag made here is marked as not open. One that was there before keeps its mark, and
    // without a shop or stall none is made.
    if (IsShopping() && !windows().Find(Inventory) && openItemsPadForKind(BagKind::BesideStall))
        windows().SetOpen(Inventory, false);
    return windows().Find(Inventory);
}

// --- Trade and the marketplace ---------------------------------------------------------------------------------------

void Openers::OpenPlayerTradeDialog(const KUiPlayerItem& partner) {
    windows().Remove(Marketplace);  // it would hide the trade, and its close button would take the window away
    windows().Remove(PlayerTrade);  // of a trade that begins anew, which `closeDialog` would call off
    if (windows().IsOpen(PlayerFunctions)) m_scene.chat().ShowPad(false);
    windows().closeDialog(false);
    windows().Open(PlayerTrade, g_TradeWindows.trade, partner);
}

void Openers::showMarketplace() {
    // A marketplace that exists is only brought forward, so it is not built again.
    if (Node* const marketplace = windows().Find(Marketplace))
        BringToFront(*marketplace);
    else
        windows().Open(Marketplace, g_TradeWindows.marketplace);
}
