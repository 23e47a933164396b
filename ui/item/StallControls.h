#pragma once

#include "core/send/StallPrices.h"
#include "engine/input/Touch.h"

#include <functional>
#include <optional>
#include <string>

class GameWindow;
class ItemGrid;
struct KUiItemdObject;
namespace engine {
class MenuItem;
}

/// The bag's three buttons for the own stall: they price items, name the stall, and open or close it. While the player
/// prices, all touches of the bag belong here.
class StallControls {
public:
    /// Adds its buttons to the bag. `letGo` ends a drag and closes the bag's tooltips.
    StallControls(GameWindow& bag, ItemGrid&, std::function<void()> letGo);
    StallControls(const StallControls&) = delete;

    void RefreshStallButton();  ///< in each frame

    bool IsPricing() const { return m_pricing; }
    void TouchBegan() { m_touchMoved = false; }
    void TouchMoved(const engine::Touch&);
    void TouchEnded(const engine::Touch&);

    static bool IsSelling();  ///< the own stall is open

    /// The answer of a price dialog that opened with or without `priceTypes`. The item may have gone or moved meanwhile.
    static bool ConfirmStallPrice(const ItemGrid&, uint32_t itemId, bool priceTypes, int price, StallPriceCurrency);

private:
    void biaoCallBackFunc();
    void SetPricingMode(bool on);
    void OpenPricingDialogForCurrentItem(const KUiItemdObject&);

    void gaoCallBackFunc();
    void closegaoPadCallback(std::string_view name);

    void tanCallBackFunc();
    void OpenStall();
    void ShowStallButton(bool selling);

    GameWindow& m_bag;
    ItemGrid& m_grid;
    std::function<void()> m_letGo;
    engine::MenuItem *m_pricingButton = nullptr, *m_stallButton = nullptr;
    std::optional<bool> m_seenSelling;
    bool m_pricing = false, m_touchMoved = false;
    std::string m_stallName;  ///< TCVN3
};
