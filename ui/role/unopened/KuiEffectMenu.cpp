// Nothing calls these yet.

#include "ui/role/unopened/KuiEffectMenu.h"

#include "base/common/Formatter.h"
#include "core/shell/KCoreShell.h"
#include "engine/app/App.h"
#include "engine/node/Action.h"
#include "scene/draw/Kgetinidata.h"

#include <cmath>
#include <numbers>

using namespace engine;

static constexpr Seconds kFrameTime{0.05f};

// Without a core shell there is no trade, so touches pass.
static bool IsTrading() { return g_pCoreShell && g_pCoreShell->getTradeState(); }

KuiEffectMenu* KuiEffectMenu::menuWithItem(MenuItem* item) { return make<KuiEffectMenu>(item); }

bool KuiEffectMenu::init(MenuItem* item) {
    if (!Menu::init({item})) return false;
    setZ(-1);
    add(m_effect = Sprite::create(), 0, "effect");
    // Hidden until draw finds the assistant playing.
    m_effect->setVisible(false);
    return true;
}

static Texture* FrameOf(std::string_view name, int frame, KuiEffectMenu::Frames source) {
    using enum KuiEffectMenu::Frames;
    if (source == Sprite) return SprFrame(name, frame);
    // Frame 2 of "glow" is "glow_2.jpg" or "glow_2.png".
    const std::string file = FormatText(source == PackedJpegs ? "%s_%d.jpg" : "%s_%d.png", name, frame);
    return source == Files ? textures().load(file) : _getinidata.getpicPath(file);
}

void KuiEffectMenu::setEffect(std::string_view name, int count, Frames source) {
    // The lookup receives the address of count and can replace the caller's number. If it fails,
    // the effect already running stays.
    if (source == Frames::Sprite && !_getinidata.findinidata_new(name, &count)) return;
    std::vector<Frame> frames;
    for (int frame = 0; frame < count; frame++) frames.push_back({FrameOf(name, frame, source)});
    // Otherwise the former animation would go on beside the new one.
    m_effect->stopActions();
    m_effect->run(animate(frames, kFrameTime, 0));
}

void KuiEffectMenu::SetBoxToggle(bool toggles) {
    if (auto* const box = child<MenuItem>("box")) box->setLatching(toggles);
}

float KuiEffectMenu::getRad(Vec2 from, Vec2 to) {
    const float angle = std::atan2(to.y - from.y, to.x - from.x);
    // atan2 answers from -pi to pi, so the lower half is moved up by a full turn: straight down is
    // -pi/2 and becomes 3 pi/2.
    return angle < 0 ? angle + 2 * std::numbers::pi_v<float> : angle;
}

void KuiEffectMenu::draw(Renderer&) {
    // Asked anew at each draw, so the glow follows the assistant without being told of a change.
    if (g_pCoreShell) m_effect->setVisible(g_pCoreShell->GetAutoplayid(false));
}

bool KuiEffectMenu::touchBegan(const Touch& touch) { return !IsTrading() && Menu::touchBegan(touch); }

void KuiEffectMenu::touchEnded(const Touch& touch) {
    // A trade may begin between press and release; cancelling then lets go of the item without
    // using it.
    if (IsTrading()) return touchCancelled(touch);
    // The glow moves before the base class handles the release, while the pressed item is still
    // known. With no item pressed it stays where it was.
    if (pressedItem()) m_effect->setPosition(pressedItem()->position());
    Menu::touchEnded(touch);
}
