/*
 * Answers questions about channels by index and sends arriving lines on to IncomingChat, which
 * fills the pages held here.
 */
#include "ui/chat/Kuiplayerfun.h"

#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "ui/chat/IncomingChat.h"

#include <algorithm>
#include <climits>

Kuiplayerfun* Kuiplayerfun::OfScene() {
    // A chat pad of another class also gives null, so callers have to test.
    return g_GameWorld ? dynamic_cast<Kuiplayerfun*>(&g_GameWorld->chat().pad()) : nullptr;
}

uint32_t Kuiplayerfun::GetChannelID(int index) const {
    // An index without a channel gives kNoChannelId, on which IncomingChat drops the line.
    const auto* const channel = m_channels.At(index);
    return channel ? channel->id : kNoChannelId;
}

ChannelResource Kuiplayerfun::GetChannelResourceIndex(int index) const {
    const auto* const channel = m_channels.At(index);
    return channel ? ChannelResource(channel->resource) : ChannelResource::None;
}

int Kuiplayerfun::PushChannelData(uint32_t id, std::string_view wireText) {
    const auto wait = m_channels.PushChannelData(id, wireText);
    // The wait is capped at INT_MAX to fit the result; -1 means that the queue gave none.
    return wait ? int(std::min<int64_t>(wait->count(), INT_MAX)) : -1;
}

void Kuiplayerfun::NewChannelMessageArrival(uint32_t id, const ChannelSpeaker& speaker, std::string_view text) {
    const ChannelResource resource = GetChannelResourceIndex(GetChannelIndex(id));
    if (resource != ChannelResource::None) IncomingChat::NewChannelMessageArrival(*this, resource, speaker, text);
}

void Kuiplayerfun::ShowPrivateMessage(const ChatListLine& line) { IncomingChat::ShowPrivateMessage(*this, line); }
