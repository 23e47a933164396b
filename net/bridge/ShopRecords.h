#pragma once

#include <cstdint>
#include <span>
#include <vector>

// Translated messages that open an NPC shop; see CharacterRecords.h.

/// One shop. Its name stands behind the first 21 bytes, if there are more.
void AppendSaleBox(std::span<const uint8_t> message, std::vector<uint8_t>& out);
/// Up to twelve; without any, nothing is appended.
void AppendSaleTabs(std::span<const uint8_t> message, std::vector<uint8_t>& out);

/// The client's kind of currency for the server's price column.
int32_t ShopKindFromServer(int32_t currencySelector);
