#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// The two lists that describe an update. Each is refused as a whole when it breaks a rule; `error` then holds the reason.

/// "package.ini": which packs the game needs and where they are to be had.
struct PackageManifest {
    std::string down;                  ///< address of the download folder, with or without "http://"
    std::vector<std::string> entries;  ///< pack names, relative to the folder "data"
};
std::optional<PackageManifest> ReadPackageManifest(const std::string& path, std::string& error);

/// One pack of "paklist.ini".
struct Kpaklistdata {
    std::string name;          ///< path below the root folder, "data/NAME.pak" in the list's letter case
    bool alwaysFetch = false;  ///< fetched anew at each start
    std::string sha256;        ///< 64 lower-case digits; "": fetched when missing, unless alwaysFetch says more
    uint64_t size = 0;         ///< bytes, 0: unknown
};
std::optional<std::vector<Kpaklistdata>> ReadPakList(const std::string& path, std::string& error);
