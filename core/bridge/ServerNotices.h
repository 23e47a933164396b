#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// The server reports results and refusals with a code and, depending on it, a number, an item or a text.
namespace ZqLinuxShowMessage {

enum class Kind {
    Numbered,  ///< the client's notice handler knows it by its sub-code
    Key,       ///< this and the next three: a text of the string table
    Number,
    Item,
    ItemAndCount,
    FreeText,
    EmptyText,
};

struct Message {
    int code = 0;
    Kind kind = Kind::Numbered;
    int subCode = 0;
    std::string_view key;
    int32_t first = 0, second = 0;  ///< the number or the item's id; the count
    std::string text;
};

std::optional<Message> Decode(std::span<const uint8_t> message);  ///< nothing when it is malformed

/// Puts the texts into the pattern's %d, %i, %s and %u, whatever their flags and widths; all else stays as it stands.
std::string Format(std::string_view pattern, std::span<const std::string> arguments);

}  // namespace ZqLinuxShowMessage

/// Appends the client's notice records that a notice of the server becomes: none, one or two.
void TranslateShowMessage(std::span<const uint8_t> message, std::vector<uint8_t>& out);
