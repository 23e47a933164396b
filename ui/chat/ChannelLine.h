#pragma once

#include "game/ports/ChatPort.h"
#include "ui/chat/ChatHeads.h"

/// What the rows of a channel's line have in common, whichever list shows them.
struct ChannelLine {
    ChatLineKind kind;
    std::string head;   ///< "name: ", or a heading
    std::string key{};  ///< UTF-8: to whom a tap whispers; empty for what the system says

    static ChannelLine Of(ChannelResource, const ChannelSpeaker&);
};

/// Where the server's name holds the text of one of these keys it gives a notice, on whatever channel. Answers 1 to 3 for the
/// first key that it holds, else nothing.
std::optional<ChatLineKind> NoticeKind(const ChannelSpeaker&, std::string_view firstKey);

inline constexpr std::string_view kBattleNoticeKeys[] = {"Chat_Channel_SongJin", "Chat_Channel_Declare_War"};
