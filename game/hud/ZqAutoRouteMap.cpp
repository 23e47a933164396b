#include "game/hud/ZqAutoRouteMap.h"

#include "core/Pools.h"
#include "core/ports/AssistantPort.h"
#include "engine/node/Shapes.h"
#include "game/hud/MapPictures.h"
#include "scene/place/KScenePlaceC.h"

#include <cmath>

using namespace engine;

static constexpr ColorF kColor{0, 1, 1, 0.65f};
static constexpr float kDotSpacing = 3;  // pixels of the picture
static constexpr int kMostDots = 128;

/// Evenly along the whole way, however short its pieces are.
static void DrawDots(Shapes& shapes, const AssistantRoute& route, float pictureHeight) {
    Vec2 from = MapPicturePoint(route.origin, pictureHeight);
    float toNextDot = 0;
    int dots = 0;
    for (const MapPoint point : route.points) {
        const Vec2 way = MapPicturePoint(point, pictureHeight) - from;
        const float length = std::hypot(way.x, way.y);
        for (; length > 0 && toNextDot <= length; toNextDot += kDotSpacing) {
            if (dots++ == kMostDots) return;
            shapes.dot(from + way * (toNextDot / length), 1.3f, kColor);
        }
        toNextDot -= length;
        from += way;
    }
}

static void ShowRoute(Shapes& shapes, Sprite* marker) {
    const std::optional<AssistantRoute> route =
        g_pAssistant->IsWalking() ? std::nullopt : g_pAssistant->GetRoutePreview(g_ScenePlace.GetSceneFocus().mapId);
    shapes.setVisible(route.has_value());
    if (!route) return;

    const float pictureHeight = shapes.parent()->contentSize().height;
    const Vec2 target = MapPicturePoint(route->target, pictureHeight);
    shapes.clear();
    if (marker)
        marker->setPosition(target);
    else
        shapes.dot(target, 3, kColor);
    DrawDots(shapes, *route, pictureHeight);
}

static Sprite* CopyOf(const Sprite* marker) {
    if (!marker) return Sprite::create("ui/minimap/target.png");
    if (!marker->texture()) return nullptr;
    auto* const copy = Sprite::create();
    copy->setFrame(marker->frame());
    copy->setScale(marker->scaleX(), marker->scaleY());
    copy->setAnchor(marker->anchor());
    return copy;
}

void ZqAutoRouteMap::Attach(Node& map, const Sprite* marker) {
    auto* const shapes = Shapes::create();
    Sprite* const ownMarker = CopyOf(marker);
    shapes->add(ownMarker);
    shapes->setVisible(false);
    shapes->every("zq-auto-route-map", Seconds(1.f / kFramesPerSecond),
                  [shapes, ownMarker](Seconds) { ShowRoute(*shapes, ownMarker); });
    map.add(shapes, 9, "route_preview");
}
