#include "scene/draw/ContainerTools.h"

#include "core/Pools.h"
#include "scene/draw/NodeDrawing.h"
#include "scene/draw/WorldView.h"

#include <string>

using enum WorldContainer;

void FreeAllSprite() {
    if (!g_pWorldView) return;
    for (const WorldContainer which : {MapGround, Objects, WorldContainer::Overheads, LifeBars})
        g_pWorldView->container(which).removeChildren();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static void RemoveMark(int npc, const std::string& name) {
    if (!g_pWorldView || !IsNpcIndex(npc)) return;
    if (auto* const marks = NodeDrawing::NpcNode(npc)) marks->removeChild(name);
}

void removeMenuByIdx(int npc, int state) { RemoveMark(npc, "state_" + std::to_string(state) + "_menu"); }

void removespriteByIdx(int npc, int state) { RemoveMark(npc, "state_" + std::to_string(state)); }
