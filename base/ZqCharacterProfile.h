#pragma once

#include <string>
#include <string_view>

class KIniFile;

/// The settings files that belong to one character, such as its item shortcuts. Paths are game paths; an empty one stands
/// for "no character yet", and nothing succeeds with it.
namespace ZqCharacterProfile {

/// One character of one server.
struct Profile {
    std::string key;          ///< "r1_s2_6162": region, server and the name's bytes. Empty without a name
    std::string displayName;  ///< UTF-8

    std::string IniPath(std::string_view suffix) const;
};
Profile FromTcvn3(std::string_view name, int region, int server);  ///< the name counts up to its first zero

bool Exists(std::string_view path);  ///< also when it cannot be read
bool LoadIni(KIniFile& ini, std::string_view path);
/// Makes the folder if need be. After a failure the old file is as it was.
bool SaveIniAtomically(const KIniFile& ini, std::string_view path);

}  // namespace ZqCharacterProfile
