/*
 * Draws the minimap's dots: the rest of an automatic walk and the characters on the open map.
 * draw() collects them all into one list of quads and hands it to the renderer in one call, so the
 * order of marking is the order of covering: walk, other characters, own character. Positions go
 * from the map to the parent's coordinates, which means that the parent has to be the node of the
 * map picture.
 */
#include "game/hud/MinimapMarks.h"

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "core/world/KNpcSet.h"
#include "game/hud/MapPictures.h"

#include <algorithm>
#include <optional>

using namespace engine;

static constexpr float kWalkDot = 3, kCharacterDot = 8;  // pixels of the window, not points
static constexpr int kCellsBehind = 3;                   // of the walk, that are still shown
static constexpr Color kWalk{0, 255, 255, 130};
static constexpr Color kOwn{255, 255, 0}, kNoPlayer{165, 48, 255}, kFriend{0, 255, 0}, kStranger{255, 0, 0};

MinimapMarks* MinimapMarks::create(const Node& viewport, Node& flag) { return make<MinimapMarks>(viewport, flag); }

bool MinimapMarks::init(const Node& viewport, Node& flag) {
    m_viewport = &viewport;
    m_flag = &flag;
    m_quads.reserve(kMaxNpc);
    return true;
}

void MinimapMarks::draw(Renderer& renderer) {
    // Clearing keeps the memory reserved in init().
    m_quads.clear();
    // Sizes are fixed in pixels: 8 pixels at 2 pixels per point are 4 points.
    MarkWalk(kWalkDot / renderer.pixelsPerPoint());
    MarkCharacters(kCharacterDot / renderer.pixelsPerPoint());
    renderer.quads(nullptr, m_quads);
}

Vec2 MinimapMarks::PicturePoint(MapPoint point) const { return MapPicturePoint(point, parent()->contentSize().height); }

void MinimapMarks::Mark(MapPoint point, float side, Color color) {
    const Vec2 middle = PicturePoint(point);
    // The middle alone decides: a dot whose middle is outside the viewport is left out whole.
    if (m_viewport->hit(toWorld(middle)))
        m_quads.push_back({.place = {middle - Vec2{side, side} * 0.5f, {side, side}}, .color = color});
}

void MinimapMarks::MarkWalk(float side) {
    const AssistantWalk walk = g_pAssistant->GetWalk();
    // A walk that began with a tap gets neither dots nor flag.
    const bool shown = !walk.path.empty() && !walk.tapped;
    m_flag->setVisible(shown);
    if (!shown) return;

    // Starts three cells before the current step: step 10 starts at cell 7. Taking the maximum
    // first keeps steps below 3 at cell 0, where a negative number would turn into a huge index.
    for (size_t i = std::max(walk.step, kCellsBehind) - kCellsBehind; i < walk.path.size(); i++)
        Mark(g_pAssistant->GetPointMps(walk.path[i], i + 1 == walk.path.size()), side, kWalk);
    m_flag->setPosition(PicturePoint(g_pAssistant->GetPointMps(walk.path.back(), true)));
}

static bool IsOnPicture(int regionId) {
    const int x = RegionX(regionId), y = RegionY(regionId);
    // All four edges belong to the picture, so the comparisons include them.
    return regionId != 0 && regionId != kNoRegion && x >= maxMapRc.left && x <= maxMapRc.right && y >= maxMapRc.top &&
           y <= maxMapRc.bottom;
}

static bool AreOnOneSide(const KNpc& own, const KNpc& other) {
    // Sharing a camp is not enough: two novices are not on one side, because IsSide() excludes
    // their camp.
    return IsSide(own.m_cCurrentCamp) && other.m_cCurrentCamp == own.m_cCurrentCamp;
}

static std::optional<Color> ColorOfPlayer(const KNpc& own, const KNpc& other) {
    const int relation = NpcSet.GetRelation(own.m_nPoolIndex, other.m_nPoolIndex);
    // Comes before the test for the party, so a hidden enemy gets no mark in any case.
    if (relation == NpcRelation::Enemy && other.IsHidden()) return {};
    const bool inParty = ClientPlayer().m_Team.m_bInTeam && g_Team.Find(other.m_dwServerId);
    // One reason is enough for a friend: a party member is green whatever the relation.
    return inParty || relation == NpcRelation::Ally || AreOnOneSide(own, other) ? kFriend : kStranger;
}

static std::optional<Color> ColorOf(const KNpc& own, const KNpc& other) {
    if (other.IsPlayerKind()) return ColorOfPlayer(own, other);
    if (other.m_cKind == NPCKIND::Fighter || other.m_cKind == NPCKIND::Dialog) return kNoPlayer;
    return {};
}

/// The own one last, so that no other covers it.
void MinimapMarks::MarkCharacters(float side) {
    const KNpc* const own = OwnNpc();
    if (!own) return;
    const auto isMarked = [](const KNpc& npc) { return npc.IsPlaced() && IsOnPicture(npc.m_nRegionId); };
    // Index 0 both starts the walk through the set and ends it. nIsHidePoint leaves out the
    // others, but the own mark below is still drawn.
    for (int i = NpcSet.GetNextIdx(0); i && !nIsHidePoint; i = NpcSet.GetNextIdx(i)) {
        if (&Npc[i] == own || !isMarked(Npc[i])) continue;
        if (const std::optional<Color> color = ColorOf(*own, Npc[i])) Mark(Npc[i].GetMpsPos(), side, *color);
    }
    if (isMarked(*own)) Mark(own->GetMpsPos(), side, kOwn);
}
