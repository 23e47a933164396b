#pragma once

#include "engine/widget/ScrollView.h"
#include "ui/trade/KuiZarvPurchaseVN.h"

#include <functional>
#include <span>

struct ShopOffer;

/// One page of the treasure shop: a card for each of its goods, three in a row, in a view that scrolls.
class TreasureCards : public engine::ScrollView {
public:
    static constexpr size_t kOnPage = 12;

    using OnPicture = std::function<void(int goodsId, const engine::Node& picture)>;
    using OnBuy = std::function<void(int goodsId)>;
    bool init(OnPicture, OnBuy);

    /// Rows of the open shop; without any, the text (TCVN3).
    void Show(std::span<const int> goodsIds, std::string_view whenEmpty);

private:
    void AddCard(int goodsId, int position);
    void AddPicture(engine::Node& card, int goodsId, const KuiZarvPurchaseVN::ItemInfo&);

    OnPicture m_onPicture;
    OnBuy m_onBuy;
};

/// What card and purchase dialog say of an offer that has goods.
KuiZarvPurchaseVN::ItemInfo ShownTerms(const ShopOffer&);
