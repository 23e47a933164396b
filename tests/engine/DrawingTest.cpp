/*
 * Draws small scenes on a test stage and reads single pixels back. Most tests hang nodes on an
 * Easel, call `step` to draw a frame and compare `pixel` with a colour worked out by hand.
 * Pictures are a few unsmoothed pixels stretched over many points, so a sample well inside one of
 * them has its exact colour. Where blending rounds, a small difference is allowed. Some tests also
 * look at the list of draw calls, at node sizes or at computed quads.
 */
#include "engine/draw/Quads.h"
#include "engine/draw/Renderer.h"
#include "engine/node/Clip.h"
#include "engine/node/NineSlice.h"
#include "engine/node/ProgressBar.h"
#include "engine/node/Shapes.h"
#include "engine/node/Sprite.h"
#include "engine/node/Trail.h"
#include "engine/test/Stage.h"

#include <GLES2/gl2.h>
#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <ostream>

using namespace engine;

namespace engine {
// Lets a failed comparison print its colours. It stands in the namespace of Color because
// GoogleTest finds it through the type of its argument. Alpha is not printed, so two colours that
// differ in nothing else look alike in a message.
std::ostream& operator<<(std::ostream& out, Color c) {
    return out << '(' << int(c.r) << ' ' << int(c.g) << ' ' << int(c.b) << ')';
}
}  // namespace engine

namespace {

constexpr Color kBlack{0, 0, 0}, kWhite, kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};

/// Pixels of these colours, top row first.
Texture* texture(int width, const std::vector<Color>& pixels, Alpha alpha = Alpha::Straight) {
    // The pixels are handed over as raw bytes, four to a colour. Their number must be a multiple
    // of the width, since the height is the quotient: 4 pixels at width 2 make 2 rows.
    const std::span bytes(reinterpret_cast<const uint8_t*>(pixels.data()), pixels.size() * 4);
    auto* made = make<Texture>(bytes, width, int(pixels.size()) / width, alpha);
    // With smoothing on, neighbouring pixels would run into each other when stretched and the
    // exact comparisons would fail.
    made->setSmooth(false);
    return made;
}

/// A square of 20 points with its lower left corner here.
Sprite* square(Texture* picture, Vec2 corner = {}) {
    auto* sprite = Sprite::create(picture);
    // Anchored at its lower left, the sprite covers x to x + 20 and y to y + 20. The sample points
    // in the tests rely on this.
    sprite->setAnchor({0, 0});
    sprite->setPosition(corner);
    sprite->setContentSize({20, 20});
    return sprite;
}

Sprite* square(Color color, Vec2 corner = {}) { return square(texture(1, {color}), corner); }

/// A node whose `draw` is given.
class Painter : public Node {
public:
    static Painter* create(std::function<void(Renderer&)> paint) { return make<Painter>(std::move(paint)); }
    // Gets the function that `create` gives to `make`.
    bool init(std::function<void(Renderer&)> paint) {
        m_paint = std::move(paint);
        return true;
    }
    void draw(Renderer& r) override { m_paint(r); }

private:
    std::function<void(Renderer&)> m_paint;
};

/// A stage with one node that holds what a test draws.
struct Easel : test::Stage {
    // The root is a member of this struct, so it exists by the time the body shows it, and the
    // reference keeps it while a test empties and refills it.
    Easel() { show(root); }
    void add(Node* node) { root->add(node); }

    const Ref<Node> root = Node::create();
};

constexpr Vec2 kInside{10, 10};  // of a square at the origin

}  // namespace

