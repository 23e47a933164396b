/*
 * Keeps two lists: the enemies to attack, sorted by the chosen priority, and the nearest ones as
 * threats. NeedsScan comes first; when it returns true, a scan runs as Begin, Consider for each
 * candidate, then End. Between scans NeedsScan refreshes the known entries through Revalidate.
 * AsEnemy decides on both paths who qualifies, so a scan and a refresh apply the same test.
 */
#include "assistant/snapshot/EnemyScan.h"

#include "assistant/core/AutoSettings.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/Series.h"
#include "core/world/KNpcSet.h"

#include <utility>

using CachedEnemy = EnemyScan::CachedEnemy;

constexpr size_t kForwardEnemies = KAutoSnapshot::kMaxEnemies / 2;

int EnemyScanRadius(const AutoSettings& settings) {
    const RUAutoCombatSettings& combat = settings.RU.Combat;
    return combat.SweepEnabled && combat.SweepRadius >= 1 ? combat.SweepRadius : settings.Fight.EffectiveRadius();
}

bool IsSkippedForSeries(const KNpc& own, const KNpc& other, const RUAutoCombatSettings& combat) {
    // IsSeries must come before the table lookup, because the series is its index.
    return combat.SkipCounterSeries && other.m_cKind == NPCKIND::Fighter && IsSeries(other.m_cSeries) &&
           g_nConquerSeries[other.m_cSeries] == own.m_cSeries;
}

static uint32_t FlagsOf(const KNpc& npc) {
    uint32_t flags = npc.IsPlayerKind() ? AutoSnapshotEnemy::kPlayer : AutoSnapshotEnemy::kNonPlayer;
    if (!npc.IsPlayerKind() && npc.m_Gold.GetGoldType() >= 1) flags |= AutoSnapshotEnemy::kBoss;
    if (npc.m_nPoolIndex == ClientPlayer().m_nSelectedNpc) flags |= AutoSnapshotEnemy::kSelected;
    return flags;
}

/// Nothing for who is too far away, or no enemy.
static std::optional<CachedEnemy> AsEnemy(const KNpc& own, const KNpc& npc, const AutoSettings& settings) {
    const MapPoint at = npc.GetMpsPos();
    const int64_t distanceSq = DistanceSquare(own.GetMpsPos(), at);
    if (distanceSq > Squared(EnemyScanRadius(settings))) return {};
    const int relation = NpcSet.GetRelation(own.m_nPoolIndex, npc.m_nPoolIndex);
    // A Fighter passes even without the Enemy bit; any other kind needs it.
    if (!(relation & NpcRelation::Enemy) && npc.m_cKind != NPCKIND::Fighter) return {};

    return CachedEnemy{{.stable_id = npc.m_dwServerId,
                        .flags = FlagsOf(npc),
                        .relation = relation,
                        .x = at.x,
                        .y = at.y,
                        .map_id = CurrentMapId(),
                        .life = npc.m_nCurLife,
                        .life_max = LifeMaxOf(npc),
                        .distance_sq = Saturated(distanceSq)},
                       npc.m_nPoolIndex};
}

static bool IsAttackedFirst(const AutoSnapshotEnemy& a, const AutoSnapshotEnemy& b, int priority) {
    if ((a.flags | b.flags) & AutoSnapshotEnemy::kSelected) return a.flags & AutoSnapshotEnemy::kSelected;
    if (priority == RUAutoCombatSettings::kFarthest) return a.distance_sq > b.distance_sq;
    // Compares shares of life without dividing: 30 of 100 against 50 of 200 gives 6000 and 5000,
    // so the second goes first. The products need 64 bits, and equal shares are settled by
    // distance.
    if (priority == RUAutoCombatSettings::kLowestLife) {
        const int64_t shareA = int64_t{a.life} * std::max(b.life_max, 1);
        const int64_t shareB = int64_t{b.life} * std::max(a.life_max, 1);
        if (shareA != shareB) return shareA < shareB;
    }
    return a.distance_sq < b.distance_sq;
}

void EnemyScan::InsertThreat(const CachedEnemy& enemy) {
    InsertInOrder(m_threats, KAutoSnapshot::kMaxThreats, enemy, IsNearerThenLowerId<AutoSnapshotEnemy>);
}

void EnemyScan::SetHint(const KAutoRouteSamplingHint& hint) {
    // Setting the same hint again costs nothing; only a different one forces a scan.
    if (std::exchange(m_hint, hint) != hint) m_scanned = {};
}

