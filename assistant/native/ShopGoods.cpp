#include "assistant/native/ShopGoods.h"

#include "assistant/MatchName.h"
#include "core/item/KBuySell.h"
#include "core/player/OwnItems.h"
#include "core/send/ShopBuy.h"

#include <algorithm>

static const BuySellInfo& Shops() { return ClientPlayer().m_BuyInfo; }
static bool HasTab() { return static_cast<size_t>(Shops().selectedTab) < BuySellInfo::kTabs; }

bool IsShopOpen() { return Shops().tabCount > 0; }

int OpenShopId() {
    const int tab = Shops().selectedTab;
    return HasTab() && tab < Shops().tabCount && Shops().shops[tab] >= 0 ? Shops().shops[tab] : Shops().currentShop;
}

bool IsOpenShopDynamic() { return HasTab() && Shops().flags[Shops().selectedTab] != 0; }

std::vector<OfferedGoods> OpenShopGoods(AutoItemKind kind) {
    constexpr int kMostColumns = 250;
    const int shop = OpenShopId();
    if (shop < 0) return {};
    const bool isDynamic = IsOpenShopDynamic();
    const int columns = std::min(isDynamic ? BuySell.GetDynamicCount() : BuySell.GetShopColumns(), kMostColumns);

    std::vector<OfferedGoods> offers;
    for (int column = 0; column < columns; column++) {
        const int row = isDynamic ? -1 : BuySell.GetItemIndex(shop, column);
        const KItem* const item = isDynamic ? BuySell.GetItemDataByidx(column) : BuySell.GetItemidx(row);
        if (item && (kind == AutoItemKind::None || IsAutoItemOfKind(*item, kind)))
            offers.push_back({column, row + 1, item});
    }
    return offers;
}

std::optional<OfferedGoods> FindGoodsByName(std::string_view name, AutoItemKind kind) {
    const std::string folded = NormalizeMatchName(name);
    if (folded.empty()) return {};
    std::vector<OfferedGoods> offers = OpenShopGoods(kind);
    std::erase_if(offers, [&](const OfferedGoods& goods) { return NormalizeMatchName(goods.item->m_Name) != folded; });
    return offers.size() == 1 ? std::optional(offers.front()) : std::nullopt;
}

static bool Buy(const OfferedGoods& goods, int count) {
    if (count < 1) return false;
    const KItemList& items = ClientPlayer().m_ItemList;
    const int width = std::max(goods.item->m_Width, 1), height = std::max(goods.item->m_Height, 1);
    const auto cell = items.SearchPosition(width, height);
    if (!cell || cell->place != pos_equiproom) return false;

    const int price = goods.item->m_Price, money = items.GetEquipmentMoney();
    const int amount = std::min({count, kMostPiecesAtOnce, price >= 1 ? money / price : count});
    return amount >= 1 && SendClientCmdBuyAtChecked(OpenShopId(), goods.column, amount,
                                                    {pos_equiproom, uint8_t(cell->x), uint8_t(cell->y), width, height});
}

bool BuyNamedItemFromCurrentShop(std::string_view name, int count) {
    const auto goods = FindGoodsByName(name);
    return goods && Buy(*goods, count);
}

bool BuyMissingAutoItemFromCurrentShop(AutoItemKind kind, int wanted) {
    const auto offers = OpenShopGoods(kind);
    return wanted > 0 && !offers.empty() && Buy(offers.front(), wanted - CountInventoryAutoItem(kind));
}

bool BuyMissingNamedAutoItemFromCurrentShop(AutoItemKind kind, std::string_view name, int wanted) {
    const auto goods = FindGoodsByName(name);
    return wanted > 0 && goods && IsAutoItemOfKind(*goods->item, kind) &&
           Buy(*goods, wanted - CountInventoryAutoItemByName(name));
}

template <class Test>
static int CountAtHand(Test counts) {
    int64_t pieces = 0;
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items())
        if (IsAtHand(slot.pos.place) && counts(Item[slot.item])) pieces += std::max(Item[slot.item].m_StackCount, 1);
    return int(std::min<int64_t>(pieces, INT32_MAX));
}

int CountInventoryAutoItem(AutoItemKind kind) {
    return CountAtHand([kind](const KItem& item) { return IsAutoItemOfKind(item, kind); });
}

int CountInventoryAutoItemByName(std::string_view name) {
    const std::string folded = NormalizeMatchName(name);
    if (folded.empty()) return 0;
    return CountAtHand([&](const KItem& item) { return NormalizeMatchName(item.m_Name) == folded; });
}
