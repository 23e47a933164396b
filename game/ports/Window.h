#pragma once

#include "engine/node/Callback.h"
#include "engine/node/Types.h"
#include "game/windows/WorldWindowTag.h"

#include <functional>

// How the windows of ui/ plug into the game scene. Each folder has one port beside this file, with
//
// - a maker for each window that the scene opens. The folder fills them: `g_ItemWindows.bag = KuiItemVN::create;`
// - a face for each window that the scene tells or asks something. The window derives from it beside its node class and
//   overrides what it has; the scene sees nothing else of it.

namespace engine {
class Node;
}

/// A window calls it when it closes by itself, before it leaves. After the scene has removed or replaced the window, or is gone,
/// it does nothing.
using OnClose = std::function<void()>;

/// Makes a window, which the scene then adds. Null when it cannot be made, as from an empty maker.
template <class... Args>
using Maker = engine::Callback<engine::Node*(Args...)>;

/// A window that the player may drag, unless the core forbids it for a while.
struct MovableWindow {
    virtual ~MovableWindow() = default;
    virtual void setCanMove(bool) {}
};
