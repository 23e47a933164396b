// Whom a missile hits. A hit only leaves effects and raises an event.

#include "core/npc/KNpc.h"
#include "core/npc/missile/KMissle.h"
#include "core/npc/skill/KSkill.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"

#include <algorithm>

namespace {

constexpr int kHighestHit = 20;  // pixels: above it a missile flies over everybody

// Offers the first character that the missile can hit in each cell around `centre`, column by column, until `stop` says so.
// Gives that character, or 0.
template <class Stop>
int Scan(const KMissle& missle, const Place centre, int range, Stop&& stop) {
    const auto hittable = [&missle](int npc) {
        return Npc[npc].m_nCurLife > 0 && (NpcSet.GetRelation(missle.m_nLauncher, npc) & missle.m_nRelation);
    };
    // No cell lies further away than in a neighbour of the centre's region.
    const int left = std::min(range, kRegionColumns + centre.column);
    const int right = std::min(range, 2 * kRegionColumns - 1 - centre.column);
    const int up = std::min(range, kRegionRows + centre.row), down = std::min(range, 2 * kRegionRows - 1 - centre.row);
    for (int columns = -left; columns <= right; columns++) {
        for (int rows = -up; rows <= down; rows++) {
            const auto cell = centre.Shifted(columns, rows);
            const int npc = cell ? SubWorld.m_Region[cell->region].FindNpcInCell(cell->column, cell->row, hittable) : 0;
            if (npc && stop(npc)) return npc;
        }
    }
    return 0;
}

}  // namespace

void KMissle::FsCheckCollision() {
    if (m_nHeight > kHighestHit || m_Rules.CollidRange < 0) return;
    const int victim = Scan(*this, m_Place, m_Rules.CollidRange, [](int) { return true; });
    if (!victim) return;

    const bool singleTarget = m_Rules.CollidRange == 1;
    if (singleTarget && m_Rules.DmgRange == 1)
        ProcessCollision(Npc[victim].m_Place, 1);
    else
        ProcessCollision();

    if (singleTarget && victim == m_lastHit) return;
    if (singleTarget && m_Rules.MoveKind == MissleMoveKind::Line) m_lastHit = victim;
    DoCollision();
}

void KMissle::ProcessCollision() {
    if (!m_bClientSend) ProcessCollision(m_Place, m_Rules.DmgRange);
}

void KMissle::ProcessCollision(const Place& centre, int cellsAcross) {
    if (cellsAcross < 1) return;
    int marked = 0;
    Scan(*this, centre, cellsAcross / 2, [&](int npc) {
        CreateSpecialEffect(eMissleStatus::Collide, Npc[npc].GetMpsPos(), m_nHeight, npc);
        return ++marked == m_Rules.HitCount;
    });
}

void KMissle::DoCollision() {
    if (m_bCollideEvent) Raise(&KSkill::Collidsion);
    if (m_Rules.ColVanish) return VanishWithEffect();
    if (m_Res.Effects().empty()) CreateSpecialEffect(eMissleStatus::Collide, GetMpsPos(), m_nHeight);
}
