/*
 * Fills the table through which the rest of the program opens the trade windows, and gives the
 * wager its access to the skins. The wager's window has no maker here; it is reached through its
 * Reconcile and BlocksWorld.
 */
#include "game/ports/TradePort.h"

#include "core/wager/ZqOtt.h"
#include "ui/WindowPorts.h"
#include "ui/trade/KuiDynamicShopVN.h"
#include "ui/trade/KuiMarketplaceVN.h"
#include "ui/trade/KuiOttVN.h"
#include "ui/trade/KuiPlayerShopVN.h"
#include "ui/trade/KuiPlayerTradeVN.h"
#include "ui/trade/KuiShopVN.h"
#include "ui/trade/OttSkins.h"
#include "ui/trade/unopened/KuiSellItem.h"

// Static, so the address handed to the wager stays valid for the whole run.
static struct : ZqOtt::SkinPort {
    bool Ready() override { return ZqOtt::SkinsReady(); }
    std::string Error() const override { return ZqOtt::SkinError(); }
} l_wagerSkins;

void FillTradePort() {
    g_TradeWindows.stallView = KuiPlayerShopVN::create;
    g_TradeWindows.marketplace = KuiMarketplaceVN::create;
    g_TradeWindows.shop = KuiShopVN::create;
    g_TradeWindows.treasureShop = KuiDynamicShopVN::create;
    g_TradeWindows.trade = KuiPlayerTradeVN::create;
    g_TradeWindows.Reconcile = KuiOttVN::Reconcile;
    g_TradeWindows.BlocksWorld = KuiOttVN::BlocksWorld;
    ZqOtt::g_pSkins = &l_wagerSkins;

    // Nothing calls these yet.
    g_TradeWindows.ownStall = KuiSellItem::create;
}
