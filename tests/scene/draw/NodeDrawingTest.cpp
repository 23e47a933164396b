/*
 * Calls the older drawing routines one by one and judges them by the pixels or nodes they leave
 * behind. The fixture enters a world, meets a goblin and prepares a red picture at a fixed map
 * point, which the tests share. Some routines need a second call: a part or full map is drawn and
 * then painted, and a missile or character is moved into place before its picture is hung on it.
 * Nodes are looked up in the container of their kind, a character's by its index.
 */
#include "core/npc/KNpc.h"
#include "scene/draw/FramePlacement.h"
#include "scene/draw/NodeDrawing.h"
#include "scene/draw/WorldNodes.h"
#include "tests/scene/SceneRig.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace NodeDrawing;

namespace {

constexpr Color kRed{255, 0, 0};

class OlderDrawing : public testing::Test {
protected:
    bool IsRedAt(MapPoint feet) {
        rig.Paint([] {});
        return rig.stage.pixel(ScreenPointOf(feet, 0) + Vec2{0, 10}) == kRed;
    }

    // The rig has to be declared first, because the members below are initialised from it in order
    // of declaration.
    SceneRig rig{
        [](GameFolder& folder) { folder.AddLoose("spr/red.spr", TestSprite{.color = kRed, .frames = 3}.Bytes()); }};
    WorldView& view = rig.ShowWorld();
    const int own = rig.EnterWorld(), goblin = rig.Meet();
    const KRUImage image{.name = SpriteName("\\spr\\red.spr"), .point = {5400, 10800}};
};

TEST_F(OlderDrawing, EachRoutineShowsItsPictureAtItsPlace) {
    rig.Tick();
    const Images one(&image, 1);
    const Region region{10, 10};
    const std::function<void()> routines[] = {
        [&] { DrawPrimitives_map(region, one); },
        [&] { DrawPrimitives_BigMap(region, {}, one); },
        [&] { DrawAboveHead(one); },
        [&] { DrawPrimitives_BigMap_house(region, one); },
        [&] { DrawPrimitives_BigMap_Tree(region, one); },
        [&] { Draw_Part_map(region, 1, one), checkAndPaint_part(region, 1, {}); },
        [&] { Draw_Full_map(region, 1, one), checkAndPaint_full(region, 1, {}); },
        [&] { DrawSpecial_miss(7, 1, &image); },
        [&] { MoveObject(Thing::Missle, 7, false, image.point, 0), DrawPrimitives_miss(7, image); },
        [&] { MoveObject(Thing::Npc, goblin, false, image.point, 0), DrawPrimitives_MenuState(goblin, image); },
        [&] { MoveObject(Thing::Npc, goblin, false, image.point, 0), DrawPrimitives_State(goblin, 2, image); },
    };
    for (const auto& routine : routines) {
        routine();
        EXPECT_TRUE(IsRedAt(image.point)) << &routine - routines;
        // Each routine must paint for itself: a red picture left by the one before would make the
        // next check pass.
        for (Node* container : view.root().children()) container->removeChildren();
    }
    Draw_Full_map({9, 10}, 1, one);
    EXPECT_FALSE(IsRedAt(image.point)) << "beyond its canvas";

    DrawPrimitives_RolePoint(one);
    rig.Paint([] {});
    EXPECT_EQ(rig.stage.pixel(ScreenPointOf(image.point, 0)), (Color{255, 255, 0}));
}

TEST_F(OlderDrawing, ACharactersNodeHidesItsPartsAndGoes) {
    Node& states = view.container(WorldContainer::NpcStates);
    for (const int npc : {own, goblin}) MoveObject(Thing::Npc, npc, false, image.point, 0);
    Node& node = *states.child(goblin);
    for (const int tag : {1, 13, 17}) node.add(Node::create(), 0, tag);
    SetHorseState(goblin);
    SetPiFengState(goblin);
    // Of the three parts added, the two state calls leave one visible. Passing true to
    // setBuWeiHide brings the count back to three.
    EXPECT_EQ(std::ranges::count_if(node.children(), &Node::isVisible), 1);
    view.nodes().setBuWeiHide(goblin, true);
    EXPECT_EQ(std::ranges::count_if(node.children(), &Node::isVisible), 3);
    setadjustColor(node, NpcStateGraphic(3));
    EXPECT_EQ(node.color(), (Color{50, 128, 200}));

    // With true as its fourth argument MoveObject drops the goblin's node but keeps the own
    // character's, which goes by RemoveObject instead.
    for (const int npc : {own, goblin}) MoveObject(Thing::Npc, npc, true, image.point, 0);
    EXPECT_TRUE(states.child(own) && !states.child(goblin));
    RemoveObject(Thing::Npc, own);
    EXPECT_FALSE(states.child(own));
}

TEST_F(OlderDrawing, AnEffectIsNotOpenedTwiceAndEnds) {
    Node& effects = view.container(WorldContainer::SpecialMissles);
    const MapPoint point{5400, 10800};
    // The second call for the goblin finds its effect still running and adds nothing, so three
    // calls leave two effects. An effect for a character takes the character's place and ignores
    // the point; index 0 stands for no character and uses the point.
    for (const int npc : {goblin, goblin, 0}) gotoWorldFarme("\\spr\\red.spr", point, 0, npc);
    ASSERT_EQ(effects.children().size(), 2u);
    const auto placeOf = [&](size_t effect) { return effects.children()[effect]->children().front()->position(); };
    EXPECT_EQ(placeOf(1), PointIn(effects, point, 0));
    EXPECT_EQ(placeOf(0).x, PointIn(effects, Npc[goblin].GetMpsPos(), 0).x);
    EXPECT_TRUE(rig.stage.until([&] { return effects.children().empty(); }, 1s));
}

}  // namespace
