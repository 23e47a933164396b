/*
 * Scans the npc table for living, placed characters close to the own one and returns their names
 * sorted by distance; the two public functions share this scan and differ only in the longest name
 * and the test that they pass in.
 */
#include "ui/assistant/NearbyNames.h"

#include "assistant/core/AutoSettings.h"
#include "core/npc/KNpc.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

static std::vector<std::string> NearbyNames(size_t longest, bool (*suits)(const KNpc&)) {
    constexpr int64_t kReach = 2048;  // map pixels
    const KNpc* const own = OwnNpc();
    if (!own || !own->IsPlaced()) return {};

    std::vector<std::pair<int64_t, int>> found;
    for (int index = 1; index < kMaxNpc; index++) {
        const KNpc& npc = Npc[index];
        if (&npc == own || !npc.m_dwServerId || !npc.IsPlaced() || npc.IsDead()) continue;
        if (npc.m_szName.empty() || npc.m_szName.size() > longest || !suits(npc)) continue;
        // Squares are compared, so no root is needed: the limit is 2048 * 2048 = 4194304, and a
        // character exactly that far away still counts.
        const int64_t distance = DistanceSquare(own->GetMpsPos(), npc.GetMpsPos());
        if (distance <= kReach * kReach) found.emplace_back(distance, index);
    }
    // Pairs sort by distance and then by index, so characters equally far away keep a fixed order.
    std::ranges::sort(found);

    std::vector<std::string> names;
    // Of several characters with one name the nearest decides its place, as the later ones find it
    // already listed.
    for (const auto& [distance, index] : found)
        if (std::ranges::find(names, Npc[index].m_szName) == names.end()) names.push_back(Npc[index].m_szName);
    return names;
}

std::vector<std::string> NearbyPlayerNames() {
    return NearbyNames(AutoLimits::kPlayerName, [](const KNpc& npc) { return npc.IsPlayerKind(); });
}

std::vector<std::string> NearbyNpcNames() {
    return NearbyNames(AutoLimits::kName, [](const KNpc& npc) {
        return !npc.IsPlayerKind() && !npc.m_cStallOpen &&
               (npc.m_cKind == NPCKIND::Dialog ||
                (NpcSet.GetRelation(OwnNpcIndex(), npc.m_nPoolIndex) & NpcRelation::Dialog));
    });
}
