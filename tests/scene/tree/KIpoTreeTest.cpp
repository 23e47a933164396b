/*
 * Checks the order in which the tree hands out buildings, walls and moving objects, back to front.
 * The fixture turns a walk into a string of one-letter names, so that a whole order is compared at
 * once. Small scenes pin single rules with numbers, and a random test compares the tree with a
 * simple list that follows the same rules by searching. The rest covers rebuilding, changes during
 * a walk, and the light that the tree carries. Walls must be added before the objects that they
 * are to part, or the tree be felled and strewn again.
 */
#include "scene/tree/KIpoTree.h"

#include <deque>
#include <functional>
#include <gtest/gtest.h>
#include <list>
#include <random>

namespace {

/// Buildings are named by their frame, objects by their index.
struct TreeTest : testing::Test {
    // The leaves point to these buildings, so they live in a deque, which does not move its
    // elements when it grows. The tree is declared last and therefore destroyed first, while all
    // that it refers to still exists.
    std::deque<KBuildinObj> buildings;
    std::array<KIpotRuntimeObj, 128> objects;
    KIpoTree tree;

    TreeTest() { tree.SetPermanentBranchPos(5, 5, -10000); }

    KIpotBuildinObj Building(int name, BaseLine base, uint32_t flags = KBuildinObj::kLineBase, float key = 0) {
        return KIpotBuildinObj(buildings.emplace_back(KBuildinObj{.flags = flags,
                                                                  .frame = name,
                                                                  .anchor = {base.start.x, base.start.y},
                                                                  .baseEnd = base.end,
                                                                  .keys = {key}}));
    }
    void AddWall(int name, BaseLine base, float key) {
        tree.AddBranch(Building(name, base, KBuildinObj::kLineBase, key));
    }
    void Put(int name, MapPoint key) {
        // An object is taken out before its key changes, so the same call serves for a first
        // placing and for a move. Plucking one that is not in the tree must do no harm.
        tree.PluckRto(objects[name]);
        objects[name].index = name;
        objects[name].key = key;
        tree.AddLeafPoint(objects[name]);
    }

    /// A piece of a cut wall is followed by the x of its ends.
    std::string Order(const std::function<void(int)>& onObject = [](int) {}) {
        struct {
            const std::function<void(int)>& onObject;
            std::string order;

            void Leaf(const KIpotBuildinObj& leaf) { order += char(leaf.building->frame); }
            void Wall(const KIpotBuildinObj& wall) {
                Leaf(wall);
                if (wall.cut)
                    order += "(" + std::to_string(wall.base.start.x) + "-" + std::to_string(wall.base.end.x) + ")";
            }
            // The name is noted before the callback runs, so an object that the callback moves or
            // removes has already been counted.
            void Object(const KIpotRuntimeObj& object) {
                order += char(object.index);
                onObject(object.index);
            }
        } visitor{onObject};
        tree.EnumerateObjects(visitor);
        return visitor.order;
    }
};

/// The order that the tree must give, found the slow way: one list of everything, searched for each point.
struct PlainList {
    // A leaf holds two further lists and a list holds leaves. std::list accepts the incomplete
    // type here, so the definition can follow.
    struct Leaf;
    std::list<Leaf> leaves;

    void AddLine(int name, BaseLine base, uint32_t flags);
    void AddPoint(int name, BaseLine base, uint32_t flags);
    void Remove(int name);
    std::string Order() const;
};

struct PlainList::Leaf {
    int name;
    BaseLine base;
    uint32_t flags;
    PlainList behind, front;

