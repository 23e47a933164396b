/*
 * Keeps lists of the characters around the player and copies them into the snapshot. Update
 * decides which groups are wanted and due, and Scan then walks the NPCs once for all of these
 * together, offering each candidate to the groups that are due. A group that is not due keeps its
 * earlier result, and Publish hands out whatever is held at the time. Tokens are added only there,
 * not in the held records.
 */
#include "assistant/snapshot/CharacterScan.h"

#include "assistant/MatchName.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/snapshot/Tokens.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"

// --- What is wanted, and when ----------------------------------------------------------------------------------------

static bool WantsFollowTarget(const RUAutoSettings& ru) {
    // Asked twice: Update asks whether to scan at all, and ConsiderFollowTarget asks again, since
    // a scan for the NPC target alone calls it too.
    return ru.Support.FollowPlayer && !ru.Support.FollowName.empty();
}
static bool WantsNpcTarget(const RUAutoSettings& ru) { return ru.Npc.Enable && !ru.Npc.NpcName.empty(); }

// Here the NPC option is enough by itself, even without the name that WantsNpcTarget requires.
static bool WantsPeople(const AutoSettings& settings) {
    const PCAutoSupportSettings& town = settings.Support;
    return town.LogisticTrain || town.BackToTown || town.GoDriver || town.GoMap || town.BuyHP || town.BuyMP ||
           town.BuyAntidote || town.BuyPortal || town.SellItem || town.MoveItem || town.WithdrawMoney ||
           town.KeepMoney || settings.Recovery.RepairEquipment || settings.RU.Npc.Enable;
}

void CharacterScan::Update(uint32_t now, const AutoSettings& settings, const KNpc& own, uint32_t inviter) {
    constexpr uint32_t kPlayersMs = 1000, kNamedMs = 500, kPeopleMs = 500;
    const RUAutoSettings& ru = settings.RU;
    Due due;

    // A pending inviter is reason enough to list players, even with the party options off.
    if ((ru.Support.AutoParty && ru.Support.InviteNearby) || inviter)
        due.players = m_playersTime.TakeTurn(now, kPlayersMs);
    else
        m_players.clear();

    if (WantsFollowTarget(ru) || WantsNpcTarget(ru))
        due.named = m_namedTime.TakeTurn(now, kNamedMs);
    else
        m_named = {};

    if (WantsPeople(settings)) {
        due.people = m_peopleTime.TakeTurn(now, kPeopleMs);
    } else {
        // The time is set back along with the list, so an interval begun before no longer counts
        // when people are wanted again.
        m_people.clear();
        m_peopleTime = {};
    }

    // Must come after the players and the named targets are settled: if either makes a pass due,
    // the enemies join it, and NeedsScan is asked only otherwise. People alone do not bring the
    // enemies along.
    if (settings.Fight.FightMode > 0)
        due.enemies = due.players || due.named || m_enemies.NeedsScan(now, settings, own);
    else
        m_enemies.Clear();

    if (due.enemies || due.players || due.named || due.people) Scan(due, now, settings, own, inviter);
}

void CharacterScan::Clear() {
    m_enemies.Clear();
    m_players.clear();
    m_named = {};
    m_people.clear();
    m_playersTime = m_namedTime = m_peopleTime = {};
}

// --- The pass --------------------------------------------------------------------------------------------------------

static int RelationTo(const KNpc& npc) { return NpcSet.GetRelation(OwnNpcIndex(), npc.m_nPoolIndex); }

