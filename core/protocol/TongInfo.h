#pragma once

#include "net/PacketReader.h"

#include <cstdint>
#include <span>

// The heads of guilds and the player's own place in one. The last head is kept: messages that change one value send it to
// the guild window again.

/// Gives the own character its guild line, and remembers the line for its later descriptions.
void ZqRefreshSelfTongDisplay();

/// Takes the record of the own guild, which two messages carry. False: it is too short.
bool ZqApplySelfTongInfo(std::span<const uint8_t> record);

// Kinds of the guild message, whose length the caller has checked.
namespace TongMessages {

void OwnState(PacketReader in);
void Header(PacketReader in);
void Counts(PacketReader in);
void CampChanged(PacketReader in);
void CreditChanged(PacketReader in);

inline constexpr size_t kNameField = 32, kLongestName = 31;
inline constexpr size_t kAnnouncementField = 256;

}  // namespace TongMessages
