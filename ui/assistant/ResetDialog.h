#pragma once

#include "engine/node/Node.h"

#include <functional>

/// Asks whether the stored settings shall go, on a shade as large as the screen that keeps all touches. It removes itself,
/// unless `reset` answers that it has failed.
engine::Node* CreateResetDialog(std::function<bool()> reset);
