/*
 * Builds a page of buttons, boxes, menus and panels, then handles them as a player would. The
 * pictures go by the keys that drawPictures() fills, so that has to run first. Apart from the
 * slider, which is dragged by coordinates, the play finds its targets by name; a name comes from
 * button(), from setName() or from the third argument of add(), and must match the one in the
 * play.
 */
#include "engine/node/Action.h"
#include "engine/node/Sprite.h"
#include "engine/widget/Button.h"
#include "engine/widget/CheckBox.h"
#include "engine/widget/Menu.h"
#include "engine/widget/Panel.h"
#include "engine/widget/Slider.h"
#include "engine/widget/Switch.h"
#include "tests/engine/gallery/Gallery.h"

using namespace engine;

namespace gallery {

static const ButtonPictures kButton{"button", "pressed", "disabled"};

// The title serves as the name too, so a new title changes what stage.find() has to ask for.
// Nine-slice keeps the corners of the 60 x 30 picture in shape when the button is stretched, say
// to 140 x 40.
static Button* button(std::string_view title, Size size = {140, 40}) {
    auto* const made = Button::create(kButton);
    made->setName(title);
    made->setNineSlice(true);
    made->setContentSize(size);
    made->setTitle(title, "", 18);
    return made;
}

static void addButtons(Node& page) {
    page.add(caption({40, 510},
                     "Buttons: nine-slice, pressed, disabled, as large as the picture, tinted, with a title alone"));
    page.add(at({110, 470}, button("Press me")));
    page.add(at({270, 470}, button("Hold me")));
    auto* const disabled = button("Disabled");
    disabled->setEnabled(false);
    page.add(at({430, 470}, disabled));
    // Not through button(), so it keeps the size of its picture and gets no name.
    page.add(at({550, 470}, Button::create(kButton)));
    auto* const tinted = button("Tinted", {100, 40});
    tinted->setTints({255, 150, 150}, {255, 90, 90}, {});
    page.add(at({640, 470}, tinted));
    auto* const text = Button::create();
    text->setTitle("Title alone", "", 18, {236, 190, 80});
    page.add(at({760, 470}, text));
    auto* const counter = caption({840, 470}, "never clicked");
    // The count lives in the closure, hence mutable, and starts again at 0 with each new page. It
    // is raised before it is shown, so the first click reads 1.
    text->onClick(
        [counter, clicks = 0](Widget&) mutable { counter->setText("clicked " + std::to_string(++clicks) + " times"); });
    text->setName("Title alone");
    page.add(counter);
}

static void addBoxes(Node& page) {
    page.add(caption({40, 410}, "Check boxes, switches and sliders"));
    const CheckBoxPictures check{.background = "check", .cross = "cross"};
    const SwitchPictures onOff{"switch", "on", "off", "thumb"};
    page.add(at({60, 370}, CheckBox::create(check)), 0, "check");
    auto* const checked = CheckBox::create(check);
    checked->setSelected(true);
    page.add(at({110, 370}, checked));
    auto* const large = CheckBox::create(check);
    large->setSelected(true);
    large->setContentSize({44, 44});
    page.add(at({165, 370}, large));
    page.add(at({250, 370}, Switch::create(onOff)), 0, "switch");
    page.add(at({340, 370}, Switch::create(onOff)));

    auto* const value = caption({740, 370}, "0");
    auto* const slider = Slider::create({"track", "fill", "thumb"});
    // Cuts the fraction off: 29.9 shows as 29.
    slider->onChange([value](Slider&, float now) { value->setText(std::to_string(int(now))); });
    page.add(at({560, 370}, slider), 0, "slider");
    page.add(value);
}

// Each face needs a sprite of its own, since the colour is set on the sprite.
static MenuItem* starItem(MenuItem::Callback callback) {
    auto* const pressed = Sprite::create("star");
    pressed->setColor({255, 120, 60});
    auto* const disabled = Sprite::create("star");
    disabled->setColor({110, 110, 110});
    return MenuItem::create(Sprite::create("star"), pressed, disabled, std::move(callback));
}

static void addMenu(Node& page) {
    page.add(caption({40, 310}, "A menu: normal, pressed, disabled, latching, with two faces, a text; and a column"));
    auto* const disabled = starItem(nullptr);
    disabled->setEnabled(false);
    auto* const latching = starItem(nullptr);
    latching->setLatching(true);
    latching->setName("latching");
    auto* const held = starItem(nullptr);
    held->setName("held");
    auto* const toggle = ToggleItem::create(
        {MenuItem::create("planet", "", "", nullptr), MenuItem::create("star", "", "", nullptr)}, nullptr);
    toggle->setName("toggle");
    auto* const row = Menu::create(
        {starItem(nullptr), held, disabled, latching, toggle, MenuItem::createText("Text item", "", 22, nullptr)});
    // Comes once all items are in, as the row is laid out from them.
    row->alignRow(20);
    page.add(at({290, 260}, row));
    auto* const column = Menu::create();
    for (const char* text : {"First", "Second", "Third"}) column->add(MenuItem::createText(text, "", 20, nullptr));
    column->alignColumn(8);
    page.add(at({640, 260}, column));
}

static void addPanels(Node& page) {
    page.add(caption({40, 180}, "Panels: a solid colour, clipping, touchable"));
    const auto panel = [&page](float x, bool clips) {
        auto* const made = Panel::create({160, 100});
        made->setBackground({80, 110, 160, 160});
        made->setClipping(clips);
        // The planet is 64 wide with its middle at (150, 80), so it reaches 182 and 112 and stands
        // over the 160 x 100 panel at the right and the top. Only a clipping panel cuts it off
        // there.
        made->add(at({150, 80}, Sprite::create("planet")));
        page.add(at({x, 50}, made));
        return made;
    };
    panel(40, false);
    panel(280, true);
    auto* const touchable = panel(520, true);
    touchable->setTouch(true);
    touchable->setName("touchable");
    // Works on the widget it is handed, so nothing is captured, and ends at scale 1 again.
    touchable->onClick([](Widget& w) { w.run(sequence({scaleTo(200ms, 1.2f), scaleTo(200ms, 1)})); });
}

const Page kWidgets{"Widgets",
                    [] {
                        auto* const page = Node::create();
                        addButtons(*page);
                        addBoxes(*page);
                        addMenu(*page);
                        addPanels(*page);
                        return page;
                    },
                    [](test::Stage& stage, const Shot& shot) {
                        shot("widgets");
                        for (const char* name : {"Title alone", "check", "switch", "latching", "toggle"})
                            stage.tap(name);
                        // The track is 200 wide around x 560, so this takes hold at its left end
                        // and pulls to 60 / 200 = 30 percent.
                        stage.drag({460, 370}, {520, 390});
                        stage.down(stage.find("Hold me")->worldBounds().center(), 1);
                        // A second finger, so that both controls are held down in one picture; the
                        // numbers tell up() which one to lift.
                        stage.down(stage.find("held")->worldBounds().center(), 2);
                        shot("widgets-touched");
                        stage.up(1);
                        stage.up(2);
                    }};

}  // namespace gallery
