#pragma once

#include "game/ports/ChatPort.h"

/// A typed line for one player: "/name text", or "/name with blanks : text". All is UTF-8.
namespace ZqChatWhisper {

std::optional<ChatPort::Whisper> ParseCommand(std::string_view line);  ///< nothing without a name or a text
std::string MakeInputPrefix(std::string_view name);                    ///< "/name : "; empty without a name

}  // namespace ZqChatWhisper
