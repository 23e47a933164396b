/*
 * Decodes the run-length coded frames of sprites into RGBA textures, and passes encoded pictures
 * on to the engine. Each request looks in the engine's texture cache first; on a miss the sprite
 * comes from `m_ImageStore`, and `MakeTexture` checks the frame, applies the palette and adds the
 * texture under its key. `findinidata_one` works frame by frame and can also report measures,
 * while `findinidata_new` makes all frames at once. The two use different name ids, so their
 * textures are kept apart.
 */
#include "scene/draw/Kgetinidata.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "engine/draw/ImageFile.h"
#include "engine/draw/Texture.h"
#include "engine/io/Log.h"
#include "scene/draw/ImageStore.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <ranges>
#include <set>
#include <span>
#include <string>
#include <vector>

Kgetinidata _getinidata;

namespace {

struct Colour {
    uint8_t red = 0, green = 0, blue = 0;
    uint8_t mostAlpha = 255;  ///< runs with a higher alpha are cut to it
};
using Palette = std::array<Colour, kMostColours>;

struct Pixel {
    uint8_t red, green, blue, alpha;
};
// The pixels are handed on as raw bytes, four to each, so there must be no padding.
static_assert(sizeof(Pixel) == 4);

enum class Light { Plain, Glow, GlowKeepingColours };

/// A colour that glows is no more opaque than it is bright, and dark ones are brightened a little.
Colour Glowing(Colour colour, Light light) {
    const int brightest = std::max({colour.red, colour.green, colour.blue});
    // (100, 60, 20) has 100 as its brightest channel and gains (254 - 100) / 8 = 19: it becomes
    // (119, 79, 39) with an alpha of at most 100. For 255 the division gives 0, so no channel can
    // overflow.
    const int more = light == Light::GlowKeepingColours ? 0 : (254 - brightest) / 8;
    const auto brighter = [more](uint8_t channel) { return static_cast<uint8_t>(channel + more); };
    return {brighter(colour.red), brighter(colour.green), brighter(colour.blue), static_cast<uint8_t>(brightest)};
}

/// Colours that the sprite doesn't have are black.
Palette ReadPalette(std::span<const uint8_t> bytes, Light light) {
    Palette palette;
    // Spare colours and an incomplete last one are left out.
    const auto count = std::min(bytes.size() / 3, palette.size());
    for (size_t i = 0; i < count; i++) palette[i] = {bytes[i * 3], bytes[i * 3 + 1], bytes[i * 3 + 2]};
    // This includes the entries that the sprite did not fill: black is given a highest alpha of 0,
    // so pixels that use them vanish when glowing.
    if (light != Light::Plain)
        for (auto& colour : palette) colour = Glowing(colour, light);
    return palette;
}

/// Pixels behind the last run stay as they are; false when the runs are damaged.
bool DecodeRuns(std::span<const uint8_t> runs, const Palette& palette, std::span<Pixel> pixels) {
    // A run is a count, an alpha and, unless the alpha is 0, one palette index for each pixel. The
    // bytes 3, 0, 2, 255, 5, 7 skip three pixels and then set two opaque ones in colours 5 and 7.
    while (!runs.empty()) {
        // `pixels` shrinks with each run, so this compares the count with the room that is left.
        if (runs.size() < 2 || runs[0] > pixels.size()) return false;
        const size_t count = runs[0];
        const auto alpha = runs[1];
        runs = runs.subspan(2);
        if (alpha != 0) {
            if (count > runs.size()) return false;
            for (size_t i = 0; i < count; i++) {
                const auto& colour = palette[runs[i]];
                pixels[i] = {colour.red, colour.green, colour.blue, std::min(alpha, colour.mostAlpha)};
            }
            runs = runs.subspan(count);
        }
        pixels = pixels.subspan(count);
    }
    return true;
}

/// Who draws the world asks again in every frame: one line is enough.
engine::Texture* Refuse(std::string_view name, int frame, std::string_view reason) {
    static std::set<std::string> s_told;
    const auto line = std::string(name) + ", frame " + std::to_string(frame) + ": " + std::string(reason);
    // The set holds name, frame and reason together, so another reason for the same frame is told
    // too. After 1000 different lines nothing more is logged.
    if (s_told.size() < 1000 && s_told.insert(line).second) engine::log(engine::LogLevel::Warning, "sprite", line);
    return nullptr;
}

SPRFRAME FramePlace(std::span<const uint8_t> frame) {
    SPRFRAME place{};
    // Copied, because the bytes need not be aligned for the struct. A frame that is too short
    // leaves all fields 0 and so counts as having no pixels.
    if (frame.size() >= sizeof(place)) std::memcpy(&place, frame.data(), sizeof(place));
    return place;
}

/// 0 for a size that no picture has: a few damaged bytes may claim gigabytes.
size_t PixelsOf(std::span<const uint8_t> frame) {
    constexpr size_t kMostPixels = 4096 * 4096;
    const auto place = FramePlace(frame);
    // Multiplied as `size_t`, so that large sides can't overflow. Only the product is limited:
    // 8192 by 2048 is still accepted.
    const auto count = size_t{place.width} * place.height;
    return count <= kMostPixels ? count : 0;
}

engine::Texture* MakeTexture(const engine::TextureKey& key, KISImageObj& image, std::string_view name, int frame,
                             Light light) {
    const auto bytes = image.Frame(frame);
    if (bytes.size() < sizeof(SPRFRAME)) return Refuse(name, frame, "frame_data_missing");
    const auto place = FramePlace(bytes);
    const auto count = PixelsOf(bytes);
    if (count == 0) return Refuse(name, frame, "invalid_frame_size");

    // All pixels start as transparent black, and that is what skipped runs and those behind the
    // last run keep.
    std::vector<Pixel> pixels(count);
    if (!DecodeRuns(bytes.subspan(sizeof(SPRFRAME)), ReadPalette(image.Palette(), light), pixels))
        return Refuse(name, frame, "frame_decode_failed");
    const std::span rgba(reinterpret_cast<uint8_t*>(pixels.data()), count * sizeof(Pixel));
    engine::cleanEdges(rgba, place.width, place.height);  // here, where it needs no copy
    auto* texture = engine::textures().addPixels(key, rgba, place.width, place.height, engine::Alpha::Straight, false);
    return texture ? texture : Refuse(name, frame, "texture_create_failed");
}

/// Effects glow by themselves, but for those in one folder; others when they are asked to.
Light ChooseLight(const SPRHEAD& head, std::string_view name, const SPRFRAMSINFO& info) {
    // Converted once to the encoding in which names are compared here.
    static const std::string kPlainFolder = Gbk("游戏资源");
    const bool effect = head.drawKind == 1 || head.drawKind == 2;
    // An effect ignores the caller's `glow`, and any other sprite ignores the folder.
    // `keep_colours` has no say unless the result is a glow.
    const bool glow = effect ? name.find(kPlainFolder) == name.npos : info.glow;
    if (!glow) return Light::Plain;
    return info.keep_colours ? Light::GlowKeepingColours : Light::Glow;
}

void Fill(SPRFRAMSINFO& info, const SPRHEAD& head, const SPRFRAME& place, uint32_t id) {
    info.frame_count = head.frames;
    info.sprite_width = head.width;
    info.sprite_height = head.height;
    info.centre_x = head.centreX;
    info.centre_y = head.centreY;
    info.frame_width = place.width;
    info.frame_height = place.height;
    info.frame_offset_x = place.offsetX;
    info.frame_offset_y = place.offsetY;
    info.interval = head.interval;
    info.name_id = id;
}

bool Contains(std::string_view name, std::string_view lowerText) {
    // `lowerText` must already be in lower case, as only the name's letters are converted. The
    // text may stand anywhere in the name, not just at its end.
    const auto same = [](char a, char b) { return (a >= 'A' && a <= 'Z' ? a + 32 : a) == b; };
    return !std::ranges::search(name, lowerText, same).empty();
}

// Not the id that `findinidata_one` uses: `SprFrame` therefore finds what `findinidata_new` and
// `getpicPath` have made.
uint32_t InterfaceId(std::string_view name) { return g_FileName2Id(g_StrLower(std::string(name))); }

}  // namespace

