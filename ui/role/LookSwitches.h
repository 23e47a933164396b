#pragma once

#include "engine/node/Types.h"

#include <vector>

namespace engine {
class CheckBox;
class Node;
}  // namespace engine

/// The sheet's two check boxes that show or hide the look of mask and mantle. They show what the server has said, and rest while
/// it is being asked or the piece is not worn.
class LookSwitches {
public:
    /// Each stands beside the box of its piece. Without their sprite there are none.
    void AddTo(engine::Node& controls, engine::Rect maskBox, engine::Rect mantleBox);
    void SyncVisualCheckBoxes();

private:
    void Add(engine::Node& controls, int tag, const char* name, engine::Vec2 middle);
    void CheckBoxCallBackFunc(int tag, bool checked);

    std::vector<engine::CheckBox*> m_boxes;  ///< their parent holds them
};
