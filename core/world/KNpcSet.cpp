/*
 * Keeps the client's register of characters: two linked index lists split the pool `Npc` into used
 * and free records, and a map leads from a server id to its newest carrier. Init must run first,
 * since it fills the free list that adding draws from. A record moves to the used list in
 * AddServerNpcB and back in Remove, and SetServerId keeps the map in step in between. Once
 * characters are in, the logic frame hands out turns, brings client characters back with their
 * region and drops those unheard for too long. Requests for descriptions wait in a short list that
 * ages by the same map clock.
 */
#include "core/world/KNpcSet.h"

#include "base/data/KIniFile.h"
#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/npc/NpcPlace.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcTemplate.h"
#include "core/world/KSubWorld.h"
#include "net/bridge/NpcIdentity.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

// In world frames.
constexpr int kKeepUnheardNpc = 1000, kKeepRequest = 100;
constexpr size_t kMostRequests = 199;

KNpcSet NpcSet;
static const FreshAtStart l_fresh(NpcSet);

// Both stand here and not in the header because m_templates owns KNpcTemplate objects, which the
// header only declares; destroying them needs the complete type.
KNpcSet::KNpcSet() = default;
KNpcSet::~KNpcSet() = default;

void KNpcSet::Init() {
    ZqLinuxNpcIdentity::State().clear();
    m_free.Init(kMaxNpc);
    m_used.Init(kMaxNpc);
    // Record 0 stays out of both lists, so an index of 0 can mean nobody or, from FindFreeNpcSet,
    // a full pool. The count runs down so that the low indexes, inserted last, are handed out
    // first.
    for (int index = kMaxNpc - 1; index > 0; index--) m_free.Insert(index);
    m_byServerId.clear();
    m_requests.clear();
    m_requests.reserve(kMostRequests);
    LoadPlayerBaseValue();
}

void KNpcSet::LoadPlayerBaseValue() {
    KIniFile file;
    file.Load("\\settings\\npc\\player\\BaseValue.ini");
    const auto read = [&](const char* section, const char* key, int& value) {
        value = file.GetInteger(section, key, value);
    };

    // The values go back to their defaults first, and each read passes the present value as the
    // fallback, so a missing key or file leaves the default, such as a RunSpeed of 10.
    PlayerBaseValues& values = m_playerBase = {};
    read("Common", "HurtFrame", values.hurtFrames);
    read("Common", "RunSpeed", values.runSpeed);
    read("Common", "WalkSpeed", values.walkSpeed);
    read("Common", "AttackFrame", values.attackFrames);
    read("Common", "CastFrame", values.castFrames);
    // The order of the two sections gives the index in each pair: 0 for male, 1 for female.
    for (int sex = 0; const char* section : {"Male", "Female"}) {
        read(section, "WalkFrame", values.walkFrames[sex]);
        read(section, "RunFrame", values.runFrames[sex]);
        read(section, "StandFrame", values.standFrames[sex]);
        sex++;
    }
}

// --- Adding and removing ---------------------------------------------------------------------------------------------

static bool IsTemplateRow(int row) {
    // Negative rows stand for player characters and are valid down to kFemalePlayerRow. Others
    // must lie inside the table: with a height of 10, template 8 is accepted (row 10) and template
    // 9 is not (row 11).
    return row < 0 ? row >= kFemalePlayerRow : KNpcTemplate::RowOf(row) <= g_NpcSetting.GetHeight();
}

int KNpcSet::AddServerNpcB(int templateWord, const Place& place) {
    const int index = FindFreeNpcSet();
    // Everything that can fail is checked before the lists change, so a refusal leaves nothing to
    // undo.
    if (!index || !place.IsPlaced() || !IsTemplateRow(TemplateRowOf(templateWord))) return 0;
    m_free.Remove(index);
    m_used.Insert(index);

    KNpc& npc = Npc[index];
    npc.Remove();
    npc.m_nPoolIndex = npc.m_SkillList.m_nNpcIndex = index;
    npc.m_Gold.Init(index);
    // The word is split by sign-keeping shift and mask: 0xFFFF0005 gives row -1 and level 5.
    npc.Load(TemplateRowOf(templateWord), TemplateLevelOf(templateWord));
    PlaceNpc(index, place);
    // The spawn point is read back from the character, so it has to follow PlaceNpc.
    npc.m_nSpawnX = npc.GetMpsPos().x;
    npc.m_nSpawnY = npc.GetMpsPos().y;
    npc.MarkSynced();
    return index;
}

int KNpcSet::AddServerNpcA(int templateWord, MapPoint point, int goldType) {
    const int index = AddServerNpcB(templateWord, Place::At(point));
    if (!index) return 0;
    KNpc& npc = Npc[index];
    // The default of -1 leaves the golden type alone, as does any character that is no Fighter.
    if (goldType > 0 && npc.m_cKind == NPCKIND::Fighter) npc.m_Gold.SetGoldCurrentType(goldType);
    npc.InitRes();
    return index;
}

void KNpcSet::SetServerId(int index, uint32_t serverId) {
    if (!InUse(index) || Npc[index].m_dwServerId == serverId) return;
    // The record carries its new id before either search runs. Say 7 and 9 both carry id 50 and 9
    // is the newer: when 9 changes to 60, the lookup for 50 falls back to 7, and 60 leads to 9.
    const uint32_t before = std::exchange(Npc[index].m_dwServerId, serverId);
    FindNewestWith(before);
    FindNewestWith(serverId);
}

