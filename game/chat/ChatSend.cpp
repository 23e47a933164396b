// The road of a typed line: to a partner at once, to a channel by way of its queue.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/CutUtf8.h"
#include "core/protocol/Characters.h"
#include "core/shell/KCoreShell.h"
#include "engine/widget/EditBox.h"
#include "game/ButtonClick.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatCosts.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/chat/Recipient.h"

using enum ChatCost::Lack;

namespace {

// Bytes: as typed, and on the wire.
constexpr size_t kLongestTyped = 511, kLongestOnChannel = 149, kLongestWhisper = 254;
constexpr std::string_view kNoticeHead = "MESSAGE_SYSTEM_TONGZHI_HEAD";

std::string WireText(std::string_view typed, size_t limit) {
    return g_pChat->EncodeUtf8(CutUtf8(typed, kLongestTyped), limit);
}

/// What the line has cost, or why it was not sent. Empty when it was free.
std::string NoticeOf(const ChatCost& cost) {
    if (cost.lack == Level) return FormatText(strCoreInfo["CHAT_ERROR_REQUIRE_LEVEL"], cost.level);
    if (cost.lack == Money) return FormatText(strCoreInfo["CHAT_ERROR_REQUIRE_MONEY"], cost.money);
    if (cost.lack == Mana) return FormatText(strCoreInfo["CHAT_ERROR_REQUIRE_MANA"], cost.mana);
    if (cost.mana > 0) return FormatText(strCoreInfo["CHAT_REQUIRE_MANA"], cost.mana);
    if (cost.money > 0) return FormatText(strCoreInfo["CHAT_REQUIRE_MONEY"], cost.money);
    return {};
}

std::string_view RefusalKey(ChatCost::Lack lack) {
    if (lack == Level) return "Chat_Level_Error";
    return lack == Money ? "Chat_Money_Error" : "Chat_Mana_Error";
}

}  // namespace

// A line that can be sent again as it stands keeps its link; every other end of the road drops the link.

void ChatPanel::onsendCallback() {
    PlayClick();
    if (!g_pCoreShell) return;
    const std::string line = m_bar->input().text();
    if (line.empty())
        nlinkItemData.clear();
    else if (line.front() == '/')
        SendWhisper(line);
    else if (line.front() == '&')
        SendToTitle(line);
    else
        SendOnChannel(ChannelOfPlainLine(), line);
}

/// "&title: text"
void ChatPanel::SendToTitle(std::string_view line) {
    constexpr std::string_view kSeparator = ": ";
    const size_t end = line.find(kSeparator);
    if (end == line.npos) return nlinkItemData.clear();
    const std::string_view title = line.substr(1, end - 1);
    SendOnChannel(title.empty() ? ChannelOfPlainLine() : g_pChat->GetChannelIndex(g_pChat->ReplaceSpecialName(title)),
                  line.substr(end + kSeparator.size()));
}

void ChatPanel::SendOnChannel(int index, std::string_view text) {
    if (index < 0) return pad().QueryAllChannel();
    if (pad().IsChannelType(index, SelfChannel::GM)) return;
    const uint32_t id = pad().GetChannelID(index);
    if (id == kNoChannelId) return nlinkItemData.clear();

    pad().CheckChannel(index, true);
    if (const std::string linked = nlinkItemData.PutInto(text); !linked.empty()) {
        const std::string wire = WireText(linked, kLongestOnChannel);
        if (wire.empty()) return;
        g_pChat->OnSendChannelMessage(id, wire);
    }
    setchatInputText("");
    nlinkItemData.clear();
}

void ChatPanel::SendWhisper(std::string_view line) {
    const auto whisper = g_pChat->ParseCommand(line);
    if (whisper && ZqChatWhisper::EncodeRecipient(whisper->recipient) != OwnName()) {
        const auto& [recipient, text] = *whisper;
        g_pChat->OnSendSomeoneMessage(recipient, WireText(nlinkItemData.PutInto(text), kLongestWhisper));
        // The next line goes to the same partner.
        if (g_pChat->AddRecentPlayer(recipient) >= 0) m_bar->input().setText(g_pChat->MakeInputPrefix(recipient));
    }
    nlinkItemData.clear();
}

void ChatPanel::PostGameMessage(uint32_t channelId, int costKind, std::string_view text) {
    const ChatCost::Lack lack = IsHasCost(costKind, ChatMeans::OfPlayer()).lack;
    if (lack == Nothing) {
        if (const std::string wire = WireText(text, kLongestOnChannel); !wire.empty())
            pad().PushChannelData(channelId, wire);
        return;
    }
    if (const std::string& notice = strCoreInfo[RefusalKey(lack)]; !notice.empty()) ShowNotice(kNoticeHead, notice);
}

void ChatPanel::SendQueued() {
    while (const auto line = pad().GetChannelData()) {
        const ChatCost cost = IsHasCost(line->costKind, ChatMeans::OfPlayer());
        if (cost.lack == Nothing) g_pChat->OnDirectSendChannelMessage(*line);
        pad().PopChannelData(line->channelId);
        if (const std::string notice = NoticeOf(cost); !notice.empty()) ShowNotice(kNoticeHead, notice);
    }
}
