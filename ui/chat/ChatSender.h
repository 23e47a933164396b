#pragma once

#include "game/ports/ChatPort.h"

/// A line's way to the server, beyond the steps that the chat panel has. Names are as typed, texts as on the wire.
namespace ChatSender {

/// The road of a line typed in the chat window: a command, "/name text", "&channel: text", or a text for the current channel.
void onsendCallback_(std::string_view line);

/// Of a channel by its title, or of a recent partner, whose indexes follow those of the channels. -1: neither.
int GetChannelIndex(std::string_view name);
int AddRecentPlayer(std::string_view name);  ///< its index; -1 for the own name

void OnSendChannelMessage(uint32_t id, std::string_view text);  ///< queues it, and says so if it must wait or is lost
void OnDirectSendChannelMessage(const QueuedChatLine&);
void OnSendSomeoneMessage(std::string_view name, std::string_view text);  ///< the own lists show it at once

}  // namespace ChatSender
