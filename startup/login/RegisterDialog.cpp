#include "startup/login/RegisterDialog.h"

#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "engine/app/App.h"
#include "engine/io/Http.h"
#include "engine/io/Log.h"
#include "engine/text/Label.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Menu.h"
#include "net/ServerProfile.h"
#include "startup/login/RegistrationForm.h"
#include "widgets/MessageBox.h"

using engine::EditBox;

namespace {

struct Field {
    const char *name, *caption, *placeholder;
    int longest;  ///< characters
    EditBox::Mode mode;
    float y;
};
constexpr Field kFields[] = {
    {"account", "Tài khoản:", "3-50 ký tự", 50, EditBox::Mode::SingleLine, 260},
    {"password", "Mật khẩu:", "6-36 ký tự", 36, EditBox::Mode::SingleLine, 209},
    {"email", "Email:", "ten@example.com", 96, EditBox::Mode::Email, 158},
    {"phone", "Số điện thoại:", "Không bắt buộc", 20, EditBox::Mode::Phone, 107},
};
constexpr int kPassword = 1, kPhone = 3;

constexpr engine::Color kButtonColor{255, 220, 72}, kDisabledColor{125, 116, 98};
constexpr std::string_view kCaption = "caption";

}  // namespace

static engine::Label* Caption(std::string_view text, float size, engine::Color color) {
    auto* const label = engine::Label::create(text, kTypingFont, size);
    label->setColor(color);
    label->setOutline({0, 0, 0}, 1);
    return label;
}

static void AddArea(engine::Node& panel, engine::Color color, engine::Rect place) {
    auto* const area = engine::ColorLayer::create(color, place.size);
    area->setPosition(place.origin);
    panel.add(area);
}

// --- The form -------------------------------------------------------------------------------------------------------------

KuiAccreg* KuiAccreg::create(CloseCallback onClose) { return engine::make<KuiAccreg>(std::move(onClose)); }

bool KuiAccreg::init(CloseCallback onClose) {
    if (!Layer::init()) return false;
    m_onClose = std::move(onClose);
    setTouch(engine::TouchMode::OneByOne);
    add(engine::ColorLayer::create({0, 0, 0, 168}));

    auto* const panel = engine::ColorLayer::create({31, 21, 16, 248}, {390, 344});
    panel->setAnchor({0.5f, 0.5f});
    panel->setPosition(engine::screen().visible.center());
    add(panel, 1);
    AddArea(*panel, {63, 40, 25}, {{4, 297}, {382, 43}});
    AddArea(*panel, {12, 10, 9, 205}, {{9, 61}, {372, 230}});
    auto* const title = Caption("Đăng Ký Tài Khoản", 19, {255, 231, 178});
    title->setPosition(195, 319);
    panel->add(title, 2);
    for (size_t i = 0; i < m_boxes.size(); i++) AddField(*panel, i);

    auto* const menu = engine::Menu::create();
    panel->add(menu, 4);
    m_register = AddButton(*menu, "register", "Đăng ký", 112);
    m_register->setCallback([this](engine::MenuItem&) { submitRegistration(); });
    m_cancel = AddButton(*menu, "cancel", "Hủy bỏ", 278);
    m_cancel->setCallback([this](engine::MenuItem&) { cancelRegistration(); });
    return true;
}

void KuiAccreg::AddField(engine::Node& panel, int index) {
    const Field& field = kFields[index];
    auto* const caption = Caption(field.caption, 15, {240, 226, 203});
    caption->setAnchor({0, 0.5f});
    caption->setPosition(22, field.y);
    panel.add(caption, 2);

    auto* const box = EditBox::create({238, 38}, "ui/textbg.png");
    box->setFont(kTypingFont, 15);
    box->setPlaceholder(field.placeholder);
    box->setPlaceholderFont(kTypingFont, 15, {176, 164, 143});
    box->setMaxLength(field.longest);
    box->setMode(field.mode);
    box->setPassword(index == kPassword);
    box->setSuggestions(false);
    box->setPosition(249, field.y);
    box->onReturn([this, index](EditBox&) { editBoxReturn(index); });
    panel.add(box, 3, field.name);
    m_boxes[index] = box;
}

engine::MenuItem* KuiAccreg::AddButton(engine::Node& menu, std::string_view name, std::string_view caption, float x) {
    constexpr engine::Size kSize{140, 44};
    auto* const button = engine::MenuItem::create(kSize, {});
    button->setPosition(x, 31);
    auto* const label = Caption(caption, 16, kButtonColor);
    label->setPosition(kSize.width / 2, kSize.height / 2);
    button->add(label, 0, kCaption);
    menu.add(button, 0, name);
    return button;
}

void KuiAccreg::editBoxReturn(int index) {
    if (index == kPhone) return submitRegistration();
    m_boxes[index + 1]->open();
}

// --- Sending it -------------------------------------------------------------------------------------------------------------

void KuiAccreg::submitRegistration() {
    const auto typed = [this](int index) { return std::string(TrimCopy(m_boxes[index]->text())); };
    const RegistrationForm form{typed(0), typed(1), typed(2), typed(3)};
    if (const auto problem = form.validateFields(); !problem.empty()) return showMessage(problem);
    const auto address = ServerProfile::getDefaultRegisterApiUrl();
    if (!MayCarryPassword(address)) return showMessage("Chức năng đăng ký tài khoản chưa được cấu hình.");
    if (address.starts_with("http://"))
        engine::log(engine::LogLevel::Warning, "register", "the password goes unencrypted to " + address);

    setSubmitting(true);
    engine::http().send(
        {.method = "POST", .address = address, .headers = {"Content-Type: application/json"}, .body = form.ToJson()},
        this, [this](const engine::HttpAnswer& answer) { onRegistrationResponse(answer); });
}

/// Until the answer is there nothing can be typed, sent or cancelled.
void KuiAccreg::setSubmitting(bool submitting) {
    for (const auto& box : m_boxes) box->setEnabled(!submitting);
    for (const auto& button : {m_register, m_cancel}) {
        button->setEnabled(!submitting);
        button->child(kCaption)->setColor(submitting ? kDisabledColor : kButtonColor);
    }
    m_register->child<engine::Label>(kCaption)->setText(submitting ? "Đang gửi..." : "Đăng ký");
}

void KuiAccreg::onRegistrationResponse(const engine::HttpAnswer& http) {
    setSubmitting(false);
    const RegistrationAnswer answer(http.body);
    if (http.status == 200 && answer.success) return finishWithResult(ResultTag::Registered, answer.message);
    if (!answer.message.empty()) return showMessage(answer.message);
    if (!http.complete) return showMessage("Không thể kết nối máy chủ đăng ký. Vui lòng thử lại.");
    showMessage(http.status == 200 ? "Phản hồi đăng ký không hợp lệ." : "Máy chủ đăng ký đang bận. Vui lòng thử lại.");
}

void KuiAccreg::showMessage(std::string_view text) { ShowMessage(this, text); }

void KuiAccreg::finishWithResult(ResultTag result, const std::string& message) {
    m_onClose(result, message);
    remove();
}
