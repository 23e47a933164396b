#pragma once

#include <cstdint>
#include <span>

/// Takes a whole command of a server script. The one that lists goods fills the dynamic shop with them.
void ApplyDynamicShopItems(std::span<const uint8_t> message);
