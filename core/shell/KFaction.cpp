/*
 * Loads the joinable factions from a settings file into a fixed table and answers questions about
 * them by number, name, or series and sex. Init must run first, because the getters read only that
 * table. It turns the file's series and camp names into numbers by their position in two name
 * lists. Entries it does not reach keep their defaults: series 0, camp 1 and no name.
 */
#include "core/shell/KFaction.h"

#include "base/data/KIniFile.h"
#include "base/text/Literals.h"
#include "core/npc/NpcEnums.h"
#include "core/shell/Series.h"

#include <algorithm>
#include <span>

KFaction g_Faction;

// The position is the number, so "水" gives series 2. The order must not change.
constexpr std::string_view kSeriesNames[] = {"金", "木", "水", "火", "土"};
constexpr std::string_view kCampNames[] = {"新手", "正派", "邪派", "中立", "杀手", "野兽", "路人", "蓝营", "绿营"};

/// The number of a name as the file has it, in GBK; -1 when it is none of these.
static int NumberOf(const std::string& name, std::span<const std::string_view> names) {
    const auto found = std::ranges::find(names, name, Gbk);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

/// The list ends with the first faction that has no series, or no camp that players can belong to.
bool KFaction::Init() {
    // Clears the table first, so a second Init leaves nothing of the last one, even when loading
    // fails.
    m_factions = {};
    KIniFile file;
    if (!file.Load(Gbk("\\settings\\faction\\门派设定.ini"))) return false;
    for (int number = 0; Faction & faction : m_factions) {
        const std::string section = std::to_string(number++);
        const int series = NumberOf(file.GetString(section, "Series"), kSeriesNames);
        if (series < 0) break;
        faction.series = series;
        faction.name = file.GetString(section, "Name").substr(0, 63);
        const int camp = NumberOf(file.GetString(section, "Camp"), kCampNames);
        if (camp < 0) break;
        faction.camp = camp;
        // Ends the list after this entry, which keeps its series, name and camp.
        if (camp > static_cast<int>(NpcCamp::Free)) break;
    }
    return true;
}

std::string_view KFaction::GetName(int faction) const {
    return Exists(faction) ? std::string_view(m_factions[faction].name) : std::string_view();
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

int KFaction::GetID(int series, int sex) const {
    // Factions come in pairs by series: series 2 with sex 1 gives 5.
    return IsSeries(series) && (sex == 0 || sex == 1) ? sex + 2 * series : -1;
}

int KFaction::GetID(int series, std::string_view name) const {
    // An empty name is refused because it would match the first unfilled entry.
    if (series >= kSeriesCount || name.empty()) return -1;
    const auto found = std::ranges::find(m_factions, name, &Faction::name);
    return found == m_factions.end() ? -1 : static_cast<int>(found - m_factions.begin());
}

int KFaction::GetCamp(int faction) const { return Exists(faction) ? m_factions[faction].camp : -1; }

int KFaction::GetSeries(int faction) const { return Exists(faction) ? m_factions[faction].series : -1; }
