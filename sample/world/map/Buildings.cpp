/*
 * Turns the things that stand on a map into records for the client and gathers the pictures they
 * show as frames of sprites. The constructor does all the work: it cuts away what painted things
 * hide, sorts each thing by how it is drawn, and then adds the circles and covers from the text.
 * Each record asks FrameOf for its frame number, which fills m_frames on the way. Sprites writes
 * those same frames out, so the numbers in the records fit its sprites.
 */
#include "sample/world/map/Buildings.h"

#include "base/file/SprWriter.h"
#include "sample/world/map/Overlap.h"
#include "sample/world/map/Tiles.h"

#include <algorithm>

namespace maps {

/// The ground is drawn first. So a building leaves out what a tree or a wall that is painted in front of it hides.
static engine::Image SeenPart(const Land& land, const Thing& thing, const std::vector<Thing>& painted) {
    engine::Image picture = thing.Picture();
    for (const Thing& other : painted) {
        if (!other.IsInFrontOf(thing) || (land.IsOutdoors() && kLowPlants.Has(other.tile))) continue;
        // Only the alpha goes to 0, so the picture keeps its size and its corner stays right. A
        // pixel in front that is no stronger than a shadow hides nothing, or a tree's shadow would
        // punch a hole into the wall behind it.
        ForOverlap(picture, thing.Corner(), other.Picture(), other.Corner(), [](uint8_t* own, const uint8_t* front) {
            if (front[3] > kDarkestShadow) own[3] = 0;
        });
    }
    return picture;
}

// Copies the rows from `from` up to but not including `to`, so 0 <= from <= to <= height must
// hold.
static engine::Image Rows(const engine::Image& picture, int from, int to) {
    const auto row = [&](int y) { return picture.rgba.begin() + 4 * picture.width * y; };
    return {picture.width, to - from, {row(from), row(to)}};
}

/// A fence runs through the middle of its tile, from one edge of its picture to the other.
static Building WithBaseLine(Building fence, int tile, uint32_t flags) {
    // On the map x grows with i - j and y with i + j, so a fence along i has slope 1 and one along
    // j has slope -1. The sixth tile of kFences has offset 5, and 5 % 4 = 1 gives -1.
    const int slope = (tile - kFences.first) % 4 < 2 ? -1 : 1;  // two along j, two along i, and so on
    // The line y = slope * x + intercept goes through the foot. With the foot at (100, 200) and
    // slope -1 the intercept is 300, and a picture from x = 68 to 132 gets the ends (68, 232) and
    // (132, 168). This must come before the anchor is moved to the left end.
    const int intercept = fence.anchor.y - slope * fence.anchor.x;
    fence.flags = flags;
    fence.anchor = {fence.topLeft.x, intercept + slope * fence.topLeft.x};
    fence.endX = fence.topRight.x;
    fence.endY = intercept + slope * fence.endX;
    fence.slope = static_cast<float>(slope);
    fence.intercept = static_cast<float>(intercept);
    return fence;
}

Buildings::Buildings(const Land& land, const Things& things, const MapText& text, std::string folder)
    : m_folder(std::move(folder)) {
    for (const Thing& thing : things.standing) {
        const engine::Image picture = SeenPart(land, thing, things.painted);
        if (land.IsOutdoors())
            Add(thing, picture, text);
        else
            points.push_back(Still(thing.tile, picture, thing.Corner(), thing.foot));
    }
    const auto middleOf = [&](const Line& line) { return land.Middle(line.numbers.at(0), line.numbers.at(1)); };
    for (const Line& line : text.Lines("exit")) AddCircle(land.Art(kCircle), middleOf(line));
    for (const Line& line : text.Lines("cover")) AddCover(land.Art(line.Whole(2)), line.Whole(2), middleOf(line));
}

void Buildings::Add(const Thing& thing, const engine::Image& picture, const MapText& text) {
    const auto isIn = [&](std::string_view word) { return std::ranges::count(text.Blocks(word), thing.place) > 0; };
    const Point corner = thing.Corner();
    if (kFences.Has(thing.tile)) {
        const Building fence = Still(thing.tile, picture, corner, thing.foot);
        if (isIn("bed"))
            branches.push_back(WithBaseLine(fence, thing.tile, Building::kBranch));
        else
            lines.push_back(WithBaseLine(fence, thing.tile, Building::kLine));
    } else if (isIn("crown")) {
        constexpr int kHeadRoom = 70;  // screen pixels above the foot
        // The tree becomes two records with the same foot. With middleY = 200 the cut is 130: rows
        // 0 to 129 are the crown, the rest stays among the points. A row counts as two map pixels,
        // so the lower part starts 260 below the corner. The cut must lie within the picture.
        const int cut = thing.art->middleY - kHeadRoom;
        aboveHeads.push_back(Still(thing.tile, Rows(picture, 0, cut), corner, thing.foot));
        points.push_back(
            Still(thing.tile, Rows(picture, cut, picture.height), {corner.x, corner.y + 2 * cut}, thing.foot));
    } else {
        points.push_back(Still(thing.tile, picture, corner, thing.foot));
    }
}

/// It lies flat, so it is anchored at the middle of its upper edge: whoever stands on it is in front.
void Buildings::AddCircle(const FlareTile& art, Point middle) {
    const engine::Image& picture = art.frames[0];
    // A picture covers 2 * height map pixels downwards, so going up by its height centres it on
    // the tile.
    const Point corner = {middle.x - picture.width / 2, middle.y - picture.height};
    // The frames are stored first, so that FrameOf finds the first of them and the record gets
    // number 0. Another exit stores the same frames again instead of adding to them.
    m_frames[kCircle] = {art.frames, art.interval};
    points.push_back(Still(kCircle, picture, corner, {middle.x, corner.y}));
    points.back().animated = 1;
}

void Buildings::AddCover(const FlareTile& art, int tile, Point middle) {
    const engine::Image& picture = art.frames[0];
    covers.push_back({.x = middle.x - picture.width / 2,
                      .y = middle.y - picture.height,
                      .sprite = NameOf(PathOf(tile)),
                      .width = static_cast<uint16_t>(picture.width),
                      .height = static_cast<uint16_t>(picture.height),
                      .frame = FrameOf(tile, picture)});
}

Building Buildings::Still(int tile, const engine::Image& picture, Point corner, Point foot) {
    // The corners are in map pixels, while width and height stay in picture pixels: a picture of
    // 64 by 100 at (0, 0) ends at (64, 200).
    const int right = corner.x + picture.width, bottom = corner.y + 2 * picture.height;
    return {.topLeft = {corner.x, corner.y},
            .topRight = {right, corner.y},
            .bottomRight = {right, bottom},
            .bottomLeft = {corner.x, bottom},
            .width = static_cast<int16_t>(picture.width),
            .height = static_cast<int16_t>(picture.height),
            .sprite = NameOf(PathOf(tile)),
            .frame = FrameOf(tile, picture),
            .anchor = {foot.x, foot.y},
            .endX = foot.x,
            .endY = foot.y};
}

// Uncut copies of a tile share one frame, because their bytes are equal; each different cut is
// appended as a new one. Appending keeps the numbers valid that were given out before.
uint16_t Buildings::FrameOf(int tile, const engine::Image& picture) {
    auto& pictures = m_frames[tile].pictures;
    const auto frame = std::ranges::find(pictures, picture.rgba, &engine::Image::rgba) - pictures.begin();
    if (frame == std::ssize(pictures)) pictures.push_back(picture);
    return static_cast<uint16_t>(frame);
}

std::map<std::string, engine::Bytes> Buildings::Sprites() const {
    std::map<std::string, engine::Bytes> sprites;
    for (const auto& [tile, frames] : m_frames) {
        // The parts of a split tree differ in height, so the head takes the size of the tallest
        // frame. No entry is empty here, since whoever makes one also puts a picture in.
        const auto& tallest = *std::ranges::max_element(frames.pictures, {}, &engine::Image::height);
        SprWriter sprite(tallest.width, tallest.height);
        sprite.head.centreX = static_cast<uint16_t>(tallest.width / 2);  // only an animated one is placed by it
        sprite.head.interval = static_cast<uint16_t>(frames.interval);
        for (const auto& picture : frames.pictures) sprite.AddFrame(picture.rgba, picture.width, picture.height);
        sprites[PathOf(tile)] = sprite.Finish();
    }
    return sprites;
}

}  // namespace maps
