#pragma once

#include <cstdint>
#include <functional>
#include <span>

namespace practice {

/// Stands between the realm and its clients, for a test that overhears or forges what is said:
///
///     realm.State<Courier>().carry = [](Courier::Payload payload, const Courier::Send& send) { send(payload); };
struct Courier {
    using Payload = std::span<const uint8_t>;
    using Send = std::function<void(Payload)>;  ///< to the client for whom the payload is meant

    std::function<void(Payload, const Send&)> carry;  ///< none: each payload leaves as it is
};

}  // namespace practice
