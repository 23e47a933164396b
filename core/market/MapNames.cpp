/*
 * Gives a map's name as the map list has it, and loads the second file only when the list has
 * none.
 */
#include "core/market/MapNames.h"

#include "base/text/Literals.h"

static const KIniFile& Loaded(std::optional<KIniFile>& file, std::string_view path) {
    // The object exists after its first load whatever came of it, so no file is read twice.
    if (!file) file.emplace().Load(path);
    return *file;
}

std::string MapNames::Of(int mapId) {
    constexpr size_t kLongest = 127;
    std::string name;
    if (mapId > 0) {
        const std::string id = std::to_string(mapId);
        name = Loaded(m_list, "\\settings\\MapList.ini").GetString("List", id + "_name");
        if (name.empty()) name = Loaded(m_names, "\\maps\\MapNames.ini").GetString("Map_Name", id);
    }
    return name.empty() ? Tcvn3("Chưa rõ bản đồ") : name.substr(0, kLongest);
}
