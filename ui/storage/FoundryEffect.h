#pragma once

#include "engine/node/Node.h"
#include "ui/storage/FoundryPages.h"

#include <functional>

/// The light that plays once over the slots of a page, for a child of the foundry's frame. At its end it calls back and leaves.
/// Null without its picture.
engine::Node* CreateFoundryEffect(FoundryPage, std::function<void()> onEnd);
