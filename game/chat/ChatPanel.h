#pragma once

#include "engine/node/Node.h"
#include "game/ports/ChatPort.h"

#include <memory>
#include <string>
#include <string_view>

class ChatBar;
class ChatHistory;
class KgameWorldVN;
struct KSystemMessage;

/// The chat of the game scene: its bar, its history, the channel that a typed line goes to, and the roads of what is sent and what
/// arrives. Channels, queues and rows are behind game/ports/ChatPort.h.
class ChatPanel {
public:
    explicit ChatPanel(KgameWorldVN& scene);
    ~ChatPanel();

    // --- Set-up ---
    void AddBar();  ///< after the buttons of the HUD
    void Open();    ///< last in the set-up: the chat window, the first channel, the history

    // --- Its parts. A window that is not there does nothing ---
    ChatBar& bar() const { return *m_bar; }
    ChatHistory& history() const { return *m_history; }
    ChatPadWindow& pad() const;    ///< the chat window
    ChatListWindow& list() const;  ///< the chat list

    // --- The two windows ---
    void ShowPad(bool shown);  ///< one that is missing is made
    bool IsListShown() const { return m_list && m_list->isVisible(); }
    void hidechatCallback();        ///< shows or hides the chat list
    void setchatDelegate(bool on);  ///< whether it takes touches

    // --- The channel of a typed line ---
    void QueryAllChannel();  ///< party, faction or guild may have changed
    void setchatCurChannel(std::string_view title);
    const std::string& channelTitle() const { return m_channelTitle; }
    int currentChannel() const { return m_channel; }  ///< its index; -1: not activated
    void setCurrentChannel(int index) { m_channel = index; }
    int ChannelOfPlainLine() const;  ///< that one, else the nearby one, else the first; -1: there is none

    // --- The typed line, UTF-8 ---
    void setchatInputText(std::string_view text);  ///< also in the chat window while that shows
    bool setInputMsg(std::string_view text);       ///< appends a text of the game; false while the line holds a link

    // --- ChatSend.cpp ---
    void onsendCallback();
    // The steps that the chat window's road shares, for a typed text whose link is in place.
    void SendOnChannel(int index, std::string_view text, std::string_view endMark = {});
    bool SendWhisper(std::string_view recipient, std::string_view text);  ///< true: it is a recent partner now
    void SendQueued();                                                    ///< in each frame

    // --- ChatArrival.cpp ---
    void ChannelMessageArrival(uint32_t channelId, const ChatLine&);
    /// `name` is the sender as on the wire; of an `own` line the recipient as typed.
    void PrivateMessageArrival(std::string_view name, const EncodedText& text, bool own);
    void AMessageArrival(const KSystemMessage&);

private:
    void AddList(engine::Size size);
    void SendToPlayer(std::string_view line);
    void SendToTitle(std::string_view line);
    int FirstChannelOf(SelfChannel) const;
    int ChannelOfArrival(uint32_t channelId);
    void ShowNotice(std::string_view headKey, std::string_view text);

    KgameWorldVN& m_scene;
    std::unique_ptr<ChatBar> m_bar;
    std::unique_ptr<ChatHistory> m_history;
    engine::Weak<engine::Node> m_list;
    int m_channel = -1;
    std::string m_channelTitle;

    // Nothing calls these yet.
public:
    /// Queues a line of UTF-8 if the player can pay for it.
    void PostGameMessage(uint32_t channelId, int costKind, std::string_view text);
};
