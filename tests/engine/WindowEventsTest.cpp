/*
 * Puts SDL events into the real queue, lets WindowEvents hand them on inside a frame, and compares
 * what nodes, text inputs and callbacks then heard. The functions at the top fill in just the
 * fields of an event that the tests need. The queue belongs to the whole process, so each test
 * flushes it before pushing anything, and what a frame hands on is then what the test has put
 * there.
 */
#include "engine/app/FrameLoop.h"
#include "engine/input/TextInput.h"
#include "engine/input/WindowEvents.h"
#include "engine/node/Clip.h"
#include "engine/node/Layer.h"
#include "engine/test/Stage.h"
#include "engine/widget/EditBox.h"

#include <SDL.h>
#include <gtest/gtest.h>
#include <sstream>

using namespace engine;
using engine::test::Stage;

namespace {

SDL_Event button(Uint32 type, int which, int x, int y) {
    SDL_Event event{.type = type};
    event.button.button = Uint8(which);
    event.button.x = x;
    event.button.y = y;
    return event;
}

// Fingers are placed in fractions of the window, 0 to 1 from the top left, and not in pixels as
// the mouse is.
SDL_Event finger(Uint32 type, SDL_FingerID id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
}

SDL_Event key(Uint32 type, SDL_Keycode code, int modifiers = 0, bool repeat = false) {
    SDL_Event event{.type = type};
    event.key.keysym.sym = code;
    event.key.keysym.mod = Uint16(modifiers);
    event.key.repeat = repeat;
    return event;
}

SDL_Event wheel(float notches) {
    SDL_Event event{.type = SDL_MOUSEWHEEL};
    event.wheel.preciseY = notches;
    event.wheel.mouseX = event.wheel.mouseY = 50;
    return event;
}

// SDL keeps the text inside the event, in an array of fixed size. SDL_strlcpy cuts what does not
// fit and ends it with a zero.
SDL_Event typed(const char* text) {
    SDL_Event event{.type = SDL_TEXTINPUT};
    SDL_strlcpy(event.text.text, text, sizeof event.text.text);
    return event;
}

SDL_Event composing(const char* text) {
    SDL_Event event{.type = SDL_TEXTEDITING};
    SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
    return event;
}

struct Field : TextInput {
    explicit Field(std::ostream& heard) : heard(heard) {}
    void type(std::string_view text) override { heard << '"' << text << "\" "; }
    void compose(std::string_view, int) override {}
    void key(const KeyEvent& event) override { heard << 'k' << int(event.key) << event.down << ' '; }
    void touchBegan(const Touch&) override {}
    Rect area() const override { return {}; }
    std::ostream& heard;
};

}  // namespace

TEST(WindowEvents, BecomeTouchesWheelKeysAndText) {
    // The stage is 1040 x 585, so the mouse at y 85 from the top becomes 585 - 85 = 500, and a
    // finger at (0.5, 0) becomes (520, 585). Finger 700 gets number 1 and finger 0 gets 2; once
    // 700 lifts, 701 takes the free 1.
    const struct {
        const char* what;
        std::vector<SDL_Event> events;
        std::string heard;
        bool editing = false;
    } rows[] = {
        {"the left button is touch 0, and y points up",
         {button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 10, 85), button(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, 10, 85)},
         "+0(10,500) -0 "},
        {"other buttons are none", {button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 10, 85)}, ""},
        {"fingers count from 1, and a free number is used again",
         {finger(SDL_FINGERDOWN, 700, 0.5, 0), finger(SDL_FINGERDOWN, 0, 0.5, 0), finger(SDL_FINGERUP, 700, 0, 0),
          finger(SDL_FINGERDOWN, 701, 0.5, 1), finger(SDL_FINGERUP, 0, 0, 0), finger(SDL_FINGERUP, 701, 0, 0)},
         "+1(520,585) +2(520,585) -1 +1(520,0) -2 -1 "},
        {"the wheel is positive toward the user", {wheel(-2)}, "w2 "},
        {"a held key is heard once",
         {key(SDL_KEYDOWN, SDLK_ESCAPE), key(SDL_KEYDOWN, SDLK_ESCAPE, 0, true), key(SDL_KEYUP, SDLK_ESCAPE)},
         "k" + std::to_string(int(Key::Back)) + "1 k" + std::to_string(int(Key::Back)) + "0 "},
        {"while editing it repeats",
         {key(SDL_KEYDOWN, SDLK_LEFT), key(SDL_KEYDOWN, SDLK_LEFT, 0, true), typed("ờ")},
         "k" + std::to_string(int(Key::Left)) + "1 k" + std::to_string(int(Key::Left)) + "1 \"ờ\" ",
         true},
        {"control V types what was copied", {key(SDL_KEYDOWN, SDLK_v, KMOD_LCTRL)}, "\"copied\" ", true},
    };
    std::ostringstream heard;
    Stage stage;
    auto* const node = Node::create();
    node->setContentSize({1040, 585});
    node->setTouchListener({.began =
                                [&](const Touch& touch) {
                                    heard << '+' << touch.id << '(' << touch.point.x << ',' << touch.point.y << ") ";
                                    return true;
                                },
                            .ended = [&](const Touch& touch) { heard << '-' << touch.id << ' '; }});
    // The stream converts to true as long as writing works, so the handler writes its entry and
    // ends the event in one expression.
    node->onWheel([&](const Wheel& wheel) { return bool(heard << 'w' << wheel.amount << ' '); });
    node->onKey([&](const KeyEvent& event) { return bool(heard << 'k' << int(event.key) << event.down << ' '); });
    stage.show(node);
    SDL_SetClipboardText("copied");
    // Setting the clipboard can queue an event too, so the flush comes after it.
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);

    const Config config;
    WindowEvents events(config);
    Field field(heard);
    for (const auto& row : rows) {
        heard.str("");
        setTextInput(row.editing ? &field : nullptr);
        // SDL_PushEvent wants a pointer to a changeable event and the rows are const, so each
        // event is copied first. The queue then keeps its own copy.
        for (SDL_Event event : row.events) SDL_PushEvent(&event);
        frameLoop().frame([&](Input& input) { events.handOn(input); });
        EXPECT_EQ(heard.str(), row.heard) << row.what;
    }
    // The field is a local and is destroyed before the stage, so it must not stay set.
    setTextInput(nullptr);
}

