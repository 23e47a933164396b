#pragma once

#include "engine/node/Node.h"
#include "widgets/RisingNotices.h"

#include <cstdint>

/// Steps the server's extension features while it is in the running scene, and shows their combo counter and notices.
/// It belongs at the origin of the game scene's world layer.
class FeatureOverlay : public engine::Node {
public:
    static constexpr int kZ = 50, kTag = 1246777928;
    static constexpr int kComboTag = 1;

    static FeatureOverlay* create();

    void update(engine::Seconds dt) override;
    void onExit() override;

private:
    void Clear();
    void ShowCombo(const engine::Rect& area);

    uint32_t m_generation = 0;  // of the features' state that is shown
    int m_comboShown = 0;
    RisingNotices m_notices;
};
