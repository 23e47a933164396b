#pragma once

#include "engine/draw/ImageFile.h"
#include "engine/draw/Texture.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace engine {

/// The pixels of a picture file with clean edges; nothing when it is missing or damaged. From any thread.
std::optional<Image> readPicture(const std::string& file);

/// A picture on its way from the disk, and who waits for it.
struct PictureRequest {
    struct Waiting {
        bool hasOwner;
        Weak<Object> owner;
        std::function<void(Texture*)> done;
    };
    std::string file;
    std::vector<Waiting> waiting;  // belongs to the main thread
};

/// Reads pictures on a thread of its own, one after the other, and hands their pixels over to the main thread.
class PictureLoader {
public:
    using Done = std::function<void(PictureRequest&, const std::optional<Image>&)>;

    explicit PictureLoader(Done done);
    ~PictureLoader();
    void read(std::shared_ptr<PictureRequest> request);

private:
    void work();

    Done m_done;
    std::mutex m_mutex;  // guards the two below
    std::deque<std::shared_ptr<PictureRequest>> m_requests;
    bool m_stopping = false;
    std::condition_variable m_wake;
    std::thread m_thread;  // last: it uses all the others
};

}  // namespace engine
