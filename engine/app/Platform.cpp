#include "engine/app/Platform.h"

#include "engine/io/Files.h"

#include <charconv>
#include <filesystem>

namespace engine {

/// The kernel lists every power supply in a folder of its own; mice and headsets have the scope "Device".
static int readBattery() {
    std::error_code error;
    for (std::filesystem::directory_iterator supply("/sys/class/power_supply", error), end; !error && supply != end;
         supply.increment(error)) {
        const auto file = [&](const char* name) { return readFile(supply->path() / name); };
        if (!asText(file("type")).starts_with("Battery") || asText(file("scope")).starts_with("Device")) continue;
        const auto capacity = file("capacity");
        const auto text = asText(capacity);
        int percent = -1;
        std::from_chars(text.data(), text.data() + text.size(), percent);
        if (percent >= 0) return percent;
    }
    return -1;
}

Platform::Platform()
    : storagePath([] { return storage().substr(0, storage().size() - 1); }),
      batteryPercent(readBattery),
      isOnline([] { return true; }),  // a server on this machine counts
      packageManifest([](const std::string&) { return std::string(); }),
      packageVersion([] { return int64_t{0}; }),
      installPackage([](const std::string&, const std::string&, int64_t) { return false; }),
      installerState([] { return 0; }),
      installerError([] { return std::string(); }) {}

Platform platform;

}  // namespace engine
