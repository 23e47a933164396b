#pragma once

#include "core/Pools.h"
#include "engine/draw/Texture.h"
#include "scene/draw/DrawQueue.h"
#include "scene/draw/RepresentUnits.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

class WorldView;

/// The quads of each player's body as it was last drawn, measured from its feet. So it can be shown again wherever the player
/// has walked, without looking up a sprite.
class BodyCache {
public:
    explicit BodyCache(WorldView& view) : m_view(view) {}

    /// Draws the body of any character, and keeps a player's. The images are sprite frames.
    void DrawCachedMobileNpcBody(int npc, std::span<const KRUImage> images, NpcStateGraphic tint);

    bool Holds(int npc) const;
    /// Draws it as it was. False, and nothing is drawn, when there is none or one of its textures is gone.
    bool SubmitCachedMobilePlayerBody(int npc);

    void ClearCachedMobileNpcBody(int npc);

private:
    struct MobileBodyQuad {
        engine::Weak<engine::Texture> texture;
        engine::Vec2 lowerLeft;  ///< from the feet
    };
    struct Body {
        uint32_t id = 0;  ///< the character's
        std::vector<KRUImage> images;
        RepresentShader shader;
        std::vector<MobileBodyQuad> quads;
        bool whole = false;  ///< every image was found
    };
    static void Build(Body& body, std::span<const KRUImage> images);

    WorldView& m_view;
    std::array<Body, kMaxNpc> m_bodies;
};
