#pragma once

#include "engine/node/Types.h"

#include <string_view>

class EncodedText;
struct tagRECT;
namespace engine {
class Node;
}

/// All that the drawing of the world tells or asks the game scene around it.
struct HudPort {
    virtual ~HudPort() = default;

    // --- The own character ---
    virtual void SetPlayerScreenPoint(engine::Vec2 /*feet*/) {}  ///< with the zoom; in each logic frame
    virtual void OwnCharacterDrawn() {}                          ///< what stands over its head was refreshed
    virtual bool ShowsFightMarker() const { return false; }  ///< the assistant runs, or the scene's switch for it is on

    // --- The marker under its target ---
    virtual void ShowAttackMarker(int /*npc*/) {}
    virtual void HideAttackMarker() {}

    /// The minimap is due, at a point of the screen. `regions` is the map's rectangle, `picture` the file of its picture.
    virtual void DrawPrimitives_minmap(int /*x*/, int /*y*/, const tagRECT& /*regions*/, std::string_view /*picture*/,
                                       bool /*isDefaultPicture*/) {}

    // --- Speech bubbles, at a point of the character's overhead node ---
    virtual engine::Node* CreateBubble(const EncodedText&, std::string_view /*name*/, engine::Vec2) { return nullptr; }
    /// In each frame, for a node that `CreateBubble` made.
    virtual void ShowBubble(engine::Node& /*bubble*/, const EncodedText&, std::string_view /*name*/, engine::Vec2) {}
};
extern HudPort* g_pHud;  ///< never null
