/*
 * Builds a page of labels, edit boxes and rich text, then types into the boxes as a player would.
 * The number label loads the font description that drawPictures() stores, so the pictures must be
 * drawn before the page is created. Edit boxes are added under names, by which the play taps them;
 * each tap decides which box gets the typing and the keys that follow.
 */
#include "engine/io/Files.h"
#include "engine/text/NumberLabel.h"
#include "engine/widget/EditBox.h"
#include "engine/widget/Panel.h"
#include "engine/widget/RichText.h"
#include "tests/engine/gallery/Gallery.h"

using namespace engine;

namespace gallery {

static void addLabels(Node& page) {
    page.add(caption({40, 510}, "Labels: sizes, outline, wrapped in a box, three ways to align"));
    float x = 40;
    for (const float size : {10.f, 14.f, 20.f, 32.f}) {
        auto* const label = at({x, 470}, Label::create("Đường về", "", size));
        label->setAnchor({0, 0.5});
        page.add(label);
        // The next size starts 20 behind the end of this one, whatever width the font gives it.
        x += label->contentSize().width + 20;
    }
    auto* const outlined = at({600, 470}, Label::create("Outlined", "", 32));
    outlined->setColor({255, 230, 150});
    outlined->setOutline({150, 50, 20}, 2);
    page.add(outlined);
    auto* const number = at({790, 470}, NumberLabel::create("0123456789", storage() + "digits.fnt"));
    page.add(number);

    x = 40;
    for (const Align align : {Align::Left, Align::Center, Align::Right}) {
        auto* const back = Panel::create({220, 90});
        back->setBackground({44, 50, 62});
        auto* const label =
            Label::create("A text that is wider than its box wraps at blanks, và cả tiếng Việt.", "", 15);
        label->setAnchor({0, 0});
        // As large as the panel and anchored at its lower left corner, so the alignment shows
        // against the panel's edges.
        label->setBox({220, 90});
        // Takes the vertical alignment of the same number, so three boxes show three ways in both
        // directions. This needs the two enums to keep their values in step.
        label->setAlign(align, VerticalAlign(int(align)));
        back->add(label);
        page.add(at({x, 340}, back));
        x += 240;
    }
}

static void addEditBoxes(Node& page) {
    page.add(caption({40, 310}, "Edit boxes: empty, with text, password, several lines"));
    // Gives the box back so that a caller can go on with it, as the password box does.
    const auto add = [&page](const char* name, Vec2 middle, Size size, const char* text) {
        auto* const box = at(middle, EditBox::create(size, "frame"));
        box->setFont("", 16);
        box->setPlaceholder("type here");
        box->setText(text);
        page.add(box, 0, name);
        return box;
    };
    add("empty", {130, 270}, {180, 32}, "");
    add("long", {330, 270}, {180, 32}, "a text that is longer than the box");
    add("password", {530, 270}, {180, 32}, "secret")->setPassword(true);
    // Middle 245 and height 82 put the top at 286, level with the lower boxes beside it at 270 +
    // 16.
    add("lines", {740, 245}, {200, 82}, "Several lines, wrapped at the edge of the box");
}

static void addRichText(Node& page) {
    page.add(caption({40, 200}, "Rich text: texts, pictures and nodes in rows"));
    auto* const text = RichText::create(640);
    text->addText("Lan Anh: ", "", 18, {236, 190, 80});
    text->addText("has found a ", "", 18, {});
    text->addPicture(textures().find("star"), {22, 22});
    text->addText(" in the old tower, and wants to show it to everybody who is near the ", "", 18, {});
    text->addText("northern gate", "", 26, {130, 200, 255});
    text->addText(". ", "", 18, {});
    text->addPicture(textures().find("planet"));
    text->newLine();
    text->addText("A new line.", "", 14, {150, 162, 180});
    // Must follow the last text, since the panel takes its height from the finished rows.
    auto* const back = Panel::create({640, text->contentSize().height});
    back->setBackground({44, 50, 62});
    back->add(text);
    page.add(at({40, 40}, back));
}

const Page kText{"Text",
                 [] {
                     auto* const page = Node::create();
                     addLabels(*page);
                     addEditBoxes(*page);
                     addRichText(*page);
                     return page;
                 },
                 [](test::Stage& stage, const Shot& shot) {
                     shot("text");
                     stage.tap("empty");
                     stage.type("Xin ch");
                     stage.compose("ào");
                     shot("text-composing");
                     stage.tap("long");
                     // A tap can leave the caret inside the text; End makes sure that the new
                     // words come last.
                     stage.key(Key::End);
                     stage.type(" by far");
                     shot("text-typed");
                     stage.tap("lines");
                     stage.key(Key::End);
                     stage.type(", and more of them than the box has room for: it follows the caret");
                     shot("text-lines");
                     stage.key(Key::Back);
                 }};

}  // namespace gallery