/// Keeps the lookup true after a character has taken or lost an id, which others may carry too.
void KNpcSet::FindNewestWith(uint32_t serverId) {
    // Id 0 means no id and is shared by many, so it gets no entry.
    if (!serverId) return;
    if (const int newest = Search([&](int index) { return Npc[index].m_dwServerId == serverId; }))
        m_byServerId[serverId] = newest;
    else
        m_byServerId.erase(serverId);
}

void KNpcSet::Remove(int index) {
    if (!InUse(index)) return;
    KNpc& npc = Npc[index];
    // The order matters: the identity is dropped while the record still knows its server id, and
    // SetServerId must come before m_used.Remove, because it ignores a record that is not in use
    // and the lookup would keep pointing here.
    ZqLinuxNpcIdentity::State().remove(npc.m_dwServerId);
    SetServerId(index, 0);
    npc.ClearNpcState();
    npc.m_SkillList.Clear();
    npc.Remove();
    m_used.Remove(index);
    m_free.Insert(index);
}

// The loop asks for the first used record again each time, as Remove has just unlinked the
// previous one; it ends when the list is empty.
void KNpcSet::RemoveAll() {
    ZqLinuxNpcIdentity::State().clear();
    m_requests.clear();
    while (const int index = m_used.GetFirst()) Remove(index);
}

void KNpcSet::LeaveServer() {
    const int own = OwnNpcIndex();
    for (int index = GetNextIdx(0), next; index; index = next) {
        // The successor is fetched before Remove takes this index out of the list being walked.
        next = GetNextIdx(index);
        if (index != own) Remove(index);
    }
    SetServerId(own, 0);
    m_requests.clear();
}

// --- The logic frame -------------------------------------------------------------------------------------------------

bool KNpcSet::TakeTurn(int index) {
    // The first call in a frame answers true and later ones false until the flags are cleared. A
    // character that crosses into a region stepped later in the same frame is thus not stepped
    // twice.
    if (m_hadTurn[index]) return false;
    m_hadTurn[index] = true;
    return true;
}

void KNpcSet::InsertNpcToRegion(int slot) {
    if (!IsRegionSlot(slot)) return;
    for (int index = GetNextIdx(0); index; index = GetNextIdx(index)) {
        KNpc& npc = Npc[index];
        // Three things must hold: the character has a client id, it is not placed now, and the
        // region it remembers is the one now loaded in this slot. m_nRegionId names the region
        // itself, while a slot can hold different regions over time.
        if (npc.m_ClientId == KClientNpcID{} || npc.IsPlaced() || npc.m_nRegionId != SubWorld.m_Region[slot].Id())
            continue;
        // Only the slot changes in the copied place, so the character returns to the spot in the
        // region where it stood.
        Place place = npc.m_Place;
        place.region = slot;
        PlaceNpc(index, place);
        npc.MarkSynced();
        npc.SendSerCommand(NPCCMD::Stand);
    }
}

/// Each map has a clock of its own, so what was heard on the last one may seem to lie far ahead.
static bool IsOlderThan(uint32_t frame, int frames) { return std::abs(int64_t{SubWorld.FramesSince(frame)}) > frames; }

// The distance between clocks counts in both directions: last heard at frame 5000 with the map's
// clock at 200 makes 4800, more than 1000, so the character goes. At exactly 1000 it stays. The
// own character is exempt however long the silence.
void KNpcSet::CheckBalance() {
    const int own = OwnNpcIndex();
    for (int index = GetNextIdx(0), next; index; index = next) {
        next = GetNextIdx(index);
        if (index != own && IsOlderThan(Npc[index].m_nLastSyncFrame, kKeepUnheardNpc)) Remove(index);
    }
    // Once an unanswered request has expired, IsNpcRequestExist answers false and the id can be
    // asked for again.
    std::erase_if(m_requests, [](const Request& request) { return IsOlderThan(request.frame, kKeepRequest); });
}

// --- Requests --------------------------------------------------------------------------------------------------------

bool KNpcSet::IsNpcRequestExist(uint32_t serverId) const {
    return std::ranges::find(m_requests, serverId, &Request::serverId) != m_requests.end();
}

void KNpcSet::InsertNpcRequest(uint32_t serverId) {
    // A repeated request keeps its first frame, so asking again does not put off its expiry.
    if (m_requests.size() < kMostRequests && !IsNpcRequestExist(serverId))
        m_requests.push_back({serverId, SubWorld.m_dwFrame});
}

void KNpcSet::RemoveNpcRequest(uint32_t serverId) {
    std::erase_if(m_requests, [&](const Request& request) { return request.serverId == serverId; });
}

// --- Restrictions ----------------------------------------------------------------------------------------------------

bool KNpcSet::CheckForBit(std::span<const int> values, std::string_view column) {
    const int number = g_ForbitMap.FindColumn(column);
    std::array<int, 3> cell;
    if (number < 1 || values.empty() || values.size() > cell.size()) return false;
    for (int row = 2; row <= g_ForbitMap.GetHeight(); row++) {
        // A row without an entry in this column is skipped; its zeroed cell would otherwise match
        // a search for 0.
        if (!g_ForbitMap.GetValue(row, number)) continue;
        cell = {};
        g_ForbitMap.GetInt3(row, number, cell);
        // Only as many numbers as the caller gave are compared: {5} matches a cell of 5, 7, 9, and
        // so does {5, 7}, but {7} does not.
        if (std::equal(values.begin(), values.end(), cell.begin())) return true;
    }
    return false;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KNpcSet::Release() { m_templates.clear(); }
