#pragma once

#include "core/ports/DrawPort.h"

#include <string_view>

class WorldView;

/// The nodes of characters and ground objects in the world's containers.
class WorldNodes {
public:
    explicit WorldNodes(WorldView&);

    void DrawPrimitives_obj(int object, MapPoint, std::string_view name, const ObjNameColor&);
    void ClearObjNode(int object, ObjNodeEnd);

    void DrawDamage(int npc, int slot, int damage, MapPoint, int height);
    void RemoveDamage(int npc, int slot);  ///< slot -1: all
    void ClearOtherNode(int npc, ObjNodeEnd);

    void setUiplayerPos(int npc, MapPoint, int height);
    void setBuWeiHide(int npc, bool visible);
};
