#pragma once

#include "ui/trade/FittedText.h"
#include "ui/trade/PictureButtons.h"

// The labels and buttons of the marketplace. Texts are TCVN3.

namespace MarketplaceLook {

/// Broken at blanks into the lines that the box holds; the last one ends in "..." where more would follow.
std::string fitText(std::string_view text, int fontSize, engine::Size box);

LegacyBitmapLabel* addLabel(engine::Node& parent, std::string_view text, engine::Rect box, engine::Color, int fontSize,
                            engine::Align);

inline engine::ButtonPictures Pictures(const std::string& kind) { return PicturesOf(kMarketButtons + kind); }

engine::Button& AddTextButton(engine::Node& parent, const ButtonPlace&, std::string_view text,
                              std::function<void()> action);
void setButtonText(engine::Button&, std::string_view text, engine::Color = {232, 220, 189});

}  // namespace MarketplaceLook
