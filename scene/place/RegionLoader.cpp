#include "scene/place/RegionLoader.h"

#include <utility>

void RegionLoader::Start(Reader reader) {
    if (IsRunning()) return;
    m_stopping = false;
    m_thread = std::thread([this, reader = std::move(reader)] { Run(reader); });
}

void RegionLoader::Stop() {
    if (!IsRunning()) return;
    {
        const std::lock_guard lock(m_lock);
        m_stopping = true;
    }
    m_changed.notify_all();
    m_thread.join();
    Cancel();
}

void RegionLoader::Request(std::string_view folder, std::span<const RegionIndex> wanted) {
    const std::lock_guard lock(m_lock);
    m_folder = folder;
    m_wanted.assign(wanted.begin(), wanted.end());
    std::erase_if(m_ready, [&](const Region& region) { return std::erase(m_wanted, region->GetRegionIndex()) == 0; });
    m_changed.notify_all();
}

void RegionLoader::Cancel() {
    std::unique_lock lock(m_lock);
    m_wanted.clear();
    m_ready.clear();
    m_changed.wait(lock, [&] { return !m_reading; });
}

RegionLoader::Region RegionLoader::Take(std::chrono::steady_clock::time_point deadline) {
    std::unique_lock lock(m_lock);
    if (deadline > std::chrono::steady_clock::time_point())
        m_changed.wait_until(lock, deadline, [&] { return !m_ready.empty() || m_wanted.empty(); });
    if (m_ready.empty()) return nullptr;
    Region region = std::move(m_ready.front());
    m_ready.pop_front();
    return region;
}

void RegionLoader::Run(const Reader& read) {
    std::unique_lock lock(m_lock);
    while (true) {
        m_changed.wait(lock, [&] { return m_stopping || !m_wanted.empty(); });
        if (m_stopping) return;
        const std::string folder = m_folder;
        const RegionIndex index = m_wanted.front();

        m_reading = true;
        lock.unlock();
        Region region = read(folder, index);
        lock.lock();
        m_reading = false;

        if (std::erase(m_wanted, index)) m_ready.push_back(std::move(region));
        m_changed.notify_all();
    }
}
