#pragma once

#include "engine/node/Shapes.h"

/// The dots on the world map's picture, all in one node: the characters around, and the way of a running walk.
class MapMarks : public engine::Shapes {
public:
    /// For the node that shows the picture. `targetMarker`, one of its children, is put at the end of the walk.
    static MapMarks* create(engine::Node& targetMarker);
    bool init(engine::Node& targetMarker);

    void updateMapMarkers();

private:
    void MarkCharacters();
    void MarkWalk();

    engine::Node* m_targetMarker = nullptr;
};
