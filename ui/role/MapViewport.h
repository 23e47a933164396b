#pragma once

#include "core/world/Place.h"
#include "engine/node/Clip.h"
#include "engine/node/Sprite.h"

#include <optional>
#include <string_view>

class MapMarks;
namespace engine {
class NumberLabel;
}

inline constexpr float kMapTapSlack = 8;  ///< points: a finger that goes so far does not tap

/// The world map's window on the picture of the map, with its marks. It follows the player, but for 90 frames after the
/// picture was touched or moved.
class MapViewport : public engine::Clip {
public:
    static MapViewport* create(engine::Size size, engine::Texture* picture);  ///< null without the picture
    bool init(engine::Size size, engine::Texture* picture);

    void update(engine::Seconds) override;

    // --- A finger, in points of the screen ---
    bool Grab(engine::Vec2 point);  ///< false: it is beside the viewport
    void Drag(engine::Vec2 point);
    bool Release(engine::Vec2 point);  ///< true: it was a tap

    // --- Points of the map ---
    MapPoint PointAt(engine::Vec2 screenPoint) const;
    bool IsOnPicture(MapPoint) const;

    // --- The marker of a walk's goal ---
    bool HasMarker() const { return m_marker->texture(); }
    void ShowMarker(MapPoint);
    void ShowSearched(MapPoint, std::string_view coordinates);  ///< with these beside it, in the middle of the viewport
    void HideMarker();

private:
    struct Finger {
        engine::Vec2 start, last;  ///< in the viewport
        bool dragged = false;
    };

    engine::Vec2 PicturePoint(MapPoint) const;
    void Centre(MapPoint);
    void PlacePicture(engine::Vec2 corner);

    // Its children.
    engine::Sprite* m_picture = nullptr;
    MapMarks* m_marks = nullptr;
    engine::Sprite* m_marker = nullptr;
    engine::NumberLabel* m_coordinates = nullptr;  ///< null without its font

    std::optional<Finger> m_finger;
    int m_pause = 0;  ///< frames
};
