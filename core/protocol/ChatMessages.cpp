// Chat on its way to the game scene. Private and channel lines come in a short form, whose text follows its length, and
// in a long one of fixed fields.

#include "base/text/CoreStrings.h"
#include "core/ports/GameWorldPort.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/protocol/TongInfo.h"
#include "engine/io/Files.h"

#include <algorithm>

namespace KProtocolProcess {
namespace {

constexpr uint32_t kNoChannel = UINT32_MAX;
constexpr size_t kNameField = 32;

/// Of `length` bytes, or of as many as the message still has.
EncodedText ChatText(PacketReader& in, size_t length) {
    return EncodedText(engine::asText(in.bytes(std::min(length, in.left()))));
}

bool PrivateLine(PacketReader in) {
    constexpr size_t kLongFormTextAt = 299;
    const std::string_view sender = in.at(10).text(kNameField);
    const size_t length = in.u8();
    if (in.whole().size() >= kLongFormTextAt)
        in.at(kLongFormTextAt);
    else if (!in.ok() || length > in.left())
        return false;
    g_pGameWorld->PrivateMessageArrival(OwnName(), {sender, ChatText(in, length)});
    return true;
}

void ShowSystemLine(const EncodedText& text, uint32_t senderId) {
    constexpr int kUsualWidth = 430;
    g_pGameWorld->addmsgmain({strCoreInfo["G_MESSAGE_SYSTEM_ADVICE_HEAD"], text, senderId},
                             g_pGameWorld->MainChatWidth().value_or(kUsualWidth));
}

bool ChannelLine(PacketReader in) {
    constexpr size_t kLongFormTextAt = 304;
    const uint32_t senderId = in.at(6).u32();
    const std::string_view sender = in.text(kNameField);
    const uint32_t channel = in.u32();
    const size_t length = in.u8();
    if (in.whole().size() >= kLongFormTextAt) {
        g_pGameWorld->ChannelMessageArrival(channel, {sender, ChatText(in.at(kLongFormTextAt), length), senderId});
        return true;
    }
    if (!in.ok() || length > in.left()) return false;
    if (channel == kNoChannel)
        ShowSystemLine(ChatText(in, length), senderId);
    else
        g_pGameWorld->LinuxChannelMessageArrival(channel, {sender, ChatText(in, length), senderId});
    return true;
}

/// What the player has said.
bool Echo(PacketReader in) {
    constexpr uint8_t kNormal = 1;
    const bool accepted = in.at(8).u8() != kNormal;
    const uint32_t channel = in.at(266).u32();
    const size_t length = in.u8();
    if (!in.ok()) return false;
    // A whisper has stood in the own lists since it was sent.
    if (channel != kNoChannel)
        g_pGameWorld->ChannelMessageArrival(channel, {OwnName(), ChatText(in, length), ChatLine::kOwn, accepted});
    return true;
}

bool Bubble(PacketReader in) {
    KNpc* const npc = NpcOf(in.u32());
    const size_t length = in.u16();
    if (!in.ok()) return false;
    if (!npc || length == 0 || in.left() == 0) return true;
    npc->SetChatInfo(ChatText(in, length));
    npc->MarkSynced();
    return true;
}

bool s2cExtendChat(PacketReader in) {
    enum : uint8_t { kPrivate = 32, kChannel = 33, kEcho = 34, kBubble = 47 };
    switch (in.at(3).u8()) {
        case kPrivate: return PrivateLine(in);
        case kChannel: return ChannelLine(in);
        case kEcho: return Echo(in);
        case kBubble: return Bubble(in);
        default: return in.ok();
    }
}

bool ActivateChannel(PacketReader in) {
    const std::string_view key = in.text(kNameField);
    const uint32_t channel = in.u32();
    const uint8_t costKind = in.u8();
    if (!in.ok()) return false;
    g_pGameWorld->NotifyChannelID(key, channel, costKind, in.u8());  // the last byte may be missing: 0
    return true;
}

bool s2cExtend(PacketReader in) {
    constexpr uint8_t kChannels = 4, kActivate = 34, kGuild = 6, kOwnGuild = 16;
    const uint8_t family = in.at(3).u8(), kind = in.u8();
    if (family == kChannels && kind == kActivate) return ActivateChannel(in);
    if (family == kGuild && kind == kOwnGuild) return ZqApplySelfTongInfo(in.whole().subspan(3));
    return in.ok();
}

}  // namespace

Rows ChatRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::GetChat, Ignore},
        {ServerMessageId::ChatScreenSingleError, Ignore},
        {ServerMessageId::Extend, s2cExtend},
        {ServerMessageId::ExtendChat, s2cExtendChat},
    };
    return kRows;
}

}  // namespace KProtocolProcess
