#include "game/hud/ExpBar.h"

#include "base/common/Formatter.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/LegacyBitmapLabel.h"

#include <algorithm>
#include <cmath>

using namespace engine;

static constexpr Vec2 kCorner{24, 2};
static constexpr float kFullWidth = 341;
static constexpr Color kInDebt{255, 0, 255};

void ExpBar::AddTo(Node& chatBar) {
    m_bar = Sprite::create(_getinidata.findinidata_new("\\ui\\chatlist\\expbar.spr"));
    if (!m_bar) return;
    m_fullScale = kFullWidth / m_bar->contentSize().width;
    m_bar->setAnchor({0, 0});
    m_bar->setPosition(kCorner);
    m_bar->setScale(0, 1);
    chatBar.add(m_bar, 3, "exp_bar");

    // Letters so small and dark would run together with a black outline.
    m_label = ZqLegacyBitmapText::CreateLabel("0% 0/0", 12, {}, Align::Center, VerticalAlign::Top,
                                              LegacyBitmapLabel::Encoding::Auto, false);
    m_label->setColor({0, 110, 0});
    m_label->setPosition(kCorner + Vec2{kFullWidth, m_bar->contentSize().height} * 0.5f);
    chatBar.add(m_label, 4, "exp_percent");
}

void ExpBar::Show(int experience, int nextLevel) {
    if (!m_bar) return;
    const double share = nextLevel > 0 ? std::min(std::abs(static_cast<double>(experience)) / nextLevel, 1.0) : 0;
    m_bar->setScale(static_cast<float>(share) * m_fullScale, 1);
    m_bar->setColor(experience < 0 ? kInDebt : Color{});

    const int hundredths = static_cast<int>(std::lround(share * 10000));
    if (std::exchange(m_shown, hundredths) != hundredths)
        m_label->setText(t_sprintf("%d.%02d %%", hundredths / 100, hundredths % 100));
}
