#pragma once

#include "base/file/SprFormat.h"
#include "base/file/XPackElemFileRef.h"
#include "engine/io/Files.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

/// A sprite as it was read: header, palette and frame table, and all frames too unless its pack stores each frame by itself.
class KSprFile {
public:
    /// Nothing when the bytes are no sprite or its tables reach past their end.
    static std::optional<KSprFile> FromBytes(engine::Bytes bytes);

    /// The head of a split sprite; `source` says where its frames lie.
    static std::optional<KSprFile> Split(engine::Bytes head, XPackElemFileRef source);

    const SPRHEAD& Head() const { return m_head; }
    std::span<const uint8_t> Palette() const;  ///< 3 bytes a colour: red, green, blue
    size_t Size() const { return m_bytes.size(); }

    bool IsSplit() const { return m_source.archive != nullptr; }
    const XPackElemFileRef& Source() const { return m_source; }

    /// The bytes of one frame, its SPRFRAME first; empty when there is no such frame or it leaves the sprite. The frames of a
    /// split sprite come from SprGetFrame.
    std::span<const uint8_t> Frame(int frame) const;

    std::span<const uint8_t> FrameTable() const;

    static size_t HeadSize(const SPRHEAD& head) {  ///< header, palette and frame table
        return sizeof(SPRHEAD) + head.colours * size_t{3} + head.frames * sizeof(SPROFFS);
    }

private:
    SPRHEAD m_head{};
    engine::Bytes m_bytes;
    XPackElemFileRef m_source;
};
