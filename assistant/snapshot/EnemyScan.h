#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"
#include "assistant/snapshot/Scan.h"

struct AutoSettings;
struct RUAutoCombatSettings;

int EnemyScanRadius(const AutoSettings&);
/// A monster whose series overcomes the own, if the settings leave those alone.
bool IsSkippedForSeries(const KNpc& own, const KNpc& other, const RUAutoCombatSettings&);

/// The enemies in reach, in the order in which they should be attacked, and the nearest of them as threats.
class EnemyScan {
public:
    using CachedEnemy = Cached<AutoSnapshotEnemy>;

    void SetHint(const KAutoRouteSamplingHint&);  ///< another one makes a scan due

    /// Between two scans it keeps the known enemies up to date. True: that will not do any longer.
    bool NeedsScan(uint32_t now, const AutoSettings&, const KNpc& own);

    // --- A scan ---
    void Begin(uint32_t now);
    void Consider(const KNpc& own, const KNpc& candidate, const AutoSettings&);
    void End();

    void Clear();  ///< the hint stays

    const std::vector<CachedEnemy>& Enemies() const { return m_enemies; }
    const std::vector<CachedEnemy>& Threats() const { return m_threats; }
    uint32_t SampleTime() const { return m_revalidated.last; }

private:
    void Revalidate(const AutoSettings&, const KNpc& own);
    void InsertThreat(const CachedEnemy&);

    std::vector<CachedEnemy> m_enemies, m_threats;
    std::vector<CachedEnemy> m_forward;  ///< during a scan: the best of those that lie towards the hint
    RefreshTime m_scanned, m_revalidated;
    KAutoRouteSamplingHint m_hint;
};
