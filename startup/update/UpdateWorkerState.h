#pragma once

#include "startup/update/ApkUpdate.h"
#include "startup/update/DownloadFile.h"
#include "startup/update/StartupProgress.h"
#include "startup/update/UpdateReaders.h"

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

/// Where the hand-over between the update worker and its scene stands.
enum class UpdatePhase {
    Idle,            ///< scene: nothing pending
    Working,         ///< worker: a download or check is under way
    Finished,        ///< worker: all steps done
    LocalFileError,  ///< worker: a local file problem persists
    ServerError,     ///< worker: the server keeps refusing the music list
    NetworkError,    ///< worker: transfers keep failing
    PakListReady,    ///< worker asks the scene to read the pack list
    PakListLoaded,   ///< scene
    MountRequested,  ///< worker asks the scene to mount the packs
    Mounting,        ///< scene
    Mounted,         ///< scene
};

/// Everything that the update worker and its scene share; kept alive by both. What has no lock of its own is atomic.
struct UpdateWorkerState {
    // Set before the worker starts.
    std::string rootPath;                      ///< the writable folder, ending with "/"
    std::unique_ptr<downloadFile> downloader;  ///< null: there is nothing to update. The scene reads its figures

    ZqStartupProgress progress;
    std::atomic<int> completedSteps = 0;
    std::atomic<int> pakTotal = 0, pakDone = 0;
    std::atomic<ApkUpdateState> apkState = ApkUpdateState::None;

    std::atomic<UpdatePhase> phase = UpdatePhase::Idle;  ///< the worker sets it as it goes on

    /// How the scene answers a phase: false, and no change, when it is no longer the one that was seen. So an answer never
    /// overwrites what the worker has just asked for.
    bool ChangePhase(UpdatePhase seen, UpdatePhase next) { return phase.compare_exchange_strong(seen, next); }

    /// Guards all that follows. `handoverSignal` wakes the worker after each answer of the scene.
    std::mutex statusMutex;
    std::condition_variable_any handoverSignal;
    bool pakListHandedOver = false;
    bool packsMounted = false;
    std::string failureText;  ///< not empty: the update has failed for good
    std::vector<Kpaklistdata> pakEntries;
};
