#pragma once

#include "core/send/StallPrices.h"
#include "ui/trade/ModalWindow.h"

#include <array>

class LegacyBitmapLabel;
namespace engine {
class EditBox;
}

/// The modal dialog in which the player prices one item for the own stall. It sends nothing itself.
class KuiStallPrice : public ModalWindow {
public:
    /// True: the price was taken, and the dialog closes.
    using OnConfirm = std::function<bool(int price, StallPriceCurrency)>;

    /// It opens with what the item costs now. With `priceTypes` amounts may be larger, and the third currency is refused. Null
    /// without its pictures.
    static KuiStallPrice* create(bool priceTypes, const KItem&, OnConfirm, OnClose = {});
    bool init(bool priceTypes, const KItem&, OnConfirm, OnClose);

    void selectCurrency(StallPriceCurrency);
    void confirmPrice();
    void dismiss() { buttonCallBackFunc(); }

private:
    void AddPriceBox(int initialPrice);
    bool AddCurrencyButtons();
    bool IsCurrencyRefused() const { return m_priceTypes && m_currency == StallPriceCurrency::Points; }
    void showStatus(std::string_view utf8);

    bool m_priceTypes = false;
    StallPriceCurrency m_currency = StallPriceCurrency::Money;
    OnConfirm m_onConfirm;
    engine::EditBox* m_priceBox = nullptr;
    LegacyBitmapLabel *m_unitLabel = nullptr, *m_statusLabel = nullptr;
    std::array<std::array<engine::Node*, 2>, 3> m_currencyMarks{};  ///< of each button: not selected, selected
};
