#pragma once

#include "scene/draw/RepresentUnits.h"

#include <span>
#include <string_view>

namespace engine {
class Node;
}

/// The older way to draw the world: a node for each picture, in the containers of the world view, which must exist. The game
/// draws through the queue instead. A picture that is missing is left out.
namespace NodeDrawing {

engine::Node* NpcNode(int npc);  ///< among the states; null: it has none
void _setBuWeiHide(int npc, bool visible, int tag);

// Nothing calls these yet.

// --- The nodes of things ---

enum class Thing { Missle = 3, Npc = 4, Object = 6 };

/// Makes the thing's node or moves it; with `remove` one that is there goes, but for the own character's.
void MoveObject(Thing kind, int index, bool remove, MapPoint point, int height);
void RemoveObject(Thing kind, int index);  ///< characters only

// --- In the node of a character ---

void SetHorseState(int npc);   ///< hides the parts of the horse when it has none
void SetPiFengState(int npc);  ///< and that of the cloak
void DrawPrimitives_MenuState(int npc, const KRUImage& image);
void DrawPrimitives_State(int npc, int state, const KRUImage& image);
void setadjustColor(engine::Node& sprite, NpcStateGraphic tint);

// --- Missiles and effects ---

void DrawPrimitives_miss(int missle, const KRUImage& image);
void DrawSpecial_miss(int missle, int special, const KRUImage* image);  ///< null removes it
/// Where a point of the map, so high above the ground, lies in any node.
engine::Vec2 PointIn(const engine::Node&, MapPoint, int height);
/// Plays once at a point of the map; or on a character, unless it is playing there.
void gotoWorldFarme(std::string_view sprite, MapPoint, int height, int npc = 0);
void DrawPrimitives_RolePoint(std::span<const KRUImage> units);  ///< a yellow dot on each, in place of the last ones

// --- The pictures of a region, each call in place of the last ---

struct Region {
    int x = 0, y = 0;
};
using Images = std::span<const KRUImage>;

void DrawPrimitives_map(Region, Images ground);
void DrawPrimitives_BigMap(Region, Images houses, Images trees);
void DrawAboveHead(Images parts);

// On a canvas, which cuts them off at the region's edges.
void DrawPrimitives_BigMap_house(Region, Images houses);
void DrawPrimitives_BigMap_Tree(Region, Images trees);
void Draw_Part_map(Region, int part, Images ground);
void Draw_Full_map(Region, int part, Images ground);
// These only move a canvas that is there already.
void checkAndPaint_part(Region, int part, Images ground);
void checkAndPaint_full(Region, int part, Images ground);

}  // namespace NodeDrawing
