#pragma once

#include "sample/world/Canvas.h"

#include <string>
#include <string_view>
#include <vector>

/// One picture of something that stands in the world.
struct Cel {
    engine::Image picture;
    int x = 0, y = 0;  ///< of its upper left corner, seen from the feet
};
Cel CelOf(const Canvas& canvas, int feetX, int feetY);  ///< without the empty rim

using Cels = std::vector<Cel>;   ///< as they play
using Clip = std::vector<Cels>;  ///< by direction: the first looks down, the others follow clockwise

inline constexpr int kClipDirections = 8;
inline constexpr double kFigureScale = 1.3;  ///< makes a man of the art reach up to below his name

/// Which of the art's directions is this one of the game's.
constexpr int ArtDirection(int direction) { return (direction + 6) % kClipDirections; }

/// The art's shadows are painted in: they let the ground through and are darker than one of these.
inline constexpr int kKeepShadow = 0, kBlackShadow = 24, kGreyShadow = 104;

struct ArtStyle {
    double scale = kFigureScale;
    int shadow = kBlackShadow;  ///< which is removed
};

/// An action of the art's animations, laid one over the other. Fewer than eight directions stay in the art's order.
Clip ArtClip(const std::vector<std::string>& layers, std::string_view action, ArtStyle style = {});

Clip Lifted(Clip clip, int pixels);
Clip Slowed(const Clip& clip, int times);  ///< for what the client plays at one picture a logic frame

/// A soft oval, of which a figure needs one for each of its frames.
Clip ShadowClip(int radius, int directions, int frames);

engine::Bytes Sprite(const Clip& clip);  ///< its centre is the feet
