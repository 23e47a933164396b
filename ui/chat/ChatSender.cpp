/*
 * Takes a typed line to the server. onsendCallback_ sorts it into a command, a whisper or a
 * channel line and hands it to the chat panel; the On... functions at the end queue a channel line
 * or write the messages. Typed names become indexes in which recent partners follow the channels.
 * The item links of the line being typed wait in nlinkItemData, which has to keep them until
 * ReplaceBrackets has put them into the text.
 */
#include "ui/chat/ChatSender.h"

#include "base/common/KStrBase.h"
#include "base/file/KPakList.h"
#include "base/text/CutUtf8.h"
#include "base/text/EncodedText.h"
#include "base/text/PlayerName.h"
#include "core/player/KPlayer.h"
#include "core/protocol/Characters.h"
#include "core/send/ClientMessage.h"
#include "core/shell/KCoreShell.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/windows/Openers.h"
#include "ui/chat/Kuiplayerfun.h"
#include "ui/chat/ZqLegacyWireText.h"
#include "ui/common/Captions.h"
#include "ui/common/ZqChatWhisper.h"

namespace ChatSender {

/// Ends the lines of the chat window while they wait. It is nothing to the server.
static constexpr std::string_view kEndMark = "[U]";

// --- A typed line ----------------------------------------------------------------------------------------------------

static bool ReloadPakCommand(std::string_view line) {
    if (TrimCopy(line) != "/reloadpak") return false;
    g_pPakList->Open("\\data\\package.ini");
    g_GameWorld->chat().setchatInputText("");
    return true;
}

static void Whisper(ChatPanel& chat, std::string_view line) {
    const auto whisper = ZqChatWhisper::ParseCommand(line);
    // The recipient's prefix returns to the input only after a whisper that was accepted, so that
    // the next line goes to the same player.
    if (whisper && chat.SendWhisper(whisper->recipient, nlinkItemData.ReplaceBrackets(whisper->text)))
        chat.pad().setIuPitText(ZqChatWhisper::MakeInputPrefix(whisper->recipient));
    // Must stay after ReplaceBrackets, which needs the links; it also runs when the line could not
    // be read as a whisper.
    nlinkItemData.clear();
}

static void Say(ChatPanel& chat, std::string_view line) {
    constexpr std::string_view kSeparator = ": ";
    std::string_view name;
    if (line.starts_with('&')) {
        // "&Tong: hi" gives the name "Tong" and, after 1 + 4 + 2 characters are removed, the text
        // "hi". Without a separator the whole rest is the name, and the min below keeps the
        // removal within the line, which leaves an empty text.
        name = line.substr(0, line.find(kSeparator)).substr(1);
        line.remove_prefix(std::min(1 + name.size() + kSeparator.size(), line.size()));
    }
    const int index = name.empty() ? chat.ChannelOfPlainLine() : GetChannelIndex(g_pChat->ReplaceSpecialName(name));
    if (index < 0) return nlinkItemData.clear();
    chat.SendOnChannel(index, nlinkItemData.ReplaceBrackets(line), kEndMark);
}

void onsendCallback_(std::string_view line) {
    // The order of the tests matters: ReloadPakCommand uses g_GameWorld, so it may run only once
    // that is known to be set.
    if (!g_pCoreShell || !g_GameWorld || line.empty() || ReloadPakCommand(line)) return nlinkItemData.clear();
    (line.starts_with('/') ? Whisper : Say)(g_GameWorld->chat(), line);
}

// --- Targets ---------------------------------------------------------------------------------------------------------

int GetChannelIndex(std::string_view name) {
    Kuiplayerfun* const pad = Kuiplayerfun::OfScene();
    if (!pad) return -1;
    if (const int index = pad->channels().GetChannelIndex(name); index >= 0) return index;
    const int slot = pad->partners().SlotOf(name);
    // With 5 channels, slot 2 gets index 7. A partner's index therefore moves when the number of
    // channels changes and should be looked up anew.
    return slot < 0 ? -1 : pad->GetChannelCount() + slot;
}

int AddRecentPlayer(std::string_view name) {
    Kuiplayerfun* const pad = Kuiplayerfun::OfScene();
    // The own name is compared in wire form, so the typed name is converted first.
    if (!pad || name.empty() || PlayerNameToWire(name) == OwnName()) return -1;
    // A name that already has an index, even as a channel's title, is not added a second time.
    if (GetChannelIndex(name) < 0) pad->partners().Add(name);
    return GetChannelIndex(name);
}

// --- Messages --------------------------------------------------------------------------------------------------------

void OnSendChannelMessage(uint32_t id, std::string_view text) {
    // The linked item is forgotten even when the tests below drop the line.
    ClientPlayer().m_nLinkedItem = 0;
    if (id == kNoChannelId || text.empty() || !g_GameWorld) return;
    const std::chrono::milliseconds wait{g_GameWorld->chat().pad().PushChannelData(id, text)};
    if (wait.count() == 0) return;
    // A negative wait means that the line was refused. A positive one is shown in whole seconds,
    // rounded up: 1200 ms reads as 2.
    g_GameWorld->openers().ccMessageBox_new(
        wait.count() < 0 ? KeyText("CHAT_ERROR_MULTI_TIME")
                         : FormatText(KeyText("CHAT_SENDING"), std::chrono::ceil<std::chrono::seconds>(wait).count()),
        "info");
}

static std::string_view Within(std::string_view text, size_t limit) {
    return text.substr(0, ZqLegacyWireText::SafeEncodedPrefixLength(text, limit));
}

static ChatChannelKind KindOf(uint32_t id) {
    Kuiplayerfun* const pad = Kuiplayerfun::OfScene();
    const auto* const channel = pad ? pad->channels().At(pad->GetChannelIndex(id)) : nullptr;
    // Without a window, a known channel or a set kind, the channel counts as Nearby.
    return channel && channel->kind != ChatChannelKind::NotSet ? channel->kind : ChatChannelKind::Nearby;
}

// Both messages tell their length twice: the second time from offset 4 on.

void OnDirectSendChannelMessage(const QueuedChatLine& line) {
    constexpr size_t kHead = 14;
    std::string_view text = line.text;
    // The mark goes before the cut, or a long line could keep a piece of it. The test for empty
    // comes after both, since a line may have held nothing but the mark.
    if (text.ends_with(kEndMark)) text.remove_suffix(kEndMark.size());
    text = Within(text, kLongestOnChannel);
    if (text.empty() || line.channelId == kNoChannelId || !g_pCoreShell) return;

    ClientMessage message(ClientMessageId::ExtendChat);
    // kHead covers the fields from this second length up to the text: 2 + 4 + 1 + 4 + 1 + 1 + 1 =
    // 14. The text's own length travels in one byte, so kLongestOnChannel must not exceed 255.
    message.length().u8('!').u16(kHead + text.size()).i32(-1).u8(1);
    message.u32(line.channelId).u8(line.costKind).u8(text.size()).u8(int(KindOf(line.channelId))).bytes(text).Send();
}

void OnSendSomeoneMessage(std::string_view name, std::string_view text) {
    constexpr size_t kHead = 295, kNameField = 32, kReserved = 256, kLongestShownName = 127;
    text = Within(text, kLongestWhisper);
    if (name.empty() || text.empty() || !g_pCoreShell) return;
    // Shown after the cut, so the own lists hold the same text that is sent, and without waiting
    // for an answer.
    if (g_GameWorld)
        g_GameWorld->chat().PrivateMessageArrival(CutUtf8(name, kLongestShownName), EncodedText(text), true);

    ClientMessage message(ClientMessageId::ExtendChat);
    // Here kHead is 2 + 4 + 32 + 1 + 256 = 295; the name field counts in full however short the
    // name is. A changed field needs a changed kHead.
    message.length().u8(' ').u16(kHead + text.size()).i32(-1);
    message.text(PlayerNameToWire(name), kNameField).u8(text.size()).zeros(kReserved).bytes(text).Send();
}

}  // namespace ChatSender
