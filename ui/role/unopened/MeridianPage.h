// Nothing calls these yet.

#pragma once

#include "core/records/RoleRecords.h"
#include "engine/node/Node.h"
#include "ui/common/Captions.h"

#include <array>

namespace engine {
class Button;
class Shapes;
}  // namespace engine

/// The meridians, on the paged character sheet: a button for each of the eight, and the 16 points of the open one, joined by a
/// line as far as they are lit. A tap on a point offers to light it.
class MeridianPage : public engine::Node {
public:
    static MeridianPage* create(engine::Size size);
    bool init(engine::Size size);

private:
    void touchMeridianBtnEvent(int meridian);
    void ShowPoints(const KUiMeridianData&);
    void TouchPoint(int point);

    int m_meridian = 0;  ///< the open one, 1 to 8

    // Its children.
    std::array<engine::Button*, kMeridianPoints> m_points{};
    engine::Shapes* m_lines = nullptr;
    CaptionTable m_levels;
};
