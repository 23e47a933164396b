/*
 * Gives scripts a few global functions that read the own character's state and try out ways across
 * the map around it. The state comes from one snapshot, which a `HostTick` lends to these
 * functions through `l_snapshot` while it lives. Arguments of the two functions that take some
 * pass through `Argument`, and failures leave through `Nils`, so a script gets the same number of
 * results either way. The search behind `AutoFindMovePath` needs no interpreter and works on plain
 * points.
 */
#include "assistant/script/HostFunctions.h"

#include "assistant/nav/KPathFollower.h"
#include "assistant/script/TableWriter.h"
#include "assistant/script/TickResults.h"
#include "assistant/snapshot/KAutoSnapshot.h"
#include "core/npc/KNpc.h"
#include "core/world/KSubWorld.h"

#include <algorithm>
#include <array>
#include <cmath>

// Borrowed, not owned: the snapshot must outlive its `HostTick`. Two of those must not overlap,
// since the end of either clears the pointer for both.
static const KAutoSnapshot* l_snapshot = nullptr;

HostTick::HostTick(const KAutoSnapshot& snapshot) { l_snapshot = &snapshot; }
HostTick::~HostTick() { l_snapshot = nullptr; }

// --- The local search ------------------------------------------------------------------------------------------------

std::vector<MapPoint> FindLocalMovePath(MapPoint start, MapPoint target, Leash leash) {
    constexpr int kStep = 16, kMiddle = 24, kSide = 2 * kMiddle + 1;
    if (std::min({start.x, start.y, target.x, target.y}) < 1) return {};
    // Rounded up, so that a start outside the circle comes to lie within it: with a radius of 100
    // and a start 150.3 away, the circle grows to 151.
    const auto toStart = static_cast<int64_t>(std::ceil(std::sqrt(DistanceSquare(start, leash.centre))));
    const int64_t radius = std::max<int64_t>(leash.radius, toStart);

    const auto pointOf = [&](MapCell cell) {
        return MapPoint{start.x + (cell.x - kMiddle) * kStep, start.y + (cell.y - kMiddle) * kStep};
    };
    const auto isBlocked = [&](MapPoint point) {
        const bool isBeyondLeash = leash.radius >= 1 && DistanceSquare(point, leash.centre) > radius * radius;
        // The start is never blocked, whatever the map says, so the search can set out even from a
        // barrier.
        return point != start && (point.x < 1 || point.y < 1 || isBeyondLeash || SubWorld.GetBarrier(point));
    };
    std::array<bool, kSide * kSide> blocked;
    // Cells are laid out by x first: cell (x, y) is at index x * 49 + y.
    for (int i = 0; i < std::ssize(blocked); i++) blocked[i] = isBlocked(pointOf({i / kSide, i % kSide}));

    const auto cellAt = [](double offset) {
        // A target beyond the grid is pulled to its edge, so the path then leads only part of the
        // way. An offset of 100 gives cell 30, whose point is 96 from the start; one of 1000 would
        // give 87 and is clamped to 48.
        return std::clamp<int>(std::lround(offset / kStep) + kMiddle, 0, kSide - 1);
    };
    const MapCell goal{cellAt(target.x - start.x), cellAt(target.y - start.y)};
    const auto cells = KPathFollower(blocked, kSide, kSide).FindPath({kMiddle, kMiddle}, goal, 0, true);
    std::vector<MapPoint> path(cells.size() - 1);
    std::transform(cells.begin() + 1, cells.end(), path.begin(), pointOf);
    return path;
}

// --- The functions ---------------------------------------------------------------------------------------------------

static int Nils(lua_State* L, int count) {
    // Emptied first, or the script's arguments would stay and be returned as results.
    lua_settop(L, 0);
    lua_settop(L, count);
    return count;
}

static int Numbers(lua_State* L, std::initializer_list<int> numbers) {
    for (const int number : numbers) lua_pushnumber(L, number);
    return static_cast<int>(numbers.size());
}

