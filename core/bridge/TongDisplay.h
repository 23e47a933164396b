#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The guild line over a character's head. The server names a guild by the file-name id of its name, and sends the line itself
// only now and then; so lines are remembered for the session, and made up from the list of guild names where none is known.

/// Guild 0 forgets the character's line.
void ZqRememberLinuxTongDisplayText(uint32_t npcId, uint32_t tongNameId, std::string_view text);

/// The same for a message about a player's look, which brings the guild and at most a title: the line is composed.
void RememberNpcTongDisplay(uint32_t npcId, uint32_t tongNameId, std::string_view title);

/// The character's line, else that of another member, else the composed one. Empty for guild 0.
std::string ZqResolveLinuxPlayerTongDisplay(uint32_t npcId, uint32_t tongNameId, std::string_view name);

/// The guild's name as the list has it, a blank and `name`; either may be missing.
std::string ComposeTongDisplayName(uint32_t tongNameId, std::string_view name);

/// Gives the own character its line: from the player's guild, else from what is known of the guild that the character names.
void RefreshOwnGuildDisplay();
