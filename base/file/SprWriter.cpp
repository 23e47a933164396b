/*
 * Turns RGBA pictures into one sprite file in memory. AddFrame copies the pictures; Finish counts
 * the visible colours, forms at most 256 groups whose means become the palette, and writes each
 * frame as runs of equal alpha. The groups are spans over one vector of colours that Halve
 * reorders in place, so that vector must outlive them and keep its size.
 */
#include "base/file/SprWriter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <unordered_map>
#include <utility>

namespace {

struct Colour {
    std::array<uint8_t, 3> rgb;
    uint64_t pixels;
};

using Colours = std::span<Colour>;

uint32_t Key(const uint8_t* rgb) { return uint32_t{rgb[0]} | uint32_t{rgb[1]} << 8 | uint32_t{rgb[2]} << 16; }

/// The channel in which the colours differ most, and by how much.
std::pair<size_t, int> WidestChannel(Colours colours) {
    std::pair<size_t, int> widest{0, 0};
    for (size_t channel = 0; channel < 3; channel++) {
        const auto [low, high] = std::ranges::minmax(colours, {}, [=](const Colour& c) { return c.rgb[channel]; });
        if (const int width = high.rgb[channel] - low.rgb[channel]; width > widest.second) widest = {channel, width};
    }
    return widest;
}

/// Cuts a group of at least two colours in the middle of its widest channel, so that rare colours far from the others stay.
std::pair<Colours, Colours> Halve(Colours colours) {
    const auto value = [channel = WidestChannel(colours).first](const Colour& c) { return c.rgb[channel]; };
    std::ranges::sort(colours, {}, value);
    // Values 10, 20 and 200 give the middle 105 and the groups {10, 20} and {200}. The lowest
    // value is never above the middle and, if the values differ, the highest is always above it,
    // so neither part is empty.
    const int middle = (value(colours.front()) + value(colours.back())) / 2;
    const auto cut = static_cast<size_t>(std::ranges::upper_bound(colours, middle, {}, value) - colours.begin());
    return {colours.first(cut), colours.subspan(cut)};
}

std::vector<Colours> GroupColours(Colours all) {
    std::vector<Colours> groups;
    if (all.size() <= kMostColours) {
        for (auto& colour : all) groups.push_back({&colour, 1});
        return groups;
    }
    // Width counts for more than pixels: 4 pixels over a width of 100 score 2 * 10000 = 20000,
    // 10000 pixels over a width of 10 only 100 * 100 = 10000. A single colour scores 0, so Halve
    // does not get it while a larger group remains.
    const auto spread = [](Colours group) {
        uint64_t pixels = 0;
        for (const auto& colour : group) pixels += colour.pixels;
        const double width = WidestChannel(group).second;
        return std::sqrt(static_cast<double>(pixels)) * width * width;
    };
    // spreads[i] belongs to groups[i], so both change together.
    std::vector<double> spreads = {spread(all)};
    groups = {all};
    while (groups.size() < kMostColours) {
        const auto widest = static_cast<size_t>(std::ranges::max_element(spreads) - spreads.begin());
        const auto [low, high] = Halve(groups[widest]);
        groups[widest] = low;
        spreads[widest] = spread(low);
        groups.push_back(high);
        spreads.push_back(spread(high));
    }
    return groups;
}

// Weighted by pixels and rounded down: red 10 on 3 pixels and 20 on 1 gives 50 / 4 = 12. Each
// counted colour has at least one pixel, so the divisor is not 0.
std::array<uint8_t, 3> Mean(Colours group) {
    std::array<uint64_t, 3> sum{};
    uint64_t pixels = 0;
    for (const auto& colour : group) {
        for (size_t i = 0; i < 3; i++) sum[i] += colour.rgb[i] * colour.pixels;
        pixels += colour.pixels;
    }
    return {static_cast<uint8_t>(sum[0] / pixels), static_cast<uint8_t>(sum[1] / pixels),
            static_cast<uint8_t>(sum[2] / pixels)};
}

template <class Record>
void Append(engine::Bytes& out, const Record& record) {
    out.resize(out.size() + sizeof(record));
    std::memcpy(out.data() + out.size() - sizeof(record), &record, sizeof(record));
}

}  // namespace

SprWriter::SprWriter(int width, int height) {
    head.signature = kSprSignature;
    head.width = static_cast<uint16_t>(width);
    head.height = static_cast<uint16_t>(height);
    head.directions = 1;
}

void SprWriter::AddFrame(std::span<const uint8_t> rgba, int width, int height, int offsetX, int offsetY) {
    const SPRFRAME place = {static_cast<uint16_t>(width), static_cast<uint16_t>(height), static_cast<uint16_t>(offsetX),
                            static_cast<uint16_t>(offsetY)};
    // Computed from the narrowed sizes, so that the stored size and the pixels agree. `rgba` must
    // hold at least that much, 200 bytes for 10 by 5.
    const auto pixels = rgba.first(size_t{4} * place.width * place.height);
    m_frames.push_back({place, {pixels.begin(), pixels.end()}});
}

engine::Bytes SprWriter::Finish() const {
    // Pixels with alpha 0 are not counted, so their hidden colours take no place in the palette.
    std::unordered_map<uint32_t, uint64_t> counts;
    for (const auto& frame : m_frames)
        for (size_t i = 0; i < frame.rgba.size(); i += 4)
            if (frame.rgba[i + 3] != 0) counts[Key(&frame.rgba[i])]++;
    std::vector<Colour> colours;
    for (const auto& [key, pixels] : counts)
        colours.push_back(
            {{static_cast<uint8_t>(key), static_cast<uint8_t>(key >> 8), static_cast<uint8_t>(key >> 16)}, pixels});
    std::ranges::sort(colours, {}, &Colour::rgb);  // the same pictures always give the same file

    engine::Bytes palette;
    std::unordered_map<uint32_t, uint8_t> indexOf;
    for (const auto group : GroupColours(colours)) {
        // The palette's size before Append gives the group's index: 0 at first, 1 after 3 bytes.
        // With at most 256 groups it fits a byte.
        for (const auto& colour : group) indexOf[Key(colour.rgb.data())] = static_cast<uint8_t>(palette.size() / 3);
        Append(palette, Mean(group));
    }

    engine::Bytes table, frames;
    for (const auto& [place, rgba] : m_frames) {
        const auto start = frames.size();
        Append(frames, place);
        for (size_t i = 0; i < rgba.size();) {
            // A run has at least one pixel and at most 255, as its count is one byte: 300 opaque
            // pixels become runs of 255 and 45.
            const auto alpha = rgba[i + 3];
            size_t end = i;
            while (end < rgba.size() && end - i < size_t{4} * 255 && rgba[end + 3] == alpha) end += 4;
            frames.push_back(static_cast<uint8_t>((end - i) / 4));
            frames.push_back(alpha);
            // i moves on for transparent pixels too, since the outer loop has no step of its own.
            for (; i < end; i += 4)
                if (alpha != 0) frames.push_back(indexOf[Key(&rgba[i])]);
        }
        Append(table, SPROFFS{static_cast<uint32_t>(start), static_cast<uint32_t>(frames.size() - start)});
    }

    // A copy, so `head` stays as the caller set it and more frames may follow a Finish.
    auto full = head;
    full.frames = static_cast<uint16_t>(m_frames.size());
    full.colours = static_cast<uint16_t>(palette.size() / 3);
    engine::Bytes sprite;
    Append(sprite, full);
    for (const auto& part : {palette, table, frames}) sprite.insert(sprite.end(), part.begin(), part.end());
    return sprite;
}
