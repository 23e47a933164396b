#include "widgets/FeatureOverlay.h"

#include "core/feature/ZqExtensionFeatures.h"
#include "engine/app/App.h"
#include "widgets/ComboDisplay.h"

#include <utility>

using namespace engine;

static Rect FreeArea() {
    const Rect& safe = screen().safe;
    return safe.size.width > 0 && safe.size.height > 0 ? safe : screen().visible;
}

FeatureOverlay* FeatureOverlay::create() {
    auto* overlay = make<FeatureOverlay>();
    overlay->setZ(kZ);
    overlay->setTag(kTag);
    overlay->setUpdating(true);
    return overlay;
}

void FeatureOverlay::update(Seconds dt) {
    if (!ZqExtensionFeatures::Update(this, dt)) return;
    const uint32_t generation = ZqExtensionFeatures::Generation();
    if (std::exchange(m_generation, generation) != generation) Clear();

    const Rect area = FreeArea();
    ShowCombo(area);
    while (const auto text = ZqExtensionFeatures::TakeNotice()) m_notices.Add(*this, *text, area);
    m_notices.Move(dt, area);
}

void FeatureOverlay::onExit() {
    ZqExtensionFeatures::Reset(this);
    Node::onExit();
}

void FeatureOverlay::Clear() {
    removeChildren();
    m_notices = {};
    m_comboShown = 0;
}

void FeatureOverlay::ShowCombo(const Rect& area) {
    const int count = ZqExtensionFeatures::ComboCount();
    if (std::exchange(m_comboShown, count) == count) return;
    removeChild(kComboTag);
    if (count > 0) add(CreateComboDisplay(count, area), 0, kComboTag);
}