void EnemyScan::Clear() {
    m_enemies.clear();
    m_threats.clear();
    m_scanned = m_revalidated = {};
}

// --- Between two scans -----------------------------------------------------------------------------------------------

bool EnemyScan::NeedsScan(uint32_t now, const AutoSettings& settings, const KNpc& own) {
    constexpr uint32_t kScanMs = 500, kScanWithoutEnemiesMs = 200, kRevalidationMs = 100;
    if (m_scanned.TakeTurn(now, m_enemies.empty() ? kScanWithoutEnemiesMs : kScanMs)) return true;
    if (!m_revalidated.TakeTurn(now, kRevalidationMs)) return false;

    // A refresh can lose entries but not gain any, so a smaller sum means that somebody no longer
    // qualifies and a scan has to fill the gap.
    const size_t before = m_enemies.size() + m_threats.size();
    Revalidate(settings, own);
    return m_enemies.size() + m_threats.size() < before;
}

void EnemyScan::Revalidate(const AutoSettings& settings, const KNpc& own) {
    const auto afresh = [&](const CachedEnemy& old) {
        // The slot may hold somebody else by now, so the server id must still match.
        const KNpc& npc = Npc[old.index];
        return IsCandidate(npc) && npc.m_dwServerId == old.record.stable_id ? AsEnemy(own, npc, settings)
                                                                            : std::nullopt;
    };
    // Enemies keep the order of the last scan, even if distance or life has changed since; threats
    // are sorted anew.
    for (const CachedEnemy& old : std::exchange(m_enemies, {}))
        if (const auto enemy = afresh(old); enemy && !IsSkippedForSeries(own, Npc[old.index], settings.RU.Combat))
            m_enemies.push_back(*enemy);
    for (const CachedEnemy& old : std::exchange(m_threats, {}))
        if (const auto threat = afresh(old)) InsertThreat(*threat);
}

// --- A scan ----------------------------------------------------------------------------------------------------------

void EnemyScan::Begin(uint32_t now) {
    Clear();
    m_forward.clear();
    // Must follow Clear, which resets both times.
    m_scanned = m_revalidated = {now};
}

void EnemyScan::Consider(const KNpc& own, const KNpc& candidate, const AutoSettings& settings) {
    const auto enemy = AsEnemy(own, candidate, settings);
    if (!enemy) return;
    // Comes before the series check, so a monster that is left alone still counts as a threat.
    InsertThreat(*enemy);
    if (IsSkippedForSeries(own, candidate, settings.RU.Combat)) return;

    const auto order = [&](const CachedEnemy& a, const CachedEnemy& b) {
        return IsAttackedFirst(a.record, b.record, settings.RU.Combat.TargetPriority);
    };
    InsertInOrder(m_enemies, KAutoSnapshot::kMaxEnemies, *enemy, order);

    const double x = own.GetMpsPos().x, y = own.GetMpsPos().y;
    // The dot product is 0 or more up to a right angle. From (100, 100) with the hint at (300,
    // 100), an enemy at (150, 400) gives 50 * 200 + 300 * 0 = 10000 and lies ahead; one at (50,
    // 100) gives -10000.
    const bool liesAhead = (enemy->record.x - x) * (m_hint.x - x) + (enemy->record.y - y) * (m_hint.y - y) >= 0;
    if (m_hint.reach > 0 && liesAhead) InsertInOrder(m_forward, kForwardEnemies, *enemy, order);
}

// A crowd behind the character could fill the list, and the script would never see what stands in its way.
void EnemyScan::End() {
    if (m_enemies.size() < KAutoSnapshot::kMaxEnemies || m_forward.empty()) return;
    // The first eight stay, then come the forward ones not yet among them, then the displaced half
    // as far as there is room. With three forward ones, one of them in the first eight, that makes
    // 8 + 2 + 6 = 16. The displaced half has to be copied before it is erased.
    const auto secondHalf = m_enemies.begin() + kForwardEnemies;
    m_forward.insert(m_forward.end(), secondHalf, m_enemies.end());
    m_enemies.erase(secondHalf, m_enemies.end());
    for (const CachedEnemy& enemy : m_forward)
        if (m_enemies.size() < KAutoSnapshot::kMaxEnemies &&
            !std::ranges::count(m_enemies, enemy.index, &CachedEnemy::index))
            m_enemies.push_back(enemy);
}
