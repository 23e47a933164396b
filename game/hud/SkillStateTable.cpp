#include "game/hud/SkillStateTable.h"

#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"
#include "base/data/KResourceIniFile.h"

#include <algorithm>

/// Of two entries with one id in the same file, `laterWins` says which stays.
template <class File>
static SkillStateTable ReadEntries(std::string_view path, bool laterWins) {
    constexpr int kMostEntries = 10000;
    constexpr size_t kLongestName = 64, kLongestText = 128;
    File file;
    file.Load(path);
    SkillStateTable table;
    const int count = std::min(g_Atoi(file.GetString("BuffList", "BuffCount")), kMostEntries);
    for (int i = 0; i < count; i++) {
        const auto value = [&](const char* key) {
            return file.GetString("BuffList", "Buff_" + std::to_string(i) + key);
        };
        const int id = g_Atoi(value("_ID"));
        if (id <= 0 || (!laterWins && table.contains(id))) continue;
        table[id] = {value("_Name").substr(0, kLongestName), value("_Image").substr(0, kLongestText),
                     value("_Desc").substr(0, kLongestText)};
    }
    return table;
}

SkillStateTable LoadSkillStateTable() {
    SkillStateTable table = ReadEntries<KIniFile>("\\ui\\ui3\\SkillState.ini", true);
    table.merge(ReadEntries<KResourceIniFile>("ui/ui3/SkillState.ini", false));
    return table;
}
