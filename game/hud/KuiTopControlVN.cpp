/*
 * Builds the status bar around a node at the middle of the screen's upper edge and writes new
 * values into it. init() loads the frame first, because the places of texts and bars are measured
 * from its ends, and stores each text and fill in m_fields under its HudStatusKind. upRoleInfo()
 * later finds them by the same index, skips a repeated pair of values and changes only that one
 * field. The buff strip can be attached to the same node and so moves with the bar.
 */
#include "game/hud/KuiTopControlVN.h"

#include "base/common/Formatter.h"
#include "engine/app/App.h"
#include "engine/node/Sprite.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/HudText.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr Size kBar{104, 10};
constexpr float kBarY = -8.5f, kValueY = -24;
constexpr Color kGreen{96, 255, 96};
const std::string kFolder = "ui/spr/UiToolsControlBar/";

// The bars start 110 units apart and are 104 wide, which leaves 6 between them. The last column is
// the share filled before the first value arrives: experience starts empty, the rest full.
constexpr struct {
    HudStatusKind kind;
    const char* picture;
    float left;  ///< from the frame's left end
    const char* text;
    float filled;
} kBars[] = {
    {HudStatusKind::Life, "statelife.png", 59, "0/0", 1},
    {HudStatusKind::Mana, "statemana.png", 169, "0/0", 1},
    {HudStatusKind::Stamina, "statestamina.png", 279, "0/0", 1},
    {HudStatusKind::Experience, "exp.png", 389, "0.00%", 0},
};

Sprite* LoadFrame() {
    Sprite* frame = Sprite::create(_getinidata.findinidata_one("\\ui\\spr\\UiToolsControlBar\\maumana.spr", 0));
    return frame ? frame : Sprite::create(kFolder + "maumana_frame_000.png");
}

// Scales from the picture's own size, so repeated calls do not add up. A ratio of 0.25 gives 26 of
// the 104 units.
void Fill(Node& fill, double ratio) {
    const Size size = fill.contentSize();
    fill.setScale(float(std::clamp(ratio, 0., 1.)) * kBar.width / size.width, kBar.height / size.height);
}

std::string Whole(double value) { return std::to_string(static_cast<int64_t>(value)); }

std::string StatusText(double current, double maximum, HudStatusKind kind) {
    switch (kind) {
        case HudStatusKind::Experience:
            // Experience may be negative: -50 of 200 reads "-25.00%", while Fill() clamps the same
            // ratio to an empty bar.
            return t_sprintf("%.2f%%", maximum > 0 ? std::clamp(current / maximum, -1., 1.) * 100 : 0);
        case HudStatusKind::Level: return Whole(current);
        case HudStatusKind::Rank: return current < 1 ? "?" : Whole(current);
        default: return Whole(current) + "/" + Whole(std::max(maximum, 0.));
    }
}

}  // namespace

KuiTopControlVN* KuiTopControlVN::create_() { return make<KuiTopControlVN>(); }

bool KuiTopControlVN::init() {
    if (!Layer::init()) return false;
    m_container = Node::create();
    m_container->setPosition(screen().visible.origin + Vec2{screen().size.width / 2, screen().size.height});
    add(m_container, 10);

    m_frame = LoadFrame();
    if (m_frame) m_frame->setAnchor({0.5f, 1});
    m_container->add(m_frame, 1);
    // Half the frame's width to the left of the middle: -300 for a frame of 600. The level then
    // stands at -255 and the rank at 283, 17 from the right end.
    const float left = m_frame ? -m_frame->contentSize().width / 2 : 0;

    const auto addText = [this](HudStatusKind kind, const char* text, Color color, Vec2 middle) {
        LegacyBitmapLabel* label = m_fields[size_t(kind)].text = CreateHudText(text, color);
        if (m_frame) label->setPosition(middle);
        m_container->add(label, 3);
    };
    addText(HudStatusKind::Level, "1", kGreen, {left + 45, kBarY});
    addText(HudStatusKind::Rank, "?", kGreen, {-left - 17, kBarY});
    for (const auto& bar : kBars) {
        addText(bar.kind, bar.text, {}, {left + bar.left + kBar.width / 2, kValueY});
        Node* fill = m_fields[size_t(bar.kind)].fill = m_frame ? Sprite::create(kFolder + bar.picture) : nullptr;
        if (!fill) continue;
        // Anchored at its left end, so that a smaller ratio takes the bar away from the right.
        fill->setAnchor({0, 0.5f});
        fill->setPosition(left + bar.left, kBarY);
        Fill(*fill, bar.filled);
        m_container->add(fill, 2, bar.picture);
    }
    return true;
}

void KuiTopControlVN::attachSkillStateControl(Node* buffStrip) {
    if (!buffStrip || !m_frame) return;
    m_container->add(buffStrip, 20);
    buffStrip->setPosition(-m_frame->contentSize().width / 2, -34);
}

void KuiTopControlVN::upRoleInfo(double current, double maximum, HudStatusKind kind) {
    if (size_t(kind) >= m_fields.size()) return;
    Field& field = m_fields[size_t(kind)];
    // Before the first call the field holds no pair, so even 0 of 0 is written once.
    if (field.shown == std::pair(current, maximum)) return;
    field.shown = {current, maximum};

    // Level and rank have no fill. With no positive maximum the bar keeps its last length, though
    // the text still changes.
    if (field.fill && maximum > 0) Fill(*field.fill, current / maximum);
    field.text->setText(StatusText(current, maximum, kind));
    // Rests on the order of the enum: life, mana and stamina come first. Their text is squeezed to
    // the bar's width, 130 units by 0.8, and never stretched. The width is read after setText()
    // because it depends on the new text.
    if (kind <= HudStatusKind::Stamina)
        field.text->setScale(kBar.width / std::max(field.text->contentSize().width, kBar.width), 1);
}
