#pragma once

#include "engine/node/Node.h"
#include "game/chat/ChatLayout.h"

#include <array>
#include <functional>

namespace engine {
class ListView;
class Menu;
class MenuItem;
}  // namespace engine

/// The panel in which chat is read: five lists behind tabs. It can be moved by its handle, and folded away to the left edge.
class ChatHistory {
public:
    /// `chooseChannel` hears the title of a tab's channel.
    ChatHistory(engine::Node& holder, std::function<void(std::string_view)> chooseChannel);

    engine::ListView& list(ChatListTag) const;
    engine::Rect GetMainChatPanelRect() const;  ///< in the chat holder

    void switchMainChatTab(ChatListTag);
    void closeListChatMain();  ///< folds it away, or out again

private:
    void AddLists(const ChatLayout&);
    int AddTabs(const ChatLayout&);
    void AddHandle(engine::Vec2 place);
    void AddCollapseButton();
    void ShowTab(ChatListTag);
    void onMainChatMoveMoved(const engine::Touch&);
    void MoveTo(engine::Vec2 place);
    float KeptInside(float y) const;
    engine::Vec2 KeptOffTheStick(engine::Vec2 place) const;

    engine::Node& m_holder;
    std::function<void(std::string_view)> m_chooseChannel;

    // The holder keeps these for as long as the scene lives.
    engine::Node *m_panel = nullptr, *m_background = nullptr;
    std::array<engine::ListView*, std::size(kChatTabs)> m_lists{};
    engine::Menu *m_tabs = nullptr, *m_collapseMenu = nullptr;
    engine::MenuItem* m_collapse = nullptr;

    engine::Color m_normal, m_active;  ///< of the tabs' captions
    engine::Rect m_home;               ///< of the panel, as it was laid out
    float m_listHeight = 0;
    engine::Vec2 m_collapseAt;  ///< from the panel's corner
    engine::Vec2 m_dragStart;   ///< of the panel
    bool m_enlarged = false;

    // Nothing calls these yet.
public:
    void onMainChatResizeClicked();  ///< a little higher, or as it was
};
