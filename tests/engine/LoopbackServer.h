/*
 * Takes connections on a loopback port that the system picks, so tests need no fixed one. A
 * connection carries one request: serve reads until isWhole is content, calls the answer function,
 * sends the result and closes. These calls can overlap on several threads, so the function must
 * guard the data it shares.
 */
#pragma once

#include <arpa/inet.h>
#include <atomic>
#include <functional>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

/// A web server on this machine: it hands each request to a function and sends back the bytes it returns. Every
/// connection has its own thread.
class LoopbackServer {
public:
    using Answer = std::function<std::string(const std::string& request)>;

    explicit LoopbackServer(Answer answer) : m_answer(std::move(answer)) {
        // The port is left at zero, which lets bind pick a free one; getsockname then reads it
        // back for address().
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(m_socket, reinterpret_cast<sockaddr*>(&address), size);
        listen(m_socket, 16);
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
        m_port = ntohs(address.sin_port);
        m_thread = std::thread([this] { accept(); });
    }

    ~LoopbackServer() {
        // Shutting down the listening socket makes the waiting accept fail and so ends m_thread.
        // Only after that join does nobody append to m_connections any more, so the loop can walk
        // it.
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        for (auto& connection : m_connections) connection.join();
        close(m_socket);
    }

    std::string address(const std::string& path = "/") const {
        return "http://127.0.0.1:" + std::to_string(m_port) + path;
    }

private:
    void accept() {
        for (int client; (client = ::accept(m_socket, nullptr, nullptr)) >= 0;)
            m_connections.emplace_back([this, client] { serve(client); });
    }

    void serve(int client) const {
        std::string request;
        char piece[4096];
        while (!isWhole(request)) {
            const auto count = recv(client, piece, sizeof piece, 0);
            if (count <= 0) break;
            request.append(piece, static_cast<size_t>(count));
        }
        const auto answer = m_answer(request);
        // send may take fewer bytes than offered. MSG_NOSIGNAL turns a client that has gone into
        // an error here, not a signal that ends the process.
        for (size_t sent = 0; sent < answer.size();) {
            const auto count = send(client, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
            if (count <= 0) break;
            sent += static_cast<size_t>(count);
        }
        close(client);
    }

    static bool isWhole(const std::string& request) {
        const auto head = request.find("\r\n\r\n");
        if (head == request.npos) return false;
        const auto length = request.find("Content-Length: ");
        // Without the header, length is npos and so greater than head: the head alone is enough.
        // With head at 60 and a length of 10, the request is whole from 74 bytes on.
        return length > head || request.size() >= head + 4 + std::stoul(request.substr(length + 16));
    }

    Answer m_answer;
    int m_socket = socket(AF_INET, SOCK_STREAM, 0);
    int m_port = 0;
    std::thread m_thread;
    std::vector<std::thread> m_connections;
};
