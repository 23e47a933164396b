#pragma once

#include "core/npc/NpcEnums.h"
#include "core/world/Place.h"
#include "engine/node/Types.h"
#include "scene/draw/SpriteName.h"

#include <climits>
#include <cstdint>
#include <span>

// What the world is drawn from. Whoever paints fills units and hands them to `getIniDataForGame`; they reach the screen in
// that order. Without a world view nothing is drawn, and a unit whose picture cannot be found is left out.

/// Bits: which point of a sprite lies on the unit's position. With none it is the corner of the sprite's full area.
enum ImageAnchor : uint8_t {
    kAnchorCentre = 1,  ///< the sprite's centre point
    kAnchorFrame = 2,   ///< the frame is not moved by its own offset: its upper left corner
};

enum class ImageType : uint8_t { Picture, Sprite };

/// One frame of a sprite, or a picture, at a place.
struct KRUImage {
    SpriteName name;
    int frame = 0;
    MapPoint point;  ///< map pixels; with `ImageStyle::local` pixels of the view, from its upper left corner
    int height = 0;  ///< above the ground
    uint8_t anchor = kAnchorCentre;
    /// A picture is a backdrop: its own point `point`, from its upper left corner, lies on that corner of the screen.
    ImageType type = ImageType::Sprite;
    uint8_t alpha = 255;  ///< counts with `ImageStyle::ghost` only

    bool operator==(const KRUImage&) const = default;
};

/// A cover that reaches out of its region. `point` is where its share begins, `shift` how far that is from the frame's corner.
/// The frame is drawn whole.
struct KRUImagePart : KRUImage {
    ViewPoint shift;
};

/// A wall. A picture that is larger than the limits is squeezed into them. The pieces of a cut wall are all the unit of the
/// whole wall, with its first point, and differ in their columns only: so they meet without a seam.
struct KRUImage4 : KRUImage {
    int mostWidth = 0, mostHeight = 0;
    int firstColumn = 0, endColumn = INT_MAX;  ///< pixels from the left edge
};

/// How the images of one call are drawn.
struct ImageStyle {
    bool local = false;  ///< fixed to the view: backgrounds and clouds
    /// Between two logic frames they move with this missile, else with this character, else with the ground.
    int npc = 0, missle = 0;
    NpcStateGraphic tint = NpcStateGraphic::None;
    bool ghost = false;  ///< all that is not transparent takes the unit's alpha
};

void getIniDataForGame(std::span<const KRUImage> images, const ImageStyle& style = {});
inline void getIniDataForGame(const KRUImage& image, const ImageStyle& style = {}) {
    getIniDataForGame(std::span(&image, 1), style);
}
void getIniDataForGame(const KRUImagePart& cover);
void getIniDataForGame(const KRUImage4& wall);

// Nothing calls these yet.
// Aids for debugging: drawn at once, so under all that waits in the queue.

struct KRepresentUnit {
    MapPoint first, second;
    int firstHeight = 0, secondHeight = 0;
    engine::Color color;  ///< of a line; points and outlines are cyan
};
enum class RepresentUnitKind { Points, Lines, Outlines };

void getIniDataForGame(std::span<const KRepresentUnit> units, RepresentUnitKind kind);
