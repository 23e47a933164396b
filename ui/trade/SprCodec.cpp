/*
 * Turns a sprite's frame into premultiplied pixels, or into nothing if any check fails. The header
 * is tested first, then, for sprites stored frame by frame, the sizes in the frame table, and last
 * the runs themselves while they are unpacked.
 */
#include "ui/trade/SprCodec.h"

#include "base/file/SprLoader.h"
#include "net/PacketReader.h"

namespace ZqOtt::SprCodec {

static constexpr int kLongestSide = 2048, kMostFrames = 512;

static bool IsCanvas(int width, int height) {
    return width >= 1 && width <= kLongestSide && height >= 1 && height <= kLongestSide;
}

std::optional<Rgba> Pixels(std::span<const uint8_t> frame, std::span<const uint8_t> palette, int width, int height) {
    const size_t colours = palette.size() / 3;
    PacketReader in(frame);
    const auto part = in.record<SPRFRAME>();
    if (!IsCanvas(width, height) || colours == 0 || colours > kMostColours || part.width == 0 || part.height == 0 ||
        part.offsetX + part.width > width || part.offsetY + part.height > height)
        return {};

    Rgba rgba(size_t(width) * height * 4);
    for (int done = 0, all = part.width * part.height; done < all;) {
        // A run is a count, an alpha and, unless the alpha is 0, one palette index for each pixel.
        // Transparent runs carry no indices, and their pixels stay zero.
        const int count = in.u8();
        const uint8_t alpha = in.u8();
        const auto indices = in.bytes(alpha ? count : 0);
        // A count of 0 would never end the loop, and one past the remainder would write outside
        // the part.
        if (!in.ok() || count == 0 || count > all - done) return {};
        for (int at = done; const uint8_t index : indices) {
            if (index >= colours) return {};
            uint8_t* const pixel =
                &rgba[4 * ((part.offsetY + at / part.width) * width + part.offsetX + at % part.width)];
            for (int channel = 0; channel < 3; channel++)
                pixel[channel] = uint8_t((palette[3 * index + channel] * alpha + 127) / 255);
            pixel[3] = alpha;
            at++;
        }
        done += count;
    }
    // Bytes left after the last pixel also refuse the frame.
    return in.left() == 0 ? std::optional(std::move(rgba)) : std::nullopt;
}

/// Of a sprite whose pack stores each frame by itself, before memory is spent on it. The size's sign says whether it is packed.
static bool HasLikelySizes(const KSprFile& sprite, int frame) {
    PacketReader table(sprite.FrameTable());
    // Widened before abs, since the smallest 32-bit number has no positive counterpart.
    const int64_t stored = table.at(frame * sizeof(SPROFFS)).i32(), size = std::abs(int64_t{table.i32()});
    // Three bytes a pixel is the worst case: runs of one pixel, each with count, alpha and index.
    const int64_t least = sizeof(SPRFRAME), most = least + int64_t{3} * sprite.Head().width * sprite.Head().height;
    return size >= least && size <= most && stored > 0 && stored <= 2 * size + 1024;
}

std::optional<Rgba> Decode(const KSprFile& sprite, int frame) {
    const SPRHEAD& head = sprite.Head();
    if (!IsCanvas(head.width, head.height) || head.frames > kMostFrames || frame < 0 || frame >= head.frames) return {};
    if (!sprite.IsSplit()) return Pixels(sprite.Frame(frame), sprite.Palette(), head.width, head.height);
    if (!HasLikelySizes(sprite, frame)) return {};
    return Pixels(SprGetFrame(sprite, frame), sprite.Palette(), head.width, head.height);
}

std::optional<Rgba> DecodeExpected(const KSprFile& sprite, int frame, Shape expected) {
    const SPRHEAD& head = sprite.Head();
    return Shape{head.width, head.height, head.frames} == expected ? Decode(sprite, frame) : std::nullopt;
}

}  // namespace ZqOtt::SprCodec
