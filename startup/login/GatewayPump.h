#pragma once

#include <cstdint>
#include <functional>
#include <span>

bool IsAtGateway();  ///< a login can go on there, unless the gateway has ended the connection meanwhile

/// Hands on the answers of the login gateway, one by one, while the client is there. What comes meanwhile waits for the next
/// call, or a gateway that sends faster than we read would hold the frame for ever.
void PumpGatewayAnswers(const std::function<void(std::span<const uint8_t> answer)>& take);
