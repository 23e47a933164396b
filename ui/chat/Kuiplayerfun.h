#pragma once

#include "game/ports/ChatPort.h"
#include "ui/chat/ChatChannels.h"
#include "ui/chat/ChatPages.h"
#include "ui/chat/RecentPartners.h"
#include "ui/common/GameWindow.h"

/// What the chat window carries for as long as the game scene lives, shown or not: the channels with their queues, the recent
/// partners and the pages of lines. `KuiplayerfunVN` is its look.
class Kuiplayerfun : public GameWindow, public ChatPadWindow {
public:
    static Kuiplayerfun* OfScene();  ///< null when there is none

    ChatChannels& channels() { return m_channels; }
    RecentPartners& partners() { return m_partners; }
    ChatPages& pages() { return m_pages; }

    // --- Channels ---
    void QueryAllChannel() override { m_channels.QueryAllChannel(); }
    int GetChannelCount() const override { return m_channels.GetChannelCount(); }
    int GetChannelIndex(uint32_t id) const override { return m_channels.GetChannelIndex(id); }
    uint32_t GetChannelID(int index) const override;
    ChannelResource GetChannelResourceIndex(int index) const override;
    bool IsChannelType(int index, SelfChannel type) const override { return m_channels.IsChannelType(index, type); }
    int EnsureActivateChannel(std::string_view title) override { return m_channels.EnsureActivateChannel(title); }
    void CheckChannel(int index, bool subscribe) override { m_channels.CheckChannel(index, subscribe); }

    // --- Their queues ---
    int PushChannelData(uint32_t id, std::string_view wireText) override;
    std::optional<QueuedChatLine> GetChannelData() const override { return m_channels.GetChannelData(); }
    void PopChannelData(uint32_t id) override { m_channels.PopChannelData(id); }

    // --- Lines ---
    void NewChannelMessageArrival(uint32_t id, const ChannelSpeaker&, std::string_view text) override;
    void ShowPrivateMessage(const ChatListLine&) override;
    /// For a long press on a line of this player (UTF-8), at a point on the screen. False: nothing opened.
    virtual bool openChatContactActions(std::string_view name, engine::Vec2 point) = 0;

private:
    ChatChannels m_channels;
    RecentPartners m_partners;
    ChatPages m_pages;
};
