#include "startup/role/NativePlaces.h"

#include "base/data/KIniFile.h"
#include "base/text/Translate.h"

#include <algorithm>

std::vector<NativePlaceEntry> LoadNativePlaces() {
    constexpr int kMostPlaces = 1000;
    KIniFile file;
    std::vector<NativePlaceEntry> places;
    if (!file.Load(_clientlanguage == 1 ? "\\Settings\\NativePlaceList.ini" : "\\Settings\\NativePlaceList_vn.ini"))
        return places;
    const int count = std::min(file.GetInteger("List", "Count"), kMostPlaces);
    for (int i = 0; i < count; i++) {
        const auto section = std::to_string(i);
        const auto has = [&](const char* key) { return file.GetValue(section, key) != nullptr; };
        if (!has("Id") || !has("RevID") || !has("Name") || !has("Img")) continue;
        places.push_back({.name = file.GetString(section, "Name"),
                          .picture = file.GetString(section, "Img"),
                          .id = static_cast<uint16_t>(file.GetInteger(section, "Id"))});
    }
    return places;
}

uint16_t CheckNativePlace(int id) {
    constexpr uint16_t kUsual = 53;
    constexpr uint16_t kKnown[] = {1,   20,  45,  49,  53,  81,  95,  96,  99,  100, 101, 115,
                                   121, 131, 153, 154, 162, 174, 176, 183, 235, 236, 237, 238};
    const auto place = static_cast<uint16_t>(id);
    return std::ranges::find(kKnown, place) != std::end(kKnown) ? place : kUsual;
}
