/*
 * Runs web requests with curl on one worker thread. `send` keeps the callback under a number and
 * passes a `Transfer` to the worker through `m_new`. `run` carries it out and posts the answer
 * with that number to `finish`, which calls back if the owner still lives. While the worker runs,
 * the main thread touches curl's shared handle only to wake it; `close` joins the thread before it
 * frees the handle.
 */
#include "engine/io/Http.h"

#include "engine/app/App.h"
#include "engine/io/Wipe.h"

#include <algorithm>
#include <curl/curl.h>
#include <signal.h>

namespace engine {

/// One request on its way. It stays in place, because curl keeps pointers into it.
struct Http::Transfer {
    uint64_t id;
    HttpRequest request;
    HttpAnswer answer;
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl{curl_easy_init(), curl_easy_cleanup};
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, curl_slist_free_all};

    Transfer(uint64_t number, HttpRequest what) : id(number), request(std::move(what)) {
        // Without "Expect:" curl holds long bodies back until the server has asked for them.
        for (const auto& header : request.headers) addHeader(header);
        addHeader("Expect:");

        // curl reads each value as the type its option expects, hence the casts at the calls. The
        // header list must be complete by now, as curl gets its first element.
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
        set(CURLOPT_URL, request.address.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_HTTPHEADER, headers.get());
        set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(request.connectTime.count()));
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.wholeTime.count()));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // the program's end does not wait for a name look-up
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, receive);
        // curl then expects no body in the answer. A body in the request is not sent.
        if (request.method == "HEAD") {
            set(CURLOPT_NOBODY, 1L);
            return;
        }
        // Post fields alone would make any request a POST; the method set at the end puts the real
        // name in, such as PUT. The explicit size lets a body hold zero bytes.
        if (request.method != "GET" || !request.body.empty()) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.c_str());
        }
        set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
    }

    ~Transfer() { wipe(request.body); }  // it may hold a password

    void addHeader(const std::string& header) {
        // On failure curl returns null and the old list stays. Otherwise the result includes the
        // old list, so the pointer must let go of it before the reset, which would free it.
        if (auto* longer = curl_slist_append(headers.get(), header.c_str())) {
            headers.release();
            headers.reset(longer);
        }
    }

    static size_t receive(const char* data, size_t, size_t count, Transfer* self) {
        auto& body = self->answer.body;
        // With a limit of 1000 and 900 bytes there, 101 more are refused. The body never exceeds
        // the limit, so the subtraction cannot wrap around.
        if (count > self->request.longestAnswer - body.size()) return 0;  // ends the transfer
        body.append(data, count);
        return count;
    }

    // A status such as 404 still counts as complete. A transfer that broke off may keep its
    // status, but loses its partial body.
    void end(CURLcode result) {
        long status = 0;
        curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        answer.status = static_cast<int>(status);
        answer.complete = result == CURLE_OK;
        if (!answer.complete) answer.body.clear();
    }
};

Http& http() {
    static Http instance;
    return instance;
}

Http::~Http() { close(); }

/// A line break inside would begin a header of its own, or end them all.
static bool hasLineBreak(const HttpRequest& request) {
    const auto breaks = [](const std::string& line) { return line.find_first_of("\r\n") != line.npos; };
    return breaks(request.method) || std::ranges::any_of(request.headers, breaks);
}

void Http::send(HttpRequest request, Object* owner, Done done) {
    const auto id = ++m_lastId;
    // No owner and an owner that is gone must remain distinct: the first always gets its call, the
    // second none.
    m_waiting[id] = {owner ? std::optional<Weak<Object>>(owner) : std::nullopt, std::move(done)};
    if (hasLineBreak(request)) {
        // Posted rather than called, so that the callback does not run inside `send`. The answer
        // is incomplete with status 0.
        post([this, id] { finish(id, {}); });
        return;
    }
    // Holds for the first request and for one after `close`. The handle must exist before the
    // thread that uses it.
    if (!m_thread.joinable()) {
        m_multi = curl_multi_init();
        m_thread = std::thread(&Http::run, this);
    }
    {
        std::lock_guard lock(m_mutex);
        m_new.push_back(std::make_unique<Transfer>(id, std::move(request)));
    }
    curl_multi_wakeup(m_multi);
}

void Http::finish(uint64_t id, const HttpAnswer& answer) {
    // Taken out before the call, so the callback may itself send or close without destroying what
    // is running.
    const auto waiting = m_waiting.extract(id);
    if (!waiting) return;  // closed meanwhile
    const auto& [owner, done] = waiting.mapped();
    if (!owner || *owner) done(answer);
}

void Http::close() {
    // Answers already posted then find no entry in `finish` and are dropped.
    m_waiting.clear();
    if (!m_thread.joinable()) return;
    {
        std::lock_guard lock(m_mutex);
        m_stop = true;
    }
    curl_multi_wakeup(m_multi);
    m_thread.join();
    curl_multi_cleanup(m_multi);
    m_new.clear();
    m_stop = false;
}

void Http::run() {
    sigset_t brokenPipe;  // a server that hangs up must not end the program
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);

    std::map<CURL*, std::unique_ptr<Transfer>> running;
    while (takeNew(running)) {
        int count = 0;
        curl_multi_perform(m_multi, &count);
        while (const CURLMsg* message = curl_multi_info_read(m_multi, &count)) {
            // Read now, because the message does not outlive the removal of its handle.
            const auto result = message->data.result;
            auto ended = running.extract(message->easy_handle);
            curl_multi_remove_handle(m_multi, ended.key());
            auto& transfer = *ended.mapped();
            transfer.end(result);
            // The transfer ends with this round, so the answer moves into the task.
            post([this, id = transfer.id, answer = std::move(transfer.answer)] { finish(id, answer); });
        }
        // Sleeps until a connection stirs, `curl_multi_wakeup` is called, or a second has passed.
        curl_multi_poll(m_multi, nullptr, 0, 1000, nullptr);
    }
    // Each handle has to leave the shared one before its `Transfer` frees it.
    for (const auto& [curl, transfer] : running) curl_multi_remove_handle(m_multi, curl);
}

/// False when the thread is to end.
bool Http::takeNew(std::map<CURL*, std::unique_ptr<Transfer>>& running) {
    std::lock_guard lock(m_mutex);
    for (auto& transfer : m_new) {
        CURL* curl = transfer->curl.get();
        curl_multi_add_handle(m_multi, curl);
        running[curl] = std::move(transfer);
    }
    m_new.clear();
    return !m_stop;
}

}  // namespace engine
