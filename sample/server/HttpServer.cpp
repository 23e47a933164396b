/*
 * Serves each connection on a thread of its own: Accept() starts it, and Converse() reads one
 * request after another until something ends the talk. Reply() logs the request, takes the fault
 * due for its path, gets an answer from a handler or the folder, cuts it to the range asked for
 * and sends it. What is served, the faults and the log are shared by these threads under m_lock,
 * which is held just long enough to copy or change them. The list of connections has no lock, as
 * the accepting thread alone adds and removes until the destructor has joined it.
 */
#include "sample/server/HttpServer.h"

#include "base/common/KStrBase.h"
#include "engine/io/Files.h"
#include "sample/server/Loopback.h"

#include <algorithm>
#include <charconv>
#include <poll.h>
#include <sstream>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

static constexpr size_t kLongestHead = 16 * 1024, kLongestBody = 1024 * 1024;  // bytes
static constexpr size_t kLongestLog = 1000;                                    // requests

// --- Connections ----------------------------------------------------------------------------------------------------------

HttpServer::HttpServer(uint16_t port)
    : m_port(port), m_socket(ListenOnLoopback(m_port)), m_acceptor([this] { Accept(); }) {}

// Shutting a socket down wakes the thread that is blocked on it, so the join can end. Each socket
// is closed only after its thread is gone; closed sooner, its number could pass to another file
// while still in use.
HttpServer::~HttpServer() {
    shutdown(m_socket, SHUT_RDWR);
    m_acceptor.join();
    close(m_socket);
    for (auto& connection : m_connections) {
        shutdown(connection.socket, SHUT_RDWR);
        connection.thread.join();
        close(connection.socket);
    }
}

