// The own stall, and buying from that of another player.

#include "base/text/CoreStrings.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/ports/MarketPort.h"
#include "core/protocol/Characters.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Refusal.h"

namespace OperationKind {

bool Perform(StallSetPrice request) {
    // False is returned here for an item that does not exist; a bound or soul-locked one gets a
    // notice and returns true.
    if (!IsItemIndex(request.item)) return false;
    KItem& item = Item[request.item];
    if (item.m_Bound > 0 || item.m_SoulLockId > 0) {
        ShowNotice("Dinh gia vat pham that bai!");
        return true;
    }
    // With price types the market port takes the price, and the item's own stall fields stay
    // untouched here.
    if (g_pMarket->UsesPriceTypes())
        return g_pMarket->SetPrice(item.m_ID, request.price, static_cast<int>(request.currency));
    item.m_StallPrice = request.price;
    item.m_StallCurrency = static_cast<uint8_t>(request.currency);
    SendClientCmdSetPrice(item.m_ID, request.price, request.currency);
    return true;
}

bool Perform(const StallStart& request) {
    KNpc* const own = OwnNpc();
    if (!own) return false;
    // Checked before opening and closing part ways, so on a horse or in a fight neither goes
    // through. The horse decides the notice when both hold.
    if (own->m_bRideHorse || own->m_cFightMode) {
        ShowNotice(own->m_bRideHorse ? Texts::kNoStallOnHorse : Texts::kNoStallInFight);
        return false;
    }
    // Closing tells the server first, then clears the stall and the menu state here. It returns
    // false although it was carried out, so false alone does not mean a refusal.
    if (!request.open) {
        SendClientCmdStartTrade(false);
        CloseStall(*own);
        own->SetMenuState(MenuState::Normal);
        return false;
    }
    if (g_pMarket->UsesPriceTypes()) {
        g_pMarket->SetStallName(request.name);
        return g_pMarket->StartStall();
    }
    // A stall that is already open is not announced again, and the answer is still true.
    if (!own->m_cStallOpen) SendClientCmdStartTrade(true, request.name);
    return true;
}

bool Perform(ClosePlayerStall request) {
    if (request.secondList) return true;
    g_cSellItem.DeleteAll();
    g_pMarket->CloseNearby();
    return true;
}

// As the stall named it, or else as the seller's client would have.
static int CodedPrice(int index, StallPriceCurrency currency) {
    const int named = g_cSellItem.GetRawPriceByClientIdx(index), plain = Item[index].m_StallPrice;
    // A named price of zero or less counts as none. If Encode gives no value for the plain price,
    // that price goes out as it is.
    return named > 0 ? named : ZqStallPriceMarker::Encode(plain, currency).value_or(plain);
}

bool Perform(const StallBuy& request) {
    if (request.goods.obj.kind != UiObjKind::StallGoods) return true;
    const int index = request.goods.obj.id;
    if (!IsItemIndex(index)) return false;
    const KItem& item = Item[index];
    const KItemList& list = ClientPlayer().m_ItemList;
    // Room for the item's full width and height is checked before the ways of buying part, so it
    // holds for both.
    if (!list.SearchPosition(item.m_Width, item.m_Height)) {
        ShowSystemMessage(strCoreInfo["MSG_SHOP_NO_ROOM"]);
        return false;
    }
    const uint32_t seller = g_cSellItem.GetSellId();
    // The market port takes over here, so the checks of coins and money below are not made for
    // price types.
    if (g_pMarket->UsesPriceTypes()) return g_pMarket->BuyNearby(seller, item.m_ID);

    const auto currency = static_cast<StallPriceCurrency>(g_cSellItem.GetPriceTypeByClientIdx(index));
    // Holding exactly the price is enough: 500 coins buy goods at 500, while 499 are refused.
    // Money below is compared in the same way.
    if (currency == StallPriceCurrency::Coins && list.GetEquipmentXu() < item.m_StallPrice) {
        ShowSystemMessage(Tcvn3(Texts::kNotEnoughCoins));
        return true;
    }
    if (currency == StallPriceCurrency::Money && list.GetEquipmentMoney() < item.m_StallPrice) {
        ShowSystemMessage(strCoreInfo["MSG_SHOP_NO_MONEY"]);
        return false;
    }
    // Without a seller there is nobody to send the purchase to, so nothing is sent.
    if (seller == 0) return true;

    SendClientCmdStallBuy({.sellerId = seller,
                           .itemId = item.m_ID,
                           .x = request.goods.x,
                           .y = request.goods.y,
                           .codedPrice = CodedPrice(index, currency),
                           .durability = item.m_Durability});
    // The count still includes the goods just asked for. At 2 or more others remain and the
    // seller's list is updated; at 1 these were the last, and the trade ends.
    g_cSellItem.GetCount() > 1 ? g_cSellItem.UpdateItem(seller) : g_cSellItem.CancelTrade();
    return true;
}

}  // namespace OperationKind
