#include "core/protocol/GuildWarCache.h"

#include "net/PacketReader.h"
#include "net/ServerMessageId.h"

namespace ZqLinuxNpcRelation {

bool GuildWarCache::receiveLegacy(std::span<const uint8_t> message) {
    constexpr uint8_t kForgetAll = 19, kIncoming = 20, kOutgoing = 21;
    PacketReader in(message);
    const ServerMessageId id{in.u8()};
    const size_t length = in.u16();
    const uint8_t kind = in.u8();
    if (!in.ok() || id != ServerMessageId::ExtendTong || message.size() != length + 1) return false;

    if (kind == kForgetAll && in.left() == 0) {
        clear();
        return true;
    }
    if (kind != kIncoming && kind != kOutgoing) return false;
    const uint32_t guild = in.u32();
    if (guild == 0 || in.left() != 0) return false;
    (kind == kIncoming ? incoming : outgoing).insert(guild);
    return true;
}

bool GuildWarCache::receiveAction(Action action, std::span<const uint8_t> payload, uint32_t ownGuildId) {
    const bool declared = action == Action::Declared;
    if (payload.size() != (declared ? 52 : 8)) return false;
    PacketReader in(payload);
    const uint32_t attacker = in.at(declared ? 4 : 0).u32();
    const uint32_t defender = in.at(declared ? 48 : 4).u32();
    if (attacker == 0 || defender == 0 || attacker == defender) return false;
    if (attacker != ownGuildId && defender != ownGuildId) return false;

    auto& enemies = attacker == ownGuildId ? outgoing : incoming;
    const uint32_t enemy = attacker == ownGuildId ? defender : attacker;
    if (declared)
        enemies.insert(enemy);
    else
        enemies.erase(enemy);
    return true;
}

}  // namespace ZqLinuxNpcRelation
