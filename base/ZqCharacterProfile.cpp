#include "base/ZqCharacterProfile.h"

#include "base/data/KIniFile.h"
#include "base/file/FileTools.h"
#include "base/file/Path.h"

#include <filesystem>

namespace ZqCharacterProfile {

bool Exists(std::string_view path) {
    std::error_code error;
    return !path.empty() && std::filesystem::exists(g_GetDiskPath(path), error);
}

bool LoadIni(KIniFile& ini, std::string_view path) { return !path.empty() && ini.Load(path); }

bool SaveIniAtomically(const KIniFile& ini, std::string_view path) {
    return !path.empty() && g_CreateFolder(path) && ini.Save(path);
}

}  // namespace ZqCharacterProfile
