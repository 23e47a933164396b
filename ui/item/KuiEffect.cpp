#include "ui/item/KuiEffect.h"

#include "engine/draw/Texture.h"
#include "engine/node/Shapes.h"
#include "engine/node/Trail.h"

#include <cmath>

using namespace engine;

namespace {

struct BorderLook {
    Color border;  // its alpha pulses
    Color trail;
    const char* trailPicture;
};
constexpr BorderLook kLooks[] = {
    {{100, 80, 123}, {188, 40, 255}, "color/magenta.png"},  // purple
    {{100, 80, 30}, {243, 194, 70}, "color/yellow.png"},    // gold
    {{110, 110, 110}, {240, 240, 240}, "color/white.png"},  // platinum
    {{0, 255, 0}, {0, 255, 0}, "color/green.png"},          // green
};
constexpr float kDimAlpha = 160, kBrightAlpha = 230;
constexpr int kPulseSteps = 12;  // from dim to bright
constexpr Seconds kPulseStep = 60ms;

constexpr float kTrailSpeed = 30;  // points a second
constexpr Seconds kTrailFade = 800ms;
constexpr float kTrailStep = 0.25f, kTrailWidth = 2.5f;
constexpr int kBorderZ = 1, kTrailZ = 2;

const BorderLook* LookOf(ItemCellQuality quality) {
    const bool known = quality >= ItemCellQuality::Purple && quality <= ItemCellQuality::Green;
    return known ? &kLooks[int(quality) - 1] : nullptr;
}

}  // namespace

KuiEffect* KuiEffect::create(Vec2 position, Size size, Color background, ItemCellQuality quality) {
    return make<KuiEffect>(position, size, background, quality);
}

bool KuiEffect::init(Vec2 position, Size size, Color background, ItemCellQuality quality) {
    m_face = ColorLayer::create(background, size);
    m_face->setPosition(position);
    add(m_face);
    upItemColor(quality);
    return true;
}

void KuiEffect::setDialogColor(Color color) {
    m_face->setColor(color);
    m_face->setOpacity(color.a);
}

void KuiEffect::setDialogSize(Size size) {
    if (size == getDialogSize()) return;
    removeQualityEffect();
    m_face->setContentSize(size);
    ensureQualityEffect();
}

// --- The border ------------------------------------------------------------------------------------------------------

void KuiEffect::upItemColor(ItemCellQuality quality) {
    if (!LookOf(quality)) quality = ItemCellQuality::None;
    if (quality == m_quality) return;
    removeQualityEffect();
    m_quality = quality;
    m_pulseTime = {};
    m_pulsePhase = 0;
    m_distances = {0, perimeter() / 2};
    ensureQualityEffect();
}

void KuiEffect::ensureQualityEffect() {
    const BorderLook* const look = LookOf(m_quality);
    if (!look) return;
    m_border = Shapes::create();
    m_face->add(m_border, kBorderZ, "border");
    for (Trail*& trail : m_trails) {
        trail = Trail::create(kTrailFade, kTrailStep, kTrailWidth, look->trail, textures().load(look->trailPicture));
        trail->setAdditive(true);
        m_face->add(trail, kTrailZ, "trail");
    }
    redrawQualityBorder();
    placeTrails();
    setUpdating(true);
}

void KuiEffect::removeQualityEffect() {
    if (!m_border) return;
    std::exchange(m_border, nullptr)->remove();
    for (Trail*& trail : m_trails) std::exchange(trail, nullptr)->remove();
    setUpdating(false);
}

void KuiEffect::update(Seconds dt) {
    if (!m_border || perimeter() <= 0) return;
    for (float& distance : m_distances) distance = std::fmod(distance + kTrailSpeed * dt.count(), perimeter());
    placeTrails();

    m_pulseTime += dt;
    const int steps = int(m_pulseTime / kPulseStep);
    if (steps == 0) return;
    m_pulseTime -= steps * kPulseStep;
    m_pulsePhase = (m_pulsePhase + steps) % (2 * kPulseSteps);
    redrawQualityBorder();
}

void KuiEffect::redrawQualityBorder() {
    const float brightness = 1 - std::abs(m_pulsePhase - kPulseSteps) / float(kPulseSteps);
    const Color tint = LookOf(m_quality)->border;
    const ColorF color{tint.r / 255.f, tint.g / 255.f, tint.b / 255.f,
                       std::lerp(kDimAlpha, kBrightAlpha, brightness) / 255};
    const auto [w, h] = getDialogSize();
    m_border->clear();
    const auto outline = [&, w = w, h = h](float in) {
        const Vec2 corners[] = {{in, in}, {in, h - in}, {w - in, h - in}, {w - in, in}};
        m_border->polygon(corners, {0, 0, 0, 0}, 1, color);
    };
    outline(0);
    if (w > 2 && h > 2) outline(1);
}

void KuiEffect::placeTrails() {
    for (size_t i = 0; i < m_trails.size(); i++) m_trails[i]->setPosition(pointOnBorder(m_distances[i]));
}

Vec2 KuiEffect::pointOnBorder(float distance) const {
    if (perimeter() <= 0) return {};
    const auto [w, h] = getDialogSize();
    const float d = std::fmod(distance, perimeter());
    if (d < h) return {0, d};
    if (d < h + w) return {d - h, h};
    if (d < 2 * h + w) return {w, 2 * h + w - d};
    return {perimeter() - d, 0};
}

float KuiEffect::perimeter() const { return 2 * (getDialogSize().width + getDialogSize().height); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

Color KuiEffect::getDialogColor() const {
    Color color = m_face->color();
    color.a = m_face->opacity();
    return color;
}
