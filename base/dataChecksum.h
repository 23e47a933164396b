#pragma once

#include "base/ClientSettings.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Server addresses as texts, and the scrambled form in which addresses and version stamps are stored.
namespace dataChecksum {

struct HostAndPort {
    std::string host;
    uint16_t port;
};
/// Splits "host:port". `port` is for texts without one or with a bad one: that of the first game server in
/// ServerListConfig.
HostAndPort extractIpAndPort(std::string_view text, uint16_t port);

/// A port from 1 to 65535 in decimal digits and nothing else, or the fallback.
uint16_t ReadPort(std::string_view text, uint16_t fallback);

/// A stored text has 32 printable characters and hides up to 20. Nothing when it is not of this form.
std::optional<std::string> SimplyDecrypt(std::string_view stored, const ClientSettings& shared = g_ClientSettings);

// Nothing calls these yet.

/// The stored form of a plain text; nothing when it is too long or not printable ASCII.
std::optional<std::string> SimplyEncrypt(std::string_view plain, const ClientSettings& shared = g_ClientSettings);

}  // namespace dataChecksum
