#pragma once

#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

class LegacyBitmapLabel;
namespace engine {
class Clip;
class Shapes;
}  // namespace engine

/// The small map in the upper right corner: a window on the map's picture that follows the player, with the map's name, the
/// coordinates, a mark for each character and the way of a running walk. It claims no touch.
class KuiMinMap : public engine::Layer {
public:
    static constexpr float kSide = 128;

    /// Shows the picture of MapPictures.h, whose id is `pictureId`; null without it. Two quick taps call `openWorldMap`.
    static KuiMinMap* create(uint32_t pictureId, std::function<void()> openWorldMap);
    bool init(uint32_t pictureId, std::function<void()> openWorldMap);

    bool upDataMap(uint32_t pictureId);  ///< takes the picture of another map; false: there is none
    void setMapNameAndPoint(std::string_view name, std::string_view coordinates);

    // --- A finger on it stops it from following the player, until 90 frames after the finger has left ---
    bool touchBegan(const engine::Touch&) override;
    bool IsTouched() const { return m_touch.has_value(); }
    void EndedLayer();

    void draw(engine::Renderer&) override;

private:
    void AddViewport(engine::Texture* picture);
    void AddCaptions();
    void SetBandWidth(float width);
    void ShowName(std::string_view name);
    void Follow();

    std::function<void()> m_openWorldMap;
    uint32_t m_pictureId = 0;

    // Its children.
    engine::Node* m_frame = nullptr;
    engine::Clip* m_viewport = nullptr;
    engine::Sprite* m_map = nullptr;
    engine::Node* m_band = nullptr;
    engine::Shapes* m_bandOutline = nullptr;
    LegacyBitmapLabel* m_coordinates = nullptr;
    std::string m_name;  ///< as it was handed in

    std::optional<engine::Vec2> m_touch;  ///< in the viewport
    std::optional<uint32_t> m_lastTap;    ///< its logic frame
    int m_pause = 0;                      ///< drawn frames

    // Nothing calls these yet.
public:
    void moveLayer(engine::Vec2 point);  ///< drags the picture
};
using KuiMinMapVN = KuiMinMap;