TEST(WindowEvents, WhatWasComposedDoesNotReachTheNextBox) {
    Stage stage;
    auto* const root = Node::create();
    auto *const name = EditBox::create({200, 30}), *const word = EditBox::create({200, 30});
    root->add(name);
    root->add(word);
    name->onReturn([word](EditBox&) { word->open(); });
    stage.show(root);
    name->open();
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    const Config config;
    WindowEvents events(config);
    const auto report = [&](std::vector<SDL_Event> all) {
        for (SDL_Event& event : all) SDL_PushEvent(&event);
        frameLoop().frame([&](Input& input) { events.handOn(input); });
    };
    // The first frame composes "lan" in name, and Return opens word. The commit of "lan" arrives
    // only in the second frame, when word is already open. It has to count for name alone, while
    // the x typed after it belongs to word.
    report({composing("lan"), key(SDL_KEYDOWN, SDLK_RETURN)});
    report({composing(""), typed("lan"), typed("x")});
    EXPECT_EQ(name->text(), "lan");
    EXPECT_EQ(word->text(), "x");
}

TEST(WindowEvents, OnlyAPhoneLetsTheProgramSleep) {
    Stage stage;
    std::string heard;
    const Config config{.onBackground = [&] { heard += "sleeps "; }, .onForeground = [&] { heard += "wakes "; }};
    WindowEvents events(config);
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    SDL_Event minimized{.type = SDL_WINDOWEVENT}, sleeps{.type = SDL_APP_DIDENTERBACKGROUND},
        wakes{.type = SDL_APP_DIDENTERFOREGROUND};
    minimized.window.event = SDL_WINDOWEVENT_MINIMIZED;
    // Each event gets a frame of its own and a comma after it, so the text shows which event
    // called what. The minimized window leaves its part empty.
    for (SDL_Event* event : {&minimized, &sleeps, &wakes}) {
        SDL_PushEvent(event);
        frameLoop().frame([&](Input& input) { events.handOn(input); });
        heard += ", ";
    }
    EXPECT_EQ(heard, ", sleeps , wakes , ");
}

TEST(WindowEvents, AWindowOfAnotherShapeKeepsThePictureWhole) {
    Vec2 touched;
    Stage stage;
    stage.setScreen({1040, 785});
    frameLoop().setScreen({1040, 585});  // as after a resize: 100 pixels are left above and below
    auto* const layer = ColorLayer::create({255, 0, 0, 255});
    layer->setTouchListener({.began = [&](const Touch& touch) {
        touched = touch.point;
        return true;
    }});
    auto* const clip = Clip::create({100, 50});
    clip->add(ColorLayer::create({0, 255, 0, 255}));
    layer->add(clip);
    stage.show(layer);
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);

    const Config config;
    WindowEvents events(config);
    SDL_Event event = button(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 10, 110);
    SDL_PushEvent(&event);
    frameLoop().frame([&](Input& input) { events.handOn(input); });
    // The press is 110 below the top of the window. That is 785 - 110 = 675 from the bottom, and
    // 575 without the 100 pixels of the lower border.
    EXPECT_EQ(touched, (Vec2{10, 575}));
    // The picture starts at pixel row 100, so the 100 x 50 clip covers rows 100 to 150 and the
    // picture ends at 685. The points lie just beside these edges: 99 and 686 are border, while
    // row 151 and column 101 show the red layer past the clip.
    const struct {
        Vec2 pixel;
        Color color;
    } rows[] = {{{50, 99}, {0, 0, 0}},     {{50, 101}, {0, 255, 0}}, {{50, 149}, {0, 255, 0}}, {{50, 151}, {255, 0, 0}},
                {{101, 101}, {255, 0, 0}}, {{50, 684}, {255, 0, 0}}, {{50, 686}, {0, 0, 0}}};
    for (const auto& row : rows) EXPECT_EQ(stage.pixel(row.pixel), row.color) << row.pixel.x << ' ' << row.pixel.y;
}