void CharacterScan::Scan(Due due, uint32_t now, const AutoSettings& settings, const KNpc& own, uint32_t inviter) {
    if (due.enemies) m_enemies.Begin(now);
    // Only what is due is emptied. This comes before the check of the map, so without a map or a
    // placed character these groups end up empty instead of keeping people from an earlier place.
    if (due.players) m_players.clear();
    if (due.named) m_named = {};
    if (due.people) m_people.clear();
    if (CurrentMapId() < 1 || !own.IsPlaced()) return;

    const MapPoint here = own.GetMpsPos();
    for (const KNpc& npc : Npc) {
        if (!IsCandidate(npc)) continue;
        // Squares are compared throughout, in 64 bits, and pass through Saturated only on their
        // way into a record.
        const int64_t distanceSq = DistanceSquare(here, npc.GetMpsPos());
        if (due.people) ConsiderPerson(npc, distanceSq);
        if (due.enemies) m_enemies.Consider(own, npc, settings);
        if (due.players) ConsiderPlayer(npc, distanceSq, settings.RU, inviter);
        if (due.named) ConsiderFollowTarget(npc, distanceSq, settings.RU);
        if (due.named) ConsiderNpcTarget(npc, distanceSq, settings.RU);
    }
    if (due.enemies) m_enemies.End();

    // Only now, for folding takes long and many may have dropped out of the list again.
    constexpr size_t kLongestName = 63;
    if (!due.people) return;
    for (auto& [person, index] : m_people) {
        person.name = Npc[index].m_szName.substr(0, kLongestName);
        // The whole name is folded and then cut, so the cut cannot change how the folding goes.
        // The index is still good, as it was noted in this same pass.
        person.normalized_name = NormalizeMatchName(Npc[index].m_szName).substr(0, kLongestName);
    }
}

void CharacterScan::ConsiderPerson(const KNpc& npc, int64_t distanceSq) {
    if (distanceSq > kNearbySq || npc.IsPlayerKind()) return;
    // Either the kind or the relation's Dialog bit will do, whatever other bits are set; hence
    // `dialog_capable` is simply true below.
    if (npc.m_cKind != NPCKIND::Dialog && !(RelationTo(npc) & NpcRelation::Dialog)) return;
    const Cached<AutoSnapshotNpc> person{{.stable_id = npc.m_dwServerId,
                                          .distance_sq = Saturated(distanceSq),
                                          .kind = static_cast<int>(npc.m_cKind),
                                          .dialog_capable = true,
                                          .x = npc.GetMpsPos().x,
                                          .y = npc.GetMpsPos().y,
                                          .map_id = CurrentMapId()},
                                         npc.m_nPoolIndex};
    InsertInOrder(m_people, KAutoSnapshot::kMaxNpcs, person, IsNearerThenLowerId<AutoSnapshotNpc>);
}

void CharacterScan::ConsiderPlayer(const KNpc& npc, int64_t distanceSq, const RUAutoSettings& ru, uint32_t inviter) {
    if (!npc.IsPlayerKind() || distanceSq > kNearbySq || (RelationTo(npc) & NpcRelation::Enemy)) return;
    // Members of the own team are left out; the team is searched only while the player is in one.
    if (ClientPlayer().m_Team.m_bInTeam && g_Team.Find(npc.m_dwServerId)) return;

    const auto& names = ru.Support.PartyNames;
    using Entry = Cached<AutoSnapshotPlayer>;
    const Entry player{{.stable_id = npc.m_dwServerId,
                        .distance_sq = Saturated(distanceSq),
                        .party_name_allowed = names.empty() || PlayerNameEqualsAny(npc.m_szName, names),
                        .name = npc.m_szName.substr(0, AutoLimits::kPlayerName)},
                       npc.m_nPoolIndex};
    // False sorts before true, so the inviter comes first at any distance: at 900 he ranks (false,
    // 900), ahead of a stranger at 100 with (true, 100). Among the rest the nearer one wins.
    const auto rank = [&](const Entry& entry) {
        return std::pair(entry.record.stable_id != inviter, entry.record.distance_sq);
    };
    InsertInOrder(m_players, KAutoSnapshot::kMaxPlayers, player,
                  [&](const Entry& a, const Entry& b) { return rank(a) < rank(b); });
}

