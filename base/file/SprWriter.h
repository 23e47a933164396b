#pragma once

#include "base/file/SprFormat.h"
#include "engine/io/Files.h"

#include <cstdint>
#include <span>
#include <vector>

/// Builds a sprite file from pictures. All frames share one palette; beyond 256 colours the nearest ones become one.
class SprWriter {
public:
    SprWriter(int width, int height);  ///< the full area, in which frames have their offsets

    SPRHEAD head{};  ///< centre, directions, interval and draw kind are the caller's to set

    /// `rgba` holds 4 bytes a pixel, top row first, alpha apart from the colour.
    void AddFrame(std::span<const uint8_t> rgba, int width, int height, int offsetX = 0, int offsetY = 0);

    engine::Bytes Finish() const;

private:
    struct Frame {
        SPRFRAME place;
        engine::Bytes rgba;
    };
    std::vector<Frame> m_frames;
};
