// Buying from the shops of NPCs, selling to them, and repairs.

#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "core/item/KItem.h"
#include "core/item/ShopOffer.h"
#include "core/player/KPlayer.h"
#include "core/send/Senders.h"
#include "core/send/ShopBuy.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Refusal.h"

#include <algorithm>

namespace OperationKind {
namespace {

enum class PriceKind : uint8_t { Money = 0, Coins = 1, Fortune = 2, Repute = 3, ShopPoints = 4, ExtensionPoints = 7 };

}  // namespace

static bool Suffices(int64_t balance, int64_t total, std::string_view shortageKey, std::string_view fallback = {}) {
    if (balance >= total) return true;
    const std::string& text = strCoreInfo[shortageKey];
    ShowWarningBox(text.empty() ? std::string(fallback) : translate(text));
    return false;
}

static bool CanPay(const ShopOffer& offer, int count) {
    const KPlayer& player = ClientPlayer();
    const int64_t total = int64_t{offer.unitPrice} * count;
    switch (PriceKind{offer.goods->m_StallCurrency}) {
        case PriceKind::Money: return player.m_ItemList.GetEquipmentMoney() >= total;
        case PriceKind::Coins:
            return offer.fromServer ||
                   Suffices(player.m_ItemList.GetEquipmentXu(), total, "MSG_SHOP_NO_COIN", "Tien xu khong du");
        case PriceKind::ShopPoints:
            return Suffices(player.m_Task.GetSaveVal(TaskId::ShopPoints), total, "MSG_SHOP_NO_POINT_TK");
        case PriceKind::Fortune: return Suffices(player.m_FuYuan.GetFuYuanValue(), total, "MSG_SHOP_NO_MONEY");
        case PriceKind::Repute: return Suffices(player.m_Repute.GetReputeValue(), total, "MSG_SHOP_NO_MONEY");
        case PriceKind::ExtensionPoints: return Suffices(player.GetExtPoint(), total, "MSG_SHOP_NO_MONEY");
    }
    return true;
}

bool Perform(ShopBuy request) {
    const ShopOffer offer = ShopOffer::Find(request.goods);
    if (!offer.goods) {
        ShowNoticeBox("Vat pham khong ton tai");
        return true;
    }
    const int width = offer.goods->m_Width, height = offer.goods->m_Height;
    const auto room = ClientPlayer().m_ItemList.SearchPosition(width, height);
    if (!room) {
        ShowWarningBox(translate(strCoreInfo["MSG_SHOP_NO_ROOM"]));
        return false;
    }

    const int count = std::clamp(request.count, 1, ShopOffer::kMostPieces);
    if (offer.unitPrice < 1 || (!offer.inTab && !CanPay(offer, count))) return true;
    SendClientCmdBuyAt(
        offer.shop, request.goods, count,
        {.x = static_cast<uint8_t>(room->x), .y = static_cast<uint8_t>(room->y), .width = width, .height = height});
    return true;
}

bool Perform(ShopSell request) {
    if (!IsItemIndex(request.item)) return false;
    const KItem& item = Item[request.item];
    if (item.m_Genre == ItemGenre::Quest ? item.m_Tradable != 1 : item.m_Bound > 0) {
        ShowNoticeBox(Texts::kCannotBeSold);
        return false;
    }
    SendClientCmdSell(item.m_ID, 1);
    return true;
}

bool Perform(RepairItem request) {
    if (!IsItemIndex(request.item)) return false;
    const KItem& item = Item[request.item];
    if (!item.IsEquipment() || item.m_Durability == KItem::kIndestructible ||
        item.m_Durability == item.GetMaxDurability()) {
        ShowNoticeBox(Texts::kNeedsNoRepair);
        return false;
    }
    if (ClientPlayer().m_ItemList.GetEquipmentMoney() < item.GetRepairPrice()) {
        ShowNoticeBox(Texts::kNoMoneyForRepair);
        return false;
    }
    SendClientCmdRepair(item.m_ID);
    return true;
}

bool Perform(OpenMarketPage request) {
    SendClientOpenMarket(request.shop, request.category);
    return true;
}

}  // namespace OperationKind