// With alpha 128, about half, straight red 200 gives 100 and the blue 200 behind keeps 100.
// Opacity 128 halves that again: 50 red, and about three quarters of the blue, 150. Additive
// drawing takes nothing from what is behind, so blue stays 200. The premultiplied pixel holds the
// products already and must come out the same.
TEST(Drawing, BlendsByTheKindOfAlpha) {
    const Color half{200, 100, 0, 128}, premultiplied{100, 50, 0, 128};
    struct {
        const char* what;
        Color pixel;
        Alpha alpha;
        bool additive;
        uint8_t opacity;
        Color expected;  // on (0, 0, 200)
    } rows[] = {
        {"straight", half, Alpha::Straight, false, 255, {100, 50, 100}},
        {"premultiplied", premultiplied, Alpha::Premultiplied, false, 255, {100, 50, 100}},
        {"half of it", half, Alpha::Straight, false, 128, {50, 25, 150}},
        {"half of it, premultiplied", premultiplied, Alpha::Premultiplied, false, 128, {50, 25, 150}},
        {"light", half, Alpha::Straight, true, 255, {100, 50, 200}},
        {"light, premultiplied", premultiplied, Alpha::Premultiplied, true, 255, {100, 50, 200}},
        {"nothing", half, Alpha::Straight, true, 0, {0, 0, 200}},
    };
    Easel stage;
    for (const auto& r : rows) {
        // Each row brings a new opaque back, which covers what the rows before it left on the
        // stage.
        auto* back = square({0, 0, 200});
        auto* front = square(texture(1, {r.pixel}, r.alpha));
        front->setAdditive(r.additive);
        front->setOpacity(r.opacity);
        back->add(front);
        stage.add(back);
        stage.step();
        const Color seen = stage.pixel(kInside);
        EXPECT_NEAR(seen.r, r.expected.r, 1) << r.what;
        EXPECT_NEAR(seen.g, r.expected.g, 1) << r.what;
        EXPECT_NEAR(seen.b, r.expected.b, 1) << r.what;
        // Translucent drawing must leave the frame itself opaque.
        EXPECT_EQ(seen.a, 255) << r.what;
    }
}

TEST(Drawing, ColourBelongsToTheNodeUnlessItTintsItsBranch) {
    Easel stage;
    auto* parent = square(kWhite);
    // Each square stands 30 to the right of its parent, so the three begin at 0, 30 and 60.
    auto* child = square(kWhite, {30, 0});
    auto* grandchild = square(kWhite, {30, 0});
    parent->add(child);
    child->add(grandchild);
    parent->setColor({255, 0, 255});
    child->setColor({255, 255, 0});
    stage.add(parent);
    stage.step();
    EXPECT_EQ(stage.pixel({10, 10}), (Color{255, 0, 255}));
    EXPECT_EQ(stage.pixel({40, 10}), (Color{255, 255, 0}));
    EXPECT_EQ(stage.pixel({70, 10}), kWhite);

    // The parent's colour now multiplies those below it: yellow times magenta is red for the
    // child. The grandchild takes on the parent's magenta but not the child's yellow, because the
    // child does not tint its own branch.
    parent->setTintsBranch(true);
    stage.step();
    EXPECT_EQ(stage.pixel({10, 10}), (Color{255, 0, 255}));
    EXPECT_EQ(stage.pixel({40, 10}), kRed);
    EXPECT_EQ(stage.pixel({70, 10}), (Color{255, 0, 255}));
}

TEST(Drawing, NeighboursWithOneTextureAreOneCall) {
    Easel stage;
    auto* red = texture(1, {kRed});
    auto* green = texture(1, {kGreen});
    for (auto* picture : {red, red, green, red}) stage.add(square(picture));
    stage.step();
    const auto calls = [&] {
        std::vector<std::pair<unsigned, int>> list;
        for (const auto& call : stage.counters().drawCalls) list.emplace_back(call.texture, call.quads);
        return list;
    };
    // The last red square must not join the first two, though the texture is the same: it would
    // then be drawn under the green one.
    EXPECT_EQ(calls(), (std::vector<std::pair<unsigned, int>>{{red->gl(), 2}, {green->gl(), 1}, {red->gl(), 1}}));
    EXPECT_EQ(stage.pixel(kInside), kRed);  // the order stays

    const Quad quad{{{}, {5, 5}}, {{}, {1, 1}}, {}};
    // The first quad joins the waiting call of the last red square. `quadsNow` makes a call of its
    // own, and the quad after it has to start another, so the three calls from before become five.
    stage.add(Painter::create([&](Renderer& r) {
        r.quads(red, {&quad, 1});
        r.quadsNow(red, {&quad, 1});
        r.quads(red, {&quad, 1});
    }));
    stage.step();
    EXPECT_EQ(calls().size(), 5u);
}

