/*
 * Puts the pictures of the game world into the containers of the world view, as child nodes. Names
 * and tags serve as keys: drawing under a known name replaces the old child, and the same key
 * finds it later. `MoveObject` makes and moves the nodes of characters, objects and missiles, and
 * the functions that draw into such a node do nothing while it is missing. `PointIn` converts map
 * points into a parent's coordinates, so a parent has to be in its place before it gets children.
 */
#include "scene/draw/NodeDrawing.h"

#include "base/common/Formatter.h"
#include "core/npc/KNpc.h"
#include "engine/app/App.h"
#include "engine/node/Clip.h"
#include "engine/node/Layer.h"
#include "engine/node/Sprite.h"
#include "scene/draw/FramePlacement.h"
#include "scene/draw/KuiSkillSpecial.h"
#include "scene/draw/WorldNodes.h"
#include "scene/draw/WorldView.h"

using namespace engine;

namespace NodeDrawing {
namespace {

// `g_pWorldView` is not checked, so the world view must exist before anything here draws.
Node& Container(WorldContainer which) { return g_pWorldView->container(which); }

std::string NpcName(int npc) { return t_sprintf("npc_%d", npc); }

}  // namespace

// Found by name, not by tag, so it depends on `MoveObject` giving the node this name.
Node* NpcNode(int npc) { return Container(WorldContainer::NpcStates).child(NpcName(npc)); }

void _setBuWeiHide(int npc, bool visible, int tag) {
    const Node* node = NpcNode(npc);
    if (Node* part = node ? node->child(tag) : nullptr) part->setVisible(visible);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

namespace {

constexpr int kHorseTags[] = {13, 14, 15}, kCloakTag = 17;

/// In place of the child of that name, if it has a name.
void Show(Node& parent, const KRUImage& image, const std::string& name = {}) {
    // Before the new frame is looked up: if that has no texture, the old picture is gone all the
    // same. Without a name, pictures gather side by side.
    if (!name.empty()) parent.removeChild(name);
    const PlacedFrame frame = ccgetTxtData(image);
    Sprite* sprite = Sprite::create(frame.texture);
    if (!sprite) return;
    sprite->setAnchor({0, 0});
    // The parent must already be placed, as the map point is converted into its coordinates.
    sprite->setPosition(PointIn(parent, image.point, image.height) + frame.lowerLeft);
    parent.add(sprite, 0, name);
}

Node& FreshChild(Node& parent, const std::string& name) {
    parent.removeChild(name);
    Node* node = Node::create();
    // Added while still empty, so that `PointIn` can take the container's position into account
    // for its children.
    parent.add(node, 0, name);
    return *node;
}

}  // namespace

// --- The nodes of things ---

void MoveObject(Thing kind, int index, bool remove, MapPoint point, int height) {
    const bool isNpc = kind == Thing::Npc, isObject = kind == Thing::Object;
    // Index 0 stands for nothing in all three tables. A kind that is neither character nor object
    // is taken for a missile.
    if (index < 1 || index >= (isNpc ? kMaxNpc : isObject ? kMaxObject : kMaxMissle)) return;
    Node& container = Container(isNpc      ? WorldContainer::NpcStates
                                : isObject ? WorldContainer::Objects
                                           : WorldContainer::Missles);
    Node* node = isNpc ? NpcNode(index) : container.child(index);
    if (!node) {
        container.add(node = Node::create(), isObject ? 0 : 1, index);
        // The name by which `NpcNode` finds it the next time; the others are found by their tag.
        if (isNpc) node->setName(NpcName(index));
    } else if (remove && !(isNpc && index == OwnNpcIndex())) {
        // The player's own character doesn't come here: even with `remove` set its node stays and
        // is moved.
        if (isNpc) g_pWorldView->nodes().ClearOtherNode(index, ObjNodeEnd::Removed);
        return node->remove();
    } else if (isNpc) {
        g_pWorldView->nodes().setUiplayerPos(index, point, height);
    }
    // For new nodes as well as for known ones.
    node->setPosition(PointIn(container, point, height));
}

void RemoveObject(Thing kind, int index) {
    if (kind == Thing::Npc) Container(WorldContainer::NpcStates).removeChild(NpcName(index));
}

// --- In the node of a character ---

void SetHorseState(int npc) {
    const Node* node = IsNpcIndex(npc) && Npc[npc].m_nHorseType < 0 ? NpcNode(npc) : nullptr;
    // The first part stands for all three: without it there is nothing to hide.
    if (!node || !node->child(kHorseTags[0])) return;
    for (const int tag : kHorseTags) _setBuWeiHide(npc, false, tag);
}

void SetPiFengState(int npc) {
    if (IsNpcIndex(npc) && Npc[npc].m_nCloakType < 1) _setBuWeiHide(npc, false, kCloakTag);
}

void DrawPrimitives_MenuState(int npc, const KRUImage& image) {
    // The suffix keeps this apart from a state of the same number: "state_5_menu" and "state_5"
    // can both be there.
    if (Node* node = NpcNode(npc)) Show(*node, image, t_sprintf("state_%d_menu", npc));
}

void DrawPrimitives_State(int npc, int state, const KRUImage& image) {
    if (Node* node = NpcNode(npc)) Show(*node, image, t_sprintf("state_%d", state));
}

void setadjustColor(Node& sprite, NpcStateGraphic tint) {
    constexpr Color kByNumber[] = {{}, {255, 127, 0}, {50, 30, 40}, {50, 128, 200}};
    // A negative number turns into a huge one in the cast, so whatever lies outside the table gets
    // the default colour, like 0.
    sprite.setColor(size_t(tint) < std::size(kByNumber) ? kByNumber[size_t(tint)] : Color{});
}

// --- Missiles and effects ---

void DrawPrimitives_miss(int missle, const KRUImage& image) {
    // One fixed name, so each new picture replaces the missile's last one.
    if (Node* node = Container(WorldContainer::Missles).child(missle)) Show(*node, image, "frame");
}

void DrawSpecial_miss(int missle, int special, const KRUImage* image) {
    Node& container = Container(WorldContainer::SpecialMissles);
    const std::string name = t_sprintf("special_%d_%d", missle, special);
    // Null means that the effect is over; a picture replaces the last one of the same missile and
    // number.
    if (!image) return container.removeChild(name);
    Show(container, *image, name);
}

Vec2 PointIn(const Node& node, MapPoint point, int height) {
    // Goes from the map to the world's plane, from there to the screen, and then into the node.
    return node.toLocal(g_pWorldView->worldRootToScreenPoint(ScreenPointOf(point, height)));
}

void gotoWorldFarme(std::string_view sprite, MapPoint point, int height, int npc) {
    Node& container = Container(WorldContainer::SpecialMissles);
    const std::string name = std::string(sprite) + (npc > 0 ? "-" + std::to_string(npc) : "");
    // On a character the same effect is not started twice while it plays. At a bare point the name
    // has no index and no check is made, so equal effects may overlap.
    if (npc > 0 && container.child(name)) return;
    auto* const effect = KuiSkillSpecial::create(sprite, point, height, npc);
    container.add(effect, 0, name);
    effect->RemoveAtEnd();
}

void DrawPrimitives_RolePoint(Images units) {
    // The dots have no names, so they are renewed by replacing the node that holds them all.
    Node& dots = FreshChild(Container(WorldContainer::Spare), "points");
    for (const KRUImage& unit : units) {
        Node* dot = ColorLayer::create({255, 255, 0}, {5, 5});
        dot->setAnchor({0.5f, 0.5f});
        dot->setPosition(PointIn(dots, unit.point, unit.height));
        dots.add(dot);
    }
}

// --- Regions ---

static std::string NameOf(Region region) { return t_sprintf("%d-%d", region.x, region.y); }

void DrawPrimitives_map(Region region, Images ground) {
    Node& node = FreshChild(Container(WorldContainer::MapGround), NameOf(region));
    for (const KRUImage& image : ground) Show(node, image);
}

void DrawPrimitives_BigMap(Region region, Images houses, Images trees) {
    Node& node = FreshChild(Container(WorldContainer::Buildings), NameOf(region));
    // Each needs a name of its own, or `Show` would remove the one before it.
    for (size_t i = 0; i < houses.size(); i++) Show(node, houses[i], t_sprintf("house-%zu", i));
    for (size_t i = 0; i < trees.size(); i++) Show(node, trees[i], t_sprintf("tree-%zu", i));
}

void DrawAboveHead(Images parts) {
    Node& node = FreshChild(Container(WorldContainer::AboveHead), "above-0");
    for (const KRUImage& image : parts) Show(node, image);
}

enum class Paint { Anew, IfMissing };

static void PaintCanvas(WorldContainer where, const std::string& name, const std::string& canvasName, Region region,
                        Images images, Paint paint) {
    constexpr int kSide = 512;  // pixels; on the map a region is twice as deep
    Node& container = Container(where);
    // Null also when everything is to be painted anew; `FreshChild` then removes the old node.
    Node* known = paint == Paint::IfMissing ? container.child(name) : nullptr;
    Node& node = known ? *known : FreshChild(container, name);
    // The lower left corner of the region, as y grows downwards on the map: region (1, 2) has it
    // at (512, 3 * 1024) = (512, 3072).
    node.setPosition(PointIn(container, {region.x * kSide, (region.y + 1) * 2 * kSide}, 0));
    // A known node has been moved to its current place by now, but keeps its pictures; `images` is
    // not looked at.
    if (known) return;
    Node* canvas = Clip::create({kSide, kSide});
    // Hung in before the pictures are shown, since their places are worked out in the canvas's own
    // coordinates.
    node.add(canvas, 0, canvasName);
    for (const KRUImage& image : images) Show(*canvas, image);
}

static void PaintBuildings(Region region, const char* kind, Images images) {
    // "1-2-house" and "1-2-tree" differ from the "1-2" of `DrawPrimitives_BigMap`, so in the
    // shared container none replaces another.
    const std::string name = NameOf(region) + "-" + kind;
    PaintCanvas(WorldContainer::Buildings, name, name, region, images, Paint::Anew);
}

void DrawPrimitives_BigMap_house(Region region, Images houses) { PaintBuildings(region, "house", houses); }
void DrawPrimitives_BigMap_Tree(Region region, Images trees) { PaintBuildings(region, "tree", trees); }

static void PaintGround(Region region, int part, bool full, Images images, Paint paint) {
    // Part 3 of region (1, 2) is "3_1-2-dimian" in full and "3_1-2-part" otherwise, so both can
    // exist together.
    const std::string name = t_sprintf("%d_%d-%d-%s", part, region.x, region.y, full ? "dimian" : "part");
    PaintCanvas(WorldContainer::MapGround, name, full ? "canvas_full" : "canvas_part", region, images, paint);
}

void Draw_Part_map(Region region, int part, Images ground) { PaintGround(region, part, false, ground, Paint::Anew); }
void Draw_Full_map(Region region, int part, Images ground) { PaintGround(region, part, true, ground, Paint::Anew); }

// Shares its names with `Draw_Part_map`, so ground that was painted there counts as present here.
void checkAndPaint_part(Region region, int part, Images ground) {
    PaintGround(region, part, false, ground, Paint::IfMissing);
}
void checkAndPaint_full(Region region, int part, Images ground) {
    PaintGround(region, part, true, ground, Paint::IfMissing);
}

}  // namespace NodeDrawing
