/*
 * Gathers the people that the map's list can lead to from two sources: the characters present in
 * the NPC set, and the text labels of the map's section in the traffic table. Names from both pass
 * through the same conversion, which makes them comparable. The people present go in first, so
 * that their actual position is kept and a label close by is dropped.
 */
#include "ui/role/MapTargets.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/text/CoreStrings.h"
#include "base/text/NpcNames.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "core/world/KNpcSet.h"
#include "core/world/KSubWorld.h"
#include "game/hud/MapPictures.h"
#include "scene/text/ZqLegacyBitmapText.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <tuple>

static constexpr size_t kLongestName = 64, kLongestTableText = 128;

static std::string MapTargetDisplayName(std::string_view name, size_t limit) {
    using ServerTextNormalize::ZqSourceEncoding;
    // The shortened name is the key for both tables, the core's before the NPCs'. Without an entry
    // the key itself is converted. A text that was found counts as TCVN3 unless it is valid UTF-8.
    const std::string_view key = UpToZero(name).substr(0, limit);
    const std::string_view text = strCoreInfo[key].empty() ? strNpcInfo[key] : strCoreInfo[key];
    if (text.empty()) return ZqLegacyBitmapText::NameBytesForBitmap(key);
    return ZqLegacyBitmapText::TextBytesForBitmap(
        text, ServerTextNormalize::IsValidUtf8(text) ? ZqSourceEncoding::Utf8 : ZqSourceEncoding::Tcvn3);
}

static void AddPeopleInView(std::vector<MapTarget>& targets) {
    for (int i = NpcSet.GetNextIdx(0); i; i = NpcSet.GetNextIdx(i)) {
        const KNpc& npc = Npc[i];
        if (npc.m_cKind != NPCKIND::Dialog || !npc.IsPlaced() || npc.m_szName.empty()) continue;
        MapTarget target{MapTargetDisplayName(npc.m_szName, kLongestName), npc.GetMpsPos()};
        // Duplicates agree in name and exact position, so namesakes who stand elsewhere remain
        // separate entries.
        if (!target.name.empty() && std::ranges::count(targets, target) == 0) targets.push_back(std::move(target));
    }
}

static std::set<std::string> NamesOfPeople() {
    const int kind = g_NpcSetting.FindColumn("Kind"), name = g_NpcSetting.FindColumn("Name");
    std::set<std::string> names;
    for (int row = 2; row <= g_NpcSetting.GetHeight(); row++)
        if (g_NpcSetting.GetInteger(row, kind) == int(NPCKIND::Dialog))
            names.insert(MapTargetDisplayName(g_NpcSetting.GetString(row, name), kLongestTableText));
    return names;
}

/// A label stands for a person who is listed already if it is less than one displayed coordinate away.
static bool IsListed(const std::vector<MapTarget>& targets, const MapTarget& label) {
    return std::ranges::any_of(targets, [&](const MapTarget& target) {
        // Widening to 64 bits keeps the subtraction from overflowing. Namesakes 255 apart in x and
        // 511 in y are still one person; 256 in x or 512 in y makes them two.
        return target.name == label.name && std::abs(int64_t{target.at.x} - label.at.x) < kDisplayUnit.x &&
               std::abs(int64_t{target.at.y} - label.at.y) < kDisplayUnit.y;
    });
}

static void AddLabelledPeople(std::vector<MapTarget>& targets) {
    constexpr int kMostEntries = 99, kTextLabel = 1;
    const std::string section = std::to_string(SubWorld.m_nMapId);
    const std::set<std::string> people = NamesOfPeople();
    for (int n = 1; n <= kMostEntries; n++) {
        // Other types and missing numbers are skipped without ending the loop, so the numbering
        // may have gaps. Entry 7 is read from "7_Type", "7_Content" and "7_Point".
        if (g_MapTraffic.GetInteger(section, FormatText("%d_Type", n)) != kTextLabel) continue;
        const std::string content = g_MapTraffic.GetString(section, FormatText("%d_Content", n));
        int right = 0, down = 0;
        g_MapTraffic.GetInteger2(section, FormatText("%d_Point", n), right, down);
        MapTarget label{MapTargetDisplayName(content, kLongestTableText), MapPointOfPicture(right, down)};
        // The list already holds the labels accepted earlier in this loop, so labels of one name
        // that lie close together yield one entry.
        if (!label.name.empty() && people.contains(label.name) && !IsListed(targets, label))
            targets.push_back(std::move(label));
    }
}

std::vector<MapTarget> collectNpcTargets() {
    std::vector<MapTarget> targets;
    if (!OwnNpc()) return targets;
    AddPeopleInView(targets);
    AddLabelledPeople(targets);
    // Position breaks ties between namesakes, so the order does not depend on that of the NPC set.
    std::ranges::sort(targets, {},
                      [](const MapTarget& target) { return std::tuple(target.name, target.at.x, target.at.y); });
    return targets;
}
