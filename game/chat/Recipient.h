#pragma once

#include <string>
#include <string_view>

/// A player's name travels in TCVN3, with the byte 0xD9 for each blank.
namespace ZqChatWhisper {

std::string EncodeRecipient(std::string_view utf8);
std::string DecodeRecipient(std::string_view name, size_t mostBytes = 64);  ///< to UTF-8

}  // namespace ZqChatWhisper
