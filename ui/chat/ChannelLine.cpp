#include "ui/chat/ChannelLine.h"

#include "game/chat/Recipient.h"
#include "scene/text/TextRoutines.h"

ChannelLine ChannelLine::Of(ChannelResource resource, std::string_view sender) {
    using enum ChatLineKind;
    constexpr ChatLineKind kByResource[] = {Nearby, Team, World, Faction, Tong, GM, City};
    const ChatLineKind kind = size_t(resource) < std::size(kByResource) ? kByResource[size_t(resource)] : Gazette;
    return {kind, std::string(sender) + (kind == Gazette ? "" : ": "),
            kind == GM || IsChatSystemHead(sender) ? "" : ZqChatWhisper::DecodeRecipient(sender)};
}

std::optional<ChatLineKind> NoticeKind(std::string_view sender, std::string_view firstKey) {
    int kind = 1;
    for (const std::string_view key : {firstKey, kBattleNoticeKeys[0], kBattleNoticeKeys[1]}) {
        if (ContainsUiTextKey(sender, key)) return ChatLineKind(kind);
        kind++;
    }
    return {};
}
