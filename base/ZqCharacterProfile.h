#pragma once

#include <string_view>

class KIniFile;

/// The settings files that belong to one character, such as its item shortcuts. Paths are game paths; an empty one stands
/// for "no character yet", and nothing succeeds with it.
namespace ZqCharacterProfile {

bool Exists(std::string_view path);  ///< also when it cannot be read
bool LoadIni(KIniFile& ini, std::string_view path);
/// Makes the folder if need be. After a failure the old file is as it was.
bool SaveIniAtomically(const KIniFile& ini, std::string_view path);

}  // namespace ZqCharacterProfile
