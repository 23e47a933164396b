/*
 * Compares names from the game with texts the player typed, although the two may differ in
 * encoding. One way folds a text to plain lower-case words for searching by fixed parts. The other
 * keeps the letters and tries the setting as stored, then converted to the other encoding. Player
 * names take a conversion of their own.
 */
#include "assistant/MatchName.h"

#include "base/text/NameFold.h"
#include "base/text/PlayerName.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <algorithm>

using namespace ServerTextNormalize;

static bool IsBlank(char letter) { return letter == ' ' || (letter >= '\t' && letter <= '\r'); }

static std::string CollapseBlanks(std::string_view text) {
    std::string words;
    for (size_t at = 0; at < text.size(); at++) {
        if (IsBlank(text[at])) continue;
        // A blank is added only before a letter that follows one, so none stands at either end: "
        // a  b " becomes "a b". Since words is not empty, at is at least 1 here.
        if (!words.empty() && IsBlank(text[at - 1])) words += ' ';
        words += text[at];
    }
    return words;
}

std::string NormalizeMatchName(std::string_view text) {
    constexpr size_t kLongestGameText = 255;
    // The limit applies only to text that is not valid UTF-8; valid UTF-8 is kept whole.
    const std::string utf8 = IsValidUtf8(text)
                                 ? std::string(text)
                                 : DecodeDisplayText(text.substr(0, kLongestGameText), {ZqSourceEncoding::Tcvn3}).text;
    // Blanks are collapsed last, since taking out a tag can leave two of them side by side.
    return CollapseBlanks(FoldVietnameseToAsciiLower(StripColorTags(utf8)));
}

bool ContainsFolded(std::string_view folded, std::string_view part) {
    return !part.empty() && folded.find(part) != folded.npos;
}

template <class Test>
static bool HoldsInEitherEncoding(std::string_view setting, Test holds) {
    if (setting.empty()) return false;
    if (holds(setting)) return true;
    // Plain ASCII has the same bytes in both encodings, so a second try would repeat the first.
    if (ZqTextEncoding::IsPlainAscii(setting)) return false;
    // What TCVN3 lacks becomes a zero byte, which no name holds.
    const std::string other =
        IsValidUtf8(setting) ? ZqTextEncoding::Utf8ToTcvn3(setting, '\0') : ZqTextEncoding::Tcvn3ToUtf8(setting);
    // An empty form must not reach the test: find would report it in every name.
    return !other.empty() && holds(other);
}

bool NameEquals(std::string_view name, std::string_view setting) {
    return HoldsInEitherEncoding(setting, [name](std::string_view form) { return name == form; });
}

bool NameContains(std::string_view name, std::string_view setting) {
    return HoldsInEitherEncoding(setting, [name](std::string_view form) { return name.find(form) != name.npos; });
}

bool NameContainsAny(std::string_view name, std::span<const std::string> settings) {
    return std::ranges::any_of(settings, [name](const std::string& setting) { return NameContains(name, setting); });
}

bool PlayerNameEquals(std::string_view wire, std::string_view setting) {
    return !setting.empty() && (wire == setting || wire == AnyPlayerNameToWire(setting));
}

bool PlayerNameContains(std::string_view wire, std::string_view setting) {
    return !setting.empty() &&
           (wire.find(setting) != wire.npos || wire.find(AnyPlayerNameToWire(setting)) != wire.npos);
}

bool PlayerNameEqualsAny(std::string_view wire, std::span<const std::string> settings) {
    return std::ranges::any_of(settings,
                               [wire](const std::string& setting) { return PlayerNameEquals(wire, setting); });
}
