/*
 * Draws the map's dots afresh on each call of updateMapMarkers(): first the characters, then the
 * cells of the running walk, the last of which also places the target marker. The node must
 * already be a child of the picture, because the picture's height, needed to convert map
 * positions, is read from parent().
 */
#include "ui/role/MapMarks.h"

#include "assistant/nav/KPathFollower.h"
#include "assistant/nav/ZqMinimapPath.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"
#include "game/hud/MapPictures.h"

#include <algorithm>
#include <optional>

using namespace engine;

static constexpr float kCharacterDot = 2.5f, kWalkDot = 1.5f;
static constexpr int kCellsBehind = 3;  // of the walk, that are still shown
static constexpr ColorF kOwn{1, 1, 0}, kNoPlayer{0.65f, 0.19f, 1}, kFriend{0, 1, 0}, kStranger{1, 0, 0};
static constexpr ColorF kWalk{0, 1, 1, 0.65f};

MapMarks* MapMarks::create(Node& targetMarker) { return make<MapMarks>(targetMarker); }

bool MapMarks::init(Node& targetMarker) {
    m_targetMarker = &targetMarker;
    return true;
}

void MapMarks::updateMapMarkers() {
    clear();
    if (!OwnNpc()) return;
    MarkCharacters();
    MarkWalk();
}

/// Of the lasting and the present camp, at least one is a side for both, and none that is differs.
static bool AreOnOneSide(const KNpc& own, const KNpc& other) {
    bool shareOne = false;
    for (const auto camp : {&KNpc::m_cCamp, &KNpc::m_cCurrentCamp}) {
        if (!IsSide(own.*camp) || !IsSide(other.*camp)) continue;
        // One contradicting pair settles the matter, even after a matching one. A pair in which
        // either camp is no side has been passed over.
        if (own.*camp != other.*camp) return false;
        shareOne = true;
    }
    return shareOne;
}

static std::optional<ColorF> ColorOf(const KNpc& own, const KNpc& npc) {
    // This test comes first so that a hidden enemy gets no dot, whatever its kind.
    if (npc.IsHidden() && NpcSet.GetRelation(own.m_nPoolIndex, npc.m_nPoolIndex) == NpcRelation::Enemy) return {};
    if (&npc == &own) return kOwn;
    if (npc.m_cKind == NPCKIND::Fighter || npc.m_cKind == NPCKIND::Dialog) return kNoPlayer;
    if (!npc.IsPlayerKind()) return {};
    const bool inParty = ClientPlayer().m_Team.m_bInTeam && g_Team.Find(npc.m_dwServerId);
    return inParty || AreOnOneSide(own, npc) ? kFriend : kStranger;
}

void MapMarks::MarkCharacters() {
    const float height = parent()->contentSize().height;
    // Index 0 both starts the iteration and ends it.
    for (int i = NpcSet.GetNextIdx(0); i; i = NpcSet.GetNextIdx(i)) {
        if (!Npc[i].IsPlaced()) continue;
        if (const auto color = ColorOf(*OwnNpc(), Npc[i]))
            dot(MapPicturePoint(Npc[i].GetMpsPos(), height), kCharacterDot, *color);
    }
}

void MapMarks::MarkWalk() {
    if (!g_fp.active || g_fp.tapRequested) return m_targetMarker->setVisible(false);

    const float height = parent()->contentSize().height;
    // The start is clamped while still signed: path index 10 begins at cell 7, while index 1 gives
    // -2 and begins at 0.
    for (size_t i = std::max(g_fp.pathIndex - kCellsBehind, 0); i < g_fp.path.size(); i++) {
        const bool isLast = i + 1 == g_fp.path.size();
        const Vec2 point = MapPicturePoint(ZqMinimapPath::GetPointMps(g_fp.path[i], isLast), height);
        dot(point, kWalkDot, kWalk);
        if (!isLast) continue;
        m_targetMarker->setPosition(point);
        m_targetMarker->setVisible(true);
    }
}
