#include "startup/update/UpdateWorker.h"

#include "base/ClientSettings.h"
#include "base/file/KPakList.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"
#include "startup/update/PakUpdate.h"
#include "startup/update/SeedCopy.h"
#include "startup/update/UpdateAddress.h"
#include "startup/update/UpdateJournal.h"

#include <chrono>
#include <cstdio>

using Stage = ZqStartupProgress::Stage;
using namespace std::chrono_literals;

// Files below the root folder. What is fetched to replace a file in use stands beside it as ".next" until it is checked.
static const std::string kManifest = "data/package.ini";
static const std::string kNextManifest = kManifest + ".next";
static const std::string kJournal = "data/package.update.pending";
static const std::string kPakList = "data/paklist.ini";
static const std::string kNextPakList = kPakList + ".next";
static const std::string kHashCache = "data/paklist.verified.ini";
static const std::string kMusicList = "data/musiclist.txt";

static constexpr int kAttempts = 3;         // at a pack or the pack list
static constexpr int kQuietFailures = 240;  // of the music list, before the player is told

UpdateWorker::UpdateWorker(std::shared_ptr<UpdateWorkerState> state)
    : m_state(std::move(state)), m_thread([this](std::stop_token stop) {
          m_stop = std::move(stop);
          Run();
      }) {}

void UpdateWorker::Run() {
    if (!m_state->downloader) {
        m_state->completedSteps++;
        return;
    }
    m_bootstrapBase = m_state->downloader->BaseAddress();
    if (UpdateApk(*m_state, m_stop)) return;
    FetchManifest();
    if (!FetchPakList() || !FetchMusicList() || !HandOverPakList()) return;
    if (!CompletePakList() || !UpdatePacks() || !PublishAndMount()) return;
    FetchMusic();
    ExtractSounds();
    ExtractObjectSounds();
}

bool UpdateWorker::Fail(const std::string& reason) {
    if (m_stop.stop_requested()) return false;  // not a failure, only an end
    engine::log(engine::LogLevel::Error, "update", reason);
    std::lock_guard lock(m_state->statusMutex);
    m_state->failureText = reason;
    return false;
}

bool UpdateWorker::Pause() {
    std::unique_lock lock(m_state->statusMutex);
    m_state->handoverSignal.wait_for(lock, m_stop, 500ms, [] { return false; });
    return !m_stop.stop_requested();
}

// --- The lists ------------------------------------------------------------------------------------------------------------

void UpdateWorker::FetchManifest() {
    for (const auto& left : {kJournal, kManifest + ".update.bak", kNextManifest, kNextManifest + ".part"})
        std::remove(Path(left).c_str());

    SetPhase(UpdatePhase::Working);
    auto& downloader = *m_state->downloader;
    if (const auto base = NormalizeUpdateBase(g_ClientSettings.updateSetup, {}); !base.empty()) {
        downloader.SetBaseAddress(base);
        std::string reason;
        if (Download(
                {.remoteName = "package.ini", .localName = kNextManifest, .kind = DownloadKind::List, .force = true}))
            m_manifest = ReadPackageManifest(Path(kNextManifest), reason);
        if (!reason.empty()) engine::log(engine::LogLevel::Warning, "update", "package.ini: " + reason);
    }
    if (m_manifest)
        downloader.SetBaseAddress(NormalizeUpdateBase(m_manifest->down, g_ClientSettings.updateDefault));
    else
        DiscardRemoteManifest();
    m_state->progress.completeItem(Stage::Prepare);
}

void UpdateWorker::DiscardRemoteManifest() {
    std::remove(Path(kNextManifest).c_str());
    std::remove(Path(kNextManifest + ".part").c_str());
    m_manifest.reset();
    m_state->downloader->SetBaseAddress(m_bootstrapBase);
}

bool UpdateWorker::TakePakList() {
    if (!Download({.remoteName = kPakList, .localName = kNextPakList, .kind = DownloadKind::List, .force = true}))
        return false;
    std::string reason;
    const auto next = Path(kNextPakList);
    if (ReadPakList(next, reason) && std::rename(next.c_str(), Path(kPakList).c_str()) == 0) return true;
    engine::log(engine::LogLevel::Warning, "update", "paklist.ini: " + reason);
    std::remove(next.c_str());
    return false;
}

bool UpdateWorker::FetchPakList() {
    const auto isWorthAsking = [this] {  // a machine that fell silent is asked again only for what is missing
        return !m_state->downloader->IsMachineSilent() || engine::fileSize(Path(kPakList)) < 1;
    };
    bool taken = TakePakList();
    for (int attempt = 1; !taken && attempt < kAttempts && isWorthAsking(); attempt++) {
        if (!Pause()) return false;
        taken = TakePakList();
    }
    if (taken) {
        m_state->completedSteps++;
    } else {
        copyData(*m_state, g_ExtractFileName(kPakList));
        if (engine::fileSize(Path(kPakList)) < 1) return Fail("paklist.ini unavailable");
        DiscardRemoteManifest();  // it counts only together with its pack list
    }
    m_state->progress.completeItem(Stage::Prepare);
    return true;
}

