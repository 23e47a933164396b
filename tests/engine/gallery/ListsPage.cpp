/*
 * Fills a page with two lists and two scroll views, then scrolls them as a player would. line()
 * makes the rows of both lists, and the names it gives them serve twice: the tap in the play finds
 * a row by name, and the caption under the first list repeats the name of the chosen one. The
 * other gestures go by coordinates, so moving a view means moving them too.
 */
#include "engine/node/Sprite.h"
#include "engine/widget/Button.h"
#include "engine/widget/ListView.h"
#include "engine/widget/Panel.h"
#include "tests/engine/gallery/Gallery.h"

using namespace engine;

namespace gallery {

static Node* line(int number) {
    // Rows 0, 5, 10 and so on are 50 high and the rest 30, so the lists have to cope with mixed
    // heights.
    auto* const row = Panel::create({280, number % 5 == 0 ? 50.f : 30.f});
    row->setBackground(number % 2 ? Color{50, 58, 72} : Color{58, 68, 86});
    row->setTouch(true);
    row->setName("row " + std::to_string(number));
    auto* const text = at({10, row->contentSize().height / 2}, Label::create("Row " + std::to_string(number), "", 16));
    text->setAnchor({0, 0.5});
    row->add(text);
    if (number % 5 == 0) {
        row->add(at({240, 10}, Sprite::create("star")));  // hangs over the next row
        // Lifts the row over its neighbour, whose background would else cover the star.
        row->setZ(1);
    }
    return row;
}

static void addList(Node& page) {
    page.add(caption({40, 510}, "A list with a background, a bar and touchable rows"));
    auto* const list = at({40, 120}, ListView::create({300, 370}));
    list->setBackground(textures().find("frame"));
    list->setPadding(10);
    list->setGap(4);
    list->setRowAlign(Align::Center);
    list->setBar({.always = true});
    for (int i = 0; i < 100; ++i) list->append(line(i));
    auto* const told = caption({40, 100}, "nothing chosen");
    list->onSelect([told](ListView& l, ListView::SelectEvent event, const Touch&) {
        // A drag ends with a touch let go as well, and must not count as a choice.
        if (event == ListView::SelectEvent::End && !l.dragged())
            told->setText("chosen: " + l.row(l.selected())->name());
    });
    page.add(list, 0, "list");
    page.add(told);
}

static void addViews(Node& page) {
    page.add(caption({400, 510}, "Scroll views: across, and both ways"));
    auto* const across = at({400, 420}, ScrollView::create({560, 70}, ScrollView::Direction::Horizontal));
    across->setInnerSize({1400, 70});
    // Middles run from 35 to 35 + 19 * 70 = 1365, so the pictures fill the inner width of 1400
    // exactly.
    for (int i = 0; i < 20; ++i) across->add(at({35 + 70.f * float(i), 35}, Sprite::create(i % 3 ? "planet" : "star")));
    across->setBar({.always = true});
    page.add(across, 0, "across");

    auto* const both = at({400, 120}, ScrollView::create({270, 270}, ScrollView::Direction::Both));
    both->setInnerSize({600, 600});
    for (int i = 0; i < 100; ++i) {
        // Ten to a row: picture 37 stands at (30 + 7 * 60, 30 + 3 * 60) = (450, 210).
        auto* const picture = at({30 + 60.f * float(i % 10), 30 + 60.f * float(i / 10)}, Sprite::create("planet"));
        // The last i is 99, which gives 253 and 57, so neither channel leaves its byte.
        picture->setColor({uint8_t(55 + i * 2), uint8_t(255 - i * 2), 255});
        both->add(picture);
    }
    both->setBar({.color = {236, 190, 80}, .always = true});
    page.add(both, 0, "both");

    auto* const turned = at({760, 130}, ListView::create({200, 220}));
    turned->setRotation(-8);
    turned->setBackground(Color{44, 50, 62});
    for (int i = 0; i < 30; ++i) turned->append(line(i));
    page.add(turned);
}

const Page kLists{"Lists",
                  [] {
                      auto* const page = Node::create();
                      addList(*page);
                      addViews(*page);
                      return page;
                  },
                  [](test::Stage& stage, const Shot& shot) {
                      stage.tap("row 3");
                      shot("lists");
                      stage.drag({190, 200}, {190, 420});
                      stage.wheel({190, 200}, 2);
                      stage.drag({600, 455}, {450, 455});
                      stage.drag({500, 250}, {420, 330});
                      shot("lists-scrolled");
                      stage.wheel({190, 200}, 100);
                      // Held until the picture is taken, so that it shows the list under the
                      // finger.
                      stage.down({190, 200});
                      stage.move({190, 300});
                      shot("lists-pulled");
                      stage.up();
                  }};

}  // namespace gallery
