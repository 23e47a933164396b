/*
 * Rewrites a label's text and font through a filter in the engine. PrepareLabel puts the font file
 * in place of an alias and turns the text into the characters under which the font has its
 * letters. WrapRawTcvn3ForLabel does the latter ahead of time and marks the result.
 */
#include "scene/text/LabelFontAlias.h"

#include "base/common/KStrBase.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "engine/text/Label.h"

#include <algorithm>

namespace ZqIosFont {

static constexpr std::string_view kFontFile = "fonts/VNCOUR_TCVN3.ttf";
// A Unicode noncharacter, which ordinary text does not contain.
static constexpr std::string_view kConverted = "\uFDD0";  // in front of texts that are ready for the font

bool IsLegacyFontAlias(std::string_view font) {
    constexpr std::string_view kNames[] = {"vncournew", ".vncourier new", "vncourier new"};
    constexpr std::string_view kFiles[] = {"vncour_tcvn3.ttf", "vncour_tcvn3", "vncouri_tcvn3.ttf", "vncouri_tcvn3"};
    const std::string name = g_StrLower(std::string(font));
    // Without a separator the search gives npos, and npos + 1 is 0: the whole name is the file's.
    const auto file = std::string_view(name).substr(name.find_last_of("/\\") + 1);
    return std::ranges::find(kNames, name) != std::end(kNames) || std::ranges::find(kFiles, file) != std::end(kFiles);
}

// Stops at a zero byte. The byte 0xD0 becomes U+00D0, in UTF-8 C3 90.
std::string Tcvn3BytesToFontUtf8(std::string_view tcvn3) {
    std::string utf8;
    for (const uint8_t byte : UpToZero(tcvn3))
        ZqTextEncoding::AppendUtf8(utf8, ServerTextNormalize::Cp1252Character(byte));
    return utf8;
}

static void PrepareLabel(std::string& text, std::string& font) {
    const bool converted = text.starts_with(kConverted);
    // Removed whatever the font is, so that the mark never reaches the screen.
    if (converted) text.erase(0, kConverted.size());
    if (!IsLegacyFontAlias(font)) return;
    font = kFontFile;
    if (converted) return;
    // Text that is not valid UTF-8 is taken to be TCVN3 already.
    text = Tcvn3BytesToFontUtf8(ServerTextNormalize::IsValidUtf8(text) ? ZqTextEncoding::Utf8ToTcvn3(text) : text);
}

void InstallLabelFilter() { engine::Label::setFilter(PrepareLabel); }

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

std::string WrapRawTcvn3ForLabel(std::string_view tcvn3) {
    return std::string(kConverted) + Tcvn3BytesToFontUtf8(tcvn3);
}

}  // namespace ZqIosFont
