#pragma once

#include "core/ports/MessageBoxMode.h"
#include "engine/node/Callback.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Button.h"

#include <functional>
#include <string>
#include <string_view>

/// The client's notice: a panel with a text over the running scene until it is dismissed.
class KuiWarnInfo : public engine::Layer {
public:
    static constexpr int kTag = 58;  ///< of each box and login notice; `ShowMessage` leaves one to a layer

    /// The text may be in any encoding. The caller adds the box to its layer. The values are those of the mode: meridian and
    /// point. Null when there is no panel picture.
    static KuiWarnInfo* ccMessageBox_new(std::string_view text, MessageBoxMode mode = MessageBoxMode::Modal,
                                         int value1 = 0, int value2 = 0);
    bool init(std::string_view text, MessageBoxMode mode, int value1, int value2);

    MessageBoxMode mode() const { return m_mode; }
    void setcoloseButton(std::function<void()> onClose) { m_onClose = std::move(onClose); }

    void SetText(std::string_view text);
    std::string shownText() const override { return m_text; }  ///< without the line breaks that fit it to the panel

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

    virtual void sendAccInfoToRelink() {}  ///< begins an attempt to log in again, unless one is under way

protected:
    static constexpr engine::Color kTextColor{255, 255, 0};

    engine::Sprite& panel() const { return *m_background; }
    std::string FitToPanel(std::string_view text) const;  ///< TCVN3, with line breaks where the panel ends
    void Close();

private:
    void AddButton(std::string_view name, std::string_view caption, engine::Rect place,
                   const engine::ButtonPictures& pictures = {});
    void touchEvent(engine::Widget& button, engine::TouchPhase phase);
    void LeaveGame();

    MessageBoxMode m_mode = MessageBoxMode::Modal;
    int m_value1 = 0, m_value2 = 0;
    std::string m_text;
    engine::Callback<void()> m_onClose;
    engine::Ref<engine::Sprite> m_background;
    bool m_dragged = false;
};

/// Shows a text over a layer until the next touch, in place of the box or notice that was there.
KuiWarnInfo* ShowMessage(engine::Node* layer, std::string_view text);

/// The same for a text of `strCoreInfo`: `ShowMessageKey(this, "G_TEXT_WRONG_VERSION")`.
KuiWarnInfo* ShowMessageKey(engine::Node* layer, std::string_view key);

/// The speech box that message boxes and login notices are written on, in the middle of the screen; null without its picture.
engine::Sprite* CreateSpeechBox();
