/*
 * Keeps the roster of the own party, with the captain apart from seven fixed slots. CreateTeam
 * clears everything first, so members are added after it. A member who leaves empties his slot
 * without moving the others, which is why lookups and lists scan all slots; when the captain
 * leaves, the whole roster is released.
 */
#include "core/player/KTeam.h"

#include "core/FreshAtStart.h"
#include "core/player/KPlayer.h"
#include "core/player/KPlayerSet.h"

#include <algorithm>

KTeam g_Team;
static const FreshAtStart l_fresh(g_Team);

static KTeam::Member MakeMember(uint32_t id, int level, std::string_view name) {
    constexpr size_t kLongestName = 63;
    return {static_cast<int>(id), level, std::string(name.substr(0, kLongestName))};
}

void KTeam::CreateTeam(uint32_t captainId, std::string_view name, int level, int teamNumber) {
    Release();
    m_Captain = MakeMember(captainId, level, name);
    m_nTeamNumber = teamNumber;
}

// The right side is built before the assignment, so the old index survives while all else returns
// to its defaults: no captain, empty slots, closed.
void KTeam::Release() { *this = {.m_nIndex = m_nIndex}; }

void KTeam::SetTeamOpen() {
    m_bOpen = true;
    ClientPlayer().m_Team.UpdateWindows();
}

void KTeam::SetTeamClose() {
    m_bOpen = false;
    ClientPlayer().m_Team.UpdateInterface();
}

bool KTeam::AddMember(uint32_t id, int level, std::string_view name) {
    // Someone already listed counts as added, but keeps the level and name of the first entry.
    if (FindMemberID(id) >= 0) return true;
    const int slot = FindFree();
    if (slot >= 0) m_Members[slot] = MakeMember(id, level, name);
    return slot >= 0;
}

void KTeam::DeleteMember(uint32_t id) {
    Member* const member = Find(id);
    // Find returns the address of m_Captain itself, so comparing pointers tells the captain from a
    // slot. An unknown id gives null and changes nothing.
    if (member == &m_Captain)
        Release();
    else if (member)
        *member = {};
}

int KTeam::FindFree() const {
    for (int slot = 0; slot < kSlots; slot++)
        if (!m_Members[slot].IsTaken()) return slot;
    return -1;
}

int KTeam::FindMemberID(uint32_t id) const {
    for (int slot = 0; slot < kSlots; slot++)
        if (m_Members[slot].Is(id)) return slot;
    return -1;
}

KTeam::Member* KTeam::Find(uint32_t id) {
    if (m_Captain.Is(id)) return &m_Captain;
    const int slot = FindMemberID(id);
    return slot < 0 ? nullptr : &m_Members[slot];
}

int KTeam::MemberCount() const { return static_cast<int>(std::ranges::count_if(m_Members, &Member::IsTaken)); }

std::vector<KUiPlayerItem> KTeam::GetMemberInfo() const {
    if (!m_Captain.IsTaken()) return {};
    std::vector<KUiPlayerItem> rows{KUiPlayerItem::Named(m_Captain.name, m_Captain.id)};
    for (const Member& member : m_Members)
        if (member.IsTaken()) rows.push_back(KUiPlayerItem::Named(member.name, member.id));
    return rows;
}

int KTeam::CalcCaptainPower() const { return PlayerSet.m_LeadExp.GetMemNumFromLevel(ClientPlayer().m_nLeadLevel); }