void CharacterScan::ConsiderFollowTarget(const KNpc& npc, int64_t distanceSq, const RUAutoSettings& ru) {
    constexpr int64_t kFollowedSq = Squared(8192);
    const AutoSnapshotFollowTarget& best = m_named.follow.record;
    if (!WantsFollowTarget(ru) || !npc.IsPlayerKind() || distanceSq > kFollowedSq) return;
    // Of several matches the nearest stays: with one held at 400, another at 400 is passed over
    // and one at 399 takes its place. The name is compared last, only for those near enough to
    // matter.
    if ((best.found && distanceSq >= best.distance_sq) || !PlayerNameEquals(npc.m_szName, ru.Support.FollowName))
        return;

    // No target and a dead one both give the id 0.
    const KNpc* const prey = FindNpc(npc.m_nAttackTarget);
    m_named.follow = {{.stable_id = npc.m_dwServerId,
                       .target_stable_id = prey && !prey->IsDead() ? prey->m_dwServerId : 0,
                       .distance_sq = Saturated(distanceSq),
                       .x = npc.GetMpsPos().x,
                       .y = npc.GetMpsPos().y,
                       .map_id = CurrentMapId(),
                       .found = true},
                      npc.m_nPoolIndex};
}

void CharacterScan::ConsiderNpcTarget(const KNpc& npc, int64_t distanceSq, const RUAutoSettings& ru) {
    if (!WantsNpcTarget(ru) || m_named.npcIsAmbiguous || distanceSq > kNearbySq) return;
    // Stricter than for people: unless the kind is Dialog, the relation must be Dialog and nothing
    // besides.
    if (npc.m_cKind != NPCKIND::Dialog && RelationTo(npc) != NpcRelation::Dialog) return;
    if (!NameEquals(npc.m_szName, ru.Npc.NpcName)) return;

    // A second match makes the name useless, so neither is kept. The flag stays until the next
    // scan for named targets; without it a third match would be taken for the first.
    if (m_named.npc.record.found) {
        m_named.npc = {};
        m_named.npcIsAmbiguous = true;
        return;
    }
    m_named.npc = {{.stable_id = npc.m_dwServerId,
                    .distance_sq = Saturated(distanceSq),
                    .x = npc.GetMpsPos().x,
                    .y = npc.GetMpsPos().y,
                    .map_id = CurrentMapId(),
                    .found = true},
                   npc.m_nPoolIndex};
}

// --- Into the snapshot -----------------------------------------------------------------------------------------------

template <class Record>
static Record WithToken(const Cached<Record>& target, AutoTokenKind kind, Tokens& tokens) {
    // Works on a copy, so the held record stays without a token and a later Publish registers one
    // anew.
    Record record = target.record;
    if (record.found) record.token = tokens.RegisterToken(kind, 0, {target.index, record.stable_id});
    return record;
}

void CharacterScan::Publish(KAutoSnapshot& snapshot, Tokens& tokens) const {
    tokens.Publish(AutoTokenKind::Enemy, m_enemies.Enemies(), snapshot.enemies);
    tokens.Publish(AutoTokenKind::Player, m_players, snapshot.players);
    tokens.Publish(AutoTokenKind::Npc, m_people, snapshot.npcs);
    snapshot.follow_target = WithToken(m_named.follow, AutoTokenKind::FollowTarget, tokens);
    snapshot.npc_target = WithToken(m_named.npc, AutoTokenKind::NpcTarget, tokens);
    snapshot.threats.clear();
    // Threats are copied as they are and get no token.
    for (const auto& threat : m_enemies.Threats()) snapshot.threats.push_back(threat.record);

    // These are the times of the scans, not of this call, so they show when a list is older than
    // the snapshot.
    snapshot.enemy_sample_ms = m_enemies.SampleTime();
    snapshot.player_sample_ms = m_playersTime.last;
    snapshot.named_target_sample_ms = m_namedTime.last;
}
