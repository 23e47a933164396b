/*
 * Builds buttons from three pictures each and hangs them on a parent. The other ways of adding one
 * all end in the same function, which sets size, place and click, and returns the button so that
 * callers can add to it, as the answer buttons do with their label.
 */
#include "ui/trade/PictureButtons.h"

#include "base/text/Literals.h"
#include "ui/trade/FittedText.h"

using namespace engine;

ButtonPictures PicturesOf(const std::string& stem) {
    return {stem + "_normal.png", stem + "_pressed.png", stem + "_disabled.png"};
}

Button& AddPictureButton(Node& parent, const ButtonPlace& place, const ButtonPictures& pictures,
                         std::function<void()> click) {
    Button* const button = Button::create(pictures);
    button->setContentSize(place.size);
    button->setPosition(place.middle);
    button->onClick([click = std::move(click)](Widget&) { click(); });
    parent.add(button, 3, place.name);
    return *button;
}

// The stem "ui/marketplace/buttons/buy" gives the name "buy". Without a slash, rfind yields npos,
// which plus 1 is 0, so the whole stem is the name.
Button& AddPictureButton(Node& parent, const std::string& stem, Vec2 middle, Size size, std::function<void()> click) {
    return AddPictureButton(parent, {stem.substr(stem.rfind('/') + 1), middle, size}, PicturesOf(stem),
                            std::move(click));
}

Button& AddAnswerButton(Node& parent, DialogAnswer answer, const ButtonPlace& place, int fontSize,
                        std::function<void()> click) {
    const bool confirms = answer == DialogAnswer::Confirm;
    const ButtonPictures pictures = PicturesOf(confirms ? "ui/stallprice/confirm" : "ui/stallprice/cancel");
    Button& button = AddPictureButton(parent, place, pictures, std::move(click));
    AddBoxedLabel(button, Tcvn3(confirms ? "Xác nhận" : "Hủy bỏ"), {{}, place.size}, fontSize, {255, 239, 189},
                  Align::Center);
    return button;
}
