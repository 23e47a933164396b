#pragma once

#include <cstdint>
#include <functional>
#include <span>

/// Hands the messages that have come from the game server to the core, one by one. While there is no core they wait.
void PumpGameMessages();

/// The core's ear, set when it starts: gets one whole message.
extern std::function<void(std::span<const uint8_t> message)> g_TakeGameMessage;
