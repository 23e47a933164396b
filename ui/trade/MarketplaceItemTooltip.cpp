/*
 * Shows a listing's item through the common item tooltip, by handing the base class an object that
 * lies in no container. The base gets only an index into Item, so the tooltip keeps the item
 * itself from init until it leaves the scene.
 */
#include "ui/trade/MarketplaceItemTooltip.h"

#include "core/item/KItem.h"

using namespace engine;

static constexpr Color kPanel{8, 10, 10};

MarketplaceItemTooltip* MarketplaceItemTooltip::create(PreviewItem item, Rect icon) {
    return make<MarketplaceItemTooltip>(std::move(item), icon);
}

bool MarketplaceItemTooltip::init(PreviewItem item, Rect icon) {
    if (!item) return false;
    // Has to come before the lines below, which read the index and the size through m_item.
    m_item = std::move(item);
    KUiItemdObject object;
    object.obj = {UiObjKind::StallGoods, m_item.Index()};
    object.width = Item[m_item.Index()].m_Width;
    object.height = Item[m_item.Index()].m_Height;
    object.container = ItemContainerKind::None;
    object.rect = icon;
    if (!KuiItemdescVN::init(object, {}, ItemTooltipMode::Bag, ItemTooltipOptions::kNoOpener)) return false;
    panel().setColor(kPanel);
    panel().setOpacity(255);
    return true;
}

bool MarketplaceItemTooltip::touchBegan(const Touch& touch) {
    if (panel().hit(touch.point))
        BeginDrag(touch);
    else
        Close();
    // Taken in both cases: a touch beside the panel closes the tooltip and goes no further.
    return true;
}

void MarketplaceItemTooltip::onExit() {
    m_item = {};
    KuiItemdescVN::onExit();
}
