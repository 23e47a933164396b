#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

// The foundry works by request and answer, with at most one request outstanding. Its operations are numbered 1..7; requests
// and answers name them by their type, which is one less.

/// Item indexes in the slots of the foundry window, the main items first; 0: empty.
using FoundrySlots = std::array<int, 16>;

/// The window opens: requests may be sent, with this scheme. False, and nothing changes, while one is outstanding.
bool SetClientFoundryResourceScheme(uint32_t scheme);
void ClearClientFoundrySession();  ///< the window closes; an outstanding request stays so

/// False, and nothing is sent: no session, a request outstanding, a main slot empty, an item named twice or not owned, an
/// extra item that is bound.
bool SendClientCmdComp(const FoundrySlots& items, int operation, int32_t value);

std::optional<int> GetClientFoundryPendingType();
bool CompleteClientFoundryRequest(int type);  ///< false: no request of that type is outstanding

inline constexpr int kLastFoundryResult = 10;
std::string_view GetClientFoundryResultText(int code);
