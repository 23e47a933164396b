/*
 * Connects the game's chat port to the chat windows, so that game code reaches them through
 * g_pChat and g_ChatWindows. Sending goes on to ChatSender, arriving lines to IncomingChat and
 * bubbles to KuiTopchat. The channel calls work on the Kuiplayerfun of the current scene, and
 * where there is none they do nothing or give the name back unchanged. The port keeps no state of
 * its own.
 */
#include "game/ports/ChatPort.h"

#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "ui/WindowPorts.h"
#include "ui/chat/ChatSender.h"
#include "ui/chat/IncomingChat.h"
#include "ui/chat/KuiChatListVN.h"
#include "ui/chat/KuiFaceSelector.h"
#include "ui/chat/KuiFlyDialog.h"
#include "ui/chat/KuiTopchat.h"
#include "ui/chat/KuiplayerfunVN.h"
#include "ui/chat/ZqLegacyWireText.h"
#include "ui/common/ZqChatWhisper.h"

using engine::Node;
using engine::Vec2;

namespace {

/// A channel's index is only its place in the order of the server's answers: the chosen one is found again by its title.
void FindCurrentChannel(const ChatChannels& channels) {
    // The title is the lasting identity and the index is derived from it, so this has to run again
    // after each change to the channels.
    ChatPanel& chat = g_GameWorld->chat();
    chat.setCurrentChannel(channels.GetChannelIndex(chat.channelTitle()));
}

struct Chat : ChatPort {
    // --- Channels ---
    void QueryAllChannel() override {
        Kuiplayerfun* const pad = Kuiplayerfun::OfScene();
        if (!pad) return;
        pad->channels().Requery();
        // The index from before the query may no longer fit, so it is looked up again at once.
        FindCurrentChannel(pad->channels());
    }
    void NotifyChannelID(std::string_view key, uint32_t id, int costKind, int kind) override {
        Kuiplayerfun* const pad = Kuiplayerfun::OfScene();
        if (!pad) return;
        // The number becomes a ChatChannelKind without a range check. The channel has to be opened
        // before the search below, or a chosen channel that has just arrived would not be found.
        pad->channels().OpenChannel(key, id, costKind, ChatChannelKind(kind));
        FindCurrentChannel(pad->channels());
    }
    // The answer may also be a recent partner's index, which lies after the channels;
    // FindCurrentChannel searches the channels alone.
    int GetChannelIndex(std::string_view name) const override { return ChatSender::GetChannelIndex(name); }
    std::string ReplaceSpecialName(std::string_view name) const override {
        Kuiplayerfun* const pad = Kuiplayerfun::OfScene();
        // ChatSender calls this through g_pChat to turn a typed channel name into a title before
        // it looks for the index.
        return pad ? pad->channels().ReplaceChannelName(name) : std::string(name);
    }

    // --- Sending ---
    std::optional<Whisper> ParseCommand(std::string_view typed) const override {
        return ZqChatWhisper::ParseCommand(typed);
    }
    std::string MakeInputPrefix(std::string_view name) const override { return ZqChatWhisper::MakeInputPrefix(name); }
    std::string EncodeUtf8(std::string_view typed, size_t limit) const override {
        return ZqLegacyWireText::EncodeUtf8(typed, limit);
    }
    void OnSendChannelMessage(uint32_t id, std::string_view text) override {
        ChatSender::OnSendChannelMessage(id, text);
    }
    void OnDirectSendChannelMessage(const QueuedChatLine& line) override {
        ChatSender::OnDirectSendChannelMessage(line);
    }
    void OnSendSomeoneMessage(std::string_view name, std::string_view text) override {
        ChatSender::OnSendSomeoneMessage(name, text);
    }
    int AddRecentPlayer(std::string_view name) override { return ChatSender::AddRecentPlayer(name); }

    // --- Arriving ---
    void LinuxChannelMessageArrival(uint32_t id, const ChatLine& line) override {
        IncomingChat::LinuxChannelMessageArrival(id, line);
    }
    void addmsgmain(const ChatListLine& line, int width) override { IncomingChat::addmsgmain(line, width); }
    void addchatmsgmain(const ChatListLine& line, engine::ListView& list) override {
        IncomingChat::addchatmsgmain(line, list);
    }

    // --- Speech bubbles ---
    Node* CreateBubble(const EncodedText& text, std::string_view name, Vec2 place) override {
        return KuiTopchat::create(text, name, place);
    }
    void ShowBubble(Node& node, const EncodedText& text, std::string_view name, Vec2 place) override {
        // The cast is unchecked: the node must be one that CreateBubble made.
        auto& bubble = static_cast<KuiTopchat&>(node);
        bubble.Show(text, name);
        bubble.setChatPosition(place);
    }
};

}  // namespace

// Has to run before game code uses the port or opens one of these windows. The port is a local
// static, so the stored pointer stays valid after the return, and a second call stores the same
// values again.
void FillChatPort() {
    static Chat chat;
    g_pChat = &chat;
    g_ChatWindows.pad = KuiplayerfunVN::create;
    g_ChatWindows.list = KuiChatListVN::create;
    g_ChatWindows.facePicker = KuiFaceSelector::create_;
    g_ChatWindows.news = KuiFlyDialog::create;
}
