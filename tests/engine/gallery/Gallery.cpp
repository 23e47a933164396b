/*
 * Shows one page at a time below a row of tabs. init() makes a tab for each entry of pages(), and
 * the index a tab captures is the one that open() takes. open() finds the old page and the tabs by
 * their child names, so both must be added under exactly these.
 */
#include "tests/engine/gallery/Gallery.h"

#include "engine/app/App.h"
#include "engine/widget/Menu.h"

using namespace engine;

namespace gallery {

std::span<const Page> pages() {
    static const Page all[] = {kWidgets, kText, kLists, kDrawing};
    return all;
}

Gallery* Gallery::create() { return make<Gallery>(); }

bool Gallery::init() {
    if (!Layer::init()) return false;
    auto* const tabs = Menu::create();
    for (int i = 0; i < int(pages().size()); ++i) {
        auto* const tab = MenuItem::createText(pages()[i].title, "", 20, [this, i](MenuItem&) { open(i); });
        tabs->add(tab, 0, pages()[i].title);
    }
    tabs->alignRow(50);
    tabs->setPosition(screen().size.width / 2, screen().size.height - 25);
    add(ColorLayer::create({18, 21, 27, 255}), -1);
    add(tabs, 1, "tabs");
    // Last, because open() looks for the child "tabs".
    open(0);
    return true;
}

void Gallery::open(int page) {
    removeChild("page");
    add(pages()[page].create(), 0, "page");
    for (Node* tab : child("tabs")->children()) {
        // Compares titles, so each page needs its own.
        const bool isOpen = tab->name() == pages()[page].title;
        static_cast<MenuItem*>(tab)->normal()->setColor(isOpen ? Color{236, 190, 80} : Color{150, 162, 180});
    }
}

Label* caption(Vec2 position, std::string_view text) {
    auto* const label = at(position, Label::create(text, "", 13));
    label->setAnchor({0, 0.5});
    label->setColor({150, 162, 180});
    return label;
}

}  // namespace gallery