static std::optional<double> Argument(lua_State* L, int index, double least, double most) {
    if (!lua_isnumber(L, index)) return {};
    const double number = lua_tonumber(L, index);
    // NaN fails both comparisons and so is refused as well.
    return number >= least && number <= most ? std::optional(number) : std::nullopt;
}

/// The own character, if it is still the snapshot's.
static const KNpc* SnapshotCharacter() {
    const KNpc* const own = l_snapshot ? OwnNpc() : nullptr;
    // An id of 0 never matches, even if the snapshot holds 0 too.
    return own && own->m_dwServerId && own->m_dwServerId == l_snapshot->self.stable_id ? own : nullptr;
}

template <int AutoSnapshotSelf::*... fields>
static int GetSelf(lua_State* L) {
    return l_snapshot ? Numbers(L, {l_snapshot->self.*fields...}) : Nils(L, sizeof...(fields));
}

/// (x, y, least) -> 1, x, y, distance: how far the character gets on the straight way there, if that is at least so far.
static int AutoProbeMove(lua_State* L) {
    constexpr int kResults = 4, kStep = 8, kFarthest = 512;
    const KNpc* const own = SnapshotCharacter();
    const auto x = Argument(L, 1, 1, INT32_MAX), y = Argument(L, 2, 1, INT32_MAX), least = Argument(L, 3, 0, kFarthest);
    if (!own || !x || !y || !least || *x != std::trunc(*x) || *y != std::trunc(*y)) return Nils(L, kResults);

    const MapPoint target{static_cast<int>(*x), static_cast<int>(*y)};
    const int distance = Distance(own->GetMpsPos(), target);
    if (distance < kStep || DistanceSquare(own->GetMpsPos(), target) > kFarthest * kFarthest) return Nils(L, kResults);
    const auto reach = own->TestMovePos(target, distance, kStep, false);
    // `least` is fitted between 8 and the whole distance: 0 becomes 8, and 512 on a way of 300
    // becomes 300. Refusing distances under 8 above keeps the bounds of this clamp in order.
    if (!reach || reach->distance < std::clamp(static_cast<int>(*least), kStep, distance)) return Nils(L, kResults);
    return Numbers(L, {1, reach->point.x, reach->point.y, reach->distance});
}

/// (x, y, leash x, leash y, leash radius) -> a list of points.
static int AutoFindMovePath(lua_State* L) {
    if (!SnapshotCharacter() || !l_snapshot->world.ready || !l_snapshot->self.alive) return Nils(L, 1);
    std::array<int, 5> given;
    for (int i = 0; i < std::ssize(given); i++) {
        const auto number = Argument(L, i + 1, 0, kLargestScriptCoordinate);
        if (!number) return Nils(L, 1);
        // Fractions are cut off here, whereas `AutoProbeMove` refuses them.
        given[i] = static_cast<int>(*number);
    }
    const auto [x, y, leashX, leashY, radius] = given;
    const auto path = FindLocalMovePath({l_snapshot->self.x, l_snapshot->self.y}, {x, y}, {{leashX, leashY}, radius});
    if (path.empty()) return Nils(L, 1);

    lua_newtable(L);
    TableWriter(L).Rows(path, KAutoRoutePreview::kMostPoints, [](TableWriter row, MapPoint point) {
        row.Set("x", point.x);
        row.Set("y", point.y);
    });
    return 1;
}

void RegisterHostFunctions(lua_State* L) {
    using Self = AutoSnapshotSelf;
    lua_register(L, "AutoGetHP", GetSelf<&Self::life>);
    lua_register(L, "AutoGetMaxHP", GetSelf<&Self::life_max>);
    lua_register(L, "AutoGetMP", GetSelf<&Self::mana>);
    lua_register(L, "AutoGetMaxMP", GetSelf<&Self::mana_max>);
    lua_register(L, "AutoGetMapId", GetSelf<&Self::map_id>);
    lua_register(L, "AutoGetPosition", GetSelf<&Self::x, &Self::y, &Self::map_id>);
    lua_register(L, "AutoProbeMove", AutoProbeMove);
    lua_register(L, "AutoFindMovePath", AutoFindMovePath);
}
