#pragma once

#include "core/npc/NpcEnums.h"

#include <cstdint>

/// How one character stands to another. The values are bits: masks are ints, `NpcRelation::Ally | NpcRelation::Self`.
namespace NpcRelation {
enum Bits : int { None = 1, Self = 2, Ally = 4, Enemy = 8, Dialog = 16, Any = 31 };
}

/// The rules of relations, apart from the pools. KNpcSet::GetRelation applies them.
namespace ZqLinuxNpcRelation {

struct Actor {
    uint32_t id = 0;
    uint32_t ownerId = 0;  ///< 0: none
    uint32_t guildId = 0;  ///< 0: none
    NPCKIND kind = NPCKIND::Fighter;
    NpcCamp camp = NpcCamp::Novice;  ///< the current one
    int pkState = 0;                 ///< 0 peaceful, 1 fights other sides, 2 fights all
    bool fightMode = false;
    bool onNoClaimWarMap = false;
};

/// What only the own player knows about the other.
struct LocalContext {
    bool duelActive = false;
    uint32_t duelOpponentId = 0;
    bool hasParty = false;
    bool otherIsCaptain = false;
    bool otherIsMember = false;
    bool otherIsClaimWarEnemy = false;
};

NpcRelation::Bits BaseRelation(NPCKIND kindA, NPCKIND kindB, NpcCamp campA, NpcCamp campB);
NpcRelation::Bits LocalRelation(const Actor& own, const Actor& other, const LocalContext& context);

}  // namespace ZqLinuxNpcRelation
