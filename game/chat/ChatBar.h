#pragma once

#include "engine/node/Node.h"

#include <string_view>

class ChatPanel;
namespace engine {
class EditBox;
class Menu;
class MenuItem;
}  // namespace engine

/// The bar at the foot of the screen in which a line is typed, with its buttons for channel, emoticons and sending. It can be
/// dragged sideways by its rim.
class ChatBar {
public:
    static constexpr engine::Size kSize{409, 66};

    ChatBar(ChatPanel&, engine::Node& holder);

    engine::Node& node() const { return *m_panel; }
    engine::Menu& menu() const { return *m_menu; }  ///< the sit button joins it
    engine::EditBox& input() const { return *m_input; }

    /// The picture on the channel button; a channel that has none leaves it as it is.
    void ShowChannel(std::string_view title);

    void onMainChatChannelClicked();  ///< opens or closes the list of channels
    void onMainChatFaceClicked();     ///< opens or closes the emoticon picker
    void onMainChatFaceSelected(int emoticon);

private:
    void AddInput();
    void AddButtons();
    void AddChannelList();
    bool onMainChatInputMoveBegan(const engine::Touch&);
    void onMainChatInputMoveMoved(const engine::Touch&);

    ChatPanel& m_chat;
    engine::Node& m_holder;

    // The holder keeps these for as long as the scene lives.
    engine::Node* m_panel = nullptr;
    engine::EditBox* m_input = nullptr;
    engine::Menu* m_menu = nullptr;
    engine::MenuItem *m_channelButton = nullptr, *m_faceButton = nullptr;

    engine::Weak<engine::Node> m_channelList, m_facePicker;
    float m_dragStartX = 0;  ///< of the panel
};
