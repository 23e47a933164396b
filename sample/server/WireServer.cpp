#include "sample/server/WireServer.h"

#include "sample/server/Loopback.h"

#include <algorithm>
#include <future>
#include <poll.h>
#include <stdexcept>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

namespace practice {

struct WireServer::Port {
    uint16_t number;
    Welcome welcome;
    int listener;  ///< -1 while the port refuses
    Faults faults;
};

struct WireServer::Client {
    Client(int socket, Port& port) : connection(socket, port.faults), session(port.welcome(connection)) {}
    Connection connection;
    std::unique_ptr<Session> session;
};

WireServer::WireServer() : m_wakeEvent(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)), m_thread([this] { Run(); }) {}

WireServer::~WireServer() {
    Do([this] { m_stops = true; });
    m_thread.join();
    for (const Port& port : m_ports)
        if (port.listener != -1) close(port.listener);
    close(m_wakeEvent);
}

uint16_t WireServer::Open(Welcome welcome, uint16_t port) {
    const int listener = ListenOnLoopback(port, SOCK_NONBLOCK);
    Do([&] { m_ports.push_back({port, std::move(welcome), listener, {}}); });
    return port;
}

void WireServer::SetFaults(uint16_t port, const Faults& faults) {
    Do([&] {
        const auto found = std::ranges::find(m_ports, port, &Port::number);
        if (found == m_ports.end()) return;
        found->faults = faults;
        if (faults.refuses == (found->listener == -1)) return;
        if (faults.refuses) {
            close(found->listener);
            found->listener = -1;
        } else {
            found->listener = ListenOnLoopback(port, SOCK_NONBLOCK);
        }
    });
}

// --- Work between messages -------------------------------------------------------------------------------------------------

void WireServer::Do(const std::function<void()>& work) {
    if (std::this_thread::get_id() == m_thread.get_id()) return work();
    std::packaged_task<void()> task(work);
    After({}, [&] { task(); });
    task.get_future().get();
}

void WireServer::After(std::chrono::milliseconds delay, std::function<void()> work) {
    {
        const std::lock_guard lock(m_workLock);
        m_work.emplace(Clock::now() + delay, std::move(work));
    }
    eventfd_write(m_wakeEvent, 1);
}

// Answers when the next work is due.
WireServer::Clock::time_point WireServer::RunDueWork() {
    for (;;) {
        std::function<void()> work;
        {
            const std::lock_guard lock(m_workLock);
            if (m_work.empty()) return Clock::time_point::max();
            if (m_work.begin()->first > Clock::now()) return m_work.begin()->first;
            work = std::move(m_work.begin()->second);
            m_work.erase(m_work.begin());
        }
        work();
    }
}

// --- The thread ------------------------------------------------------------------------------------------------------------

// For poll; -1: without end.
static int MillisecondsUntil(std::chrono::steady_clock::time_point time) {
    using namespace std::chrono;
    if (time == steady_clock::time_point::max()) return -1;
    return std::max<int>(0, ceil<milliseconds>(time - steady_clock::now()).count());
}

void WireServer::Run() {
    for (auto until = RunDueWork(); !m_stops; until = RunDueWork()) Serve(until);
    m_clients.clear();
}

// Waits until there is something to do, and does it for all clients in turn. True: one of them has said something, or gone.
bool WireServer::Serve(Clock::time_point until) {
    std::vector<pollfd> waiting{{m_wakeEvent, POLLIN, 0}};
    for (const Port& port : m_ports) waiting.push_back({port.listener, POLLIN, 0});
    for (const auto& [connection, session] : m_clients) {
        const short events = connection.Events();
        waiting.push_back({connection.m_socket, events, 0});
        if (!(events & POLLOUT)) until = std::min(until, connection.Due());  // else the client decides when it goes on
    }
    poll(waiting.data(), waiting.size(), MillisecondsUntil(until));

    eventfd_t count;
    eventfd_read(m_wakeEvent, &count);
    auto socket = waiting.begin() + 1 + m_ports.size();
    bool hasRead = false;
    for (auto& [connection, session] : m_clients) {
        if ((socket++)->revents & ~POLLOUT) {
            connection.Read([&](auto message) { session->Receive(message); });
            hasRead = true;
        }
        connection.Write();
    }
    m_clients.remove_if([](const Client& client) { return client.connection.IsGone(); });

    auto listener = waiting.begin() + 1;
    for (Port& port : m_ports) {
        if (!(listener++)->revents) continue;
        const int client = accept4(port.listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (client != -1) m_clients.emplace_back(client, port);
    }
    return hasRead;
}

// --- In step with clients --------------------------------------------------------------------------------------------------

void WireServer::ServeUntil(const std::function<bool()>& isDone) {
    using namespace std::chrono_literals;
    for (const auto end = Clock::now() + 30s; !isDone(); Serve(Clock::now() + 1ms))
        if (Clock::now() > end) throw std::runtime_error("a client does not keep step");
}

void WireServer::ReadAll(std::span<const Traffic> clients) {
    const auto isAhead = [&](const Traffic& theirs) {
        return std::ranges::any_of(m_clients, [&](const Client& client) {
            const Traffic ours = client.connection.GetTraffic();
            return ours.ports == theirs.ports && ours.received < theirs.sent;
        });
    };
    ServeUntil([&] { return std::ranges::none_of(clients, isAhead); });
    while (Serve(Clock::now())) {  // those that have closed are not among them
    }
}

std::vector<Traffic> WireServer::WriteAll() {
    for (Client& client : m_clients) client.connection.Write();
    ServeUntil([&] {
        return std::ranges::all_of(m_clients, [](const Client& client) {
            return client.connection.Floods() || client.connection.Due() > Clock::now();
        });
    });
    std::vector<Traffic> traffic;
    for (const auto& [connection, session] : m_clients)
        if (!connection.Floods()) traffic.push_back(connection.GetTraffic());
    return traffic;
}

}  // namespace practice
