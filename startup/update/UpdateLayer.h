#pragma once

#include "engine/node/Layer.h"
#include "startup/update/UpdateWorkerState.h"

#include <memory>
#include <optional>
#include <string_view>

class UpdateLayout;
class UpdateWorker;

/// The first scene: fixes what all later ones rely on, starts the update worker, shows how far it is, and does for it what
/// only the main thread may do. Once all data is current the front scene follows. A failure, or a new package of the program
/// itself, keeps this scene up for good.
class KUpdateLayerVN : public engine::Layer {
public:
    static KUpdateLayerVN* create();  ///< null when not even its progress bar can be shown
    KUpdateLayerVN();
    ~KUpdateLayerVN() override;
    bool init();
    void update(engine::Seconds) override;

protected:
    // A test stands in for the worker and the next scene.
    virtual bool startload();    ///< false: the machine gives no thread for the worker
    virtual void loadSuccess();  ///< the front scene's turn

    const std::shared_ptr<UpdateWorkerState> m_state = std::make_shared<UpdateWorkerState>();

private:
    /// What the last frame saw of the update.
    struct Seen {
        int steps = 0, filePercent = 0;
    };

    void ShowStatus();
    void WatchProgress(Seen now);
    void WarnAgain(std::string_view key);
    void ShowApkUpdate(int filePercent);
    void HandOverPakList();
    void MountPacks();
    bool ShowFailure();
    void ShowProgress(int filePercent);

    UpdateLayout* m_layout = nullptr;
    std::unique_ptr<UpdateWorker> m_worker;
    bool m_workerStarted = false;
    std::optional<Seen> m_seen;
    int m_warnFrames = 0;  ///< since the last warning
};
