#include "ui/chat/ChannelLine.h"

#include "base/text/PlayerName.h"
#include "scene/text/TextRoutines.h"

ChannelLine ChannelLine::Of(ChannelResource resource, std::string_view sender) {
    using enum ChatLineKind;
    constexpr ChatLineKind kByResource[] = {Nearby, Team, World, Faction, Tong, GM, City};
    const ChatLineKind kind = size_t(resource) < std::size(kByResource) ? kByResource[size_t(resource)] : Gazette;
    const bool isPlayer = kind != GM && !IsChatSystemHead(sender);
    return {kind, (isPlayer ? PlayerNameInText(sender) : std::string(sender)) + (kind == Gazette ? "" : ": "),
            isPlayer ? PlayerNameToUtf8(sender) : ""};
}

std::optional<ChatLineKind> NoticeKind(std::string_view sender, std::string_view firstKey) {
    int kind = 1;
    for (const std::string_view key : {firstKey, kBattleNoticeKeys[0], kBattleNoticeKeys[1]}) {
        if (ContainsUiTextKey(sender, key)) return ChatLineKind(kind);
        kind++;
    }
    return {};
}
