#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Layer.h"

#include <array>
#include <functional>
#include <string>

namespace engine {
class EditBox;
class MenuItem;
struct HttpAnswer;
}  // namespace engine

/// The form with which a player gets an account: name, password, e-mail and phone go to the account service, and its answer is
/// shown. What lies behind it hears of no touch.
class KuiAccreg : public engine::Layer {
public:
    enum class ResultTag { Cancelled, Registered };
    /// Runs once, when the dialog closes itself. The message is that of the service and may be empty.
    using CloseCallback = std::function<void(ResultTag, const std::string& message)>;

    static KuiAccreg* create(CloseCallback onClose);
    bool init(CloseCallback onClose);
    bool touchBegan(const engine::Touch&) override { return true; }

private:
    void AddField(engine::Node& panel, int index);
    engine::MenuItem* AddButton(engine::Node& menu, std::string_view name, std::string_view caption, float x);

    void editBoxReturn(int index);
    void submitRegistration();
    void onRegistrationResponse(const engine::HttpAnswer& answer);
    void setSubmitting(bool submitting);
    void cancelRegistration() { finishWithResult(ResultTag::Cancelled, ""); }
    void showMessage(std::string_view text);
    void finishWithResult(ResultTag result, const std::string& message);

    engine::Callback<void(ResultTag, const std::string&)> m_onClose;
    std::array<engine::Ref<engine::EditBox>, 4> m_boxes;
    engine::Ref<engine::MenuItem> m_register, m_cancel;
};
