#include "sample/world/art/Clip.h"

#include "base/file/SprWriter.h"
#include "sample/world/FlareArt.h"

#include <algorithm>
#include <cmath>

namespace {

/// Of pictures around the feet, which it always holds.
struct Bounds {
    int left = 0, top = 0, right = 1, bottom = 1;

    void Add(const Cel& cel) {
        left = std::min(left, cel.x);
        top = std::min(top, cel.y);
        right = std::max(right, cel.x + cel.picture.width);
        bottom = std::max(bottom, cel.y + cel.picture.height);
    }
};

/// A sprite starts a run wherever the alpha changes, so few steps make it much smaller.
void CoarsenAlpha(engine::Image& picture) {
    constexpr int kStep = 17;
    for (size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = (picture.rgba[i] + kStep / 2) / kStep * kStep;
}

void RemoveShadow(engine::Image& bright, int darkerThan) {
    constexpr int kSolid = 200;
    for (size_t i = 0; i < bright.rgba.size(); i += 4) {
        uint8_t* const pixel = &bright.rgba[i];
        if (std::max({pixel[0], pixel[1], pixel[2]}) < darkerThan && pixel[3] < kSolid) pixel[3] = 0;
    }
}

Cel CelOf(const FlareAnimation& animation, size_t direction, size_t number, ArtStyle style) {
    const FlareFrame& frame = animation.directions.at(direction).at(number);
    Cel cel{BrightPart(FlarePicture(animation.sheet), frame.x, frame.y, frame.width, frame.height), -frame.feetX,
            -frame.feetY};
    RemoveShadow(cel.picture, style.shadow);
    return cel;
}

/// Enlarges around the feet, so that parts which are enlarged apart still meet.
Cel Merged(const Cels& layers, double scale) {
    constexpr int kRim = 3;  // for what the filter smears
    Bounds bounds;
    for (const Cel& layer : layers) bounds.Add(layer);
    Canvas merged(bounds.right - bounds.left, bounds.bottom - bounds.top);
    for (const Cel& layer : layers) merged.Place(layer.picture, layer.x - bounds.left, layer.y - bounds.top);

    const auto enlarged = [=](int length) { return static_cast<int>(std::ceil(length * scale)) + kRim; };
    const int feetX = enlarged(-bounds.left), feetY = enlarged(-bounds.top);
    Canvas large(feetX + enlarged(bounds.right), feetY + enlarged(bounds.bottom));
    large.Place(merged.Picture(), feetX + bounds.left * scale, feetY + bounds.top * scale, scale);
    return CelOf(large, feetX, feetY);
}

}  // namespace

Cel CelOf(const Canvas& canvas, int feetX, int feetY) {
    engine::Image whole = canvas.Picture();
    CoarsenAlpha(whole);
    const auto pixel = [&](int x, int y) { return whole.rgba.begin() + 4 * (y * whole.width + x); };
    int left = whole.width, top = whole.height, right = 0, bottom = 0;
    for (int y = 0; y < whole.height; y++) {
        for (int x = 0; x < whole.width; x++) {
            if (pixel(x, y)[3] == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    }
    if (right == 0) return {{1, 1, std::vector<uint8_t>(4)}};

    Cel cel{{right - left, bottom - top}, left - feetX, top - feetY};
    for (int y = top; y < bottom; y++) cel.picture.rgba.insert(cel.picture.rgba.end(), pixel(left, y), pixel(right, y));
    return cel;
}

Clip ArtClip(const std::vector<std::string>& layers, std::string_view action, ArtStyle style) {
    std::vector<FlareAnimation> animations;
    for (const std::string& layer : layers) animations.push_back(FlareAnimationOf(layer, action));

    const auto& directions = animations.at(0).directions;
    Clip clip(directions.size());
    for (int direction = 0; direction < std::ssize(clip); direction++) {
        const int source = clip.size() == kClipDirections ? ArtDirection(direction) : direction;
        for (size_t number = 0; number < directions[source].size(); number++) {
            Cels cels;
            for (const FlareAnimation& animation : animations) cels.push_back(CelOf(animation, source, number, style));
            clip[direction].push_back(Merged(cels, style.scale));
        }
    }
    return clip;
}

Clip Lifted(Clip clip, int pixels) {
    for (Cels& cels : clip)
        for (Cel& cel : cels) cel.y -= pixels;
    return clip;
}

Clip Slowed(const Clip& clip, int times) {
    Clip slow;
    for (const Cels& cels : clip) {
        Cels& repeated = slow.emplace_back();
        for (const Cel& cel : cels) repeated.insert(repeated.end(), times, cel);
    }
    return slow;
}

Clip ShadowClip(int radius, int directions, int frames) {
    Canvas canvas(2 * radius, radius);
    canvas.Glow(radius, radius / 2., radius, {0, 0, 0}, 0.55, 0.5);
    return Clip(directions, Cels(frames, CelOf(canvas, radius, radius / 2)));
}

engine::Bytes Sprite(const Clip& clip) {
    Bounds bounds{.left = -1};  // the client takes a centre of (0, 0) for none
    for (const Cels& cels : clip)
        for (const Cel& cel : cels) bounds.Add(cel);

    SprWriter sprite(bounds.right - bounds.left, bounds.bottom - bounds.top);
    sprite.head.centreX = static_cast<uint16_t>(-bounds.left);
    sprite.head.centreY = static_cast<uint16_t>(-bounds.top);
    sprite.head.directions = static_cast<uint16_t>(clip.size());
    for (const Cels& cels : clip)
        for (const auto& [picture, x, y] : cels)
            sprite.AddFrame(picture.rgba, picture.width, picture.height, x - bounds.left, y - bounds.top);
    return sprite.Finish();
}
