/*
 * Fits texts into boxes and makes the labels and text buttons from them. A button's text goes
 * through setButtonText to addLabel, and from there through fitText, so each label made here is
 * already cut to its box. Lengths are counted in bytes, which suits an encoding of one byte per
 * letter.
 */
#include "ui/trade/MarketplaceLook.h"

#include <algorithm>

using namespace engine;

namespace MarketplaceLook {

std::string fitText(std::string_view text, int fontSize, Size box) {
    constexpr float kMargin = 3;
    constexpr std::string_view kDots = "...";
    const size_t capacity = LettersThatFit(box.width - kMargin, fontSize);
    // A line takes the font size plus one: a box 30 high holds two lines of size 13. A lower box
    // still gets one line.
    const int lines = std::max(static_cast<int>(box.height / (fontSize > 0 ? fontSize + 1 : 14)), 1);

    std::string fitted;
    for (int line = 1; capacity > 0 && line <= lines && !text.empty(); line++) {
        size_t length = std::min({capacity, text.size(), text.find('\n')});
        const bool goesOn = length < text.size();
        if (line > 1) fitted += '\n';
        if (goesOn && line == lines) {
            // Room for the dots comes off the letters: a capacity of 10 leaves seven of them. With
            // a capacity of three or less the last line stays empty.
            if (capacity > kDots.size())
                fitted.append(text, 0, std::min(capacity - kDots.size(), length)).append(kDots);
            break;
        }
        const size_t blank = text.rfind(' ', length);
        // The search includes the letter just past the line, so a word that exactly fills the line
        // stays whole. A blank at the very start does not count, for it would give an empty line.
        if (goesOn && text[length] != '\n' && blank != text.npos && blank > 0) length = blank;
        fitted.append(text, 0, length);
        // Several blanks or line breaks in a row are dropped together. If nothing else follows,
        // the search gives npos, and the minimum empties the text.
        text.remove_prefix(std::min(text.find_first_not_of(" \n", length), text.size()));
    }
    return fitted;
}

LegacyBitmapLabel* addLabel(Node& parent, std::string_view text, Rect box, Color color, int fontSize, Align align) {
    return AddBoxedLabel(parent, fitText(text, fontSize, box.size), box, fontSize, color, align);
}

Button& AddTextButton(Node& parent, const ButtonPlace& place, std::string_view text, std::function<void()> action) {
    Button& button = AddPictureButton(parent, place, Pictures("tab"), std::move(action));
    button.setNineSlice(true, kTabStretches);
    setButtonText(button, text);
    return button;
}

void setButtonText(Button& button, std::string_view text, Color color) {
    constexpr int kLabelTag = 1, kFontSize = 13;
    constexpr float kMargin = 5;
    const Rect box{{kMargin, 0}, {button.contentSize().width - 2 * kMargin, button.contentSize().height}};
    // The tag finds the former label, so a new text replaces it instead of lying over it.
    button.removeChild(kLabelTag);
    addLabel(button, text, box, color, kFontSize, Align::Center)->setTag(kLabelTag);
}

}  // namespace MarketplaceLook
