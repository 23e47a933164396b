// Nothing calls these yet.

#include "core/npc/ai/FarmRoutes.h"

#include "core/npc/KNpc.h"
#include "core/npc/ai/KNpcAI.h"
#include "core/npc/ai/Pursuit.h"
#include "core/player/Errand.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <optional>

namespace {

enum Column { kMapColumn = 1, kXColumn, kYColumn };

MapPoint PointOf(const KITabFile& table, int row) {
    return {table.GetInteger(row, int{kXColumn}), table.GetInteger(row, int{kYColumn})};
}

// Nothing when the cursor's row holds no point: the route then starts anew.
std::optional<MapPoint> NextPoint(const KITabFile& table, MapPoint here) {
    // Both routes share this cursor and started flag, whichever table is passed in.
    auto& route = ClientPlayer().m_AutoPlay.route;
    if (!route.started && table.GetHeight() > 1) {
        // Cursor 0 means that no row is chosen yet; row 1 gives the search something to compare
        // with. At equal distance the row held so far stays.
        if (!route.cursor) {
            route.cursor = 1;
            route.reverse = false;
        }
        for (int row = 1; row < table.GetHeight(); row++)
            if (Distance(here, PointOf(table, row)) < Distance(here, PointOf(table, route.cursor))) route.cursor = row;
    }
    const MapPoint point = PointOf(table, route.cursor);
    route.started = point.x > 0 && point.y > 0;
    return route.started ? std::optional(point) : std::nullopt;
}

}  // namespace

bool HasArrived(const KNpc& npc, MapPoint point) { return Distance(npc.GetMpsPos(), point) <= npc.RunPace(); }

// Row 1 speaks for the whole route.
bool IsRouteOfThisMap() { return ClientPlayer().m_RouteTable.GetInteger(1, int{kMapColumn}) == SubWorld.m_nMapId; }

void MoveJiaoBen(KNpc& npc) {
    KPlayer& player = ClientPlayer();
    auto& route = player.m_AutoPlay.route;
    const auto point = NextPoint(player.m_RouteTable, npc.GetMpsPos());
    if (!point) return RestartAttackTimer();
    // IsWithinLeash takes this point as the peg of the leash.
    route.x = point->x;
    route.y = point->y;

    if (!HasArrived(npc, *point)) {
        AskToMove(*point, player.m_bRun);
        RestartAttackTimer();
    } else if (!route.reverse && route.cursor < player.m_RouteTable.GetHeight()) {
        route.cursor++;
    } else {
        // Turns at the end and comes back: with height 3 the cursor goes 1, 2, 3, 2, 1, 2. The
        // reverse flag falls again at 1, and max keeps the cursor from going below row 1.
        route.cursor = std::max(route.cursor - 1, 1);
        route.reverse = route.cursor > 1;
    }
}

// Unlike MoveJiaoBen it runs one way: at the table's height the cursor stays. A call either walks
// or advances the cursor, so the next point is approached one call later.
void KNpcAI::MoveYaBiao(int index) {
    if (!IsNpcIndex(index)) return;
    m_nIndex = index;
    KPlayer& player = ClientPlayer();
    const auto point = NextPoint(player.m_EscortRouteTable, Npc[index].GetMpsPos());
    if (!point) return;
    if (!HasArrived(Npc[index], *point))
        GotoWhere(*point);
    else if (int& cursor = player.m_AutoPlay.route.cursor; cursor < player.m_EscortRouteTable.GetHeight())
        cursor++;
}