engine::Texture* Kgetinidata::findinidata_one(std::string_view name, int frame, SPRFRAMSINFO* info, PackName form) {
    if (!Contains(name, ".spr")) return nullptr;
    // The key says nothing about the light, so the first decoding settles the look for as long as
    // the texture is kept.
    const engine::TextureKey key(KImageStore2::ImageNameToId(name), frame);
    auto* texture = engine::textures().find(key);
    // Without `info` a known texture needs no sprite. With it the sprite is opened all the same,
    // because the measures are in its head and frame.
    if (texture && !info) return texture;

    const auto image = m_ImageStore.GetImage(name, form);
    if (!image) return nullptr;
    const auto& head = image->Head();
    if (frame < 0 || frame >= head.frames) return Refuse(name, frame, "frame_index_out_of_range");
    const auto light = info ? ChooseLight(head, name, *info) : Light::Plain;
    // Filled in before the texture is made, so the caller has the measures even if decoding fails.
    if (info) Fill(*info, head, FramePlace(image->Frame(frame)), key.id());
    if (!texture) texture = MakeTexture(key, *image, name, frame, light);
    // After a failure the wish stays set, so a retry with the same `info` still asks for the glow.
    if (texture && info) info->glow = false;
    return texture;
}

engine::Texture* Kgetinidata::findinidata_new(std::string_view name, int* frameCount, PackName form) {
    if (Contains(name, ".png") || Contains(name, ".jpg")) {
        auto* picture = getpicPath(name, form);
        if (picture && frameCount) *frameCount = 1;
        return picture;
    }
    if (!Contains(name, ".spr")) return nullptr;
    const auto image = m_ImageStore.GetImage(name, form);
    if (!image) return nullptr;
    if (frameCount) *frameCount = image->Head().frames;
    const auto id = InterfaceId(name);
    const auto isMade = [id](int frame) { return engine::textures().find({id, frame}) != nullptr; };
    // The engine may have let go of single textures, so all are checked; if none is missing,
    // nothing is decoded.
    if (std::ranges::all_of(std::views::iota(0, int{image->Head().frames}), isMade)) return SprFrame(name, 0);

    // Frames may share their bytes, so a small file can name more of them than any memory holds.
    constexpr size_t kMostPixelsOfAll = 8192 * 8192;
    // The sum is checked before any texture is made, so a refusal leaves no half-made set. The
    // limit equals four frames of 4096 by 4096; a fifth would exceed it. A frame that is too large
    // by itself adds 0 here and is refused by `MakeTexture`.
    size_t pixels = 0;
    for (int i = 0; i < image->Head().frames; i++)
        if ((pixels += PixelsOf(image->Frame(i))) > kMostPixelsOfAll) return Refuse(name, i, "rgba_allocation_failed");
    // A damaged frame is reported and passed over while the others are still made. The result is
    // null only if frame 0 has no texture.
    for (int i = 0; i < image->Head().frames; i++)
        if (!isMade(i)) MakeTexture({id, i}, *image, name, i, Light::Plain);
    return engine::textures().find({id, 0});
}

engine::Texture* Kgetinidata::getpicPath(std::string_view name, PackName form) {
    // Frame 0, as for a sprite, so that `SprFrame(name, 0)` finds pictures too.
    const engine::TextureKey key(InterfaceId(name), 0);
    if (auto* known = engine::textures().find(key)) return known;
    const auto bytes = KPakFile::ReadBytes(name, form);
    return bytes ? engine::textures().addEncoded(key, *bytes) : nullptr;
}

engine::Texture* SprFrame(std::string_view name, int frame) {
    return engine::textures().find({InterfaceId(name), frame});
}
