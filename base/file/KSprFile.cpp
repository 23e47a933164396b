/*
 * Checks the tables of a sprite once and then hands out views into its bytes. Palette and
 * FrameTable rely on the size test in FromBytes, while Frame tests the place of its frame itself.
 * The views last no longer than the bytes that the sprite holds.
 */
#include "base/file/KSprFile.h"

#include <cstring>
#include <utility>

std::optional<KSprFile> KSprFile::FromBytes(engine::Bytes bytes) {
    KSprFile sprite;
    if (bytes.size() < sizeof(SPRHEAD)) return {};
    std::memcpy(&sprite.m_head, bytes.data(), sizeof(SPRHEAD));
    if (sprite.m_head.signature != kSprSignature || HeadSize(sprite.m_head) > bytes.size()) return {};
    sprite.m_bytes = std::move(bytes);
    return sprite;
}

std::optional<KSprFile> KSprFile::Split(engine::Bytes head, XPackElemFileRef source) {
    auto sprite = FromBytes(std::move(head));
    if (sprite) sprite->m_source = std::move(source);
    return sprite;
}

std::span<const uint8_t> KSprFile::Palette() const {
    return std::span(m_bytes).subspan(sizeof(SPRHEAD), m_head.colours * size_t{3});
}

std::span<const uint8_t> KSprFile::FrameTable() const {
    const auto size = m_head.frames * sizeof(SPROFFS);
    // The table is the last part of the head, so its start is counted back from the head's end.
    return std::span(m_bytes).subspan(HeadSize(m_head) - size, size);
}

std::span<const uint8_t> KSprFile::Frame(int frame) const {
    if (IsSplit() || frame < 0 || frame >= m_head.frames) return {};
    SPROFFS place;
    std::memcpy(&place, FrameTable().data() + frame * sizeof(place), sizeof(place));
    const auto frames = std::span(m_bytes).subspan(HeadSize(m_head));
    // Offsets count from the end of the head. The sum is taken in 64 bits: 0xFFFFFFF0 + 0x20 must
    // not wrap to 0x10 and pass.
    if (uint64_t{place.offset} + place.length > frames.size()) return {};
    return frames.subspan(place.offset, place.length);
}