    int Top() const { return std::min(base.start.y, base.end.y); }
    bool Holds(MapPoint point, int sideways, int above, int below) const {
        return point.x >= std::min(base.start.x, base.end.x) - sideways &&
               point.x <= std::max(base.start.x, base.end.x) + sideways && point.y >= Top() - above &&
               point.y <= std::max(base.start.y, base.end.y) + below;
    }
};

// The first leaf whose base holds both ends, give or take 7 sideways, takes the line into one of
// its own lists; On goes behind. Otherwise the line is sorted by its upper end, after those of
// equal height.
void PlainList::AddLine(int name, BaseLine base, uint32_t flags) {
    for (Leaf& leaf : leaves)
        if (leaf.Holds(base.start, 7, 0, 0) && leaf.Holds(base.end, 7, 0, 0))
            return (SM_Relation_SegmentLine(base, leaf.base) == Side::Front ? leaf.front : leaf.behind)
                .AddLine(name, base, flags);
    const Leaf line{name, base, flags};
    leaves.insert(std::ranges::find_if(leaves, [&](const Leaf& leaf) { return line.Top() < leaf.Top(); }), line);
}

// Being behind decides at once. In front or on the line, a leaf is only remembered, so that a
// later one can still take over; the last one remembered wins. Behind reaches from the top of the
// base to its bottom, in front from 3 above the top to 128 below the bottom. Leaves with flags
// other than exactly kLineBase take no points.
void PlainList::AddPoint(int name, BaseLine base, uint32_t flags) {
    PlainList* taker = nullptr;
    for (Leaf& leaf : leaves) {
        if (leaf.flags != KBuildinObj::kLineBase) continue;
        const Side side = SM_Relation_PointLine(base.start, leaf.base);
        if (side == Side::Behind && leaf.Holds(base.start, 12, 0, 0)) return leaf.behind.AddPoint(name, base, flags);
        if (side != Side::Behind && leaf.Holds(base.start, 12, 3, 128))
            taker = side == Side::On ? &leaf.behind : &leaf.front;
    }
    if (taker) return taker->AddPoint(name, base, flags);
    // A leaf without flags goes by its start alone: an object has no second end, and the zeros
    // there would make Top() give 0 for a positive y. Equal y puts the newcomer last.
    const auto isLower = [&](const Leaf& leaf) { return base.start.y < (leaf.flags ? leaf.Top() : leaf.base.start.y); };
    leaves.insert(std::ranges::find_if(leaves, isLower), {name, base, flags});
}

void PlainList::Remove(int name) {
    // This also drops what the leaf holds behind and in front. For objects that is nothing, since
    // points only go into line buildings.
    std::erase_if(leaves, [&](const Leaf& leaf) { return leaf.name == name; });
    for (Leaf& leaf : leaves) leaf.behind.Remove(name), leaf.front.Remove(name);
}

std::string PlainList::Order() const {
    std::string order;
    for (const Leaf& leaf : leaves) order += leaf.behind.Order() + char(leaf.name) + leaf.front.Order();
    return order;
}

}  // namespace

TEST_F(TreeTest, WithoutWallsThingsFollowTheirY) {
    tree.AddLeafPoint(Building('T', {{0, 100}}, 0));
    Put('a', {0, 100});
    Put('b', {9, 99});
    Put('c', {-9, 100});
    Put('d', {0, -20000});
    EXPECT_EQ(Order(), "dbTac");
    // Among equal y the one that came last stands last, so a small step sideways moves a behind c.
    Put('a', {1, 100});
    EXPECT_EQ(Order(), "dbTca");
}

TEST_F(TreeTest, AWallPartsThePlane) {
    AddWall('W', {{0, 0}, {200, 200}}, 1);
    AddWall('X', {{0, 500}, {50, 900}}, 1);    // its key puts it on the line, wherever it is
    // W passes x 100 at y 100, so U reaches 40 behind it and only 20 in front, and is not cut.
    AddWall('U', {{100, 60}, {100, 120}}, 2);  // upright, and mostly behind
    tree.AddLeafLine(Building('L', {{300, 400}, {400, 390}}));
    Put('a', {400, 300});
    Put('b', {-100, 0});
    Put('c', {50, 50});
    EXPECT_EQ(Order(), "aUWXbcL");
}

TEST_F(TreeTest, CrossingWallsAreCut) {
    // X meets y 100 at x 50: the piece 50-100 goes behind W, the piece 0-50 in front. Y would be
    // cut at 300 + 1/801, which is 300 again, so its upper piece would have no width and Y appears
    // just once.
    AddWall('W', {{0, 100}, {200, 100}}, 1);
    AddWall('X', {{0, 200}, {100, 0}}, 2);
    AddWall('Y', {{300, 99}, {301, 900}}, 3);  // its first piece would be upright
    Put('a', {0, 150});
    Put('b', {100, 150});
    EXPECT_EQ(Order(), "X(50-100)WaX(0-50)Y(300-301)b");
}

TEST_F(TreeTest, HowFarALineBuildingReaches) {
    tree.AddLeafLine(Building('L', {{100, 100}, {200, 200}}));
    tree.AddLeafPoint(Building('T', {{900, 150}}, 0));
    // T, at y 150, tells whether L has taken the object. Behind, 12 past the end at 200 is still
    // within reach; in front, 128 below 200 is. One step further the object is sorted by y among
    // L, with its top at 100, and T, and comes last. A point on the line goes behind.
    const std::pair<MapPoint, const char*> rows[] = {
        {{212, 190}, "aLT"}, {{213, 190}, "LTa"}, {{150, 328}, "LaT"}, {{150, 329}, "LTa"}, {{160, 160}, "aLT"},
    };
    for (const auto& [point, order] : rows) {
        Put('a', point);
        EXPECT_EQ(Order(), order) << point.x << "," << point.y;
    }
}

