/*
 * Resolves a host name on a detached thread and signals the result through an eventfd. Object and
 * thread share ownership of the answer, so either may end first. The mutex guards the address
 * list; the event tells the owner when to fetch it with Answered.
 */
#include "net/NameLookup.h"

#include <mutex>
#include <netdb.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <system_error>
#include <thread>
#include <unistd.h>

struct NameLookup::Answer {
    // Runs when the last owner lets go, so the descriptor stays open for a thread that has yet to
    // write to it.
    ~Answer() { close(event); }

    const int event = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
    std::mutex mutex;
    Addresses addresses;
};

static NameLookup::Addresses AskSystem(const std::string& host) {
    const addrinfo wanted{.ai_family = AF_INET, .ai_socktype = SOCK_STREAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &wanted, &found) != 0) return {};
    NameLookup::Addresses addresses;
    for (const addrinfo* each = found; each; each = each->ai_next)
        addresses.push_back(reinterpret_cast<const sockaddr_in*>(each->ai_addr)->sin_addr);
    freeaddrinfo(found);
    return addresses;
}

NameLookup::NameLookup(std::string host) : m_answer(std::make_shared<Answer>()) {
    const auto ask = [answer = m_answer, host = std::move(host), service = s_service ? s_service : AskSystem] {
        Addresses addresses = service(host);
        const std::lock_guard lock(answer->mutex);
        answer->addresses = std::move(addresses);
        // Raised after the list is stored, so whoever wakes on it finds the result; a failed
        // lookup raises it too, with an empty list.
        eventfd_write(answer->event, 1);
    };
    try {
        std::thread(ask).detach();
    } catch (const std::system_error&) {
        eventfd_write(m_answer->event, 1);  // as for a host that nobody knows
    }
}

int NameLookup::Event() const { return m_answer->event; }

NameLookup::Addresses NameLookup::Answered() const {
    const std::lock_guard lock(m_answer->mutex);
    return m_answer->addresses;
}
