#pragma once

#include "core/npc/NpcEnums.h"

class WorldView;

/// What stands over the heads of the characters.
class Overheads {
public:
    explicit Overheads(WorldView&);

    // Around the painting of each display frame.
    void BeginFrame();
    void EndFrame();

    void DrawPrimitives_NpcOther(int npc, NPCKIND kind);
    bool UpdateNpcOtherPositionOnly(int npc);
    void removeShowMssg(int npc);
};
