#pragma once

#include "scene/place/KScenePlaceRegionC.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

/// The thread that reads regions from their files, one after the other, and hands them to the main thread. It touches
/// nothing else.
class RegionLoader {
public:
    using Region = std::unique_ptr<KScenePlaceRegionC>;
    using Reader = std::function<Region(std::string_view folder, RegionIndex)>;

    ~RegionLoader() { Stop(); }

    void Start(Reader reader = KScenePlaceRegionC::LoadRe);  ///< nothing when it runs
    void Stop();
    bool IsRunning() const { return m_thread.joinable(); }

    /// All that is wanted now, in order. What was read and is not among it is dropped. Another folder needs a `Cancel` first.
    void Request(std::string_view folder, std::span<const RegionIndex> wanted);
    void Cancel();  ///< drops everything; when it returns no file is being read

    Region Take(std::chrono::steady_clock::time_point deadline = {});  ///< the next that is ready by then, or null

private:
    void Run(const Reader& read);

    std::mutex m_lock;  ///< guards all below but the thread
    std::condition_variable m_changed;
    std::string m_folder;
    std::vector<RegionIndex> m_wanted;  ///< with the one being read
    std::deque<Region> m_ready;
    bool m_reading = false, m_stopping = false;

    std::thread m_thread;
};
