/*
 * Shows a movable picture through a clipped window and converts between screen, picture and map
 * points. A finger passes through Grab(), Drag() and Release(), and the last tells a tap from a
 * drag. The finger and the pause counter decide in update() whether the picture is centred on the
 * scene's focus again, while the marks are redrawn in any case.
 */
#include "ui/role/MapViewport.h"

#include "engine/app/App.h"
#include "engine/text/NumberLabel.h"
#include "game/hud/MapPictures.h"
#include "game/hud/ZqAutoRouteMap.h"
#include "scene/place/KScenePlaceC.h"
#include "ui/role/MapMarks.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

static constexpr int kPauseFrames = 90;

// The slack itself counts as apart: an offset of (3, 4) is 5 long and still a tap, (0, 8) is a
// drag.
static bool AreApart(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y) >= kMapTapSlack; }

MapViewport* MapViewport::create(Size size, Texture* picture) { return make<MapViewport>(size, picture); }

bool MapViewport::init(Size size, Texture* picture) {
    m_picture = Sprite::create(picture);
    if (!m_picture || !Clip::init(size)) return false;
    m_picture->setAnchor({0, 0});
    add(m_picture, 0, "map picture");

    m_marker = Sprite::create();
    m_marker->setTexture(textures().load("ui/minimap/target.png"));
    m_coordinates = NumberLabel::create("0/0", "fonts/number_16_w.fnt");
    m_marks = MapMarks::create(*m_marker);
    m_picture->add(m_marks, 8, "map marks");
    m_picture->add(m_marker, 10, "map target");
    m_picture->add(m_coordinates, 11, "map coordinates");
    HideMarker();
    ZqAutoRouteMap::Attach(*m_picture, m_marker);

    // The marks must be in the picture by now, since they read its height from their parent.
    update({});  // the first picture is drawn before the first update
    setUpdating(true);
    return true;
}

void MapViewport::update(Seconds) {
    // While a finger is held the counter stands still. From 90, the next 89 updates rest and the
    // 90th reaches 0 and centres again.
    const bool rests = m_finger || (m_pause > 0 && --m_pause > 0);
    if (!rests) Centre(g_ScenePlace.GetFocusPosition());
    m_marks->updateMapMarkers();
}

// --- Where the picture lies ------------------------------------------------------------------------------------------

Vec2 MapViewport::PicturePoint(MapPoint point) const { return MapPicturePoint(point, m_picture->contentSize().height); }

MapPoint MapViewport::PointAt(Vec2 screenPoint) const {
    const Vec2 point = m_picture->toLocal(screenPoint);
    // Node coordinates grow upwards, while MapPointOfPicture() counts down from the top.
    return MapPointOfPicture(point.x, m_picture->contentSize().height - point.y);
}

bool MapViewport::IsOnPicture(MapPoint point) const {
    const auto [x, y] = PicturePoint(point);
    return x >= 0 && y >= 0 && x < m_picture->contentSize().width && y < m_picture->contentSize().height;
}

void MapViewport::Centre(MapPoint point) { PlacePicture(Rect{{}, contentSize()}.center() - PicturePoint(point)); }

/// A picture that does not fill the viewport stays in its middle.
void MapViewport::PlacePicture(Vec2 corner) {
    // With a viewport of 300 and a picture of 1000, spare is -700 and the corner stays between
    // -700 and 0, so no edge shows a gap. A picture of 200 leaves 100 and is put at 50. The split
    // also keeps std::clamp from getting a lower bound above the upper one, which is undefined.
    const auto clamp = [](float at, float spare) { return spare >= 0 ? spare / 2 : std::clamp(at, spare, 0.f); };
    m_picture->setPosition(clamp(corner.x, contentSize().width - m_picture->contentSize().width),
                           clamp(corner.y, contentSize().height - m_picture->contentSize().height));
}

// --- A finger --------------------------------------------------------------------------------------------------------

bool MapViewport::Grab(Vec2 point) {
    if (!hit(point)) return false;
    m_finger = {toLocal(point), toLocal(point)};
    return true;
}

void MapViewport::Drag(Vec2 point) {
    const Vec2 local = toLocal(point);
    // Once a drag has begun, small movements count too, and a return to the start no longer makes
    // it a tap.
    if (!m_finger || !(m_finger->dragged || AreApart(local, m_finger->start))) return;
    m_finger->dragged = true;
    // Until the slack is passed, last still equals start, so the first step catches up: from 100,
    // a finger at 105 moves nothing, and at 110 the picture moves by 10.
    PlacePicture(m_picture->position() + local - std::exchange(m_finger->last, local));
}

bool MapViewport::Release(Vec2 point) {
    const std::optional<Finger> finger = std::exchange(m_finger, std::nullopt);
    m_pause = kPauseFrames;
    return finger && !finger->dragged && !AreApart(toLocal(point), finger->start);
}

// --- The marker ------------------------------------------------------------------------------------------------------

void MapViewport::ShowMarker(MapPoint point) {
    m_marker->setPosition(PicturePoint(point));
    m_marker->setVisible(true);
}

void MapViewport::ShowSearched(MapPoint point, std::string_view coordinates) {
    if (!m_coordinates) return;
    m_coordinates->setText(coordinates);
    m_coordinates->setPosition(PicturePoint(point));
    m_coordinates->setVisible(true);
    ShowMarker(point);
    Centre(point);
    // Without the pause the next update would centre on the scene's focus again and take the
    // searched point out of the middle.
    m_pause = kPauseFrames;
}

void MapViewport::HideMarker() {
    m_marker->setVisible(false);
    if (m_coordinates) m_coordinates->setVisible(false);
}
