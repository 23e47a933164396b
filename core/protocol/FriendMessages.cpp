#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/ports/FriendListPort.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/SystemMessage.h"

#include <optional>

namespace KProtocolProcess {
namespace {

constexpr size_t kNameAt = 6, kNameField = 32;

void Tell(std::string_view key, std::string_view name) {
    ShowSystemMessage(FormatText(strCoreInfo[key], PlayerNameInText(name)), MessageHead::Friend);
}

/// A text and its zero. Nothing when the message ends first.
std::optional<std::string_view> ReadTerminated(PacketReader& in) {
    const std::string_view text = PacketReader(in).text(in.left());
    if (!in.skip(text.size() + 1).ok()) return {};
    return text;
}

bool Request(PacketReader in) {
    const std::string_view name = in.at(kNameAt).text(kNameField);
    if (!in.ok()) return false;
    AskPlayer(QuestionKind::Friendship, FormatText(strCoreInfo["MSG_CHAT_GET_FRIEND_APPLY"], PlayerNameInText(name)),
              name, 0);
    return true;
}

bool Answer(PacketReader in) {
    constexpr uint8_t kAccepted = 0, kRefused = 1;
    const std::string_view name = in.at(kNameAt).text(kNameField);
    const uint8_t result = in.u8();
    if (!in.ok()) return false;
    if (result == kRefused) Tell("MSG_CHAT_REFUSE_FRIEND", name);
    if (result == kAccepted) {
        Tell("MSG_CHAT_ADD_FRIEND_SUCCESS", name);
        g_pFriendList->AddFriend(name);
    }
    return true;
}

bool Removal(PacketReader in) {
    const std::string_view name = in.at(kNameAt).text(kNameField);
    if (in.ok()) g_pFriendList->EraseFriend(name);
    return in.ok();
}

/// A row of groups, each with its members; a byte before each says which it is.
bool Lists(PacketReader in) {
    constexpr uint8_t kGroup = 1, kMember = 2;
    if (in.at(kNameAt).left() == 0) return false;
    for (uint8_t mark = in.u8(); mark == kGroup;) {
        const auto group = ReadTerminated(in);
        if (!group) break;
        const std::string_view list = group->substr(group->find('\n') + 1);  // all of it when it has one line
        while ((mark = in.u8()) == kMember) {
            const uint8_t state = in.u8();
            if (const auto name = ReadTerminated(in)) g_pFriendList->AddList(list, *name, state);
        }
    }
    return true;
}

bool OnlineStates(PacketReader in) {
    const uint8_t state = in.u8();
    if (in.left() == 0) return false;
    for (auto name = ReadTerminated(in); name && !name->empty(); name = ReadTerminated(in))
        g_pFriendList->SyncState(*name, state);
    return true;
}

bool s2cExtendFriend(PacketReader in) {
    constexpr uint8_t kFriends = 7;
    enum : uint8_t { kRequest = 0, kAnswer = 1, kRemoval = 3, kLists = 5, kOnlineStates = 6 };
    const uint8_t family = in.at(3).u8(), kind = in.u8();
    if (!in.ok() || family != kFriends) return in.ok();
    switch (kind) {
        case kRequest: return Request(in);
        case kAnswer: return Answer(in);
        case kRemoval: return Removal(in);
        case kLists: return Lists(in);
        case kOnlineStates: return OnlineStates(in);
        default: return true;
    }
}

}  // namespace

Rows FriendRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::ChatAddFriend, Ignore},         {ServerMessageId::ChatAddOneFriend, Ignore},
        {ServerMessageId::ChatLoginFriendNoName, Ignore}, {ServerMessageId::ChatLoginFriendName, Ignore},
        {ServerMessageId::ChatDeleteFriend, Ignore},      {ServerMessageId::ChatFriendOffLine, Ignore},
        {ServerMessageId::ChatFriendOnline, Ignore},      {ServerMessageId::ExtendFriend, s2cExtendFriend},
    };
    return kRows;
}

}  // namespace KProtocolProcess
