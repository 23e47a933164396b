/*
 * Reads and decodes pictures on a worker thread and passes them to the main thread with post. read
 * puts a request in the queue under the mutex and wakes work, which takes requests in order of
 * arrival and lets go of the lock while it reads, so callers do not wait for the disk.
 */
#include "engine/draw/PictureLoader.h"

#include "engine/app/App.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"

namespace engine {

std::optional<Image> readPicture(const std::string& file) {
    if (file.empty()) return {};
    const auto path = findFile(file);
    if (path.empty()) {
        log(LogLevel::Info, "texture", "no such picture: " + file);  // no error: most have something in their place
        return {};
    }
    auto image = readImage(readFile(path));
    if (image)
        cleanEdges(image->rgba, image->width, image->height);
    else
        log(LogLevel::Warning, "texture", "not a sound PNG or JPEG: " + path);
    return image;
}

PictureLoader::PictureLoader(Done done) : m_done(std::move(done)), m_thread([this] { work(); }) {}

PictureLoader::~PictureLoader() {
    {
        // Without the mutex, work could find the flag still false, miss the notify and then sleep
        // for ever, with join waiting for it.
        std::lock_guard lock(m_mutex);
        m_stopping = true;
    }
    m_wake.notify_one();
    m_thread.join();
}

void PictureLoader::read(std::shared_ptr<PictureRequest> request) {
    {
        std::lock_guard lock(m_mutex);
        m_requests.push_back(std::move(request));
    }
    m_wake.notify_one();
}

void PictureLoader::work() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_wake.wait(lock, [this] { return m_stopping || !m_requests.empty(); });
        // Checked before the queue is used, so requests still waiting at the end are dropped.
        if (m_stopping) return;
        auto request = std::move(m_requests.front());
        m_requests.pop_front();
        lock.unlock();
        auto image = std::make_shared<std::optional<Image>>(readPicture(request->file));
        // The request moves on with the work, so that the main thread is the one to let go of it.
        post([done = m_done, request = std::move(request), image] { done(*request, *image); });
        lock.lock();
    }
}

}  // namespace engine
