#pragma once

#include "core/world/Place.h"

#include <cstdint>
#include <optional>
#include <string_view>

class KSprControl;
struct ObjNameColor;

enum class ObjNodeEnd { OutOfView = 1, Removed = 2 };

struct ScreenOffset {
    float right = 0, up = 0;  ///< pixels
};

/// What the header of a sprite file says.
struct SpriteFacts {
    int frames = 0, directions = 0;
    int interval = 0;  ///< between frames
};

/// One frame of a sprite at a place in the world.
struct WorldImage {
    std::string_view sprite;
    uint32_t spriteId = 0;  ///< g_FileName2Id of that name
    int frame = 0;
    MapPoint point;
    int height = 0;  ///< pixels above the ground
};

/// The drawing of the world: ground objects, missiles and effects, and what the scene knows of its own picture.
struct DrawPort {
    virtual ~DrawPort() = default;

    virtual std::optional<SpriteFacts> GetImageParam(std::string_view /*sprite*/) { return {}; }

    // --- Ground objects ---
    virtual void DrawObject(int /*object*/, const KSprControl& /*image*/, MapPoint) {}
    virtual void DrawPrimitives_obj(int /*object*/, MapPoint, std::string_view /*name*/, const ObjNameColor&) {}
    virtual void ClearObjNode(int /*object*/, ObjNodeEnd) {}

    // --- Characters: level of detail, markers ---
    /// 0: full detail.
    virtual int ResolveMobilePlayerRenderLod(int /*npc*/, int /*distance*/, bool /*important*/) { return 0; }
    virtual bool ShouldSkipMobilePlayerBodyForTextureCap(int /*npc*/, bool /*important*/) { return false; }
    // For a player in less detail: whether it is due to be drawn anew, and the cheap way when not, which may fail.
    virtual bool ShouldUpdateMobilePlayerOverlay(int /*npc*/, int /*level*/) { return true; }
    virtual bool UpdateNpcOtherPositionOnly(int /*npc*/) { return false; }
    virtual bool ShouldUpdateMobilePlayerBody(int /*npc*/, int /*level*/) { return true; }
    virtual bool SubmitCachedMobilePlayerBody(int /*npc*/) { return false; }
    virtual void ClearOtherNode(int /*npc*/) {}    ///< it has left the view: what stands over its head goes
    virtual void ShowAttackMarker(int /*npc*/) {}  ///< where the character is shown
    virtual void HideAttackMarker() {}

    // --- Missiles and effects ---
    /// How far from its place a missile is shown, between two logic frames.
    virtual ScreenOffset GetMobileMissilePresentationScreenOffset(int /*missle*/) const { return {}; }
    virtual void DrawMissle(int /*missle*/, const WorldImage&) {}
    virtual void DrawEffect(const WorldImage&, int /*followedNpc*/) {}  ///< 0: it follows nobody
    // The missile's age and the world's frame number as they are shown, between two logic frames.
    virtual float GetMobileMissilePresentationLife(int /*missle*/, int life) const { return life; }
    virtual double GetMobilePresentationLogicTime(uint32_t frame) const { return frame; }
    virtual void InvalidateMobileMissileRenderState(int /*missle*/) {}  ///< its slot was taken or freed
};
extern DrawPort* g_pDraw;  ///< never null
