#include "startup/update/UpdateLayout.h"

#include "base/ClientState.h"
#include "engine/app/App.h"
#include "engine/app/Clock.h"
#include "engine/io/Files.h"

#include <algorithm>
#include <array>

using namespace engine;

UpdateLayout* UpdateLayout::create() { return make<UpdateLayout>(); }

bool UpdateLayout::init() {
    const auto orPlain = [](const std::string& file) { return hasAsset("vn/" + file) ? "vn/" + file : file; };
    if (!createProgressSkin() && !CreateBar(orPlain("updateStart.png"), orPlain("updateEnd.png"))) return false;
    AddBackground();

    m_footer = Sprite::create("ui/loader/footer-shade.png");
    if (m_footer) m_footer->setAnchor({0, 0});
    add(m_footer, 1);
    m_badge = Sprite::create("ui/18plus.png");
    if (m_badge) m_badge->setAnchor({0, 1});
    add(m_badge, 6);

    m_percentLine = Label::create("", _language_FontPath, 16);
    m_statusLine = Label::create("", _language_FontPath, 14);
    add(m_percentLine, 5, "percent");
    add(m_statusLine, 5, "status");
    return true;
}

/// One of three bars, a different one from start to start.
bool UpdateLayout::createProgressSkin() {
    const int first = random(3);
    for (int i = 0; i < 3; i++) {
        const std::string style = std::string("ui/loader/progress-") + "abc"[(first + i) % 3];
        if (!CreateBar(style + "-frame.png", style + "-fill.png")) continue;
        m_glow = Sprite::create(style + "-glow.png");
        if (m_glow) m_glow->setAdditive(true);
        add(m_glow, 4, "glow");
        return m_skinLoaded = true;
    }
    return false;
}

bool UpdateLayout::CreateBar(const std::string& frameFile, const std::string& fillFile) {
    m_frame = Sprite::create(frameFile);
    m_bar = ProgressBar::create(fillFile);
    if (!m_frame || !m_bar) return false;
    add(m_frame, 2, "frame");
    add(m_bar, 3, "bar");
    return true;
}

void UpdateLayout::AddBackground() {
    constexpr std::array kPictures{"ui/loader/jianghu-news.jpg", "ui/loader/jianghu-heroes.jpg",
                                   "ui/loader/jianghu-river.jpg"};
    const size_t first = static_cast<size_t>(random(3));
    Sprite* background = nullptr;
    for (size_t i = 0; i < 3 && !background; i++) background = Sprite::create(kPictures[(first + i) % 3]);
    if (!background) background = Sprite::create("longin_bg.png");
    if (!background) return;

    const auto& visible = screen().visible;
    const auto picture = background->contentSize();
    background->setScale(std::max(visible.size.width / picture.width, visible.size.height / picture.height));
    background->setPosition(visible.center());
    add(background, 0, "background");
}

void UpdateLayout::SetLines(std::string_view percentLine, std::string_view statusLine) {
    m_percentLine->setText(percentLine);
    m_statusLine->setText(statusLine);
}

void UpdateLayout::SetPercent(float percent) { m_bar->setPercent(percent); }

void UpdateLayout::layoutStartupUi() {
    if (m_area != screen().safe) Place(screen().safe);
    const float longest = std::max(m_area.size.width - 24, 1.f);
    for (auto* line : {m_percentLine, m_statusLine})
        line->setScale(std::min(longest / std::max(line->contentSize().width, 1.f), 1.f));
    MoveGlow();
}

void UpdateLayout::Place(const Rect& area) {
    m_area = area;
    const float width = area.size.width * 0.74f, scale = width / m_frame->contentSize().width;
    const float halfHeight = m_frame->contentSize().height * scale / 2;
    const float middle = area.center().x;
    const float statusY = area.bottom() + 19, percentY = statusY + 24, barY = percentY + 18 + halfHeight;

    m_statusLine->setPosition(middle, statusY);
    m_percentLine->setPosition(middle, percentY);
    m_frame->setScale(scale);
    m_frame->setPosition(middle, barY);
    m_bar->setScale(m_skinLoaded ? scale : width / m_bar->contentSize().width);
    m_bar->setPosition(middle, barY);
    if (m_glow) m_glow->setScale(scale);

    const auto& visible = screen().visible;
    if (m_footer) {
        const auto picture = m_footer->contentSize();
        const float height = std::min(barY + halfHeight + 40 - visible.bottom(), 0.3f * visible.size.height);
        m_footer->setPosition(visible.origin);
        m_footer->setScale(visible.size.width / picture.width, height / picture.height);
    }
    if (m_badge) {
        m_badge->setScale(std::min(0.25f * area.size.width, 220.f) / m_badge->contentSize().width);
        m_badge->setPosition(area.left() + 12, area.top() - 12);
    }
}

void UpdateLayout::MoveGlow() {
    if (!m_glow) return;
    const float percent = m_bar->percent();
    const auto bar = m_bar->bounds();
    m_glow->setVisible(percent > 0 && percent < 100);
    m_glow->setPosition(bar.left() + bar.size.width * percent / 100, bar.center().y);
}
