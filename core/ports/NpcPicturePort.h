#pragma once

#include <string_view>

/// The picture of each character, by its index: body, effects and what is written over its head. Nothing here is read back by
/// the logic.
struct NpcPicturePort {
    virtual ~NpcPicturePort() = default;

    virtual bool InitResList() { return true; }  ///< the kinds of figures, at start-up

    // --- The body ---
    virtual void SetRideHorse(int /*npc*/, bool /*rides*/) {}
    virtual void SetHorse(int /*npc*/, int /*look*/) {}
    virtual void SetBlur(int /*npc*/, bool /*ghostTrail*/) {}
    virtual void SetSpecialSpr(int /*npc*/, std::string_view /*sprite*/) {}  ///< plays once

    // --- Over the head ---
};
extern NpcPicturePort* g_pNpcPicture;  ///< never null
