#pragma once

#include "base/file/SprWriter.h"
#include "engine/node/Types.h"

#include <string>
#include <vector>

inline constexpr engine::Color kFrameColors[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}};

/// A sprite file whose frames tell their number: by `kFrameColors`, and each is `growth` wider than the one before.
inline std::string StripedSprite(int frames, int width, int height, int growth = 0) {
    SprWriter writer(width + frames * growth, height);
    for (int frame = 0; frame < frames; frame++, width += growth) {
        const auto [r, g, b, a] = kFrameColors[frame];
        std::vector<uint8_t> rgba;
        for (int i = 0; i < width * height; i++) rgba.insert(rgba.end(), {r, g, b, a});
        writer.AddFrame(rgba, width, height);
    }
    return std::string(engine::asText(writer.Finish()));
}
