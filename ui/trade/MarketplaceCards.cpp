/*
 * Shows the rows of ZqStallMarketplace::Market() as cards, three to a line, and creates nodes just
 * for the lines in view. rebuild() sizes the scrolled area for all rows; from then on scrolling
 * makes ShowCardsInView drop and add cards by row index. Cards keep the texts they were made with,
 * so rebuild() has to run after the rows change. Taps are reported by listing key, and m_armed and
 * m_buyEnabled hold the button state that cards take on when they scroll into view.
 */
#include "ui/trade/MarketplaceCards.h"

#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "base/text/PlayerName.h"
#include "core/item/KItem.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "core/market/ZqStallMarketplace.h"
#include "engine/node/Sprite.h"
#include "ui/common/Fitting.h"
#include "ui/item/ItemLook.h"
#include "ui/role/MapTargets.h"
#include "ui/trade/MarketplaceLook.h"

#include <algorithm>

using namespace engine;
using namespace MarketplaceLook;
using Row = KMarketplaceWire::Row;

namespace {

constexpr size_t kColumns = 3;
constexpr Size kCard{284, 177.5};
// Columns start at 2, 302 and 602, which leaves 16 between cards of 284. A line takes 177.5 + 14 =
// 191.5.
constexpr float kLeft = 2, kColumnStep = 300, kPadding = 8, kLineGap = 14, kLineStep = kCard.height + kLineGap;
constexpr Color kGold{255, 218, 95}, kGrey{208, 210, 202}, kBuyText{255, 238, 189};

constexpr Rect kIcon{{13.3125, 93.1875}, {51.03125, 47.1484375}},
    kBuy{{180.2734375, 11.09375}, {92.91015625, 30.5078125}};
constexpr float kIconMargins = 6;
constexpr Rect kWhereabouts{{17.1953125, 3.328125}, {158.91796875, 39.9375}};

// A type that is none of the three leaves the caption without a currency name.
std::string CurrencyLine(const Row& row) {
    using namespace ZqMarketplaceCurrency;
    const uint16_t type = row.data.item.priceType;
    return Tcvn3(std::string("Loại tiền: ") + (type == kMoney    ? "lượng"
                                               : type == kCoins  ? "đồng"
                                               : type == kIngots ? "knb"
                                                                 : ""));
}

std::string Whereabouts(const Row& row) {
    const std::string map = ZqStallMarketplace::MarketplaceMapName(static_cast<int>(row.mapId));
    return FormatText("Lv.%u | %s\n%s\n%s", row.sellerLevel + 0, row.offline ? "Offline" : "Online",
                      fitText(map, 11, {kWhereabouts.size.width, 12}),
                      ZqMarketplaceLocation::Coordinates(row.x, row.y));
}

void AddTexts(Node& card, const Row& row) {
    const std::string price = ZqMarketplaceCurrency::Amount(row.data.item.price, row.data.item.priceType);
    // clang-format off
    const struct {
        std::string_view name;
        std::string text;
        Rect box;
        int size;
        Color color;
        Align align = Align::Left;
    } texts[] = {
        {"card-name",     row.data.itemName,                 {{17.75, 146.9921875},       {248.5, 21.078125}},         13, kGold, Align::Center},
        {"card-currency", CurrencyLine(row),                 {{79.875, 122.03125},        {185.265625, 15.25390625}},  12, kGrey},
        {"",              Tcvn3("Giá bán:"),                 {{79.875, 98.1796875},       {53.25, 17.1953125}},        12, kGrey},
        {"card-price",    price,                             {{135.8984375, 98.1796875},  {130.3515625, 17.1953125}},  13, kGold},
        {"",              Tcvn3("Người bán:"),               {{17.1953125, 70.4453125},   {64.34375, 17.47265625}},    12, kGrey},
        {"card-seller",   PlayerNameInText(row.sellerName),   {{84.58984375, 70.4453125},  {181.66015625, 17.47265625}}, 12, {140, 228, 160}},
        {"",              Tcvn3("Tên shop:"),                {{17.1953125, 49.08984375},  {64.34375, 17.1953125}},     12, kGrey},
        {"card-shop",     row.shopName,                      {{84.58984375, 49.08984375}, {181.66015625, 17.1953125}}, 12, {235, 225, 205}},
        {"card-place",    Whereabouts(row),                  kWhereabouts,                                             11, {175, 182, 173}},
    };
    // clang-format on
    for (const auto& each : texts)
        addLabel(card, each.text, each.box, each.color, each.size, each.align)->setName(each.name);
}

Sprite* PictureOf(const KStallPriceWire::ViewRow& row) {
    const PreviewItem preview = ZqStallMarketplace::BuildPreviewItem(row);
    if (!preview) return nullptr;
    const KItem& item = Item[preview.Index()];
    // An item with durability and no image path gets no picture. With a durability of 0,
    // ItemLook::Picture is asked even if the path is empty.
    return item.m_Durability == 0 || !item.m_ImagePath.empty() ? Sprite::create(ItemLook::Picture(item)) : nullptr;
}

}  // namespace

std::string ZqMarketplaceLocation::Coordinates(int x, int y) {
    // Integer division drops the remainder, so nearby positions can show the same coordinates.
    return FormatText("%d/%d", x / kDisplayUnit.x, y / kDisplayUnit.y);
}

MarketplaceCards* MarketplaceCards::create(Size size) { return make<MarketplaceCards>(size); }

bool MarketplaceCards::init(Size size) {
    if (!ScrollView::init(size, Direction::Vertical)) return false;
    setBounce(false);
    hideBar();
    onScroll([this](ScrollView&, Event) { ShowCardsInView(); });
    return true;
}

