#pragma once

#include <mutex>

/// Turns the stages of the start into one percentage that never falls. Each stage owns a fixed band of the bar, so many small
/// items and a single large one both fill it evenly. The worker announces and finishes, the scene reads; each call locks.
class ZqStartupProgress {
public:
    enum class Stage {
        Prepare,       ///< manifest, pack list, its hand-over
        Packs,         ///< one item a pack
        Mount,         ///< one item
        Music,         ///< one item a file
        Sounds,        ///< of the interface and of the game
        ObjectSounds,  ///< one item an object
        Done,
    };

    void beginStage(Stage stage, int items);  ///< nothing when a later stage has begun
    void beginItem(Stage stage);              ///< its download counts from now on, up to 99 percent of the item
    void completeItem(Stage stage);           ///< nothing unless this is the current stage
    void finish();

    /// The whole start in percent, at most 99 before `finish`. `filePercent` is how far the running download is.
    float GetPercentDownload(float filePercent);

private:
    std::mutex m_lock;  ///< guards all below
    Stage m_stage = Stage::Prepare;
    int m_total = 3, m_done = 0;
    bool m_itemActive = false;
    float m_lastPercent = 0;
};
