#include "assistant/nav/PathPort.h"

#include "assistant/nav/KPathFollower.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "scene/place/KScenePlaceC.h"
#include "scene/place/MapCells.h"

void PathPort::LoadDataMap(int mapId) { g_ScenePlaceVN.LoadDataMap(mapId); }
void PathPort::InitPathGrid(int columns, int rows) { g_fp.InitPathGrid(columns, rows); }
bool PathPort::HasPathGrid() const { return g_ScenePlace.Cells().pathGridReady; }

bool PathPort::WalkPath(MapCell from, MapCell to) { return g_fp.WalkPath(from, to); }
void PathPort::MarkWalkAsTapped() { g_fp.tapRequested = true; }
void PathPort::ActivateWalk() { g_fp.Activate(); }
void PathPort::ResetWalk(bool clearPlayerState) { g_fp.reSet(clearPlayerState); }

bool PathPort::IsWalking() const { return g_fp.active; }

AssistantWalk PathPort::GetWalk() const {
    return g_fp.active ? AssistantWalk{g_fp.path, g_fp.pathIndex, g_fp.tapRequested} : AssistantWalk();
}

MapPoint PathPort::GetPointMps(MapCell cell, bool isLast) const { return ZqMinimapPath::GetPointMps(cell, isLast); }
