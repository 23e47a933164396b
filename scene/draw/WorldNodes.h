#pragma once

#include "core/Pools.h"
#include "core/ports/DrawPort.h"
#include "engine/node/Node.h"
#include "scene/draw/SearchPause.h"

#include <array>
#include <string_view>

class WorldView;

/// The nodes that follow ground objects and characters, but for the overhead nodes: captions and floating numbers. Indexes
/// out of range do nothing.
class WorldNodes {
public:
    explicit WorldNodes(WorldView&);

    // --- The caption of loot: its name, or the amount of money ---
    void DrawPrimitives_obj(int object, MapPoint, std::string_view name, const ObjNameColor&);
    void ClearObjNode(int object, ObjNodeEnd);

    // --- The life that a character has lost, in five slots ---
    void DrawDamage(int npc, int slot, int damage, MapPoint, int height);
    void RemoveDamage(int npc, int slot);  ///< slot -1: all

    void ClearOtherNode(int npc, ObjNodeEnd);  ///< its numbers and its overhead node; never those of the own character

    /// After the painting of each display frame: hides the captions and numbers of what was not drawn in it. Who leaves the
    /// view at one jump is never told so, and they would stay on the screen.
    void EndFrame();

    void setUiplayerPos(int npc, MapPoint, int height);  ///< tells the HUD where the own character is on the screen
    void setBuWeiHide(int npc, bool visible);            ///< the parts of its node among the states, if it has one

private:
    class Caption;
    bool HasNumberFont();

    WorldView& m_view;
    std::array<engine::Weak<Caption>, kMaxObject> m_captions;
    std::array<engine::Weak<engine::Node>, kMaxNpc> m_numbers;

    engine::Ref<engine::Node> m_fontKeeper;  ///< a font is read anew whenever no label holds it
    SearchPause m_fontPause;
};
