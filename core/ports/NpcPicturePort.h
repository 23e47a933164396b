#pragma once

#include "core/npc/NpcEnums.h"
#include "core/player/MenuState.h"
#include "core/world/Place.h"

#include <cstdint>
#include <span>
#include <string_view>

/// The looks of what a character wears and rides.
struct NpcFeature {
    int helm = 0, armor = 0, weapon = 0, horse = 0, cloak = 0;
    bool operator==(const NpcFeature&) const = default;
};

/// The picture of each character, by its index: body, effects and what is written over its head. Only the drawing reads
/// anything back.
struct NpcPicturePort {
    virtual ~NpcPicturePort() = default;

    virtual bool InitResList() { return true; }  ///< the kinds of figures, at start-up

    // --- A picture's life ---
    virtual void Init(int /*npc*/, std::string_view /*kind*/) {}  ///< binds it to a kind of figure, and empties it
    virtual void Remove(int /*npc*/) {}                           ///< out of the scene, until the next SetPos
    virtual void InvalidateMobileNpcRenderState(int /*npc*/) {}   ///< it did not move here from its last position
    virtual void setBuWeiHide(int /*npc*/, bool /*ownLook*/) {}   ///< it has put a mask on, or taken it off

    // --- The body ---
    virtual void SetAction(int /*npc*/, NpcAction) {}
    virtual void ChangeFeature(int /*npc*/, std::string_view /*kind*/, const NpcFeature&) {}
    /// The view follows the own character.
    virtual void SetPos(int /*npc*/, MapPoint, int /*height*/, bool /*isOwn*/) {}
    virtual void SetState(int /*npc*/, std::span<const uint8_t, 18> /*graphics*/) {}
    virtual void SetInstantSpr(int /*npc*/, int /*effect*/) {}  ///< the special sprite of that effect, if it has one
    virtual void StopSound(int /*npc*/) {}                      ///< that of its action
    virtual void Draw(int /*npc*/, NpcAction, int /*dir*/, int /*frames*/, int /*frame*/) {}
    virtual void DrawBlur(int /*npc*/, int /*layer*/) {}
    virtual bool HasActiveMobileCombatVisual(int /*npc*/) const { return false; }
    virtual void SetRideHorse(int /*npc*/, bool /*rides*/) {}
    virtual void SetHorse(int /*npc*/, int /*look*/) {}
    virtual void SetBlur(int /*npc*/, bool /*ghostTrail*/) {}
    virtual void SetSpecialSpr(int /*npc*/, std::string_view /*sprite*/) {}  ///< plays once
    virtual void ClearSpecialSpr(int /*npc*/) {}

    // --- Over the head; heights are pixels above its feet ---
    virtual void SetStateGraphic(int /*npc*/, int /*graphic*/) {}  ///< the title, by its graphic
    virtual void SetSprState(int /*npc*/, int /*title*/) {}        ///< the same by its number
    virtual void SetMenuStateSpr(int /*npc*/, MenuState /*icon*/) {}
    virtual void DrawMenuState(int /*npc*/, int /*height*/) {}
    virtual void DrawPrimitives_NpcOther(int /*npc*/, NPCKIND) {}  ///< name, titles, life bar, stall sign, bubble
    virtual void removeShowMssg(int /*npc*/) {}                    ///< the bubble
    virtual void DrawDamage(int /*npc*/, int /*slot*/, int /*damage*/, MapPoint, int /*height*/) {}
    virtual void RemoveDamage(int /*npc*/, int /*slot*/) {}  ///< slot -1: all
};
extern NpcPicturePort* g_pNpcPicture;  ///< never null
