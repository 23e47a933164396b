#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Server addresses, and the version stamps that are kept in the same scrambled form.
namespace dataChecksum {

struct HostAndPort {
    std::string host;
    uint16_t port;
};
/// Splits "host:port". A text without a port, or with a bad one, gets `port`.
HostAndPort SplitAddress(std::string_view text, uint16_t port);
/// The same with the port of the first game server.
HostAndPort extractIpAndPort(std::string_view text);

/// A stored text has 32 printable characters and hides up to 20. Nothing when it is not of this form.
std::optional<std::string> SimplyDecrypt(std::string_view stored);
/// The stored form of a plain text; nothing when it is too long or not printable ASCII.
std::optional<std::string> SimplyEncrypt(std::string_view plain);

}  // namespace dataChecksum
