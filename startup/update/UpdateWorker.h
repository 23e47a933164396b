#pragma once

#include "startup/update/PakHashCache.h"
#include "startup/update/UpdateWorkerState.h"

#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <thread>
#include <vector>

/// Brings the game's data up to date on a thread of its own: manifest, pack list, packs, then music and the sounds that are
/// needed as loose files. What only the main thread may do (reading the pack list, mounting the packs) it asks of the scene,
/// through the state. Destroying it tells the thread to stop, wherever it is, and waits for its end.
class UpdateWorker {
public:
    explicit UpdateWorker(std::shared_ptr<UpdateWorkerState> state);

private:
    void Run();

    // In this order. False: the update ends here, with a failure text unless it was told to stop.
    void FetchManifest();
    bool FetchPakList();
    bool FetchMusicList();
    bool HandOverPakList();
    bool CompletePakList();
    bool UpdatePacks();
    bool PublishAndMount();
    void FetchMusic();
    void ExtractSounds();
    void ExtractObjectSounds();

    bool TakePakList();
    bool UpdatePack(const Kpaklistdata& pack, ZqPakUpdate::Cache& cache);
    std::string PublishValidatedManifest();  ///< why it could not be, "" when it is done
    void DiscardRemoteManifest();
    void FetchMusicFile(const std::string& name, int64_t& room);
    void ExtractSound(const std::string& name);

    bool Download(const DownloadRequest& request) { return m_state->downloader->DownLoadFileAtomic(request, m_stop); }
    std::string Path(const std::string& name) const { return m_state->rootPath + name; }
    void SetPhase(UpdatePhase next) { m_state->phase = next; }
    bool Fail(const std::string& reason);  ///< always false
    bool Pause();                          ///< half a second; false when told to stop

    std::shared_ptr<UpdateWorkerState> m_state;
    std::stop_token m_stop;
    std::string m_bootstrapBase;                ///< the address from which the update began
    std::optional<PackageManifest> m_manifest;  ///< the new one, until it is published or dropped
    std::vector<Kpaklistdata> m_packs;

    std::jthread m_thread;  ///< last: it ends before the rest goes
};