// The quads fill a field of 200 by 200 points, one point each. At four corners a quad that is
// 160,000 corners, more than the 65,536 that a 16-bit index can tell apart, so the drawing has to
// be split.
TEST(Drawing, TakesMoreQuadsThanOneCallHolds) {
    Easel stage;
    auto* quads = Quads::create();
    auto* white = texture(1, {kWhite});
    for (int i = 0; i < 40'000; ++i)
        quads->addQuad(white, {{}, {1, 1}}, {{float(i % 200), float(i / 200)}, {1, 1}}, kWhite, i % 2);
    // A quad without a texture must neither fail nor disturb the others.
    quads->addQuad(nullptr, {}, {});
    // Quads at odd x are in group 1, so this turns every second column green after the quads were
    // added.
    quads->setGroupColor(1, kGreen);
    stage.add(quads);
    stage.step();
    // Looks at the first pair, the last one (39,998 and 39,999) and one from the middle (20,098
    // and 20,099), so that a part lost at a split would show.
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{198, 199}, Vec2{98, 100}}) {
        EXPECT_EQ(stage.pixel(corner), kWhite);
        EXPECT_EQ(stage.pixel(corner + Vec2{1, 0}), kGreen);
    }
}

TEST(Drawing, ClipsUprightTurnedAndShaped) {
    Easel stage;
    // Fills the clip with a red square much larger than itself, so that red at a sample point
    // means the clip lets it through. The answer has one sign for each point, in the order of the
    // list. The stage is emptied at the end for the next clip.
    const auto shown = [&](Node* clip) {
        auto* big = square(kRed, {-100, -100});
        big->setContentSize({300, 300});
        clip->add(big);
        clip->add(square(kGreen, {-50, -50}), -1);
        clip->setPosition(100, 100);
        stage.add(clip);
        stage.add(square(kBlue, {300, 300}));  // not clipped by what came before
        stage.step();
        EXPECT_EQ(stage.pixel({310, 310}), kBlue);
        std::string seen;
        for (const Vec2 at : {Vec2{102, 105}, {120, 125}, {138, 102}, {100, 130}, {145, 120}, {50, 50}})
            seen += stage.pixel(at) == kRed ? '#' : '.';
        stage.root->removeChildren();
        return seen;
    };
    // The clip covers 100 to 140 both ways: the first four points are inside or on its edge, while
    // 145 and 50 lie outside.
    EXPECT_EQ(shown(Clip::create({40, 40})), "####..");

    auto* turned = Clip::create({40, 40});  // its corner at (100, 100), the others to the right and below
    turned->setRotation(45);
    // Turned clockwise by 45 degrees, the clip is a diamond from x = 100 to about 156.6, with its
    // centre at (128.3, 100). A point is inside when its distances from the centre in x and y add
    // up to less than 28.3: (138, 102) gives 11.7, but (102, 105) gives 31.3.
    EXPECT_EQ(shown(turned), "..#...");

    auto* round = Clip::create({40, 40});
    auto* circle = Shapes::create();
    circle->circle({20, 20}, 20, {});
    round->setShape(circle);
    round->setPosition(100, 100);
    const Ref<Node> inRound = Node::create();
    round->add(inRound);
    // The question put to a node follows the shape and not just the rectangle. The circle's centre
    // is at (120, 120) with radius 20: the first point is 18 away, the second about 23, though
    // both are inside the 40 by 40 area. The clip is not on the stage yet.
    EXPECT_TRUE(inRound->insideClips({102, 120}));
    EXPECT_FALSE(inRound->insideClips({102, 105}));
    EXPECT_EQ(shown(round), ".#....");

    auto* masked = Clip::create({40, 40});
    // The faintest alpha above zero is enough to let a point through. Stretched to 30 by 40, the
    // mask is open from 115 to 130 on the stage, which leaves (120, 125). The point (138, 102) is
    // inside the clip but beyond the mask.
    auto* mask = square(texture(2, {{0, 0, 0, 0}, {0, 0, 0, 1}}));  // its left half is transparent
    mask->setContentSize({30, 40});
    masked->setShape(mask);
    EXPECT_EQ(shown(masked), ".#....");

    auto* outer = Clip::create({40, 40});
    auto* inner = Clip::create({40, 40});
    inner->setRotation(45);
    auto* innermost = Clip::create({100, 100});
    // This turns the innermost clip upright again, but the diamond around it must still hold. Near
    // the origin the diamond keeps the points whose y is less than their x, so (15, 5) shows and
    // (5, 15) does not, though both are in the red square.
    innermost->setRotation(-45);
    innermost->add(square(kRed));
    inner->add(innermost);
    outer->add(inner);
    stage.add(outer);
    stage.step();
    EXPECT_EQ(stage.pixel({15, 5}), kRed);
    EXPECT_EQ(stage.pixel({5, 15}), kBlack);
}

