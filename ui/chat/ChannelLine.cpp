#include "ui/chat/ChannelLine.h"

#include "base/text/PlayerName.h"
#include "scene/text/TextRoutines.h"

ChannelLine ChannelLine::Of(ChannelResource resource, const ChannelSpeaker& speaker) {
    using enum ChatLineKind;
    constexpr ChatLineKind kByResource[] = {Nearby, Team, World, Faction, Tong, GM, City};
    const ChatLineKind kind = size_t(resource) < std::size(kByResource) ? kByResource[size_t(resource)] : Gazette;
    if (speaker.isServer && IsChatSystemHead(speaker.name)) return {kind, ChatHeadText(speaker.name)};
    return {kind, PlayerNameInText(speaker.name) + (speaker.isServer && kind == Gazette ? "" : ": "),
            kind == GM ? "" : PlayerNameToUtf8(speaker.name)};
}

std::optional<ChatLineKind> NoticeKind(const ChannelSpeaker& speaker, std::string_view firstKey) {
    if (!speaker.isServer) return {};
    int kind = 1;
    for (const std::string_view key : {firstKey, kBattleNoticeKeys[0], kBattleNoticeKeys[1]}) {
        if (ContainsUiTextKey(speaker.name, key)) return ChatLineKind(kind);
        kind++;
    }
    return {};
}
