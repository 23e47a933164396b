#pragma once

#include <cstdint>
#include <span>
#include <vector>

// Translated messages about characters and the own player. Each appends its client records to `out`. The message is whole and
// has the least length that the translation's table demands.

void AppendCurPlayer(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendCurNormalData(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendPlayerExp(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendLevelUp(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendAllSkill(std::span<const uint8_t> message, std::vector<uint8_t>& out);

void AppendPlayer(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendPlayerMin(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendNpc(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendNpcMin(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendStateEffect(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendChat(std::span<const uint8_t> message, std::vector<uint8_t>& out);
void AppendPkState(std::span<const uint8_t> message, std::vector<uint8_t>& out);

/// What a character does: one server message for what the client knows as seven.
void TranslateNpcActionPacket(std::span<const uint8_t> message, std::vector<uint8_t>& out);

/// The sign above a character's head; takes at most 256 bytes of the text.
void AppendNpcMenuStateRecord(std::vector<uint8_t>& out, uint32_t npcId, uint8_t state, std::span<const uint8_t> text);
