#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace engine {

/// What only the machine around the program can tell or do. The defaults fit a desktop; the program or a test replaces
/// functions before other threads start, because worker threads call them too.
struct Platform {
    std::function<std::string()> storagePath;  ///< the writable folder, without "/" at the end
    std::function<int()> batteryPercent;       ///< -1 without a battery
    std::function<bool()> isOnline;

    // Updates of the program's own package. By default there are none.
    std::function<std::string(const std::string& address)> packageManifest;  ///< path of the fetched file, "": none
    std::function<int64_t()> packageVersion;                                 ///< 0: unknown
    std::function<bool(const std::string& path, const std::string& sha256, int64_t version)> installPackage;
    std::function<int()> installerState;
    std::function<std::string()> installerError;

    Platform();
};

extern Platform platform;

}  // namespace engine
