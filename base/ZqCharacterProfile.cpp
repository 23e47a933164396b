#include "base/ZqCharacterProfile.h"

#include "base/data/KIniFile.h"
#include "base/file/FileTools.h"
#include "base/file/Path.h"
#include "base/text/PlayerName.h"

#include <filesystem>

namespace ZqCharacterProfile {

Profile FromTcvn3(std::string_view name, int region, int server) {
    constexpr std::string_view kDigits = "0123456789abcdef";
    name = name.substr(0, name.find('\0'));
    if (name.empty()) return {};

    Profile profile{"r" + std::to_string(region) + "_s" + std::to_string(server) + "_", PlayerNameToUtf8(name)};
    for (const char letter : name) {
        const auto byte = static_cast<uint8_t>(letter);
        profile.key += {kDigits[byte >> 4], kDigits[byte & 15]};
    }
    return profile;
}

std::string Profile::IniPath(std::string_view suffix) const {
    return key.empty() ? "" : "/character_settings/" + key + std::string(suffix) + ".ini";
}

bool Exists(std::string_view path) {
    std::error_code error;
    return !path.empty() && std::filesystem::exists(g_GetDiskPath(path), error);
}

bool LoadIni(KIniFile& ini, std::string_view path) { return !path.empty() && ini.Load(path); }

bool SaveIniAtomically(const KIniFile& ini, std::string_view path) {
    return !path.empty() && g_CreateFolder(path) && ini.Save(path);
}

}  // namespace ZqCharacterProfile
