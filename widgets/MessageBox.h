#pragma once

#include "engine/Callback.h"
#include "engine/Layer.h"
#include "engine/Sprite.h"

#include <functional>
#include <string_view>

namespace engine {
class Widget;
enum class TouchPhase : uint8_t;
}  // namespace engine

enum class MessageBoxMode {
    Timed,      ///< in the game scene it leaves the game after 2 s; elsewhere it stays
    Modal,      ///< the first touch anywhere closes it and still reaches what lies below
    Reconnect,  ///< can be dragged; nothing below hears of touches
    Meridian,   ///< as Modal, with a button that confirms a meridian point
};

/// The client's notice: a panel with a text over the running scene until it is dismissed.
class KuiWarnInfo : public engine::Layer {
public:
    static constexpr int kTag = 58;  ///< a layer has at most one node with this tag: a box or a login notice

    /// The text may be in any encoding. The caller adds the box to its layer. The values are those of the mode: meridian and
    /// point. Null when there is no panel picture.
    static KuiWarnInfo* create(std::string_view text, MessageBoxMode mode = MessageBoxMode::Modal, int value1 = 0,
                               int value2 = 0);
    bool init(std::string_view text, MessageBoxMode mode, int value1, int value2);

    MessageBoxMode mode() const { return m_mode; }
    void setcoloseButton(std::function<void()> onClose) { m_onClose = std::move(onClose); }

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

protected:
    // The steps of logging in again, for the box that does so.
    virtual void sendAccInfoToRelink() {}
    virtual void EnterGame() {}

    engine::Node* background() const { return m_background; }
    void touchEvent(engine::Widget& button,
                    engine::TouchPhase phase);  ///< of all its buttons, told apart by their names

private:
    void AddText(std::string_view text);
    void AddMeridianButton();
    void LeaveGame();
    void Close();

    MessageBoxMode m_mode = MessageBoxMode::Modal;
    int m_value1 = 0, m_value2 = 0;
    engine::Callback<void()> m_onClose;
    engine::Ref<engine::Sprite> m_background;
    engine::Vec2 m_start;  ///< where the panel returns to when it was dragged off the screen
    bool m_dragged = false;
};

/// Shows a text over a layer until the next touch, in place of the box or notice that was there.
KuiWarnInfo* ShowMessage(engine::Node* layer, std::string_view text);

/// The same for a text of `strCoreInfo`: `ShowMessageKey(this, "G_TEXT_WRONG_VERSION")`.
KuiWarnInfo* ShowMessageKey(engine::Node* layer, std::string_view key);
