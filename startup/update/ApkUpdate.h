#pragma once

#include <optional>
#include <stop_token>
#include <string>

struct UpdateWorkerState;

/// Values of UpdateWorkerState::apkState. Any but None is final: no pack is updated in this run.
enum class ApkUpdateState {
    None,
    Downloading,
    Installing,  ///< verified and handed to the installer
    Failed,
};

/// What the update server offers as the newest package of the program.
struct ZqAndroidApkUpdateManifest {
    bool enabled = false, forceUpdate = true;
    int latestVersionCode = 0;
    std::string apkFile;
    std::string sha256;  ///< 64 lower-case digits
};
std::optional<ZqAndroidApkUpdateManifest> ReadApkManifest(const std::string& path);  ///< nothing: missing or invalid

/// Asks whether a newer package must be installed, and if so fetches it and hands it to the installer. False: there is none,
/// the packs' turn.
bool UpdateApk(UpdateWorkerState& state, std::stop_token stop);
