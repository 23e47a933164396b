/*
 * Opens a listening TCP socket on the loopback address, reports the port it really got through the
 * reference, and throws when binding or listening fails.
 */
#include "sample/server/Loopback.h"

#include <cerrno>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <string>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

int ListenOnLoopback(uint16_t& port, int flags) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* const plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof(address);
    const int yes = 1, listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | flags, 0);
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes));
    setsockopt(listener, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof(yes));  // its connections inherit it: answers are small
    if (bind(listener, plain, size) != 0 || listen(listener, SOMAXCONN) != 0) {
        // Saved first, since close() may change errno.
        const int error = errno;
        close(listener);
        throw std::system_error(error, std::generic_category(), "cannot serve on port " + std::to_string(port));
    }
    // Overwrites the address with what was really bound; only now does a port 0 turn into a
    // number.
    getsockname(listener, plain, &size);
    port = ntohs(address.sin_port);
    return listener;
}
