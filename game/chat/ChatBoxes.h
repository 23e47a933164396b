#pragma once

#include "engine/node/Node.h"

#include <string_view>

namespace engine {
class Texture;
}

// The small pictures and measures that the chat bar and the chat history share.

/// The part of the screen that chat keeps to, clear of notches and rounded corners; in a node's space, if one is given.
engine::Rect MainChatSafeRect(const engine::Node* space = nullptr);

/// Of the first channel whose title is part of `title`; null when there is none.
engine::Texture* ChannelPicture(std::string_view title, int frame);

engine::Node* MakeClearBox(engine::Size size);

/// A text in UTF-8 or TCVN3 that stands on its middle. An empty node when there is nothing to draw.
engine::Node* MakeChatLabel(std::string_view text, int size, engine::Color color, bool outline);

engine::Node* MakeChatTextBox(std::string_view text);  ///< one sign, in place of a picture that is missing
engine::Node* MakeChatCollapseIcon(bool expand);

// Nothing calls these yet.
engine::Node* MakeChatResizeIcon(bool enlarged);
