#pragma once

#include "engine/draw/Texture.h"
#include "engine/node/Layer.h"

#include <functional>
#include <optional>
#include <string>

class LegacyBitmapLabel;
namespace engine {
class Button;
class EditBox;
}  // namespace engine

/// Asks how many batches of some goods of the treasure shop the player wants, and shows what they come to. It takes every touch
/// until it closes. Texts are TCVN3.
class KuiZarvPurchaseVN : public engine::Layer {
public:
    struct ItemInfo {
        std::string name, currency;
        int64_t unitPrice = 0;
        int batchSize = 1;
        engine::Ref<engine::Texture> icon{};

        std::string PriceText() const;
    };
    /// True: the request has gone out, and the dialog closes. Else it may say why not.
    using OnConfirm = std::function<bool(int count, std::string& message)>;

    /// `onClose` runs once, unless the dialog is removed from outside. Null without its picture.
    static KuiZarvPurchaseVN* create(const ItemInfo&, OnConfirm, std::function<void()> onClose);
    bool init(const ItemInfo&, OnConfirm, std::function<void()> onClose);

    void confirmPurchase();
    void dismiss();

    void onEnter() override;
    void update(engine::Seconds) override { layoutPanel(); }

private:
    void AddTexts();
    void AddControls();
    void layoutPanel();
    std::optional<int> Quantity() const;  ///< nothing: it cannot be bought like this
    void refreshAmount();

    ItemInfo m_info;
    OnConfirm m_onConfirm;
    std::function<void()> m_onClose;

    engine::Node *m_dimmer = nullptr, *m_panel = nullptr;
    engine::EditBox* m_quantity = nullptr;
    engine::Button* m_confirm = nullptr;
    LegacyBitmapLabel *m_total = nullptr, *m_message = nullptr;
    engine::Rect m_area;  ///< that it was laid out for
    bool m_closing = false, m_busy = false;
};
