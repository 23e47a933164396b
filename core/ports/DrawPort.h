#pragma once

#include <optional>
#include <string_view>

/// What the header of a sprite file says.
struct SpriteFacts {
    int frames = 0, directions = 0;
    int interval = 0;  ///< between frames
};

/// The drawing of the world: ground objects, missiles and effects, and what the scene knows of its own picture.
struct DrawPort {
    virtual ~DrawPort() = default;

    virtual std::optional<SpriteFacts> GetImageParam(std::string_view /*sprite*/) { return {}; }

    // --- Ground objects ---

    // --- Characters: level of detail, markers ---

    // --- Missiles and effects ---
};
extern DrawPort* g_pDraw;  ///< never null
