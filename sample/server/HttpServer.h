#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

/// A small web server on this machine: the files of a folder, whole or in part, and functions that answer for single paths.
/// Each connection has a thread of its own. It can be told to misbehave, as servers and networks do.
class HttpServer {
public:
    struct Request {
        std::string method, path;                    ///< decoded, without what follows "?"
        std::map<std::string, std::string> headers;  ///< names in lower case
        std::string body;
    };
    struct Answer {
        int status = 200;
        std::string body;
        std::string type = "text/plain";
    };
    using Handler = std::function<Answer(const Request&)>;

    explicit HttpServer(uint16_t port = 0);  ///< on the loopback address; 0 takes a free port. Throws when it cannot
    ~HttpServer();
    HttpServer(const HttpServer&) = delete;

    uint16_t Port() const { return m_port; }
    std::string Address() const { return "127.0.0.1:" + std::to_string(m_port); }

    // What is served may change at any time, from any thread.
    void ServeFolder(const std::string& folder);
    void Handle(const std::string& path, Handler handler);  ///< goes before a file; runs on the connections' threads

    enum class Fault {
        None,
        Refuse,       ///< status 503
        ErrorPage,    ///< status 200, and a page that says there is no such file
        Cut,          ///< hangs up after half of what it shall send
        Stall,        ///< sends half and then nothing more
        Delay,        ///< answers two seconds late
        IgnoreRange,  ///< sends the whole file where a part was asked for
    };
    /// For the next so many answers with a body, -1: for good.
    void Misbehave(const std::string& path, Fault fault, int times = -1);

    // For tests.
    void Behave();
    std::vector<std::string> TakeLog();  ///< the latest requests since the last call, such as "GET /data/ui.pak"

private:
    struct Connection {
        int socket;
        std::atomic<bool> ended = false;
        std::thread thread;
    };
    struct Misbehaviour {
        Fault fault;
        int times;
    };
    void Accept();
    void DropEnded();
    void Converse(int socket);
    bool Reply(int socket, const Request& request);  ///< false: hang up
    Answer AnswerTo(const Request& request);
    Fault TakeFault(const std::string& path);

    uint16_t m_port;
    const int m_socket;

    std::mutex m_lock;  ///< guards the next four
    std::string m_folder;
    std::map<std::string, Handler> m_handlers;
    std::map<std::string, Misbehaviour> m_faults;
    std::vector<std::string> m_log;

    std::list<Connection> m_connections;  ///< of the accepting thread
    std::thread m_acceptor;
};
