/*
 * Reads a typed whisper into name and text, and makes the prefix that reads back the same way.
 */
#include "ui/common/ZqChatWhisper.h"

#include <algorithm>

std::optional<ChatPort::Whisper> ZqChatWhisper::ParseCommand(std::string_view line) {
    constexpr std::string_view kBlanks = " \t";
    if (!line.starts_with('/')) return {};
    line.remove_prefix(1);

    // A colon between blanks ends a name with blanks: "An Binh : hi" names "An Binh". Otherwise
    // the first colon or blank ends it, so "An :) hi" sends ":) hi" to "An".
    const size_t colon = line.find(':');
    const bool standsApart =
        colon != line.npos && colon > 0 && line[colon - 1] == ' ' && line.find_first_of(kBlanks, colon) == colon + 1;
    const size_t mark = standsApart ? colon : std::min(colon, line.find_first_of(kBlanks));
    if (mark == line.npos) return {};

    const std::string_view name = line.substr(0, standsApart ? mark - 1 : mark);
    const size_t text = line.find_first_not_of(kBlanks, mark + 1);
    if (name.empty() || text == line.npos) return {};
    return ChatPort::Whisper{std::string(name), std::string(line.substr(text))};
}

std::string ZqChatWhisper::MakeInputPrefix(std::string_view name) {
    return name.empty() ? "" : "/" + std::string(name) + " : ";
}
