#pragma once

#include "game/ports/ChatPort.h"

class Kuiplayerfun;

/// Which lists of the history and of the chat window show a line, and how.
namespace IncomingChat {

/// The server's own number for the nearby channel stands for the configured one; without that the line is lost.
void LinuxChannelMessageArrival(uint32_t id, const ChatLine&);

// --- The history ---
void addmsgmain(const ChatListLine&, int width);              ///< only the client's own lines, into the first tab
void addchatmsgmain(const ChatListLine&, engine::ListView&);  ///< into this list and into a second one

// --- The chat window. Lines of channels also go to the history's first tab ---
void NewChannelMessageArrival(Kuiplayerfun&, ChannelResource, const ChannelSpeaker&, std::string_view text);
void ShowPrivateMessage(Kuiplayerfun&, const ChatListLine&);

}  // namespace IncomingChat
