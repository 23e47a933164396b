#pragma once

#include "engine/node/Node.h"

/// The window's content: a page in a view that scrolls when the page is higher than it, and above that whatever list is open.
namespace ZqAutoScroll {

/// Makes the content, named like the page. It is scrolled as far as `previous`, which may be null, if that has the same name.
engine::Node* Wrap(engine::Node& page, engine::Rect viewport, engine::Size size, const engine::Node* previous);

/// Where a control lies in the space of the content, to put a list beside it.
engine::Rect AnchorIn(const engine::Node& content, const engine::Node& source);

void CloseDropdowns(engine::Node& content);  ///< those of skills and medicines; a picker stays

}  // namespace ZqAutoScroll
