/*
 * Fills a scrolling view with one card per offer, three to a row. Show throws away the old cards,
 * sizes the inner area and calls AddCard for each id. AddCard looks the offer up, turns it into
 * display terms through ShownTerms and hangs labels, picture and buy button on a card sprite. Taps
 * leave through the two callbacks stored by init and carry the goods id, so init has to run before
 * a card can be tapped.
 */
#include "ui/trade/TreasureCards.h"

#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/item/KItem.h"
#include "core/item/ShopOffer.h"
#include "engine/node/Sprite.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "ui/common/Fitting.h"
#include "ui/item/ItemLook.h"
#include "ui/trade/FittedText.h"
#include "ui/trade/PictureButtons.h"
#include "ui/trade/TreasurePieces.h"

using namespace engine;

// A row fills the width exactly: 8 + 3 * 280 + 2 * 16 + 8 = 888. A change to one of these numbers
// needs a matching change in the others.
static constexpr Size kView{888, 400}, kCard{280, 175};
static constexpr int kInRow = 3;
static constexpr float kEdge = 8, kColumnGap = 16, kRowGap = 14;

// On a card.
static constexpr Rect kName{{12.03125f, 144.375f}, {255.9375f, 19.140625f}};
static constexpr Rect kSaleCaption{{77.9296875f, 117.578125f}, {187.3046875f, 16.40625f}};
static constexpr Rect kPrice{{77.9296875f, 88.8671875f}, {187.3046875f, 25.9765625f}};
static constexpr Rect kListPrice{{15.859375f, 61.25f}, {249.375f, 13.9453125f}};
static constexpr Rect kCurrency{{15.859375f, 39.375f}, {249.375f, 13.9453125f}};
static constexpr Vec2 kPictureMiddle{39.921875f, 109.375f}, kBuyMiddle{222.03125f, 22.421875f};
static constexpr Size kPicture{51.40625f, 49.21875f}, kBuy{94.0625f, 22.96875f};
static constexpr Color kPale{220, 220, 210};

// The offer must have goods: the pointer is dereferenced without a test, which AddCard makes
// beforehand. Goods that show no count get a batch of 1, so no number is drawn on their picture.
KuiZarvPurchaseVN::ItemInfo ShownTerms(const ShopOffer& offer) {
    const KItem& goods = *offer.goods;
    return {.name = ZqLegacyBitmapText::TextBytesForBitmap(translate(goods.m_Name), LegacyBitmapLabel::Encoding::Auto),
            .currency = offer.CurrencyName(),
            .unitPrice = offer.unitPrice,
            .batchSize = ItemLook::ShowsCount(goods) ? goods.m_StackCount : 1,
            .icon = ItemLook::PictureOrStandIn(goods)};
}

bool TreasureCards::init(OnPicture onPicture, OnBuy onBuy) {
    if (!ScrollView::init(kView, Direction::Vertical)) return false;
    m_onPicture = std::move(onPicture);
    m_onBuy = std::move(onBuy);
    setBounce(false);
    hideBar();
    return true;
}

void TreasureCards::Show(std::span<const int> goodsIds, std::string_view whenEmpty) {
    removeChildren();
    // Rounds up, so 7 goods take (7 + 2) / 3 = 3 rows.
    const int count = static_cast<int>(goodsIds.size()), rows = (count + kInRow - 1) / kInRow;
    // Must precede AddCard, which measures down from the inner height. Three rows need 3 * 189 -
    // 14 + 16 = 569: the gap below the last row is dropped and both edges are added.
    setInnerSize({kView.width, rows * (kCard.height + kRowGap) - kRowGap + 2 * kEdge});
    for (int position = 0; position < count; position++) AddCard(goodsIds[position], position);
    if (count == 0)
        AddFittedLabel(*this, whenEmpty, {{40, kView.height / 2}, {808, 30}}, 16, {255, 220, 120}, Align::Center);
    jumpToTop();
}

// An id without an offer, or a missing card sprite, leaves its place empty; the cards after it do
// not move up.
void TreasureCards::AddCard(int goodsId, int position) {
    const ShopOffer offer = ShopOffer::Find(goodsId);
    Sprite* const card = offer.goods ? Sprite::create("ui/zarv/item.png") : nullptr;
    if (!card) return;
    card->setContentSize(kCard);
    card->setAnchor({0, 1});
    // The anchor is the upper left corner. The integer division and remainder come first: position
    // 4 is column 1 of row 1, at x = 8 + 296 = 304 and 8 + 189 below the top.
    card->setPosition(kEdge + position % kInRow * (kCard.width + kColumnGap),
                      innerSize().height - kEdge - position / kInRow * (kCard.height + kRowGap));
    card->setName("card");
    add(card, 0, position + 1);

    const KuiZarvPurchaseVN::ItemInfo terms = ShownTerms(offer);
    const std::string price = terms.PriceText();
    const auto fontOf = [](std::string_view key, int size) { return DynamicShopIniValue("Fonts", key, size); };
    AddFittedLabel(*card, terms.name, kName, fontOf("ItemName", 14), {255, 235, 175}, Align::Center)->setName("name");
    AddFittedLabel(*card, Tcvn3("Giá bán"), kSaleCaption, 12, kPale, Align::Left);
    AddFittedLabel(*card, price, kPrice, fontOf("Price", 12), {255, 220, 60}, Align::Left)->setName("price");
    AddFittedLabel(*card, Tcvn3("Giá gốc: ") + price, kListPrice, 12, {205, 205, 195}, Align::Left);
    AddFittedLabel(*card, Tcvn3("Loại tiền: ") + terms.currency, kCurrency, 12, kPale, Align::Left);
    AddPicture(*card, goodsId, terms);
    Button& buy = AddPictureButton(*card, "ui/zarv/buy", kBuyMiddle, kBuy, [this, goodsId] { m_onBuy(goodsId); });
    AddButtonText(buy, "Mua", {255, 225, 130});
}

void TreasureCards::AddPicture(Node& card, int goodsId, const KuiZarvPurchaseVN::ItemInfo& terms) {
    constexpr float kMargin = 4;
    Button& button = AddPictureButton(card, {"picture", kPictureMiddle, kPicture}, {}, {});
    // Set separately because this handler must pass on the tapped widget, which the argumentless
    // action of the buy button does not receive.
    button.onClick([this, goodsId](Widget& picture) { m_onPicture(goodsId, picture); });

    if (Sprite* const icon = Sprite::create(terms.icon.get())) {
        // The margin is for both sides together, which leaves 2 around the icon.
        FitInBox(*icon, {kPicture.width - kMargin, kPicture.height - kMargin});
        icon->setPosition(kPicture.width / 2, kPicture.height / 2);
        button.add(icon);
    }
    if (terms.batchSize > 1)
        AddFittedLabel(button, std::to_string(terms.batchSize), {{}, {kPicture.width - 2, 16}},
                       DynamicShopIniValue("Fonts", "Stack", 14), {255, 255, 0}, Align::Right);
}
