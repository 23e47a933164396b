#include "widgets/MessageBox.h"

#include "base/ClientState.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "engine/app/App.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/LegacyBitmapLabel.h"
#include "scene/text/ZqLegacyBitmapText.h"
#include "widgets/GamePort.h"

#include <algorithm>
#include <utility>

static constexpr std::string_view kExit = "outgame", kReconnect = "relink", kConfirm = "jinmai";
static constexpr std::string_view kCaption = "caption", kText = "text";
using ServerTextNormalize::ZqSourceEncoding;

engine::Sprite* CreateSpeechBox() {
    auto* const picture = _getinidata.findinidata_one("\\ui\\spr\\talk.spr", 0);
    auto* const box = picture ? engine::Sprite::create(picture) : engine::Sprite::create("show.png");
    if (box) box->setPosition(engine::screen().visible.center());
    return box;
}

KuiWarnInfo* ShowMessage(engine::Node* layer, std::string_view text) {
    constexpr int kZ = 5;
    layer->removeChild(KuiWarnInfo::kTag);
    auto* const box = KuiWarnInfo::ccMessageBox_new(text);
    if (box) layer->add(box, kZ, KuiWarnInfo::kTag);
    return box;
}

KuiWarnInfo* ShowMessageKey(engine::Node* layer, std::string_view key) {
    return ShowMessage(layer, translate2(strCoreInfo[key]));
}

// --- The box ----------------------------------------------------------------------------------------------------------------

KuiWarnInfo* KuiWarnInfo::ccMessageBox_new(std::string_view text, MessageBoxMode mode, int value1, int value2) {
    return engine::make<KuiWarnInfo>(text, mode, value1, value2);
}

bool KuiWarnInfo::init(std::string_view text, MessageBoxMode mode, int value1, int value2) {
    m_background = CreateSpeechBox();
    if (!Layer::init() || !m_background) return false;
    add(m_background);
    m_mode = mode;
    m_value1 = value1;
    m_value2 = value2;
    SetText(text);

    const engine::Size size = m_background->contentSize();
    if (mode == MessageBoxMode::Meridian) {
        const engine::Size button{80, 60};
        AddButton(kConfirm, translate2(strCoreInfo["G_TEXT_MERIDIAN"]),
                  {{size.width - button.width / 2 - 30, size.height / 2}, button}, {.normal = "ui/textbg.png"});
    }
    if (mode == MessageBoxMode::Reconnect) {
        AddButton(kExit, "Thoát", {{size.width / 2 - 70, 36}, {110, 28}});
        AddButton(kReconnect, "Kết nối lại ngay", {{size.width / 2 + 70, 36}, {130, 28}});
    }
    if (mode == MessageBoxMode::Timed) every("leave", engine::Seconds(2), [this](engine::Seconds) { LeaveGame(); });
    setTouch(engine::TouchMode::OneByOne);
    return true;
}

/// Breaks lines at the last blank that fits. All glyphs are equally wide.
static std::string BreakLines(std::string text, size_t longest) {
    size_t line = 0, blank = 0;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == ' ') blank = i;
        if (i - line >= longest && blank > line) {
            text[blank] = '\n';
            line = blank + 1;
        }
        if (text[i] == '\n') line = i + 1;
    }
    return text;
}

std::string KuiWarnInfo::FitToPanel(std::string_view text) const {
    constexpr float kMargin = 25, kGlyphWidth = 7;
    const auto longest = size_t(std::max(1.f, (m_background->contentSize().width - 2 * kMargin) / kGlyphWidth));
    return BreakLines(ZqLegacyBitmapText::TextBytesForBitmap(text, ZqSourceEncoding::Auto), longest);
}

void KuiWarnInfo::SetText(std::string_view text) {
    if (std::exchange(m_text, text) == text) return;
    m_background->removeChild(kText);
    if (text.empty()) return;

    auto* const label = ZqLegacyBitmapText::CreateLabel(FitToPanel(text), 14, {}, engine::Align::Center,
                                                        engine::VerticalAlign::Top, ZqSourceEncoding::Tcvn3);
    const engine::Size box = m_background->contentSize(), size = label->contentSize();
    label->setColor(kTextColor);
    label->setAnchor({0, 0});
    const float middle = m_mode == MessageBoxMode::Reconnect ? box.height - 70 : box.height / 2;
    label->setPosition((box.width - size.width) / 2, middle - size.height / 2);
    m_background->add(label, 0, kText);
}

/// `place` begins with the button's middle.
void KuiWarnInfo::AddButton(std::string_view name, std::string_view caption, engine::Rect place,
                            const engine::ButtonPictures& pictures) {
    auto* const button = engine::Button::create(pictures);
    button->setContentSize(place.size);
    button->setPosition(place.origin);
    button->onTouch(
        [this](engine::Widget& widget, engine::TouchPhase phase, const engine::Touch&) { touchEvent(widget, phase); });
    auto* const label = ZqLegacyBitmapText::CreateLabel(caption, m_mode == MessageBoxMode::Reconnect ? 16 : 14);
    label->setPosition(place.size.width / 2, place.size.height / 2);
    button->add(label, 2, kCaption);
    m_background->add(button, 0, name);
}

void KuiWarnInfo::touchEvent(engine::Widget& button, engine::TouchPhase phase) {
    const bool down = phase == engine::TouchPhase::Began;
    if (phase != engine::TouchPhase::Moved) button.child(kCaption)->setColor(down ? kTextColor : engine::Color());
    if (!down) return;
    if (button.name() == kExit) {
        LeaveGame();
    } else if (button.name() == kReconnect) {
        sendAccInfoToRelink();
        button.setEnabled(false);
    } else {
        g_pGamePort->ConfirmMeridian(m_value1, m_value2);
        Close();
    }
}

/// The game scene leaves the game in its next frame.
void KuiWarnInfo::LeaveGame() {
    if (!g_pGamePort->InGame()) return;
    nisgetinfo = false;
    Close();
}

void KuiWarnInfo::Close() {
    m_onClose();
    remove();
}

// --- Touches ----------------------------------------------------------------------------------------------------------------

bool KuiWarnInfo::touchBegan(const engine::Touch& touch) {
    const bool onBox = m_background->hit(touch.point);
    m_dragged = onBox && m_mode == MessageBoxMode::Reconnect;
    if (m_mode == MessageBoxMode::Modal || m_mode == MessageBoxMode::Meridian) Close();
    return onBox || m_mode == MessageBoxMode::Reconnect;
}

void KuiWarnInfo::touchMoved(const engine::Touch& touch) {
    if (m_dragged) m_background->setPosition(m_background->position() + touch.delta());
}

void KuiWarnInfo::touchEnded(const engine::Touch&) {
    const engine::Rect& visible = engine::screen().visible;
    if (!visible.contains(m_background->position())) m_background->setPosition(visible.center());
    m_dragged = false;
}

void KuiWarnInfo::touchCancelled(const engine::Touch& touch) { touchEnded(touch); }