static UpdatePhase PhaseOf(DownloadStatus failure) {
    if (failure == DownloadStatus::LocalFileError) return UpdatePhase::LocalFileError;
    if (failure == DownloadStatus::ServerRefused) return UpdatePhase::ServerError;
    return UpdatePhase::NetworkError;
}

bool UpdateWorker::FetchMusicList() {
    const DownloadRequest request{
        .remoteName = kMusicList, .localName = kMusicList, .kind = DownloadKind::List, .resume = true};
    const auto isThere = [this] { return engine::fileSize(Path(kMusicList)) > 0 || engine::hasAsset(kMusicList); };
    if (m_state->downloader->IsMachineSilent() && isThere()) return true;
    for (int failures = 1; !Download(request) && !isThere(); failures++) {
        if (failures >= kQuietFailures) SetPhase(PhaseOf(m_state->downloader->Status()));
        if (!Pause()) return false;
    }
    return true;
}

bool UpdateWorker::HandOverPakList() {
    SetPhase(UpdatePhase::PakListReady);
    m_state->completedSteps++;
    std::unique_lock lock(m_state->statusMutex);
    m_state->handoverSignal.wait(lock, m_stop, [this] { return m_state->pakListHandedOver; });
    if (!m_state->pakListHandedOver || !m_state->failureText.empty()) return false;
    m_packs = m_state->pakEntries;
    m_state->progress.completeItem(Stage::Prepare);
    return true;
}

// --- The packs ------------------------------------------------------------------------------------------------------------

/// Adds the packs that only the manifest names. Nobody knows their hashes, so they are fetched when they are missing.
bool UpdateWorker::CompletePakList() {
    std::string reason;
    const auto manifest = m_manifest ? m_manifest : ReadPackageManifest(Path(kManifest), reason);
    if (!manifest) return Fail("cannot read required PAKs: " + reason);

    std::vector<std::string> names;
    for (const auto& pack : m_packs) names.push_back(pack.name);
    const auto all = ZqPakUpdate::CompleteDownloadPaths(names, manifest->entries, KPakList::kMostPacks, reason);
    if (!all) return Fail(reason);
    for (size_t i = m_packs.size(); i < all->size(); i++) m_packs.push_back({.name = (*all)[i]});
    return true;
}

bool UpdateWorker::UpdatePacks() {
    const int count = static_cast<int>(m_packs.size());
    m_state->pakDone = 0;
    m_state->pakTotal = count;
    m_state->progress.beginStage(Stage::Packs, count);

    std::vector<std::string> names;
    for (const auto& pack : m_packs) names.push_back(pack.name);
    ZqPakUpdate::Cache cache;
    cache.Load(Path(kHashCache));
    cache.Keep(names);
    bool isStored = true;  // else the next start reads the packs again
    for (const auto& pack : m_packs) {
        m_state->downloader->SetPercent(0);
        m_state->progress.beginItem(Stage::Packs);
        if (!UpdatePack(pack, cache)) return false;
        if (isStored && cache.IsChanged()) isStored = cache.Save(Path(kHashCache));

        m_state->downloader->SetPercent(100);
        m_state->completedSteps++;
        m_state->pakDone++;
        m_state->progress.completeItem(Stage::Packs);
    }
    return true;
}

bool UpdateWorker::UpdatePack(const Kpaklistdata& pack, ZqPakUpdate::Cache& cache) {
    const bool isHashed = !pack.sha256.empty();
    if (isHashed && cache.Current(pack.name, Path(pack.name), pack.sha256, pack.size, m_stop)) return true;

    const DownloadRequest request{.remoteName = pack.name,
                                  .localName = pack.name,
                                  .resume = true,
                                  .force = pack.alwaysFetch || isHashed,
                                  .keepExisting = !pack.alwaysFetch && !isHashed,
                                  .revision = pack.sha256,
                                  .size = pack.size};
    for (int attempt = 1; !Download(request); attempt++) {
        if (attempt == kAttempts) return Fail("download/hash failed: " + pack.name);
        if (!Pause()) return false;
    }
    if (isHashed) cache.Remember(pack.name, Path(pack.name), pack.sha256);
    return true;
}

std::string UpdateWorker::PublishValidatedManifest() {
    for (const auto& entry : m_manifest->entries)
        if (engine::fileSize(Path("data/" + g_SlashPath(entry))) < 1) return "required PAK is missing: " + entry;
    const ZqValidatedUpdateFile file{.staged = Path(kNextManifest), .target = Path(kManifest)};
    const bool isPublished = PublishValidatedFiles(std::span(&file, 1), Path(kJournal), m_state->rootPath);
    return isPublished ? "" : "validated manifest could not be published";
}

bool UpdateWorker::PublishAndMount() {
    if (m_manifest) {
        if (const auto reason = PublishValidatedManifest(); !reason.empty()) {
            DiscardRemoteManifest();
            return Fail("cannot publish package.ini: " + reason);
        }
        m_manifest.reset();
    }
    m_state->progress.beginStage(Stage::Mount, 1);
    SetPhase(UpdatePhase::MountRequested);
    std::unique_lock lock(m_state->statusMutex);
    m_state->handoverSignal.wait(lock, m_stop,
                                 [this] { return m_state->packsMounted || !m_state->failureText.empty(); });
    return m_state->packsMounted && m_state->failureText.empty();
}