TEST_F(TreeTest, GivesTheOrderOfAListThatIsSearched) {
    std::mt19937 random(7);
    // Steps of 8 in y make equal heights frequent, so the order among equals is tested too.
    const auto point = [&](int size) { return MapPoint{int(random() % size), int(random() % size) / 8 * 8}; };
    for (int round = 0; round < 30; round++) {
        tree.Clear();
        tree.SetPermanentBranchPos(0, 0, -10000);
        PlainList plain;
        for (int name = 1; name < 48; name++) {
            // Later bases are shorter, at most 17 a side for the last, so that many fit inside
            // earlier ones. Names below 24 are line buildings, those up to 47 points, and the
            // objects start at 48.
            const MapPoint start = point(900), along = point(300 - 6 * name);
            const BaseLine base{start, {start.x + along.x, start.y + (random() % 2 ? along.y : -along.y)}};
            const uint32_t flags = random() % 4 ? (name < 24) * KBuildinObj::kLineBase : random() % 4 << 8;
            name < 24 ? tree.AddLeafLine(Building(name, base, flags)) : tree.AddLeafPoint(Building(name, base, flags));
            name < 24 ? plain.AddLine(name, base, flags) : plain.AddPoint(name, base, flags);
        }
        for (int move = 0; move < 400; move++) {
            const int name = 48 + random() % 80;
            const MapPoint to = point(1100);
            plain.Remove(name);
            tree.PluckRto(objects[name]);
            // Leaves the object out of both, so that the comparison covers removals as well as
            // moves.
            if (move % 7 == 0) continue;
            plain.AddPoint(name, {to}, 0);
            Put(name, to);
            if (move % 50 != 1) continue;
            ASSERT_EQ(Order(), plain.Order()) << round << " " << move;
        }
    }
}

TEST_F(TreeTest, ARebuildPutsAllObjectsBack) {
    AddWall('W', {{0, 100}, {200, 100}}, 1);
    Put('a', {0, 50});
    Put('b', {9, 50});
    Put('c', {0, 150});
    Put('d', {0, 90000});
    // Felling empties the walk but keeps the objects for the next strewing. Until then c can still
    // leave and e can join, and a second felling must not lose them. W is not added again, so X
    // alone parts them afterwards. The two at y 50 come back in reverse order.
    tree.Fell();
    EXPECT_EQ(Order(), "");
    tree.PluckRto(objects['c']);
    Put('e', {0, 70});
    tree.Fell();
    AddWall('X', {{0, 60}, {200, 60}}, 1);
    tree.StrewRtoLeafs();
    EXPECT_EQ(Order(), "baXed");

    tree.Clear();
    EXPECT_EQ(Order(), "");
    EXPECT_FALSE(objects['a'].IsInTree());
}

TEST_F(TreeTest, ObjectsMayMoveAndGoDuringAWalk) {
    tree.AddLeafPoint(Building('T', {{0, 35}}, 0));
    for (int i = 0; i < 6; i++) Put('a' + i, {0, 10 * i});
    // Whatever is put during a walk waits for the next one: c and b move ahead of the walk and g
    // is new, yet none of them is met there. The plucked e is gone at once, while d, T and f are
    // still met.
    const auto meddle = [&](int name) {
        if (name != 'b') return;
        for (int y = 0; y < 100; y++) Put('c', {0, y});
        Put('b', {0, 45});
        Put('g', {0, 10});
        tree.PluckRto(objects['e']);
    };
    EXPECT_EQ(Order(meddle), "abdTf");
    EXPECT_EQ(Order(), "agdTbfc");
}

TEST_F(TreeTest, BuildingsStandInTheWayOfLight) {
    tree.light.origin = {1000, 2000};
    tree.AddLeafLine(Building('L', {{1100, 2500}, {1500, 2500}}, KBuildinObj::kLineBase | KBuildinObj::kLineObstacle));
    tree.AddLeafPoint(Building('T', {{2000, 2500}}, KBuildinObj::kPointObstacle));
    tree.AddLeafPoint(Building('U', {{1700, 2500}}, 0));
    tree.StrewRtoLeafs();
    // The ray at 1300 crosses L and the one at 2000 meets T. U stands in the way at 1700, but has
    // no obstacle flag.
    for (const auto& [x, lit] : {std::pair(1300, false), {1700, true}, {2000, false}})
        EXPECT_EQ(tree.light.CanLighting({x, 2100}, {x, 2900}), lit) << x;
    // A ray that starts on the wall itself is not stopped by it.
    EXPECT_TRUE(tree.light.CanLighting({1300, 2500}, {1300, 2900}));
}

TEST(SceneLight, ColoursOfTheDay) {
    SceneLight light;
    const std::pair<int, uint32_t> rows[] = {{0, 0xFF181818},   {120, 0xFF181820},  {660, 0xFF585858},
                                             {960, 0xFF3C3834}, {1439, 0xFF181818}, {1440, 0xFF000000}};
    for (const auto& [minute, colour] : rows)
        EXPECT_EQ(light.environment.GetEnvironmentLight(minute), colour) << minute;
    light.environment.SetLight(4, {1, 2, 3});
    // A day and 700 minutes, at 100 units a minute, must wrap to minute 700; from 1440 on there is
    // only black, as the last row above shows.
    light.SetCurrentTime((1440 + 700) * 100);
    EXPECT_EQ(light.environment.GetEnvironmentLight(light.minuteOfDay), 0xFF010203);
}
