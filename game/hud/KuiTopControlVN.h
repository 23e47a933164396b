#pragma once

#include "engine/node/Layer.h"

#include <array>
#include <optional>
#include <utility>

class LegacyBitmapLabel;

enum class HudStatusKind { Life, Mana, Stamina, Experience, Level, Rank };

/// The status bar at the upper edge of the screen: four bars with their values, the level and the rank. It takes no touches.
class KuiTopControlVN : public engine::Layer {
public:
    static KuiTopControlVN* create_();
    bool init();

    void attachSkillStateControl(engine::Node* buffStrip);  ///< moves it under the left end of the frame

    /// Level and rank have no maximum. Telling the same again costs nothing.
    void upRoleInfo(double current, double maximum, HudStatusKind kind);

private:
    struct Field {
        LegacyBitmapLabel* text = nullptr;
        engine::Node* fill = nullptr;  ///< null without a bar or its picture
        std::optional<std::pair<double, double>> shown;
    };

    engine::Node *m_container = nullptr, *m_frame = nullptr;  ///< the frame is null without its picture
    std::array<Field, 6> m_fields;                            ///< by kind
};
