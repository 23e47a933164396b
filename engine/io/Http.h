#pragma once

#include "engine/node/Object.h"

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace engine {

struct HttpRequest {
    std::string method = "GET";
    std::string address;               ///< http:// or https://
    std::vector<std::string> headers;  ///< "Name: value"
    std::string body;

    std::chrono::milliseconds connectTime = std::chrono::seconds(10);
    std::chrono::milliseconds wholeTime = std::chrono::seconds(30);
    size_t longestAnswer = 1 << 20;  ///< bytes
};

struct HttpAnswer {
    bool complete = false;  ///< the whole answer came, whatever its status
    int status = 0;
    std::string body;  ///< empty unless complete
};

/// Requests to web servers, side by side on one thread. Certificates are checked; redirections are answers like others.
class Http {
public:
    using Done = std::function<void(const HttpAnswer&)>;

    ~Http();

    /// `done` runs on the main thread in one of the next frames, but not when `owner` is gone by then. Without an owner
    /// it always runs.
    void send(HttpRequest request, Object* owner, Done done);

    /// Drops what is under way without an answer. Called at the program's end; a later request starts anew.
    void close();

private:
    struct Transfer;
    struct Waiting {
        std::optional<Weak<Object>> owner;
        Done done;
    };

    void run();
    bool takeNew(std::map<void*, std::unique_ptr<Transfer>>& running);
    void finish(uint64_t id, const HttpAnswer& answer);

    // Owners and callbacks never leave the main thread; the other one knows only the number.
    std::map<uint64_t, Waiting> m_waiting;
    uint64_t m_lastId = 0;

    std::thread m_thread;
    void* m_multi = nullptr;  // curl's handle for all transfers; the main thread only wakes it
    std::mutex m_mutex;       // guards the two below
    std::vector<std::unique_ptr<Transfer>> m_new;
    bool m_stop = false;
};
Http& http();

}  // namespace engine
