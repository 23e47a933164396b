/*
 * Resolves a row id of the player's open shop to goods, currency and unit price, and spells
 * currency names. `Find` settles the tab first, then the shop and the goods, and last the terms,
 * because each step uses the ones before it.
 */
#include "core/item/ShopOffer.h"

#include "base/ClientState.h"
#include "base/text/CXmlStream.h"
#include "base/text/ServerTextNormalize.h"
#include "core/item/KBuySell.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace {
// An entry has either a key to look up or a fixed text, and `Spell` prefers the text.
struct CurrencyName {
    int number;
    const char* key;  ///< of the interface's dictionary
    const char* text = nullptr;
};
}  // namespace

static constexpr CurrencyName kBySelector[] = {
    {1, "CLIENT_UI_Unit_3"},    {2, "CLIENT_UI_Unit_9"},        {3, "CLIENT_UI_Unit_4"},
    {4, nullptr, "Tống Kim"},   {5, nullptr, "Kim nguyên bảo"}, {9, nullptr, "Kim nguyên bảo"},
    {10, nullptr, "Cống hiến"}, {11, "CLIENT_UI_Unit_12"},      {12, "CLIENT_UI_Unit_11"},
    {13, nullptr, "Tôn kính"},  {15, nullptr, "Tinh lực"},
};
static constexpr CurrencyName kByKind[] = {
    {0, "CLIENT_UI_Unit_3"},  {1, "CLIENT_UI_Unit_4"},  {2, "CLIENT_UI_Unit_9"},  {3, "CLIENT_UI_Unit_10"},
    {4, nullptr, "Tống Kim"}, {5, "CLIENT_UI_Unit_12"}, {6, nullptr, "Tôn kính"}, {7, "CLIENT_UI_Unit_11"},
};

static std::string Spell(const CurrencyName& name) {
    using namespace ServerTextNormalize;
    if (name.text) return ToTcvn3Bytes(name.text, ZqSourceEncoding::Utf8);
    return ToTcvn3Bytes(CXmlStream::GetStringByKeyFromFile(language_mobile, name.key), ZqSourceEncoding::Auto);
}

// The selector table goes first: selector 0 is not in it, so with kind 1 the name comes from
// `kByKind`.
std::string ZarvMoneyDescType(int currencySelector, int currencyKind) {
    const auto* name = std::ranges::find(kBySelector, currencySelector, &CurrencyName::number);
    if (name != std::end(kBySelector)) return Spell(*name);
    name = std::ranges::find(kByKind, currencyKind, &CurrencyName::number);
    return name != std::end(kByKind) ? Spell(*name) : "None";
}

std::string ShopOffer::CurrencyName() const { return ZarvMoneyDescType(currencySelector, currencyKind); }

// Needs goods, selector and kind to be set already. If the goods table lists nothing, a kind of 2
// with a base price of 40 gives 40, while kind 0 gives `m_Price`.
static int UnitPrice(const ShopOffer& offer) {
    const int listed =
        offer.fromServer ? 0 : BuySell.GetLinuxGoodsPriceByCurrency(offer.goodsIndex, offer.currencySelector);
    if (listed > 0) return listed;
    return offer.currencyKind != 0 && offer.goods->m_BasePrice > 0 ? offer.goods->m_BasePrice : offer.goods->m_Price;
}

ShopOffer ShopOffer::Find(int id) {
    const BuySellInfo& open = ClientPlayer().m_BuyInfo;
    // The cast makes a negative tab a huge number, so one comparison sends both bad ends to tab 0.
    const size_t tab = static_cast<size_t>(open.selectedTab) < BuySellInfo::kTabs ? open.selectedTab : 0;
    ShopOffer offer{.fromServer = open.flags[tab] != 0, .inTab = open.tabCount > 0};
    // A tab with a negative shop number falls back to the current shop.
    offer.shop = offer.inTab && open.shops[tab] >= 0 ? open.shops[tab] : open.currentShop;
    offer.goodsIndex = offer.fromServer ? id : BuySell.GetItemIndex(offer.shop, id);
    offer.goods = offer.fromServer ? BuySell.GetItemDataByidx(id) : BuySell.GetItemidx(offer.goodsIndex);
    // Here the shop and index are already filled in, but price, selector and kind are still 0.
    if (!offer.goods) return offer;

    offer.currencySelector = offer.inTab ? open.currencySelectors[tab] : 0;
    offer.currencyKind = offer.inTab ? open.currencyKinds[tab] : offer.goods->m_StallCurrency;
    offer.unitPrice = UnitPrice(offer);
    return offer;
}
