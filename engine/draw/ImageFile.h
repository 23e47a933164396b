#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace engine {

/// Pixels in memory: four bytes each (r g b a, straight alpha), top row first.
struct Image {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
};

// The functions are safe to call from any thread.

/// Reads a PNG or a JPEG; the content decides which. Nothing when it is neither, damaged, cut short or above 64 million
/// pixels.
std::optional<Image> readImage(std::span<const uint8_t> bytes);

enum class Packing { Small, Fast };
std::vector<uint8_t> writePng(const Image& image, Packing packing = Packing::Small);

/// Gives fully transparent pixels the colour of their neighbours: a scaled picture mixes both at its edges.
void cleanEdges(std::span<uint8_t> rgba, int width, int height);

}  // namespace engine
