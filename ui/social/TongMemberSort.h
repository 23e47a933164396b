#pragma once

#include <cstdint>

/// The orders in which the server lists a guild's members, in its numbers.
enum class TongMemberSort : uint8_t { Level = 0, Money = 1, Role = 5 };
