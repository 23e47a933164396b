#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Translates what a server script shows: a dialog, a question, a shop, or a character's title. See CharacterRecords.h.
void AppendScriptAction(std::span<const uint8_t> message, std::vector<uint8_t>& out);
