#pragma once

#include <cstdint>
#include <functional>
#include <span>

using GameMessageTaker = std::function<void(std::span<const uint8_t> message)>;  ///< gets one whole message

/// Hands the messages that have come from the game server to the core, one by one. While there is no core they wait. The
/// order to switch to another server ends its payload, and goes to `takeSwitch` or to nobody.
void PumpGameMessages(const GameMessageTaker& takeSwitch = {});

/// The core's ear, set when it starts.
extern GameMessageTaker g_TakeGameMessage;
