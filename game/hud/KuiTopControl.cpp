// Nothing calls these yet.

#include "game/hud/KuiTopControl.h"

#include "base/ClientState.h"
#include "base/common/Formatter.h"
#include "base/text/Literals.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "engine/text/Label.h"
#include "scene/draw/Kgetinidata.h"

#include <algorithm>

using namespace engine;

static constexpr float kStripHeight = 30;

// The anchor is the lower left corner, so positions name that corner and a bar scaled in width
// shrinks towards its left end.
static Sprite* AddPicture(Node& parent, const std::string& name) {
    Sprite* picture = Sprite::create(_getinidata.findinidata_new(Gbk("\\Spr\\Ui3\\主界面\\" + name + ".spr")));
    if (picture) picture->setAnchor({0, 0});
    parent.add(picture);
    return picture;
}

static Label* AddLabel(Node& parent, std::string_view text, float size, float outline, Vec2 place) {
    Label* label = Label::create(text, _language_FontPath, size);
    label->setOutline({0, 0, 0}, outline);
    label->setPosition(place);
    parent.add(label);
    return label;
}

KuiTopControl* KuiTopControl::create_() { return make<KuiTopControl>(); }

bool KuiTopControl::init() {
    if (!Layer::init()) return false;
    Node* strip = ColorLayer::create({0, 0, 0, 125}, {350, kStripHeight});
    add(strip);
    // Without the panel the strip stays 350 wide and gets neither bars nor labels; upRoleInfo()
    // then finds null labels and does nothing.
    Sprite* panel = AddPicture(*strip, "新血条面板");
    if (panel) {
        strip->setContentSize({panel->contentSize().width, kStripHeight});
        // Puts the panel's upper edge on the strip's: a panel 40 high lies at -10 and hangs out
        // below.
        panel->setPosition(0, kStripHeight - panel->contentSize().height);
        addDialogData(*panel);
    }
    const Rect& visible = screen().visible;
    // Follows the resizing above, because it uses the strip's final width.
    strip->setPosition((visible.right() - strip->contentSize().width) / 2, visible.top() - kStripHeight);
    return true;
}

void KuiTopControl::addDialogData(Node& panel) {
    constexpr struct {
        const char *picture, *text;
        float gap;
    } kBars[] = {{"生命条", "0/0", 58}, {"内力条", "0/0", 5}, {"体力条", "0/0", 4}, {"经验条", "%0", 4}};
    float x = 0;
    for (size_t kind = 0; kind < std::size(kBars); kind++) {
        // Gaps count from the right end of the bar before: if the first, at 58, is 100 wide, the
        // second starts at 163.
        x += kBars[kind].gap;
        Node* bar = m_bars[kind] = AddPicture(panel, kBars[kind].picture);
        // A missing bar gets no label either. upRoleInfo() depends on this: where a label exists
        // for one of the four bars, the bar exists too.
        if (!bar) continue;
        bar->setPosition(x, 2.5f);
        m_labels[kind] = AddLabel(panel, kBars[kind].text, 14, 1, {bar->bounds().center().x, -8});
        x = bar->bounds().right();
    }
    Label* level = m_labels[size_t(HudStatusKind::Level)] = AddLabel(panel, "Lvl: 255", 18, 2.5f, {45, 7.5f});
    level->setAnchor({0, 0.5f});
    level->setColor({96, 255, 96});
}

void KuiTopControl::upRoleInfo(double current, double maximum, HudStatusKind kind) {
    // Rank lies beyond the five labels and so ends here as null.
    Label* label = size_t(kind) < m_labels.size() ? m_labels[size_t(kind)] : nullptr;
    if (!label) return;
    // Has to return before the bars are used, as m_bars has no place for the level.
    if (kind == HudStatusKind::Level) return label->setText(t_sprintf("C?p: %d", int(current)));
    // 30 of 120 gives 0.25: a quarter of the bar and "30/120", or "%25" for experience. A maximum
    // of 0 or less gives an empty bar.
    const double ratio = maximum > 0 ? std::clamp(current / maximum, 0., 1.) : 0;
    m_bars[size_t(kind)]->setScale(float(ratio), 1);
    label->setText(kind == HudStatusKind::Experience ? t_sprintf("%%%0.0f", ratio * 100)
                                                     : t_sprintf("%d/%d", int(current), int(maximum)));
}