void MarketplaceCards::rebuild() {
    m_armed.reset();
    // The entries point to the nodes removed below. Left in place, they would also make
    // ShowCardsInView take the old indices for cards that exist.
    m_cards.clear();
    inner()->removeChildren();

    // Rounds up: 7 rows give (7 + 2) / 3 = 3 lines, and no rows give 0.
    const size_t lines = (ZqStallMarketplace::Market().rows.size() + kColumns - 1) / kColumns;
    // Three lines need 3 * 191.5 - 14 + 16 = 576.5. The view's own height is the least, so a short
    // list still starts at the top. Cards are placed from this height, so it must be set before
    // they are made.
    setInnerSize({contentSize().width, std::max(lines * kLineStep - kLineGap + 2 * kPadding, contentSize().height)});
    // Has to come before ShowCardsInView, which works out the visible lines from the scroll
    // position.
    jumpToTop();
    ShowCardsInView();
    if (lines > 0) return;
    const Rect middle{{50, innerSize().height / 2}, {788, 44}};
    addLabel(*inner(), ZqStallMarketplace::MarketStatus(), middle, {228, 219, 190}, 14, Align::Center)
        ->setName("market-empty");
}

void MarketplaceCards::ShowCardsInView() {
    const std::vector<Row>& rows = ZqStallMarketplace::Market().rows;
    // How far the top of the view lies below the top of the content: 0 when the inner node's y is
    // the view's height less the inner height, and growing as y rises.
    const float scrolled = innerSize().height - contentSize().height + inner()->position().y;
    // The clamp keeps a depth above the first line from becoming negative before the cast to an
    // unsigned type.
    const auto lineAt = [](float depth) { return static_cast<size_t>(std::max(depth - kPadding, 0.f) / kLineStep); };
    const size_t first = lineAt(scrolled) * kColumns;
    // The line that the lower edge touches is included. With 200 scrolled and a view of 400, the
    // lines run from 192 / 191.5 = 1 to 592 / 191.5 = 3, so the cards are 3 to 11, or fewer if the
    // rows end sooner.
    const size_t end = std::min((lineAt(scrolled + contentSize().height) + 1) * kColumns, rows.size());

    std::erase_if(m_cards, [&](const auto& entry) {
        const bool leaves = entry.first < first || entry.first >= end;
        if (leaves) entry.second.node->remove();
        return leaves;
    });
    for (size_t index = first; index < end; index++)
        if (!m_cards.contains(index)) m_cards.emplace(index, addItemCard(rows[index], index));
}

MarketplaceCards::Card MarketplaceCards::addItemCard(const Row& row, size_t index) {
    Card card{Node::create(), {row.listingId, row.data.item.itemId}};
    card.node->setContentSize(kCard);
    card.node->setPosition(kLeft + index % kColumns * kColumnStep,
                           innerSize().height - kPadding - kCard.height - index / kColumns * kLineStep);
    add(card.node, 0, "card-" + std::to_string(index));

    Sprite* const background = Sprite::create("ui/marketplace/item.png");
    // Such a card stays an empty node with a null `buy`, which is why the methods below test that
    // pointer.
    if (!background) return card;
    background->setAnchor({0, 0});
    background->setContentSize(kCard);
    card.node->add(background);
    AddTexts(*card.node, row);
    AddIcon(card, row.data.item);
    // The key is captured by value, because `card` is a local that is gone when the button is
    // pressed.
    card.buy = &AddPictureButton(*card.node, {"card-buy", kBuy.center(), kBuy.size}, {},
                                 [this, key = card.key] { onBuy(key); });
    card.buy->setEnabled(m_buyEnabled);
    setBuyButtonState(card);
    return card;
}

void MarketplaceCards::AddIcon(const Card& card, const KStallPriceWire::ViewRow& row) {
    Button* const icon = &AddPictureButton(*card.node, {"card-icon", kIcon.center(), kIcon.size}, {}, {});
    icon->onClick([this, key = card.key](Widget& tapped) { onIcon(key, tapped.worldBounds()); });
    Sprite* const picture = PictureOf(row);
    // The button stays and can still be tapped when there is no picture.
    if (!picture) return;
    const auto [width, height] = kIcon.size;
    FitInBox(*picture, {width - kIconMargins, height - kIconMargins});
    picture->setPosition(width / 2, height / 2);
    icon->add(picture, 2, "picture");
}

// --- The buy buttons -------------------------------------------------------------------------------------------------

void MarketplaceCards::setBuyButtonState(const Card& card) const {
    if (!card.buy) return;
    const bool confirms = IsArmed(card.key);
    card.buy->setPictures(Pictures(confirms ? "confirm" : "buy"));
    setButtonText(*card.buy, Tcvn3(confirms ? "Xác nhận" : "Mua"), kBuyText);
}

void MarketplaceCards::Arm(std::optional<ListingKey> key) {
    // m_armed has to change before the loop, as setBuyButtonState reads it through IsArmed. Just
    // the cards of the old and the new key are redrawn; an empty `key` matches no card and so
    // disarms.
    const auto before = std::exchange(m_armed, key);
    for (const auto& [index, card] : m_cards)
        if (card.key == key || card.key == before) setBuyButtonState(card);
}

void MarketplaceCards::SetBuyEnabled(bool enabled) {
    // Cards out of view need no call here, since addItemCard applies m_buyEnabled when it makes
    // them.
    if (std::exchange(m_buyEnabled, enabled) == enabled) return;
    for (const auto& [index, card] : m_cards)
        if (card.buy) card.buy->setEnabled(enabled);
}
