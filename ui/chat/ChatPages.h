#pragma once

#include "ui/chat/ChatHeads.h"

#include <array>
#include <functional>

namespace engine {
class ListView;
class Node;
}  // namespace engine

/// The nine lists of the chat window, of which one is shown, and the column of buttons that choose it.
class ChatPages {
public:
    /// The frame holds them. `chooseChannel` hears the title of a page's channel.
    void AddTo(engine::Node& frame, std::function<void(std::string_view)> chooseChannel);

    engine::ListView* list(ChatWindowPage page) const { return m_lists[size_t(page) - 1]; }  ///< null before `AddTo`
    void Show(ChatWindowPage);
    void Clear();  ///< all but the whispers

private:
    std::array<engine::ListView*, size_t(ChatWindowPage::Notify)> m_lists{};
};
