/*
 * Checks the order of a node's children, the search for them by tag or name, walks over them while
 * they change, and how places add up through the parents. Children stand by rising z, and among
 * equals the one that came to that z last stands last; the tests of order, search and walks all
 * build on this.
 */
#include "engine/node/Node.h"

#include <gtest/gtest.h>
#include <numeric>

using namespace engine;

static Node* named(std::string_view name) {
    auto* node = Node::create();
    node->setName(name);
    return node;
}

static std::string order(const Node& parent) {
    std::string names;
    for (const Node* child : parent.children()) names += child->name();
    return names;
}

TEST(Node, ChildrenStandInDrawingOrder) {
    const Ref<Node> parent = Node::create();
    parent->add(named("a"));
    parent->add(named("b"), 5);
    parent->add(named("c"), -1);
    parent->add(named("d"));
    parent->add(named("e"), 5);
    // By z this is c at -1, a and d at 0, b and e at 5; equals stand in the order they were added.
    EXPECT_EQ(order(*parent), "cadbe");

    parent->child("a")->setZ(5);  // last among its equals
    EXPECT_EQ(order(*parent), "cdbea");
    parent->child("b")->setZ(5);  // nothing new
    EXPECT_EQ(order(*parent), "cdbea");
    parent->removeChild("d");
    parent->removeChild("nobody");
    // Without a z in the call, "b" keeps its 5 and goes behind "a", until now the last of that z.
    parent->add(parent->child("b"));  // as detach and add
    EXPECT_EQ(order(*parent), "ceab");
    // The ends of the int range would overflow in a comparison that subtracts one z from another.
    parent->child("c")->setZ(std::numeric_limits<int>::max());
    parent->child("e")->setZ(std::numeric_limits<int>::min());
    EXPECT_EQ(order(*parent), "eabc");
    Object::emptyBin();
}

TEST(Node, ChildByTagOrNameIsTheFirstInDrawingOrder) {
    for (const int others : {0, 1000}) {  // few are searched, many are looked up
        const Ref<Node> parent = Node::create();
        for (int i = 0; i < others; ++i) parent->add(named("other" + std::to_string(i)), 0, 100 + i);
        parent->add(named("x"), 3, 7);
        parent->add(named("x"), 2, 7);
        // The others have z 0, so in the sorted list the node with z 2 stands at index others and
        // the one with z 3 right behind it.
        Node *const late = parent->children()[size_t(others) + 1], *const early = parent->children()[size_t(others)];
        EXPECT_EQ(parent->child(7), early);
        EXPECT_EQ(parent->child("x"), early);
        auto* const fresh = named("x");
        parent->add(fresh, 1, 7);
        // Going from z 2 to 0 keeps early ahead of fresh, which has z 1. No call to children() has
        // come since fresh was added.
        early->setZ(0);
        EXPECT_EQ(parent->child(7), early) << "and the new one still waits to be sorted";
        EXPECT_EQ(parent->child("x"), early);
        fresh->remove();
        // With z -1, late now stands before early, so the same search must change its answer.
        late->setZ(-1);
        EXPECT_EQ(parent->child(7), late);
        late->setTag(8);
        late->setName("y");
        EXPECT_EQ(parent->child(7), early);
        EXPECT_EQ(parent->child("y"), late);
        early->remove();
        EXPECT_EQ(parent->child(7), nullptr);
        EXPECT_EQ(parent->child("x"), nullptr);
        EXPECT_EQ(parent->child(99), nullptr);
    }
    Object::emptyBin();
}

TEST(Node, HoldsNeitherItselfNorItsAncestors) {
    const Ref<Node> top = Node::create();
    auto* const child = Node::create();
    top->add(child);
    // This and the next two calls must leave the tree as it is: in a ring of parents, the way up
    // would have no end.
    child->add(top);
    child->add(child);
    top->add(nullptr);
    top->remove();  // has no parent
    EXPECT_EQ(child->parent(), top);
    EXPECT_TRUE(child->children().empty());
}

