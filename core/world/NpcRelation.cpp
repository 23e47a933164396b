/*
 * Decides how two characters stand to each other, from plain rules on values up to their use on
 * the pool. KNpcSet::GetRelation first settles what overrides camps, then lets an owner stand in
 * for a companion, and leaves the rest to the camps. Pairs with the client's own player go through
 * LocalRelation, which also knows duel, party, guild war and PK states; pairs of others get
 * BaseRelation, after a check of their PK states. The first rule that applies wins throughout, so
 * the order of the tests is part of the rules.
 */
#include "core/world/NpcRelation.h"

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerPK.h"
#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "net/bridge/NpcIdentity.h"

#include <optional>

using namespace NpcRelation;

// Characters keep the state as the number that the server sent, which may be none of these.
constexpr int kPkPractice = int(PKState::Practice), kPkFight = int(PKState::Fight), kPkMurder = int(PKState::Murder);

// --- The rules -------------------------------------------------------------------------------------------------------

namespace ZqLinuxNpcRelation {

// Swapping the two sides changes nothing. Dialog outranks Neutral, and Neutral outranks Novice: a
// novice facing a neutral character gets None, not Ally.
Bits BaseRelation(NPCKIND kindA, NPCKIND kindB, NpcCamp campA, NpcCamp campB) {
    const auto either = [&](NpcCamp camp) { return campA == camp || campB == camp; };
    const auto ofPlayers = [](NPCKIND kind) { return kind == NPCKIND::Player || kind == NPCKIND::Companion; };
    if (kindA == NPCKIND::Dialog || kindB == NPCKIND::Dialog) return Dialog;
    if (either(NpcCamp::Neutral)) return None;
    if (either(NpcCamp::Novice)) return either(NpcCamp::Monster) ? Enemy : Ally;
    // Must precede the comparison of camps: two players who are both Free are enemies, though
    // their camps are equal.
    if (ofPlayers(kindA) && ofPlayers(kindB) && either(NpcCamp::Free)) return Enemy;
    return campA == campB ? Ally : Enemy;
}

/// Whether a duel, a war of guilds or the PK states set two armed players against each other.
static bool AtOdds(const Actor& own, const Actor& other, const LocalContext& context) {
    // An open duel is tested first, so it also sets members of one party or guild against each
    // other.
    if (context.duelActive && (context.duelOpponentId == other.id || context.duelOpponentId == other.ownerId))
        return true;

    const bool warAllowed = !own.onNoClaimWarMap && !other.onNoClaimWarMap;
    const bool inOwnParty = context.hasParty && (context.otherIsCaptain || context.otherIsMember);
    if (warAllowed && own.guildId && other.guildId && context.otherIsClaimWarEnemy && !inOwnParty) return true;

    // Only the three sides count as a common side; two characters who are both Free do not share
    // one.
    const bool sameSide = own.camp >= NpcCamp::Side1 && own.camp <= NpcCamp::Side3 && own.camp == other.camp;
    // Final for two fighters: party and guild are not consulted, only the side can spare them.
    if (own.pkState == kPkFight && other.pkState == kPkFight) return !sameSide;

    const bool teammate = context.hasParty && context.otherIsMember;
    const bool sameGuild = own.guildId && own.guildId == other.guildId;
    // The murder state of the other one counts only if the own state is a number from Practice to
    // Murder. An own Practice state is therefore no protection against a murderer.
    const bool ownIsKnown = own.pkState >= kPkPractice && own.pkState <= kPkMurder;
    const bool killer = own.pkState == kPkMurder || (ownIsKnown && other.pkState == kPkMurder);
    return killer && !sameSide && !teammate && !sameGuild;
}

// The own player must come first, because the context describes the other one from that player's
// view. Against anything but a player the camps decide, except that enmity needs the own fight
// mode.
Bits LocalRelation(const Actor& own, const Actor& other, const LocalContext& context) {
    const Bits byCamps = BaseRelation(own.kind, other.kind, own.camp, other.camp);
    if (other.kind != NPCKIND::Player) return byCamps == Enemy && !own.fightMode ? None : byCamps;

    const auto either = [&](NpcCamp camp) { return own.camp == camp || other.camp == camp; };
    const bool armed = own.fightMode && other.fightMode;
    // Comes before the camps are accepted, since it can turn allies of the same camp into enemies.
    // Novices are exempt.
    if (armed && !either(NpcCamp::Novice) && AtOdds(own, other, context)) return Enemy;
    if (byCamps != Enemy) return byCamps;

    const bool willing = own.pkState != kPkPractice && other.pkState != kPkPractice;
    const bool lawless = own.onNoClaimWarMap || other.onNoClaimWarMap || either(NpcCamp::Free);
    // Enmity by camp alone is not enough between players. Armed party members of Side1 and Side2
    // in the states Fight and Murder, without a duel, get None on an ordinary map but Enemy on one
    // with NoTongClaimWar.
    return armed && willing && lawless ? Enemy : None;
}

}  // namespace ZqLinuxNpcRelation

// --- Applied to the pool ---------------------------------------------------------------------------------------------

