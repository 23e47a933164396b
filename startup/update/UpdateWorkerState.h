#pragma once

#include "startup/update/StartupProgress.h"
#include "startup/update/UpdateReaders.h"

#include <atomic>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

/// Where the hand-over between the update worker and its scene stands. Each phase is set by one side, by compare-and-exchange
/// from the phase it follows, so that neither overwrites what the other has just asked for.
enum class UpdatePhase : int {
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
    // Set before the worker starts, and only read from then on.
    std::string rootPath;  ///< the writable folder, ending with "/"

    ZqStartupProgress progress;
    std::atomic<UpdatePhase> phase = UpdatePhase::Idle;
    std::atomic<int> completedSteps = 0;
    std::atomic<int> pakTotal = 0, pakDone = 0;
    std::atomic<int> apkState = 0;            ///< ApkUpdateState
    std::atomic<bool> stopRequested = false;  ///< the scene or the program ends: leave as soon as possible

    /// Guards all that follows; `handoverSignal` wakes the worker after the scene's answers and when it shall stop.
    std::mutex statusMutex;
    std::condition_variable handoverSignal;
    bool pakListHandedOver = false;
    bool packsMounted = false;
    std::string failureText;        ///< not empty: the update has failed for good
    std::string updateAddressText;  ///< address of the update server
    std::vector<Kpaklistdata> pakEntries;
};
