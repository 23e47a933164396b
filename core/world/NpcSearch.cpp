// How characters are found, and how far apart they are.

#include "base/file/Path.h"
#include "core/DisplayOptions.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/KNpc.h"
#include "core/player/KTeam.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "core/world/TouchProbe.h"

#include <climits>
#include <cstdlib>

// Starts the walk at 0 and ends it with 0. A slot no longer in use also gives 0, so a loop that
// removes characters must fetch the next index before it removes the current one.
int KNpcSet::GetNextIdx(int index) const {
    if (index == 0) return m_used.GetFirst();
    return InUse(index) ? m_used.GetNext(index) : 0;
}

// Gives 0 for an unknown id, which callers can test like a failed creation.
int KNpcSet::SearchID(uint32_t serverId) const {
    const auto found = m_byServerId.find(serverId);
    return found == m_byServerId.end() ? 0 : found->second;
}

int KNpcSet::SearchName(std::string_view name, NPCKIND kind) const {
    return Search([&](int index) { return Npc[index].m_cKind == kind && Npc[index].m_szName == name; });
}

int KNpcSet::SearchNpcAt(int screenX, int screenY, int relationMask, int maxDistance) const {
    constexpr int kFigureHeight = 120, kTallFigureHeight = 180;  // pixels
    // The same height goes to the probe and to each offer, so a change of the figure size has to
    // reach both.
    const int height = _ShowMoDel == 1 ? kTallFigureHeight : kFigureHeight;
    const int own = OwnNpcIndex();
    TouchProbe probe(screenX, screenY, height, maxDistance);
    for (int index = GetNextIdx(0); index; index = GetNextIdx(index)) {
        const KNpc& npc = Npc[index];
        // The relation is a bit and the mask may hold several: Enemy | Dialog is 24, and an Ally,
        // 4, has no bit in common with it. The own character is left out even if the mask contains
        // Self.
        if (index != own && npc.IsPlaced() && !npc.m_bClientOnly && GetRelation(own, index) & relationMask)
            probe.Offer(index, npc.GetMpsPos(), height);
    }
    return probe.Best();
}

// --- Lists for windows -----------------------------------------------------------------------------------------------

KUiPlayerItem KNpcSet::PlayerItemOf(int index) {
    const KNpc& npc = Npc[index];
    // The slot may pass to another character while a window holds the item; index and server id
    // together let IsNpcExist notice that.
    return {npc.m_szName.substr(0, KUiPlayerItem::kLongestName), npc.m_dwServerId, index, npc.GetMenuState()};
}

std::vector<KUiPlayerItem> KNpcSet::GetAroundPlayer() const {
    std::vector<KUiPlayerItem> players;
    for (int index = GetNextIdx(0); index; index = GetNextIdx(index))
        if (index != OwnNpcIndex() && Npc[index].IsPlayerKind() && Npc[index].IsPlaced())
            players.push_back(PlayerItemOf(index));
    return players;
}

// Reads the lasting camp, not the current one that the relations use. An invalid index is no
// novice, so without an own character the invitation list is not narrowed.
static bool IsNovice(int index) { return IsNpcIndex(index) && Npc[index].m_cCamp == NpcCamp::Novice; }

std::vector<KUiPlayerItem> KNpcSet::GetAroundPlayerForTeamInvite() const {
    std::vector<KUiPlayerItem> players = GetAroundPlayer();
    std::erase_if(players, [](const KUiPlayerItem& player) {
        // Drops those already in the team. A novice may invite novices only, while others may
        // invite anyone.
        return g_Team.Find(player.id) || (IsNovice(OwnNpcIndex()) && !IsNovice(player.npcIndex));
    });
    for (KUiPlayerItem& player : players) player.menuState = MenuState::Normal;
    return players;
}

// --- Distances -------------------------------------------------------------------------------------------------------

/// From b to a in map pixels. Within a region the offsets are subtracted before they are rounded.
static MapPoint Separation(const Place& a, const Place& b) {
    // Points are needed across regions, because columns and rows start again in each region.
    if (a.region != b.region) return {a.Point().x - b.Point().x, a.Point().y - b.Point().y};
    // Offsets of 1024 and 1023 differ by 1, which gives 0 pixels; rounded one by one they would be
    // a pixel apart.
    return {(a.column - b.column) * kCellSize + ((a.offsetX - b.offsetX) >> 10),
            (a.row - b.row) * kCellSize + ((a.offsetY - b.offsetY) >> 10)};
}