TEST(Drawing, TheTreeMayChangeOnTheWay) {
    Easel stage;
    auto* leaves = square(kBlue);
    leaves->add(square(kGreen));
    Node* painter = nullptr;
    // While it is being drawn, the painter removes the sibling that comes next and then itself.
    // Neither `leaves` nor the painter's own child may appear after that. The lambda takes
    // `painter` by reference because the pointer is still null when the lambda is made.
    stage.add(painter = Painter::create([&](Renderer&) {
                  leaves->remove();
                  painter->remove();
              }));
    painter->add(square(kRed, {50, 50}));
    stage.add(leaves);
    stage.step();
    EXPECT_EQ(stage.pixel(kInside), kBlack);
    EXPECT_EQ(stage.pixel({60, 60}), kBlack);
}

TEST(Drawing, ProgramsWithValuesOfTheirOwnAndOfOneNode) {
    Easel stage;
    constexpr auto kPaint = R"(
        uniform vec3 u_paint;
        uniform float u_share;
        uniform sampler2D u_other;
        void main() { gl_FragColor = vec4(u_paint * u_share, 1.0) + texture2D(u_other, vec2(0.5)); })";
    auto* paint = programs().add("paint", kPaint);
    ASSERT_TRUE(paint);
    EXPECT_EQ(programs().find("paint"), paint);
    // `colour` is not declared, so the source does not compile; such a program is not registered
    // either.
    EXPECT_EQ(programs().add("broken", "void main() { colour = 1; }"), nullptr);
    EXPECT_EQ(programs().find("broken"), nullptr);

    // A value set on the program serves each node that has none of its own. The source has no
    // `u_nobody`, and setting it must do no harm.
    paint->setUniform("u_share", 1.f);
    paint->setUniform("u_other", Ref<Texture>(texture(1, {kBlack})));
    paint->setUniform("u_nobody", 1.f);
    Sprite* sprites[3];
    for (int i = 0; i < 3; ++i) {
        stage.add(sprites[i] = square(kWhite, {float(i) * 30, 0}));
        sprites[i]->setProgram(paint);
    }
    // The first sprite takes the shared black texture and shows its own red. The second adds its
    // own blue texture to green, which gives (0, 255, 255). The third has no `u_paint`, so it must
    // not inherit its neighbour's: zero times the share is black.
    sprites[0]->setUniform("u_paint", std::array{1.f, 0.f, 0.f});
    sprites[1]->setUniform("u_paint", std::array{0.f, 1.f, 0.f});
    sprites[1]->setUniform("u_other", Ref<Texture>(texture(1, {kBlue})));
    stage.step();
    EXPECT_EQ(stage.pixel({10, 10}), kRed);
    EXPECT_EQ(stage.pixel({40, 10}), (Color{0, 255, 255}));
    EXPECT_EQ(stage.pixel({70, 10}), kBlack);

    // A value changed between two nodes holds from the second on.
    const Quad quad{{{0, 50}, {20, 20}}, {}, {}};
    // Both quads have the same program and no texture, so they could share one call. The changed
    // value has to part them: the first must still be drawn with (0, 0, 1), the second with (0, 1,
    // 1).
    for (const float x : {0.f, 30.f}) {
        auto* painter = Painter::create([=](Renderer& r) {
            paint->setUniform("u_paint", std::array{0.f, x / 30, 1.f});
            r.quads(nullptr, {&quad, 1}, paint);
        });
        painter->setPosition(x, 0);
        stage.add(painter);
    }
    stage.step();
    EXPECT_EQ(stage.pixel({10, 60}), kBlue);
    EXPECT_EQ(stage.pixel({40, 60}), (Color{0, 255, 255}));
}

