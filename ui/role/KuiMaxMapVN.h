#pragma once

#include "ui/common/GameWindow.h"
#include "ui/role/MapTargets.h"

#include <span>

class MapViewport;
namespace engine {
class EditBox;
}

/// The world map: the picture of the open map beside a list of its people. A tap on the picture or on a person, or typed
/// coordinates, start a walk there. Without the picture only the coordinates do.
class KuiMaxMapVN : public GameWindow {
public:
    static KuiMaxMapVN* create(OnClose onClose);
    bool init(OnClose onClose);

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch&) override;

private:
    bool BeganOnMap(const engine::Touch&) const;
    void buildMap();
    void buildList(std::span<const MapTarget>);
    void buildControls();
    engine::EditBox* AddCoordinateBox(std::string_view name, std::string_view caption, engine::Vec2 middle);

    void handleMapTap(MapPoint);
    void onNpcButton(MapPoint);
    void startCoordinateSearch();

    // Children of the frame.
    MapViewport* m_viewport = nullptr;  ///< null without the picture
    engine::EditBox *m_x = nullptr, *m_y = nullptr;
};
