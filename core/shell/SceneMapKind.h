// Nothing calls these yet.

#pragma once

#include "core/records/MapRecords.h"

#include <optional>

/// What the map windows ask of `KCoreShell::SceneMapOperation`. Points are screen pixels unless they say otherwise.
namespace SceneMapKind {

struct Summary {
    static constexpr int kNumber = 0;
};
KUiMapSummary Perform(Summary);

struct MapInfo {
    static constexpr int kNumber = 1;
};
std::optional<KSceneMapInfo> Perform(MapInfo);  ///< nothing while the small map has no picture

struct SetMapParam {
    static constexpr int kNumber = 2;
    unsigned shownElements;  ///< bits; with none the size stays
    int width, height;
};
void Perform(SetMapParam);

struct PaintMap {
    static constexpr int kNumber = 3;
    int x, y;
};
void Perform(PaintMap);

struct SetFocusOffset {
    static constexpr int kNumber = 4;
    int x, y;
};
void Perform(SetFocusOffset);

struct FollowMapMove {
    static constexpr int kNumber = 5;
    bool follows;
};
void Perform(FollowMapMove);

struct DrawGreenLine {
    static constexpr int kNumber = 6;
    int x, y;
};
void Perform(DrawGreenLine);

/// Runs to the coordinates that the player reads on the map.
struct FindPos {
    static constexpr int kNumber = 7;
    int x, y;
};
void Perform(FindPos);

/// The numbers from 8 to 14 are this one kind, for the cities 1, 4, 5, 6, 3, 2 and 7.
struct CityAttackInfo {
    static constexpr int kNumber = 8;
    int city;  ///< 1 to 7
};
KUiAttackInfo Perform(CityAttackInfo);

/// What stands for a city that nobody holds.
struct NoAttackInfo {
    static constexpr int kNumber = 15;
};
KUiAttackInfo Perform(NoAttackInfo);

struct DelGreenLine {
    static constexpr int kNumber = 16;
};
void Perform(DelGreenLine);

}  // namespace SceneMapKind
