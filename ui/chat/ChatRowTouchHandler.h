#pragma once

#include "engine/node/Types.h"
#include "ui/chat/LinkedItem.h"

#include <functional>

class ChatText;
namespace engine {
class Widget;
}

/// The layer of a row that shows it was tapped last.
inline constexpr int ChatRowHighlightTag = 736241;

/// What a touch on a row can do; the first that applies is done.
struct ChatRowActions {
    std::optional<LinkedItem> item;               ///< a tap on its name opens the tooltip
    std::function<bool(engine::Vec2)> longPress;  ///< gets a point on the screen; false: it was a tap after all
    std::string key;                              ///< UTF-8: a tap begins a whisper to this player
};

/// Lets a row take touches. The text is part of it.
void bindMainChatRow(engine::Widget& row, const ChatText& text, ChatRowActions);