// An invalid index gives -1, which would pass a plain "not farther than" test, so callers must
// look for it first. Whether the characters are placed is not checked here.
int KNpcSet::GetDistance(int a, int b) const {
    return IsNpcIndex(a) && IsNpcIndex(b) ? Distance(Separation(Npc[a].m_Place, Npc[b].m_Place), {}) : -1;
}

// Guards MapColumn and MapRow too, which use the region as an index without a test of their own.
static bool BothPlaced(int a, int b) {
    return IsNpcIndex(a) && IsNpcIndex(b) && Npc[a].IsPlaced() && Npc[b].IsPlaced();
}

// Counted over the whole map.
static int MapColumn(const Place& place) {
    // Counting on across regions makes the last column of one region and the first of its eastern
    // neighbour 1 apart.
    return RegionX(SubWorld.m_Region[place.region].Id()) * kRegionColumns + place.column;
}
static int MapRow(const Place& place) {
    return RegionY(SubWorld.m_Region[place.region].Id()) * kRegionRows + place.row;
}

// INT_MAX for a missing or unplaced character fails any test for nearness by itself, unlike the -1
// of GetDistance.
int KNpcSet::GetMapDisX(int a, int b) const {
    return BothPlaced(a, b) ? std::abs(MapColumn(Npc[a].m_Place) - MapColumn(Npc[b].m_Place)) : INT_MAX;
}

int KNpcSet::GetMapDisY(int a, int b) const {
    return BothPlaced(a, b) ? std::abs(MapRow(Npc[a].m_Place) - MapRow(Npc[b].m_Place)) : INT_MAX;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KNpcSet::SearchClientID(const KClientNpcID& id) const {
    return Search([&](int index) { return Npc[index].m_ClientId == id; });
}

int KNpcSet::SearchName(std::string_view name) const {
    return Search([&](int index) { return Npc[index].m_szName == name; });
}

int KNpcSet::SearchNameID(uint32_t nameId) const {
    // The id is worked out from the name anew for each player visited, so this costs more than
    // SearchID.
    return Search([&](int index) { return Npc[index].IsPlayerKind() && g_FileName2Id(Npc[index].m_szName) == nameId; });
}

int KNpcSet::SearchGSName(std::string_view ownerName) const {
    return Search([&](int index) { return Npc[index].GetstrInfo(NpcInfo::OwnerName) == ownerName; });
}

int KNpcSet::SearchNpcSettingID(std::string_view name) const {
    const int index = SearchName(name);
    // A result of 0 can mean that nobody has the name, or that the template row is 0.
    return index ? Npc[index].m_nTemplateRow : 0;
}

int KNpcSet::SearchNameInMap(std::string_view name, int mapId, bool firstOnly) const {
    if (mapId != SubWorld.m_nMapId) return 0;
    // The meaning of the result depends on the flag: an index with firstOnly, otherwise the number
    // of characters with that name.
    return firstOnly ? SearchName(name) : Count([&](int index) { return Npc[index].m_szName == name; });
}

int KNpcSet::SearchGSNameInMap(std::string_view ownerName, int mapId) const {
    if (mapId != SubWorld.m_nMapId) return 0;
    return Count([&](int index) {
        return Npc[index].m_cKind == NPCKIND::Fighter && Npc[index].GetstrInfo(NpcInfo::OwnerName) == ownerName;
    });
}

bool KNpcSet::IsNpcExist(int index, uint32_t serverId) const {
    // The slot alone proves nothing, as it may have been filled again; the server id must match as
    // well.
    return InUse(index) && Npc[index].m_dwServerId == serverId;
}

bool KNpcSet::GetNPCBaiTan(int index) const { return IsNpcIndex(index) && Npc[index].m_cStallOpen; }

void KNpcSet::GetAroundOpenCaptain(bool withCampOnly) const {
    std::vector<KUiPlayerItem> captains = GetAroundPlayer();
    std::erase_if(captains, [&](const KUiPlayerItem& player) {
        return player.menuState != MenuState::TeamOpen || (withCampOnly && IsNovice(player.npcIndex));
    });
    // The list leaves as a change notice instead of a return value, and is sent even when it is
    // empty.
    CoreDataChanged(CoreDataChangedId::OpenCaptains{std::move(captains)});
}

// Spares the square root for comparisons. It gives -1 for an invalid index, as GetDistance does.
int64_t KNpcSet::GetDistanceSquare(int a, int b) const {
    return IsNpcIndex(a) && IsNpcIndex(b) ? DistanceSquare(Separation(Npc[a].m_Place, Npc[b].m_Place), {}) : -1;
}
