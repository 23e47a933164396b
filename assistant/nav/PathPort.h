#pragma once

#include "core/ports/AssistantPort.h"

/// The path follower's share of what the core, the scene and the maps ask of the assistant.
struct PathPort : AssistantPort {
    void LoadDataMap(int mapId) override;
    void InitPathGrid(int columns, int rows) override;
    bool HasPathGrid() const override;

    bool WalkPath(MapCell from, MapCell to) override;
    void MarkWalkAsTapped() override;
    void ActivateWalk() override;
    void ResetWalk(bool clearPlayerState) override;

    bool IsWalking() const override;
    AssistantWalk GetWalk() const override;
    MapPoint GetPointMps(MapCell cell, bool isLast) const override;
};
