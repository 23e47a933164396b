#pragma once

#include <array>
#include <cstdint>
#include <span>

// Message 146 has two forms of 204 bytes: a request to the foundry, and one of the wager game, whose type is 7.

bool IsCompoundRequest(std::span<const uint8_t> message);

namespace ZqOtt {

enum OttAction : uint32_t {
    Poll = 0,
    Invite = 1,
    Accept = 2,
    Decline = 3,
    AddItem = 4,
    RemoveItem = 5,
    Choose = 7,
    Lock = 8,
    Leave = 9,
    Resync = 10,
    SetMoney = 11
};

struct Request {
    uint32_t action = Poll;
    uint32_t session = 0;
    int32_t seq = 0;      ///< counts the requests from 1
    uint32_t owner = 0;   ///< id of the own character
    uint32_t target = 0;  ///< of the invited one
    uint32_t item = 0;
    int32_t value = 0;    ///< money
    uint32_t choice = 0;  ///< the hand's sign, 1 to 3
    uint32_t revision = 0;
};

/// Whether the request names all that its action needs, and nothing else.
bool ValidFields(const Request& request);

std::array<uint8_t, 204> RequestMessage(const Request& request);
bool ValidRequest(std::span<const uint8_t> message);  ///< the message of valid fields, byte for byte

}  // namespace ZqOtt
