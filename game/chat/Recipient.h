#pragma once

#include <string>
#include <string_view>

/// A player's name travels in TCVN3, with the byte 0xD9 for each blank.
namespace ZqChatWhisper {

std::string EncodeRecipient(std::string_view utf8);
std::string DecodeRecipient(std::string_view name, size_t mostBytes = 64);  ///< to UTF-8

/// A whisper's partner in UTF-8: the sender as on the wire, or of an `own` line the recipient as typed.
std::string DisplayName(std::string_view name, bool own);

}  // namespace ZqChatWhisper