TEST(Drawing, RawCallsStandAtTheirPlaceInTheOrder) {
    Easel stage;
    stage.add(square(kRed));
    auto* painter = Painter::create([](Renderer& r) {
        // Must come before the first GL call: the red square waiting to be drawn has to reach the
        // screen before the clear does.
        RawDrawing gl(r);
        const float* m = gl.matrix();
        glEnable(GL_SCISSOR_TEST);  // the node's origin in pixels
        // Elements 12 and 13 hold the node's place in clip space, from -1 to 1. Adding 1 and
        // multiplying by half of 1040 or 585 gives pixels: 5 on a width of 1040 is 5 / 520 - 1,
        // which comes back as 5.
        glScissor(int(std::lround((m[12] + 1) * 520)), int(std::lround((m[13] + 1) * 292.5f)), 20, 20);
        glClearColor(0, 1, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        // Leaves the state in disorder on purpose. With this blending and no program the blue
        // square could not appear, so its pixel shows that the renderer sets up its own state
        // again.
        glBlendFunc(GL_ZERO, GL_ZERO);
        glUseProgram(0);
    });
    painter->setPosition(5, 5);
    stage.add(painter);
    stage.add(square(kBlue, {10, 10}));
    stage.step();
    EXPECT_EQ(stage.pixel({2, 2}), kRed);
    EXPECT_EQ(stage.pixel({7, 7}), kGreen);
    EXPECT_EQ(stage.pixel({12, 12}), kBlue);
}

// Saturation moves each channel away from the largest one: at 1.5 the red 100 becomes 200 - 100 *
// 1.5 = 50. It stops once the smallest channel is 0. Brightness multiplies until the largest
// reaches 255, a factor of 1.275 here. Contrast 1 doubles the distance from the middle, 127.5, so
// 150 becomes about 173. A hue of 120 passes the channels round by one place.
TEST(Drawing, ToneColoursPicturesOnly) {
    struct {
        const char* what;
        Tone tone;
        Color expected;  // of (100, 150, 200)
    } rows[] = {
        {"grey", {.saturation = 0}, {200, 200, 200}},
        {"more colour", {.saturation = 1.5f}, {50, 125, 200}},
        {"as much colour as there is", {.saturation = 9}, {0, 100, 200}},
        {"darker", {.brightness = 0.5f}, {50, 75, 100}},
        {"as bright as it gets", {.brightness = 5}, {128, 191, 255}},
        {"contrast", {.contrast = 1}, {73, 173, 255}},
        {"hue", {.hue = 120}, {200, 100, 150}},
    };
    Easel stage;
    stage.add(square({100, 150, 200}));
    // The same colour at half alpha, premultiplied. The tone has to work on the colour before
    // multiplication: contrast turns green 150 into 173, half of which is 86, while the stored 75
    // would become about 22.
    stage.add(square(texture(1, {Color{50, 75, 100, 128}}, Alpha::Premultiplied), {30, 0}));
    auto* shapes = Shapes::create();
    shapes->rect({{60, 0}, {20, 20}}, {0.2f, 0.4f, 0.6f});
    stage.add(shapes);
    for (const auto& r : rows) {
        renderer().tone = r.tone;
        stage.step();
        const Color seen = stage.pixel({10, 10}), half = stage.pixel({40, 10});
        EXPECT_NEAR(seen.r, r.expected.r, 1) << r.what;
        EXPECT_NEAR(seen.g, r.expected.g, 1) << r.what;
        EXPECT_NEAR(seen.b, r.expected.b, 1) << r.what;
        EXPECT_NEAR(half.g, r.expected.g / 2, 2) << r.what;
        // Shapes keep their colour under every tone: 0.2, 0.4 and 0.6 of 255.
        EXPECT_EQ(stage.pixel({70, 10}), (Color{51, 102, 153})) << r.what;
    }
    // The tone belongs to the shared renderer and would colour the tests that follow.
    renderer().tone = {};
}

TEST(Sprite, ShowsPartsAndFramesInTheirCanvas) {
    Easel stage;
    auto* picture = texture(2, {kRed, kGreen, kBlue, kWhite});
    auto* sprite = Sprite::create(picture);
    sprite->setAnchor({0, 0});
    sprite->setContentSize({20, 20});
    stage.add(sprite);
    // Gives the upper left, upper right, lower left and lower right quarter, in the order in which
    // the picture lists its pixels.
    const auto corners = [&] {
        stage.step();
        return std::array{stage.pixel({2, 18}), stage.pixel({18, 18}), stage.pixel({2, 2}), stage.pixel({18, 2})};
    };
    EXPECT_EQ(corners(), (std::array{kRed, kGreen, kBlue, kWhite}));
    sprite->setFlipped(true, false);
    EXPECT_EQ(corners(), (std::array{kGreen, kRed, kWhite, kBlue}));
    sprite->setFlipped(false, true);
    EXPECT_EQ(corners(), (std::array{kBlue, kWhite, kRed, kGreen}));
    sprite->setFlipped(false, false);

    // One pixel, at the upper right of a canvas of 2 x 2.
    const Frame corner{picture, Rect{{0, 1}, {1, 1}}, {2, 2}, {0.5f, 0.5f}};
    // The part is counted from the top of the picture, so (0, 1) is the blue pixel. `animateFrame`
    // leaves the size at 20 by 20, and the pixel fills the upper right quarter of it.
    sprite->animateFrame(corner);
    EXPECT_EQ(corners(), (std::array{kBlack, kBlue, kBlack, kBlack}));
    // Flipping turns the whole canvas, so the pixel moves to the opposite corner instead of
    // turning on the spot.
    sprite->setFlipped(true, true);
    EXPECT_EQ(corners(), (std::array{kBlack, kBlack, kBlue, kBlack}));

    // Unlike `animateFrame`, this takes over the size of the canvas, and `setTexture` with a part
    // takes the size of the part.
    sprite->setFrame(corner);
    EXPECT_EQ(sprite->contentSize(), (Size{2, 2}));
    sprite->setTexture(picture, {{0, 0}, {2, 1}});
    EXPECT_EQ(sprite->contentSize(), (Size{2, 1}));
    // A null texture is ignored and the old one stays, while the empty frame below does clear the
    // picture.
    sprite->setTexture(nullptr);
    EXPECT_EQ(sprite->texture(), picture);
    sprite->setFrame({});
    EXPECT_EQ(corners(), (std::array{kBlack, kBlack, kBlack, kBlack}));
    EXPECT_EQ(Sprite::create(static_cast<Texture*>(nullptr)), nullptr);
}

// Each corner pixel stays one point wide. If the picture were simply stretched to 50 points, a
// corner would cover almost 17, and (1, 0) would be red instead of white.
TEST(NineSlice, KeepsItsCorners) {
    Easel stage;
    auto* picture = texture(3, {kRed, kWhite, kRed, kWhite, kBlue, kWhite, kRed, kWhite, kGreen});
    auto* frame = NineSlice::create(picture);
    frame->setAnchor({0, 0});
    frame->setContentSize({50, 30});
    stage.add(frame);
    stage.step();
    EXPECT_EQ(stage.pixel({0, 0}), kRed);
    EXPECT_EQ(stage.pixel({49, 0}), kGreen);
    EXPECT_EQ(stage.pixel({1, 0}), kWhite);
    EXPECT_EQ(stage.pixel({1, 1}), kBlue);
    EXPECT_EQ(stage.pixel({48, 28}), kBlue);
    EXPECT_EQ(stage.pixel({49, 29}), kRed);

    const auto quads =
        nineSliceQuads(*picture, Rect{{2, 0}, {1, 3}}, {{10, 0}, {1, 5}});  // narrower than its left edge
    // The left edge is 2 wide but there is room for 1, so it shrinks to 1 and the middle gets
    // nothing rather than a negative width.
    EXPECT_EQ(quads[0].place.size.width, 1);
    EXPECT_EQ(quads[1].place.size.width, 0);
}

// At 40 percent the bar shows 16 of its 40 points. The picture is cut and not squeezed: squeezed
// into 16, it would show its right half at x = 10, green and white instead of red and blue. Values
// outside 0 to 100 count as the nearer end.
TEST(ProgressBar, ShowsItsLeftOrLowerPart) {
    Easel stage;
    auto* bar = ProgressBar::create(texture(2, {kRed, kGreen, kBlue, kWhite}));
    bar->setAnchor({0, 0});
    bar->setContentSize({40, 40});
    stage.add(bar);
    struct {
        float percent;
        bool upward;
        Color upperLeft, lowerLeft, lowerRight;
    } rows[] = {
        {0, false, kBlack, kBlack, kBlack}, {40, false, kRed, kBlue, kBlack},   {150, false, kRed, kBlue, kWhite},
        {40, true, kBlack, kBlue, kWhite},  {-5, true, kBlack, kBlack, kBlack},
    };
    for (const auto& r : rows) {
        bar->setPercent(r.percent);
        bar->setUpward(r.upward);
        stage.step();
        EXPECT_EQ(stage.pixel({10, 30}), r.upperLeft) << r.percent;
        EXPECT_EQ(stage.pixel({10, 10}), r.lowerLeft) << r.percent;
        EXPECT_EQ(stage.pixel({30, 10}), r.lowerRight) << r.percent;
    }
}

TEST(Shapes, LinesPolygonsAndCircles) {
    Easel stage;
    auto* shapes = Shapes::create();
    stage.add(shapes);
    // The points of each row lie just inside and just outside the shape. (59, 59) is in the square
    // around the dot but almost 13 from its centre, and (17, 20) is in the round end of the
    // segment.
    const Vec2 triangle[] = {{0, 0}, {40, 0}, {0, 40}};
    struct {
        const char* what;
        std::function<void()> add;
        std::vector<Vec2> red, black;
    } rows[] = {
        {"dot",
         [&] {
             shapes->dot({50, 50}, 10, {1, 0, 0});
         },
         {{50, 50}, {58, 50}},
         {{59, 59}, {62, 50}}},
        {"segment",
         [&] {
             shapes->segment({20, 20}, {60, 20}, 5, {1, 0, 0});
         },
         {{17, 20}, {62, 20}, {40, 23}},
         {{40, 27}, {67, 20}}},
        {"line",
         [&] {
             shapes->line({20, 20}, {20, 60}, {1, 0, 0});
         },
         {{19, 40}, {20, 40}},
         {{17, 40}, {22, 40}, {20, 62}}},
        {"polygon",
         [&] {
             shapes->polygon(triangle, {1, 0, 0});
         },
         {{5, 5}, {30, 5}},
         {{30, 30}}},
        {"rectangle",
         [&] {
             shapes->rect({{20, 20}, {40, 40}}, {1, 0, 0}, false);
         },
         {{19, 19}, {60, 40}, {40, 20}},
         {{40, 40}, {17, 40}}},
        {"circle",
         [&] {
             shapes->circle({50, 50}, 20, {1, 0, 0}, false);
         },
         {{50, 69}, {70, 50}},
         {{50, 50}, {50, 73}}},
    };
    for (const auto& r : rows) {
        shapes->clear();
        r.add();
        stage.step();
        for (const Vec2 at : r.red) EXPECT_EQ(stage.pixel(at), kRed) << r.what << at.x << ' ' << at.y;
        for (const Vec2 at : r.black) EXPECT_EQ(stage.pixel(at), kBlack) << r.what << at.x << ' ' << at.y;
    }

    // A translucent border covers each pixel once, its corners too.
    shapes->clear();
    shapes->polygon(std::array<Vec2, 4>{Vec2{20, 20}, {60, 20}, {60, 60}, {20, 60}}, {0, 0, 0, 0}, 10, {1, 0, 0, 0.5f});
    shapes->setOpacity(128);
    stage.step();
    // Alpha 0.5 at opacity 128 leaves a quarter of 255, about 64. Where two sides of the border
    // overlapped, a second layer would bring it to about 112.
    for (const Vec2 at : {Vec2{18, 18}, {40, 18}, {62, 62}, {58, 58}}) EXPECT_NEAR(stage.pixel(at).r, 64, 1);
}

TEST(Trail, DrawsTheWayItMovedAndFades) {
    Easel stage;
    auto* trail = Trail::create(1s, 5, 10, kRed);
    trail->setPosition(20, 50);
    stage.add(trail);
    // Lays down the first point before the trail moves; without it there would be no way to draw.
    trail->update(0s);
    trail->setPosition(100, 50);
    trail->update(500ms);
    stage.step();
    // The first point is half faded and the newest is fresh, so halfway between them red is near
    // three quarters of 255. The trail is 10 wide: 2 above its line is inside, 7 is outside.
    EXPECT_NEAR(stage.pixel({60, 52}).r, 188, 4);  // between half and whole
    EXPECT_EQ(stage.pixel({60, 57}), kBlack);
    // The first point is now 1.1 s old and past its time of 1 s. The single point left makes no
    // line.
    trail->update(600ms);  // the first point has gone
    stage.step();
    EXPECT_EQ(stage.pixel({60, 52}), kBlack);
}
