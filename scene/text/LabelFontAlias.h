#pragma once

#include <string>
#include <string_view>

/// Lets the engine's labels show Vietnamese texts of the game in "fonts/VNCOUR_TCVN3.ttf", whose letters stand where
/// Windows-1252 has the character of the same byte. Several old names of that font mean the file too.
namespace ZqIosFont {

/// From now on all labels of the program know these names, and texts for that font may be UTF-8 or TCVN3.
void InstallLabelFilter();

bool IsLegacyFontAlias(std::string_view font);

/// What the font shows as the given TCVN3 text: the Windows-1252 characters of its bytes, in UTF-8.
std::string Tcvn3BytesToFontUtf8(std::string_view tcvn3);

// Nothing calls these yet.
/// Tcvn3BytesToFontUtf8 for a text that goes to a label: marked, so that the label does not convert it again.
std::string WrapRawTcvn3ForLabel(std::string_view tcvn3);

}  // namespace ZqIosFont
