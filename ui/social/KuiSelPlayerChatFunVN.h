#pragma once

#include "ui/social/ButtonPopup.h"

#include <string>
#include <string_view>

/// What can be done with a name in the chat window: whisper, ask for friendship, put it on the black list.
class KuiSelPlayerChatFunVN : public ButtonPopup {
public:
    /// The name is as it travels. A whisper begins through the scene's chat, which also writes into the open chat window.
    static KuiSelPlayerChatFunVN* create(std::string_view name, engine::Vec2 corner);
    bool init(std::string_view name, engine::Vec2 corner);

private:
    void ChatCallBackFunc() const;
    void FriendCallBackFunc() const;
    void BackListCallBackFunc() const;

    std::string m_player;
};
