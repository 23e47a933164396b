// The lines of others and the messages of the core, on their way to the lists and to the pending requests.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/EncodedText.h"
#include "base/text/PlayerName.h"
#include "base/text/RichTags.h"
#include "base/text/Translate.h"
#include "base/text/ZqTextEncoding.h"
#include "core/changes/MessageChanges.h"
#include "core/ports/GameWorldPort.h"
#include "core/shell/KCoreShell.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatHistory.h"
#include "game/chat/ChatPanel.h"
#include "scene/text/TextRoutines.h"
#include "scene/text/ZqLegacyBitmapText.h"

#include <algorithm>

using namespace ServerTextNormalize;
using Encoding = ZqSourceEncoding;
using ZqLegacyBitmapText::CanonicalChatTcvn3;

// --- Channels --------------------------------------------------------------------------------------------------------

/// Servers use these ids without being asked for them.
static constexpr struct FixedChannel {
    uint32_t id;
    ChannelResource resource;
    std::string_view title;
} kFixedChannels[] = {
    {0, ChannelResource::Team, "CH_TEAM"},     {1, ChannelResource::World, "CH_WORLD"},
    {2, ChannelResource::Nearby, "CH_NEARBY"}, {3, ChannelResource::Faction, "CH_FACTION"},
    {5, ChannelResource::Tong, "CH_TONG"},     {6, ChannelResource::City, "CH_CITY"},
    {8, ChannelResource::System, "CH_SYSTEM"},
};

/// Its index, or -1.
int ChatPanel::ChannelOfArrival(uint32_t channelId) {
    if (channelId == kNoChannelId) return FirstChannelOf(SelfChannel::GM);
    ChatPadWindow& channels = pad();
    if (const int index = channels.GetChannelIndex(channelId); index >= 0) return index;

    const auto* const fixed = std::ranges::find(kFixedChannels, channelId, &FixedChannel::id);
    if (fixed == std::end(kFixedChannels)) return -1;
    for (int index = 0; index < channels.GetChannelCount(); index++)
        if (channels.GetChannelResourceIndex(index) == fixed->resource) return index;
    return channels.EnsureActivateChannel(fixed->title);
}

/// Not every server gives its own lines the number 0. No player's name is as long as a key.
static bool IsFromServer(const ChatLine& line) {
    return line.senderId == 0 || std::ranges::any_of(kSystemHeadKeys, [&](std::string_view key) {
               return line.sender.find(key) != line.sender.npos;
           });
}

void ChatPanel::ChannelMessageArrival(uint32_t channelId, const ChatLine& line) {
    constexpr size_t kLongestText = 511, kLongestSender = 63;
    constexpr std::string_view kSendersMark = "[U]";
    if (!line.accepted) return;
    const int index = ChannelOfArrival(channelId);
    const uint32_t id = index < 0 ? kNoChannelId : pad().GetChannelID(index);
    if (id == kNoChannelId) return;

    std::string text = CanonicalChatTcvn3(line.text.First(kLongestText)).substr(0, kLongestText);
    if (const size_t mark = text.find(kSendersMark); mark != text.npos) text.erase(mark, kSendersMark.size());
    const ChannelSpeaker sender{line.sender.substr(0, kLongestSender), IsFromServer(line)};
    list().NewChannelMessageArrival(id, sender, text);
    pad().NewChannelMessageArrival(id, sender, text);

    if (!g_pCoreShell || pad().GetChannelResourceIndex(index) != ChannelResource::Nearby) return;
    if (const auto speaker = g_pCoreShell->FindSpecialNPC(line.sender); speaker && speaker->kind == NPCKIND::Player)
        g_pCoreShell->ChatSpecialPlayer(speaker->player, EncodedText(text));
}

// --- Whispers --------------------------------------------------------------------------------------------------------

/// "Bob says", or "to Bob". An own whisper names him even when the table has no such words, or none with room for a name.
static std::string WhisperWords(const std::string& partner, bool own) {
    const std::string words = FormatText(
        translate(strCoreInfo[own ? "G_MESSAGE_SYSTEM_SELF_CHAT" : "G_MESSAGE_SYSTEM_FRIEND_CHAT"]), partner);
    return own && words.find(partner) == words.npos ? partner : words;
}

static std::string WhisperHead(const std::string& partner, bool own) {
    const std::string head =
        translate(strCoreInfo[own ? "G_MESSAGE_SYSTEM_SELF_HEAD" : "G_MESSAGE_SYSTEM_FRIEND_HEAD"]);
    return ToTcvn3Bytes(head + WhisperWords(partner, own), Encoding::Utf8);
}

/// Where all lines are whispers: "Bob: ", or "to Bob: ".
static std::string WhisperPrefix(const std::string& partner, bool own) {
    const std::string who = own ? WhisperWords(partner, own) : partner;
    return ZqLegacyBitmapText::TextBytesForBitmap(who.substr(0, who.find_last_not_of(" :") + 1), Encoding::Utf8) + ": ";
}

void ChatPanel::PrivateMessageArrival(std::string_view name, const EncodedText& encoded, bool own) {
    constexpr size_t kLongestText = 1023, kLongestInPad = 559;
    const std::string text = CanonicalChatTcvn3(encoded.First(kLongestText));
    const std::string partner = own ? std::string(name) : PlayerNameToUtf8(name), prefix = WhisperPrefix(partner, own);
    pad().ShowPrivateMessage({prefix, text.substr(0, kLongestInPad), ChatListLine::kPrivate, own, partner});
    if (!m_list) return;

    list().addmsg({WhisperHead(partner, own), text, ChatListLine::kPrivate, own, partner});
    g_pChat->addchatmsgmain({prefix, text, ChatListLine::kPrivate, own, partner}, history().list(ChatListTag::Private));
}

// --- Messages of the core --------------------------------------------------------------------------------------------

/// TCVN3 with the markup of chat lines.
static std::string Decoded(const EncodedText& text) {
    constexpr size_t kLongest = 256;
    const std::string utf8 = DecodeZarvRichText(text.First(kLongest), Encoding::Tcvn3);
    return ZqChatColorRuns::Normalize(NormalizeRichControlTags(ZqTextEncoding::Utf8ToTcvn3(utf8)));
}

void ChatPanel::AMessageArrival(const KSystemMessage& message) {
    constexpr std::string_view kHeads[] = {"G_MESSAGE_SYSTEM_ADVICE_HEAD", "G_MESSAGE_SYSTEM_TEAM_HEAD",
                                           "G_MESSAGE_SYSTEM_FRIEND_HEAD"};  // by MessageHead
    ShowNotice(kHeads[size_t(message.head)], Decoded(message.text));
}
