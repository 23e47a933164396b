#pragma once

#include "ui/trade/MarketplaceCards.h"
#include "ui/trade/MarketplaceFilter.h"
#include "ui/trade/ModalWindow.h"

class LegacyBitmapLabel;

/// The marketplace: the goods of all players' stalls, a page at a time, by seller and kind of equipment. It keeps no rows of
/// its own, but shows those of `ZqStallMarketplace` anew whenever they change.
class KuiMarketplaceVN : public ModalWindow {
public:
    static KuiMarketplaceVN* create(OnClose);
    bool init(OnClose);

    void update(engine::Seconds) override;
    void onExit() override;

private:
    void AddControls();
    void rebuild();
    void ShowFilter();
    bool IsReady() const;

    void showTooltip(ListingKey, engine::Rect icon);
    void closeTooltip();
    void buyItem(ListingKey);
    void page(int direction);

    void applyFilter();
    void clearFilter();
    void openSellerInput();
    void sellerInputDone(std::string_view typed);
    void openCategories();
    void CloseCategories();

    void headerTouch(engine::TouchPhase, const engine::Touch&);
    void movePanel(engine::Vec2 target);

    MarketplaceFilter m_filter;  ///< becomes the client's when a query goes out
    std::optional<uint32_t> m_seenGeneration;
    engine::Vec2 m_panelStart;  ///< of a drag

    MarketplaceCards* m_cards = nullptr;
    engine::Button *m_seller = nullptr, *m_category = nullptr, *m_previous = nullptr, *m_next = nullptr;
    LegacyBitmapLabel *m_page = nullptr, *m_status = nullptr;
};
