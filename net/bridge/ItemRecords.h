#pragma once

#include <cstddef>
#include <cstdint>
#include <ctime>
#include <span>
#include <vector>

// Translated messages about items; see CharacterRecords.h.

void AppendItem(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendViewedEquipment(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendDurability(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendObject(std::span<const uint8_t> message, std::vector<uint8_t>& out);  ///< on the ground
void AppendStoreBoxState(std::span<const uint8_t> message, std::vector<uint8_t>& out);

/// Where a worn item sits. The server's `part` counts only where the kind of equipment leaves a choice.
uint8_t EquipPartForItemKind(uint8_t part, uint16_t kind);

/// When the item of a server record expires, as the record says it: in seconds since 1970, or since the start of 2016. Some
/// servers write it a few bytes off `offset`, so the first word near it that can be such a time counts.
uint32_t FindItemExpiryTime(std::span<const uint8_t> record, size_t offset, time_t now = time(nullptr));