using namespace ZqLinuxNpcRelation;

static ZqLinuxNpcIdentity::Entry IdentityOf(const KNpc& npc) {
    const auto* entry = ZqLinuxNpcIdentity::State().find(npc.m_dwServerId);
    // Gives a copy, and a default entry for an unknown id, so callers need no null test.
    return entry ? *entry : ZqLinuxNpcIdentity::Entry{};
}

static Actor ActorOf(const KNpc& npc) {
    return {.id = npc.m_dwServerId,
            .ownerId = IdentityOf(npc).owner,
            .guildId = npc.m_nTongNameId,
            .kind = npc.m_cKind,
            .camp = npc.m_cCurrentCamp,
            .pkState = npc.m_nPKState,
            .fightMode = npc.m_cFightMode,
            .onNoClaimWarMap = SubWorld.Has(MapFlag::NoTongClaimWar)};
}

static LocalContext ContextFor(const KNpc& other) {
    if (!other.IsPlayerKind()) return {};  // only players duel, join parties and wage war
    const KPlayer& player = ClientPlayer();
    return {.duelActive = player.m_PK.m_EnmityState == EnmityState::Open,
            .duelOpponentId = player.m_PK.m_dwEnmityTarget,
            .hasParty = player.m_Team.m_bInTeam,
            .otherIsCaptain = static_cast<uint32_t>(g_Team.m_Captain.id) == other.m_dwServerId,
            .otherIsMember = g_Team.FindMemberID(other.m_dwServerId) >= 0,
            .otherIsClaimWarEnemy = player.m_Tong.IsClaimWarEnemy(other.m_nTongNameId)};
}

/// For the dead, for those who only talk or are only for show, and for the sides of a battle, camps do not count.
static std::optional<Bits> RelationAboveCamps(const KNpc& a, const KNpc& b) {
    if (a.IsDead() || b.IsDead() || a.m_cKind > NPCKIND::Last || b.m_cKind > NPCKIND::Last) return None;
    // Stands before the client-only test, so that a character made by the client can still be one
    // to talk to.
    if (a.m_cKind == NPCKIND::Dialog || b.m_cKind == NPCKIND::Dialog) return Dialog;
    if (a.m_cKind > NPCKIND::Dialog || b.m_cKind > NPCKIND::Dialog || a.m_bClientOnly || b.m_bClientOnly) return None;

    const auto battleSide = [](const KNpc& npc) {
        return npc.IsPlayerKind() && !npc.m_cFightMode ? 0 : IdentityOf(npc).camp;
    };
    // Both must have a side for this to decide: 1 against 2 gives Enemy, 1 against 0 falls through
    // to the camps. Players out of fight mode count as having none.
    const uint32_t sideA = battleSide(a), sideB = sideA ? battleSide(b) : 0;
    if (sideB) return sideA == sideB ? Ally : Enemy;
    return {};
}

static Bits RelationByCamps(const KNpc& a, const KNpc& b) {
    if (a.m_cCurrentCamp > NpcCamp::Last || b.m_cCurrentCamp > NpcCamp::Last) return None;
    if (a.IsPlayer()) return LocalRelation(ActorOf(a), ActorOf(b), ContextFor(b));
    if (b.IsPlayer()) return LocalRelation(ActorOf(b), ActorOf(a), ContextFor(a));

    // The order of a and b matters: Practice against Murder gives None, while Murder against
    // Practice is left to the camps.
    const bool unwilling = a.m_nPKState == kPkPractice || (a.m_nPKState == kPkFight && b.m_nPKState == kPkPractice);
    if (a.IsPlayerKind() && b.IsPlayerKind() && unwilling) return None;
    return BaseRelation(a.m_cKind, b.m_cKind, a.m_cCurrentCamp, b.m_cCurrentCamp);
}

/// A companion stands to others as its owner does. Owners are players, so each side is replaced once at most.
Bits KNpcSet::GetRelation(int a, int b) const {
    if (!IsNpcIndex(a) || !IsNpcIndex(b)) return None;
    if (a == b) return Self;
    if (const auto relation = RelationAboveCamps(Npc[a], Npc[b])) return *relation;

    for (const auto& [companion, other] : {std::pair{a, b}, std::pair{b, a}}) {
        if (Npc[companion].m_cKind != NPCKIND::Companion) continue;
        const uint32_t ownerId = IdentityOf(Npc[companion]).owner;
        if (ownerId && ownerId == Npc[other].m_dwServerId) return Ally;
        // The owner takes the companion's place and all tests start again. Of two companions of
        // one player, the first is replaced by that player, and the second then finds its owner
        // opposite and gives Ally, unless a rule above camps decides earlier.
        if (const int owner = SearchID(ownerId); owner && Npc[owner].IsPlayerKind())
            return companion == a ? GetRelation(owner, b) : GetRelation(a, owner);
        // Without a player found as owner, a companion is an enemy to others. Only facing the own
        // character is it judged by its own camp.
        if (other != OwnNpcIndex()) return Enemy;
    }
    return RelationByCamps(Npc[a], Npc[b]);
}
