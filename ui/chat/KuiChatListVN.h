#pragma once

#include "engine/node/Node.h"
#include "game/ports/ChatPort.h"

/// The short framed list at the foot of the screen, in which all lines appear. It hands each on to the history, which keeps
/// the client's own.
class KuiChatListVN : public engine::Node, public ChatListWindow {
public:
    static KuiChatListVN* create(engine::Size size);
    bool init(engine::Size size);

    void addmsg(const ChatListLine&) override;
    void NewChannelMessageArrival(uint32_t id, const ChannelSpeaker&, std::string_view text) override;
    void _removeDelegate(bool shown) override;  ///< brings it onto the screen, or puts it below

    engine::ListView& list() const { return *m_list; }

private:
    void AddWelcome();

    engine::Size m_size;
    engine::Node* m_panel = nullptr;
    engine::ListView* m_list = nullptr;
};
