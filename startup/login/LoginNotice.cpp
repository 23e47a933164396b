#include "startup/login/LoginNotice.h"

#include "base/ClientState.h"
#include "base/common/KStrBase.h"
#include "base/text/CoreStrings.h"
#include "base/text/CutUtf8.h"
#include "base/text/Translate.h"
#include "widgets/MessageBox.h"

#include <cmath>

static constexpr int kTag = KuiWarnInfo::kTag;

// --- For the scenes -----------------------------------------------------------------------------------------------------------

KuiLoginNotice* KuiLoginNotice::Of(engine::Node* parent) { return parent->child<KuiLoginNotice>(kTag); }

KuiLoginNotice* KuiLoginNotice::show(engine::Node* parent, std::string_view text, MaskMode mask, bool isError) {
    hide(parent);
    auto* const notice = engine::make<KuiLoginNotice>(text, isError);
    if (!notice) return nullptr;
    notice->HideScene(parent, mask);
    parent->add(notice, kZ, kTag);
    return notice;
}

void KuiLoginNotice::hide(engine::Node* parent) {
    if (auto* const notice = Of(parent)) notice->RestoreScene();
    parent->removeChild(kTag);
}

void KuiLoginNotice::setText(engine::Node* parent, std::string_view text, bool isError) {
    if (auto* const notice = Of(parent)) {
        notice->SetText(text, isError);
    } else {
        show(parent, text, MaskMode::None, isError);
    }
}

void KuiLoginNotice::setErrorClickHandler(engine::Node* parent, std::function<void()> handler) {
    if (auto* const notice = Of(parent)) notice->m_onErrorTap = std::move(handler);
}

std::string KuiLoginNotice::textConnectFailed() {
    constexpr size_t kLongest = 127;  // bytes
    const std::string text = translate2(strCoreInfo["G_ERROR_GAMESERVER_CONNECT_FAILED"]);
    const bool isMissing = TrimCopy(text).empty() || SameTextIgnoreCase(TrimCopy(text), "no value");
    return isMissing ? "Khong the ket noi may chu." : std::string(CutUtf8(text, kLongest));
}

// --- The scene behind ---------------------------------------------------------------------------------------------------------

void KuiLoginNotice::HideScene(engine::Node* parent, MaskMode mask) {
    if (mask == MaskMode::None) return;
    const int lowest = mask == MaskMode::Raised ? 1 : 0;
    for (engine::Node* child : parent->children()) {
        if (!child->isVisible() || child->z() < lowest) continue;
        child->setVisible(false);
        m_hidden.push_back(child);
    }
}

void KuiLoginNotice::RestoreScene() {
    for (const auto& node : m_hidden) node->setVisible(true);
    m_hidden.clear();
}

void KuiLoginNotice::onExit() {
    RestoreScene();
    Layer::onExit();
}

// --- What it shows --------------------------------------------------------------------------------------------------------------

static engine::Label* CreateLabel(float size) {
    auto* const label = engine::Label::create("", _language_FontPath, size);
    label->setOutline({0, 0, 0}, 1);
    return label;
}

bool KuiLoginNotice::init(std::string_view text, bool isError) {
    m_background = CreateSpeechBox();
    if (!Layer::init() || !m_background) return false;
    add(m_background, 1);
    m_label = CreateLabel(14);
    m_label->setAlign(engine::Align::Center);
    m_background->add(m_label, 2);
    m_marker = CreateLabel(12);
    m_marker->setText(">>");
    m_marker->setColor({255, 255, 0});
    m_background->add(m_marker, 2);
    SetText(text, isError);
    setTouch(engine::TouchMode::OneByOne);
    setUpdating(true);
    return true;
}

void KuiLoginNotice::SetText(std::string_view text, bool isError) {
    m_text = text;
    m_isError = isError;
    m_time = engine::Seconds(0);
    m_label->setColor(isError ? engine::Color{255, 0, 0} : engine::Color{255, 255, 0});
    m_marker->setVisible(!isError);
    Refresh();
}

void KuiLoginNotice::update(engine::Seconds time) {
    m_time += time;
    Refresh();
}

/// Up to three dots, one more every half second; the marker slides along below them.
void KuiLoginNotice::Refresh() {
    constexpr float kSlide = 1.2f;  // seconds
    const float time = m_time.count();
    const auto dots = m_isError ? 0 : size_t(time * 2) % 4;
    m_label->setText(m_text + std::string(dots, '.'));
    const auto [width, height] = m_background->contentSize();
    m_label->setPosition(0.5f * width, 0.54f * height);
    m_marker->setPosition(width * (0.35f + 0.3f * std::fmod(time, kSlide) / kSlide), 0.34f * height);
}

bool KuiLoginNotice::touchBegan(const engine::Touch&) {
    if (!m_isError) return true;
    if (m_onErrorTap) {
        m_onErrorTap();
    } else {
        remove();
    }
    return true;
}
