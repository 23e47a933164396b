#include "ui/trade/FittedText.h"

using namespace engine;

size_t LettersThatFit(float room, int fontSize) {
    if (room <= 0) return 0;
    const int64_t size = fontSize > 0 ? fontSize : 13, whole = static_cast<int64_t>(room);
    const int64_t first = size / 16 + size / 2, pair = first + size / 16 + (size + 1) / 2;  // they take turns
    return whole / pair * 2 + (whole % pair >= first);
}

std::string FitLine(std::string_view text, float boxWidth, int fontSize) {
    constexpr float kMargin = 4;
    constexpr std::string_view kDots = "...";
    const size_t most = LettersThatFit(boxWidth - kMargin, fontSize);
    if (text.size() <= most) return std::string(text);
    return most > kDots.size() ? std::string(text.substr(0, most - kDots.size())).append(kDots) : "";
}

LegacyBitmapLabel* AddBoxedLabel(Node& parent, std::string_view text, Rect box, int fontSize, Color color,
                                 Align align) {
    LegacyBitmapLabel* const label = ZqLegacyBitmapText::CreateLabel(
        text, fontSize, box.size, align, VerticalAlign::Middle, LegacyBitmapLabel::Encoding::Tcvn3);
    label->setColor(color);
    label->setAnchor({0, 0});
    label->setPosition(box.origin);
    parent.add(label, 2);
    return label;
}
