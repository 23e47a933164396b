#pragma once

#include "sample/server/Message.h"

// Channels, their lines, and whispers. Texts are passed on as they come; names and texts are cut to their fields.

namespace practice {

class Realm;

uint32_t ChannelOf(Realm&, const std::string& key);  ///< its id, given out at the first asking

Message ChannelLine(uint32_t channel, std::string_view sender, std::string_view text, uint32_t senderId = 0);
Message WhisperLine(std::string_view sender, std::string_view text);

}  // namespace practice
