#include "base/text/EncodedText.h"

#include "base/common/Formatter.h"

#include <algorithm>

static uint16_t Word(std::string_view text, size_t at) {
    return static_cast<uint8_t>(text[at]) | static_cast<uint8_t>(text[at + 1]) << 8;
}

size_t EncodedRecordLength(std::string_view text, size_t at) {
    const size_t left = text.size() - at;
    size_t length = 0;
    switch (text[at]) {
        case EncodedTextCtrl::Color:
        case EncodedTextCtrl::BkColor: length = 4; break;
        case EncodedTextCtrl::ColorEnd:
        case EncodedTextCtrl::BkColorEnd: length = 1; break;
        case EncodedTextCtrl::Picture: length = 3; break;
        case EncodedTextCtrl::Link: length = left < 3 ? 3 : 3 + Word(text, at + 1); break;
    }
    return length <= left ? length : 0;
}

size_t EncodedTextLength(std::string_view buffer) {
    size_t at = 0;
    while (at < buffer.size() && buffer[at] != '\0') at += std::max<size_t>(EncodedRecordLength(buffer, at), 1);
    return at;
}

// Length of the line end, tab or record at the position, 0 for ordinary text.
static size_t ControlLength(std::string_view text, size_t at) {
    if (text.substr(at, 2) == "\r\n") return 2;
    if (text[at] == '\t' || text[at] == '\n' || text[at] == '\r') return 1;
    return EncodedRecordLength(text, at);
}

static std::string MarkupOfControl(std::string_view control) {
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(control[i]); };
    switch (control[0]) {
        case '\t': return "\t";
        case '\n':
        case '\r': return "\n";
        case EncodedTextCtrl::Color: return t_sprintf("<c=#%02X%02X%02X>", byte(1), byte(2), byte(3));
        case EncodedTextCtrl::ColorEnd: return "<c>";
        case EncodedTextCtrl::Picture:
            return Word(control, 1) == 0xFFFF ? "" : t_sprintf("(:%d)", Word(control, 1) + 1);
        case EncodedTextCtrl::Link: return std::string(control.substr(3, control.find('\0', 3) - 3));
        default: return "";
    }
}

std::string EncodedTextToMarkup(std::string_view text) {
    text = text.substr(0, EncodedTextLength(text));
    std::string markup;
    markup.reserve(text.size() + 16);
    for (size_t at = 0; at < text.size();) {
        if (const size_t length = ControlLength(text, at); length > 0) {
            markup += MarkupOfControl(text.substr(at, length));
            at += length;
        } else {
            markup += text[at++];
        }
    }
    return markup;
}

bool SameTextIgnoreCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}

int getColorIndex(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> kOtherNames[] = {
        {"gray", "dblue"},  {"grey", "dblue"}, {"magenta", "pink"},  {"aqua", "cyan"},
        {"gold", "yellow"}, {"lime", "green"}, {"violet", "purple"},
    };
    for (const auto& [other, word] : kOtherNames) {
        if (SameTextIgnoreCase(name, other)) name = word;
    }
    const auto found =
        std::ranges::find_if(LegacyColorWordTable, [&](const auto& word) { return SameTextIgnoreCase(name, word.name); });
    return found == LegacyColorWordTable.end() ? -1 : found - LegacyColorWordTable.begin();
}
