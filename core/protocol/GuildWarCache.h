#pragma once

#include <cstdint>
#include <set>
#include <span>

namespace ZqLinuxNpcRelation {

/// The guilds at war with the own one, by their name ids.
struct GuildWarCache {
    /// The two messages of a war, by their kind and family bytes.
    enum class Action : uint16_t { Declared = 0x0007, Ended = 0x4517 };

    std::set<uint32_t> outgoing;  ///< those on whom the own guild has declared war
    std::set<uint32_t> incoming;  ///< those who have declared it on the own guild

    /// Takes a whole guild message of the older form, which fills or empties the sets. False: it is something else.
    bool receiveLegacy(std::span<const uint8_t> message);
    /// `payload` is what follows the family byte. False: damaged, or a war of other guilds.
    bool receiveAction(Action action, std::span<const uint8_t> payload, uint32_t ownGuildId);

    bool contains(uint32_t guildId) const { return outgoing.contains(guildId) || incoming.contains(guildId); }
    void clear() { *this = {}; }
};

}  // namespace ZqLinuxNpcRelation
