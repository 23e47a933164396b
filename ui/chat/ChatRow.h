#pragma once

#include "ui/chat/ChatHeads.h"
#include "ui/chat/ChatRowTouchHandler.h"
#include "ui/chat/Emoticon.h"

namespace engine {
class ListView;
}

/// How the rows of one kind of list are made.
struct ChatRowStyle {
    int mostRows;       ///< then the oldest gives way
    float indent;       ///< of the text; it also keeps 5 points from the right edge
    float leastHeight;  ///< of a row
    bool highlights;    ///< the row that was tapped
    bool coloursLink;   ///< a tap on any colour run opens the row's item, not only one on its name
    Emoticon::Motion emoticons;
};

/// One line in a list: a picture, a name, and the text with its colours, emoticons and item.
struct ChatRow {
    ChatLook look;
    std::string_view head;  ///< the name, TCVN3
    const LinkedText& body;
    std::string_view key{};                         ///< UTF-8: to whom a tap whispers
    std::function<bool(engine::Vec2)> longPress{};  ///< see `ChatRowActions`

    /// At the list's end, which comes into view. Without a width it is as wide as the list.
    void AddTo(engine::ListView&, const ChatRowStyle&, float width = 0) const;
};

/// A text as it arrives, with its tags in normal form and its links read. Read once, it serves any number of lists.
LinkedText ReadChatBody(std::string_view text);