TEST(Node, AWalkMeetsEachChildOnceWhileTheTreeChanges) {
    const Ref<Node> parent = Node::create();
    for (const char* name : {"a", "b", "c", "d", "e"}) parent->add(named(name), 1);
    std::string met;
    ChildWalk walk(*parent, ChildWalk::All);
    while (Node* const child = walk.next()) {
        met += child->name();
        if (child->name() != "b") continue;
        parent->removeChild("a");        // its turn has passed
        parent->removeChild("b");        // itself
        parent->removeChild("d");        // its turn would come
        parent->add(named("early"), 0);  // too late for this walk
        parent->add(named("late"), 2);
        EXPECT_EQ(order(*parent), "earlycelate");  // puts the list in order under the walk
    }
    // Of the first five only "d" goes before its turn. "late" with z 2 lands behind the place of
    // the walk, "early" with z 0 before it.
    EXPECT_EQ(met, "abcelate");
}

TEST(Node, AWalkMeetsWhoReplacesTheLastOne) {
    const Ref<Node> parent = Node::create();
    parent->add(named("a"));
    parent->add(named("b"));
    std::string met;
    ChildWalk walk(*parent, ChildWalk::All);
    while (Node* const child = walk.next()) {
        met += child->name();
        child->setZ(child->z() + 1);  // to the front of the others, but met already
        if (child->name() != "b") continue;
        child->remove();
        // One child has left and one has come, so the list has two again, as before; the walk must
        // still notice that "c" is new.
        parent->add(named("c"), 5);
    }
    EXPECT_EQ(met, "abc");
}

TEST(Node, PlacesMindAnchorPivotScaleAndTurn) {
    struct Box : Node {
        using Node::setPivot;
    };
    const Ref<Node> parent = Node::create();
    parent->setPosition(100, 50);
    parent->setScale(2);
    const Ref<Box> box = make<Box>();
    box->setContentSize({20, 10});
    box->setPosition(30, 30);
    parent->add(box);
    // The parent doubles and then shifts: 100 + 2 * 30 = 160 and 50 + 2 * 30 = 110.
    EXPECT_EQ(box->toWorld({0, 0}), (Vec2{160, 110}));

    box->setAnchor({0.5, 0.5});
    EXPECT_EQ(box->bounds(), (Rect{{20, 25}, {20, 10}}));
    EXPECT_EQ(box->worldBounds(), (Rect{{140, 100}, {40, 20}}));
    box->setRotation(90);  // clockwise: the left end points up
    // The corner lies 10 left of the middle and 5 below it. Turned, it is 5 left and 10 above, at
    // (25, 40) in the parent, which is (150, 130) in the world.
    const Vec2 corner = box->toWorld({0, 0});
    EXPECT_NEAR(corner.x, 150, 1e-3);
    EXPECT_NEAR(corner.y, 130, 1e-3);
    EXPECT_TRUE(box->hit({150, 129.9f}));
    EXPECT_TRUE(box->hit(corner));  // edges count
    // The turned box covers x from 150 to 170. Before the turn it began at 140, and this point
    // would have hit it.
    EXPECT_FALSE(box->hit({141, 110}));

    box->setRotation(0);
    box->setAnchor({0, 0});
    box->setPivot({0.5, 0.5});  // stands on its corner, scales about its middle
    box->setScale(0.5);
    // The middle stays at (40, 35) while the size halves to 10 x 5, so the lower left corner comes
    // to (35, 32.5).
    EXPECT_EQ(box->bounds(), (Rect{{35, 32.5}, {10, 5}}));
    parent->setScale(0);
    EXPECT_FALSE(box->hit({100, 50}));  // nothing to be seen, nothing to be hit
}

TEST(Node, WorldPlacesFollowWhatMovesAbove) {
    const Ref<Node> top = Node::create();
    auto *const middle = Node::create(), *const leaf = Node::create();
    top->add(middle);
    middle->add(leaf);
    // Places are asked for before and between the moves, so that one remembered from an earlier
    // call and not renewed would show up below.
    EXPECT_EQ(leaf->toWorld({}), Vec2{});
    top->setPosition(5, 0);
    EXPECT_EQ(middle->toWorld({}), (Vec2{5, 0}));
    middle->setPosition(1, 1);
    EXPECT_EQ(leaf->toWorld({}), (Vec2{6, 1}));
    const Ref<Node> kept = leaf;
    leaf->detach();
    // Without a parent only the leaf's own position counts, which is still zero.
    EXPECT_EQ(leaf->toWorld({}), Vec2{});
}
