#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "engine/text/Label.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// What the login scenes show over themselves while they wait for a server: progress with moving dots, or an error that the
/// player taps away. It takes every touch. A scene's layer has at most one, and no message box beside it.
class KuiLoginNotice : public engine::Layer {
public:
    static constexpr int kZ = 55;

    enum class MaskMode {
        None,    ///< hides nothing of the scene
        Raised,  ///< what has a z of 1 and above
        All,     ///< what has a z of 0 and above
    };

    /// In place of the notice or box that is there. Null without its picture; the caller goes on all the same.
    static KuiLoginNotice* show(engine::Node* parent, std::string_view text, MaskMode mask, bool isError = false);
    static void hide(engine::Node* parent);  ///< what it hid is visible again
    /// Changes the notice that is there, else shows one that hides nothing.
    static void setText(engine::Node* parent, std::string_view text, bool isError = false);
    /// Runs when the player taps an error. Without one a tap removes the notice.
    static void setErrorClickHandler(engine::Node* parent, std::function<void()> handler);

    static std::string_view textConnectingServer() { return "Đang kết nối máy chủ"; }
    static std::string_view textLoggingInAccount() { return "Đang đăng nhập tài khoản"; }
    static std::string_view textEnteringGame() { return "Đang kết nối đến server"; }
    static std::string textConnectFailed();  ///< an error: the gateway cannot be reached, or is gone

    bool init(std::string_view text, bool isError);
    void onExit() override;
    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    static KuiLoginNotice* Of(engine::Node* parent);
    void SetText(std::string_view text, bool isError);
    void Refresh();
    void HideScene(engine::Node* parent, MaskMode mask);
    void RestoreScene();

    std::string m_text;
    bool m_isError = false;
    engine::Callback<void()> m_onErrorTap;
    engine::Seconds m_time{0};  ///< since the text was set
    engine::Ref<engine::Sprite> m_background;
    engine::Ref<engine::Label> m_label, m_marker;
    std::vector<engine::Ref<engine::Node>> m_hidden;
};
