// The road of a typed line: to a partner at once, to a channel by way of its queue.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/CutUtf8.h"
#include "base/text/PlayerName.h"
#include "core/protocol/Characters.h"
#include "core/shell/KCoreShell.h"
#include "engine/widget/EditBox.h"
#include "game/ButtonClick.h"
#include "game/chat/ChatBar.h"
#include "game/chat/ChatCosts.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"

using enum ChatCost::Lack;

namespace {

constexpr size_t kLongestTyped = 511;  // bytes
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

}  // namespace

// A line that can be sent again as it stands keeps its link; every other end of the road drops the link.

void ChatPanel::onsendCallback() {
    PlayClick();
    if (!g_pCoreShell) return;
    const std::string line = m_bar->input().text();
    if (line.empty())
        nlinkItemData.clear();
    else if (line.front() == '/')
        SendToPlayer(line);
    else if (line.front() == '&')
        SendToTitle(line);
    else
        SendOnChannel(ChannelOfPlainLine(), nlinkItemData.PutInto(line));
}

/// "&title: text"
void ChatPanel::SendToTitle(std::string_view line) {
    constexpr std::string_view kSeparator = ": ";
    const size_t end = line.find(kSeparator);
    if (end == line.npos) return nlinkItemData.clear();
    const std::string_view title = line.substr(1, end - 1);
    SendOnChannel(title.empty() ? ChannelOfPlainLine() : g_pChat->GetChannelIndex(g_pChat->ReplaceSpecialName(title)),
                  nlinkItemData.PutInto(line.substr(end + kSeparator.size())));
}

void ChatPanel::SendOnChannel(int index, std::string_view text, std::string_view endMark) {
    if (index < 0) return pad().QueryAllChannel();
    if (pad().IsChannelType(index, SelfChannel::GM)) return;
    const uint32_t id = pad().GetChannelID(index);
    if (id == kNoChannelId) return nlinkItemData.clear();

    pad().CheckChannel(index, true);
    if (!text.empty()) {
        std::string wire = WireText(text, kLongestOnChannel);
        if (wire.empty()) return;
        g_pChat->OnSendChannelMessage(id, wire.append(endMark));
    }
    setchatInputText("");
    nlinkItemData.clear();
}

/// "/name text". The next line goes to the same partner.
void ChatPanel::SendToPlayer(std::string_view line) {
    const auto whisper = g_pChat->ParseCommand(line);
    if (whisper && SendWhisper(whisper->recipient, nlinkItemData.PutInto(whisper->text)))
        m_bar->input().setText(g_pChat->MakeInputPrefix(whisper->recipient));
    nlinkItemData.clear();
}

bool ChatPanel::SendWhisper(std::string_view recipient, std::string_view text) {
    if (PlayerNameToWire(recipient) == OwnName()) return false;
    g_pChat->OnSendSomeoneMessage(recipient, WireText(text, kLongestWhisper));
    return g_pChat->AddRecentPlayer(recipient) >= 0;
}

void ChatPanel::SendQueued() {
    while (const auto line = pad().GetChannelData()) {
        const ChatCost cost = IsHasCost(line->costKind, ChatMeans::OfPlayer());
        if (cost.lack == Nothing) g_pChat->OnDirectSendChannelMessage(*line);
        pad().PopChannelData(line->channelId);
        if (const std::string notice = NoticeOf(cost); !notice.empty()) ShowNotice(kNoticeHead, notice);
    }
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static std::string_view RefusalKey(ChatCost::Lack lack) {
    if (lack == Level) return "Chat_Level_Error";
    return lack == Money ? "Chat_Money_Error" : "Chat_Mana_Error";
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
