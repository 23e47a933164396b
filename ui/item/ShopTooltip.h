#pragma once

#include "ui/item/KuiItemdesc.h"

#include <optional>
#include <string>

struct ShopOffer;

/// Equal for as long as the goods, their price and its currency have not changed; empty without goods.
std::string GoodsKey(const ShopOffer&);

/// The tooltip of a row of the open shop: what the goods are and cost, and a button that asks how many to buy. The treasure shop
/// has its own dialog for that, and beside it there is no button.
class ShopTooltip : public KuiItemdesc {
public:
    /// `cell` is on the screen; right of it the tooltip keeps `width` clear. It becomes the window's child under
    /// `kItemTooltipTag`, in place of an older one.
    static void Open(engine::Node& window, int goodsId, engine::Rect cell, int width, int z);
    bool init(const KUiItemdObject& goods);

private:
    void addshopdesc();
    void AddLines(const TooltipLines&, float left);
    void Place();
    void AddBuyButton();
    void BuyCallBackFunc();
    void closesavemonybiaoPadCallback(const std::optional<std::string>& typed);

    std::string m_shownKey;
    bool m_answered = false;
};
