// Nothing calls these yet.

#pragma once

#include "engine/node/Layer.h"
#include "game/hud/KuiTopControlVN.h"

#include <array>

namespace engine {
class Label;
}

/// The older status bar: a dark strip with four bars, their values and the level. The game scene shows KuiTopControlVN instead.
class KuiTopControl : public engine::Layer {
public:
    static KuiTopControl* create_();
    bool init();

    void upRoleInfo(double current, double maximum, HudStatusKind kind);  ///< it shows no rank

private:
    void addDialogData(engine::Node& panel);

    std::array<engine::Node*, 4> m_bars{};     ///< by kind; null without a picture
    std::array<engine::Label*, 5> m_labels{};  ///< likewise
};
