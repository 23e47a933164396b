#pragma once

#include "base/file/KSprFile.h"

/// Decodes the frames of the wager's skins. Unlike the world's decoder it forgives nothing: a frame is whole, or it is refused.
namespace ZqOtt::SprCodec {

struct Shape {
    int width = 0, height = 0, frames = 0;
    bool operator==(const Shape&) const = default;
};

/// The whole canvas, top row first, four bytes a pixel, premultiplied.
using Rgba = engine::Bytes;

std::optional<Rgba> Decode(const KSprFile&, int frame);
std::optional<Rgba> DecodeExpected(const KSprFile&, int frame, Shape);  ///< only from a sprite of just that shape
std::optional<Rgba> Pixels(std::span<const uint8_t> frame, std::span<const uint8_t> palette, int width, int height);

}  // namespace ZqOtt::SprCodec