void HttpServer::Accept() {
    for (int client; (client = accept4(m_socket, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        DropEnded();
        // A list keeps its elements in place, so the thread's reference stays good while others
        // come and go.
        auto& connection = m_connections.emplace_back(client);
        connection.thread = std::thread([this, &connection] {
            Converse(connection.socket);
            shutdown(connection.socket, SHUT_RDWR);
            connection.ended = true;
        });
    }
}

void HttpServer::DropEnded() {
    std::erase_if(m_connections, [](Connection& connection) {
        if (!connection.ended) return false;
        connection.thread.join();
        close(connection.socket);
        return true;
    });
}

// --- Requests -------------------------------------------------------------------------------------------------------------

static std::string Decoded(std::string_view path) {
    std::string decoded;
    for (size_t i = 0; i < path.size(); i++) {
        unsigned byte = 0;
        const auto* digits = path.data() + i + 1;
        // "/a%20b" becomes "/a b". A "%" without two hex digits behind it, as in "%4x" or at the
        // end, stays as it is.
        const bool isCode =
            path[i] == '%' && i + 2 < path.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
        decoded += isCode ? static_cast<char>(byte) : path[i];
        if (isCode) i += 2;
    }
    return decoded;
}

static HttpServer::Request ParseHead(const std::string& head) {
    HttpServer::Request request;
    std::istringstream lines(head);
    std::string target, line;
    lines >> request.method >> target;
    request.path = Decoded(target.substr(0, target.find('?')));
    std::getline(lines, line);
    while (std::getline(lines, line)) {
        const auto colon = line.find(':');
        if (colon == line.npos) continue;
        request.headers[g_StrLower(line.substr(0, colon))] = TrimCopy(std::string_view(line).substr(colon + 1));
    }
    return request;
}

/// Appends what has come; false when the other side has hung up.
static bool ReceiveMore(int socket, std::string& bytes) {
    char piece[16 * 1024];
    const auto count = recv(socket, piece, sizeof piece, 0);
    if (count <= 0) return false;
    bytes.append(piece, static_cast<size_t>(count));
    return true;
}

// Bytes beyond the current request stay in the buffer for the next round, so a client may send
// several requests at once. A body over its limit, or a head still unfinished beyond its own, ends
// the connection without an answer.
void HttpServer::Converse(int socket) {
    for (std::string bytes;;) {
        size_t head;
        while ((head = bytes.find("\r\n\r\n")) == bytes.npos)
            if (bytes.size() > kLongestHead || !ReceiveMore(socket, bytes)) return;
        Request request = ParseHead(bytes.substr(0, head));
        bytes.erase(0, head + 4);

        const size_t length = g_Atoui(request.headers["content-length"]);
        if (length > kLongestBody) return;
        while (bytes.size() < length)
            if (!ReceiveMore(socket, bytes)) return;
        request.body = bytes.substr(0, length);
        bytes.erase(0, length);
        if (!Reply(socket, request)) return;
    }
}

// --- Answers --------------------------------------------------------------------------------------------------------------

void HttpServer::ServeFolder(const std::string& folder) {
    std::lock_guard lock(m_lock);
    m_folder = folder;
}

void HttpServer::Handle(const std::string& path, Handler handler) {
    std::lock_guard lock(m_lock);
    m_handlers[path] = std::move(handler);
}

void HttpServer::Misbehave(const std::string& path, Fault fault, int times) {
    std::lock_guard lock(m_lock);
    m_faults[path] = {fault, times};
}

void HttpServer::Behave() {
    std::lock_guard lock(m_lock);
    m_faults.clear();
}

std::vector<std::string> HttpServer::TakeLog() {
    std::lock_guard lock(m_lock);
    return std::exchange(m_log, {});
}

// With times at 2 the fault strikes twice and then rests at 0; a negative number is not counted
// down and lasts until Behave() or a new order for the path.
HttpServer::Fault HttpServer::TakeFault(const std::string& path) {
    std::lock_guard lock(m_lock);
    const auto found = m_faults.find(path);
    if (found == m_faults.end() || found->second.times == 0) return Fault::None;
    if (found->second.times > 0) found->second.times--;
    return found->second.fault;
}

HttpServer::Answer HttpServer::AnswerTo(const Request& request) {
    // Copied under the lock and used outside it, so a slow handler does not keep the lock from
    // others, and a handler may itself call Handle() without a deadlock.
    Handler handler;
    std::string folder;
    {
        std::lock_guard lock(m_lock);
        if (const auto found = m_handlers.find(request.path); found != m_handlers.end()) handler = found->second;
        folder = m_folder;
    }
    if (handler) return handler(request);
    // Looks at the decoded path. The added slash lets "/a/.." be caught like "/a/../b", while
    // "/a..b" passes.
    const bool isInside = request.path.starts_with('/') && (request.path + "/").find("/../") == std::string::npos;
    if (folder.empty() || !isInside || engine::fileSize(folder + request.path) < 0) return {404, "no such file\n"};
    const auto bytes = engine::readFile(folder + request.path);
    return {200, {reinterpret_cast<const char*>(bytes.data()), bytes.size()}, "application/octet-stream"};
}

/// Cuts a whole answer down to the part that was asked for, and returns the header that says which it is.
static std::string TakeRange(const HttpServer::Request& request, HttpServer::Answer& answer) {
    constexpr std::string_view kUnit = "bytes=";
    const auto header = request.headers.find("range");
    if (answer.status != 200 || header == request.headers.end() || !header->second.starts_with(kUnit)) return {};
    const auto* text = header->second.c_str() + kUnit.size();
    const auto* textEnd = header->second.c_str() + header->second.size();
    // For a body of 150 bytes "bytes=100-199" gives the 50 bytes from 100 to 149. In "bytes=100-"
    // no digits follow the dash, so last keeps its huge start value and is cut to 149 as well.
    size_t first = 0, last = std::string::npos;
    const auto dash = std::from_chars(text, textEnd, first).ptr;
    if (dash == text || dash == textEnd || *dash != '-') return {};  // another form: the whole will do
    std::from_chars(dash + 1, textEnd, last);

    const auto whole = "/" + std::to_string(answer.body.size()) + "\r\n";
    if (first >= answer.body.size() || last < first) {
        answer = {416, "no such part\n"};
        return "Content-Range: bytes *" + whole;
    }
    last = std::min(last, answer.body.size() - 1);
    answer.status = 206;
    answer.body = answer.body.substr(first, last + 1 - first);
    return "Content-Range: bytes " + std::to_string(first) + "-" + std::to_string(last) + whole;
}

// The range is empty or a whole line with its end. The length is that of the full answer even when
// less is sent: HEAD needs it so, and with Cut and Stall it lets the client see that bytes are
// lacking.
static std::string HeadOf(const HttpServer::Answer& answer, const std::string& range) {
    return "HTTP/1.1 " + std::to_string(answer.status) + (answer.status < 400 ? " OK" : " Refused") +
           "\r\nAccept-Ranges: bytes\r\nContent-Type: " + answer.type +
           "\r\nContent-Length: " + std::to_string(answer.body.size()) + "\r\n" + range + "\r\n";
}

static bool Send(int socket, std::string_view bytes) {
    while (!bytes.empty()) {
        // send() may take just a part. With MSG_NOSIGNAL a client that is gone makes an error here
        // and not a SIGPIPE, which by default would end the process.
        const auto count = send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (count <= 0) return false;
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

/// Ends early when the other side hangs up or this server goes.
static void WaitOrHangUp(int socket) {
    constexpr int kMilliseconds = 2000;
    pollfd end{socket, POLLRDHUP, 0};
    poll(&end, 1, kMilliseconds);
}

bool HttpServer::Reply(int socket, const Request& request) {
    {
        // The block frees the lock before TakeFault() and AnswerTo() take it again; the mutex is
        // not recursive.
        std::lock_guard lock(m_lock);
        if (m_log.size() == kLongestLog) m_log.erase(m_log.begin());
        m_log.push_back(request.method + " " + request.path);
    }
    const bool isHead = request.method == "HEAD";
    // HEAD has no body to spoil, so it uses up none of the counted faults.
    const auto fault = isHead ? Fault::None : TakeFault(request.path);
    if (fault == Fault::Delay) WaitOrHangUp(socket);
    Answer answer = AnswerTo(request);
    if (fault == Fault::Refuse) answer = {503, "not now\n"};
    if (fault == Fault::ErrorPage) answer = {200, "<html>update file not found</html>\n", "text/html"};

    const auto range = fault == Fault::IgnoreRange ? std::string() : TakeRange(request, answer);
    std::string_view body = isHead ? std::string_view() : answer.body;
    if (fault == Fault::Cut || fault == Fault::Stall) body = body.substr(0, body.size() / 2);
    if (!Send(socket, HeadOf(answer, range)) || !Send(socket, body)) return false;
    // Keeps the connection open and throws away what comes until the client hangs up or the
    // destructor shuts the socket down.
    if (fault == Fault::Stall)
        for (std::string ignored; ReceiveMore(socket, ignored);) ignored.clear();
    return fault != Fault::Cut;
}
