#include "startup/update/ApkUpdate.h"

#include "base/ClientSettings.h"
#include "base/common/KStrBase.h"
#include "base/data/KIniFile.h"
#include "engine/app/Platform.h"
#include "engine/io/Files.h"
#include "startup/update/PakUpdate.h"
#include "startup/update/UpdateWorkerState.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

static constexpr const char* kPackage = "apk_update/client-update.apk";  // below the root folder

static bool IsPackageName(const std::string& name) {
    const auto allowed = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '.' || c == '_'; };
    return name.size() >= 5 && name.size() <= 120 && std::ranges::all_of(name, allowed) &&
           name.find("..") == name.npos && g_StrLower(name).ends_with(".apk");
}

std::optional<ZqAndroidApkUpdateManifest> ReadApkManifest(const std::string& path) {
    const auto size = engine::fileSize(path);
    KIniFile file;
    if (size < 1 || size > 64 * 1024 || !file.LoadText(engine::asText(engine::readFile(path)))) return {};

    ZqAndroidApkUpdateManifest manifest{
        .enabled = file.GetInteger("Android", "Enabled") == 1,
        .forceUpdate = file.GetInteger("Android", "ForceUpdate", 1) == 1,
        .latestVersionCode = file.GetInteger("Android", "LatestVersionCode"),
        .apkFile = TrimUpdateValue(file.GetString("Android", "ApkFile")),
        .sha256 = g_StrLower(TrimUpdateValue(file.GetString("Android", "Sha256"))),
    };
    if (manifest.latestVersionCode < 1) manifest.latestVersionCode = file.GetInteger("Android", "VersionCode");
    if (!manifest.enabled) return manifest;
    const bool isHash = manifest.sha256.size() == 64 && ZqPakUpdate::Revision(manifest.sha256);
    if (manifest.latestVersionCode < 1 || !IsPackageName(manifest.apkFile) || !isHash) return {};
    return manifest;
}

/// Nothing unless the server offers a package that the player must have.
static std::optional<ZqAndroidApkUpdateManifest> FindForcedUpdate() {
    const auto path = engine::platform.packageManifest(g_ClientSettings.apkManifest);
    if (path.empty()) return {};
    const auto manifest = ReadApkManifest(path);
    std::remove(path.c_str());
    if (!manifest || !manifest->enabled || !manifest->forceUpdate) return {};
    const auto installed = engine::platform.packageVersion();
    return installed >= 1 && installed < manifest->latestVersionCode ? manifest : std::nullopt;
}

bool UpdateApk(UpdateWorkerState& state, std::stop_token stop) {
    const auto manifest = FindForcedUpdate();
    if (!manifest) return false;
    const auto path = state.rootPath + kPackage;
    const auto install = [&] {
        return engine::platform.installPackage(path, manifest->sha256, manifest->latestVersionCode);
    };
    if (engine::fileSize(path) > 0 && install()) {  // left by an earlier run
        state.apkState = ApkUpdateState::Installing;
        return true;
    }

    state.apkState = ApkUpdateState::Downloading;
    const auto base = state.downloader->BaseAddress();
    state.downloader->SetBaseAddress(g_ClientSettings.apkFolder);
    const bool downloaded = state.downloader->DownLoadFileAtomic({.remoteName = manifest->apkFile,
                                                                  .localName = kPackage,
                                                                  .resume = true,
                                                                  .force = true,
                                                                  .revision = manifest->sha256},
                                                                 std::move(stop));
    state.downloader->SetBaseAddress(base);
    state.apkState = downloaded && install() ? ApkUpdateState::Installing : ApkUpdateState::Failed;
    return true;
}
