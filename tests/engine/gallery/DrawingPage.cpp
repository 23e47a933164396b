/*
 * Draws one gallery page that shows many kinds of nodes side by side, and takes three pictures
 * with it. Four functions each fill one band of the page, from y 510 downwards, by adding placed
 * nodes under a caption. The page entry at the end ties them together: its first function builds
 * the scene, its second lets time pass on the stage and takes the shots, changing the shared
 * renderer and alert state between them.
 */
#include "engine/app/Alert.h"
#include "engine/app/AlertView.h"
#include "engine/draw/Program.h"
#include "engine/draw/Quads.h"
#include "engine/node/Action.h"
#include "engine/node/Clip.h"
#include "engine/node/NineSlice.h"
#include "engine/node/ProgressBar.h"
#include "engine/node/Shapes.h"
#include "engine/node/Sprite.h"
#include "engine/node/Trail.h"
#include "tests/engine/gallery/Gallery.h"

#include <cmath>

using namespace engine;

namespace gallery {

static void addSprites(Node& page) {
    page.add(caption(
        {40, 510},
        "Sprites: plain, part, flipped, turned, tinted, half seen, light, with a program; a branch in one tint"));
    // Each call puts a sprite 75 points further right. x lives on inside the lambda, which is why
    // it is mutable: the first sprite stands at x 70 and the third at 220.
    auto add = [&page, x = 70.f](const char* picture = "star") mutable {
        auto* const sprite = at({x, 460}, Sprite::create(picture));
        page.add(sprite);
        x += 75;
        return sprite;
    };
    add("planet");
    add("planet")->setTexture(textures().find("planet"), {{0, 0}, {64, 32}});
    add()->setFlipped(false, true);
    add()->setRotation(30);
    add()->setColor({120, 255, 160});
    add()->setOpacity(90);
    add("planet");
    auto* const light = at({545, 475}, Sprite::create("light"));
    light->setAdditive(true);
    page.add(light);
    // The tint is applied before the grey is worked out, and the weights 0.3, 0.6 and 0.1 add up
    // to 1, so white stays white. Alpha passes through unchanged.
    add()->setProgram(programs().add("grey", R"(
        uniform sampler2D u_texture;
        varying vec2 v_texCoord;
        varying vec4 v_color;
        void main() {
            vec4 c = texture2D(u_texture, v_texCoord) * v_color;
            gl_FragColor = vec4(vec3(dot(c.rgb, vec3(0.3, 0.6, 0.1))), c.a);
        })"));
    auto* const branch = add("planet");
    branch->add(at({50, 50}, Sprite::create("star")));
    branch->setColor({255, 120, 120});
    branch->setTintsBranch(true);
}

static void addStretched(Node& page) {
    page.add(caption({40, 400}, "Nine-slices, progress bars and quads"));
    const Size sizes[] = {{60, 30}, {120, 60}, {30, 70}, {10, 10}};
    float x = 80;
    for (const Size size : sizes) {
        auto* const box = at({x, 350}, NineSlice::create("button"));
        box->setContentSize(size);
        page.add(box);
        x += 100;
    }
    const auto bar = [&page](const char* picture, Vec2 middle, float percent, bool upward) {
        auto* const made = at(middle, ProgressBar::create(picture));
        made->setPercent(percent);
        made->setUpward(upward);
        page.add(made);
    };
    // Added before its bar so that the track lies behind the fill.
    page.add(at({530, 365}, Sprite::create("track")));
    bar("fill", {530, 365}, 40, false);
    bar("planet", {680, 350}, 60, true);
    auto* const quads = Quads::create();
    // Twenty columns 12 apart and ten rows 8 apart: quad 45 is in column 5 and row 2, at (60, 16).
    // i / 20 must stay an integer division to give the row. Odd quads form group 1, so every
    // second column gets the colour set below.
    for (int i = 0; i < 200; ++i)
        quads->addQuad(textures().find("star"), {{0, 0}, {48, 48}}, {{float(i % 20) * 12, float(i / 20) * 8}, {12, 12}},
                       {}, i % 2);
    quads->setGroupColor(1, {120, 200, 255});
    page.add(at({750, 310}, quads));
}

static void addShapes(Node& page) {
    page.add(caption({40, 280}, "Shapes and clips: by a rectangle, a turned one, a circle"));
    auto* const shapes = Shapes::create();
    shapes->dot({20, 60}, 12, {1, 0.7f, 0.3f, 1});
    shapes->segment({50, 30}, {110, 90}, 6, {0.4f, 0.8f, 1, 1});
    shapes->line({50, 90}, {110, 30}, {1, 1, 1, 1});
    const Vec2 corners[] = {{140, 30}, {200, 30}, {215, 70}, {170, 100}, {125, 70}};
    shapes->polygon(corners, {0.3f, 0.6f, 0.3f, 1}, 3, {0.8f, 1, 0.8f, 1});
    shapes->rect({{240, 30}, {60, 60}}, {0.7f, 0.3f, 0.5f, 1});
    shapes->rect({{250, 40}, {60, 60}}, {1, 1, 1, 1}, false);
    shapes->circle({360, 60}, 32, {0.3f, 0.4f, 0.8f, 1});
    shapes->circle({380, 60}, 32, {1, 1, 1, 1}, false);
    page.add(at({40, 150}, shapes));

    for (int i = 0; i < 3; ++i) {
        auto* const clip = at({500 + 150.f * float(i), 170}, Clip::create({90, 90}));
        if (i == 1) clip->setRotation(20);
        if (i == 2) {
            auto* const circle = Shapes::create();
            circle->circle({45, 45}, 45, {});
            clip->setShape(circle);
        }
        // Much larger than the 90 x 90 clip, so that the clip's edge shows and not the layer's.
        clip->add(ColorLayer::create({70, 90, 130, 255}, {200, 200}));
        clip->add(at({80, 70}, Sprite::create("planet")));
        page.add(clip);
    }
}

static void addMoving(Node& page) {
    page.add(caption({40, 120}, "Actions and a trail"));
    auto* const mover = at({60, 60}, Sprite::create("star"));
    mover->run(forever(sequence({moveBy(2s, {300, 0}), moveBy(2s, {-300, 0})})));
    mover->run(forever(sequence({fadeTo(500ms, 100), fadeTo(500ms, 255)})));
    page.add(mover);
    auto* const trail = at({700, 70}, Trail::create(700ms, 3, 14, {120, 200, 255}));
    trail->every("fly", Seconds{}, [trail, angle = 0.f](Seconds time) mutable {
        // 4 radians per second make a lap in about 1.6 seconds. The doubled angle in y bends the
        // path into a figure of eight.
        angle += time.count() * 4;
        trail->setPosition(700 + 200 * std::cos(angle), 70 + 40 * std::sin(2 * angle));
    });
    page.add(trail);
}

const Page kDrawing{"Drawing",
                    [] {
                        auto* const page = Node::create();
                        addSprites(*page);
                        addStretched(*page);
                        addShapes(*page);
                        addMoving(*page);
                        return page;
                    },
                    [](test::Stage& stage, const Shot& shot) {
                        // 70 steps of 16 ms are 1.12 seconds, more than the trail's 700 ms, so the
                        // trail has had time to reach its full length and the sprite is in
                        // mid-move.
                        stage.step(16ms, 70);
                        shot("drawing");
                        renderer().tone = {.hue = 120, .saturation = 0.7f, .contrast = 0.3f};
                        shot("drawing-toned");
                        // The tone belongs to the renderer and not to this page, so without the
                        // reset the alert would be toned as well.
                        renderer().tone = {};
                        alerts().setRecording(false);
                        alert("The server does not answer. Please try again in a few minutes.", "No connection");
                        app().scene()->add(AlertView::create());
                        stage.step();
                        shot("alert");
                    }};

}  // namespace gallery
