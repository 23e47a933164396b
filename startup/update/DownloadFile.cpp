#include "startup/update/DownloadFile.h"

#include "base/common/Formatter.h"
#include "base/common/KStrBase.h"
#include "base/file/KFile.h"
#include "base/file/Path.h"
#include "engine/io/Files.h"
#include "startup/update/PakHashCache.h"
#include "startup/update/PakUpdate.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstdio>
#include <curl/curl.h>
#include <memory>
#include <sys/stat.h>
#include <utility>

// --- Names ----------------------------------------------------------------------------------------------------------------

static std::string PercentEncoded(std::string_view name) {
    std::string encoded;
    for (const char c : name) {
        const bool plain =
            std::isalnum(static_cast<uint8_t>(c)) || std::string_view("-./_~").find(c) != std::string_view::npos;
        encoded += plain ? std::string(1, c) : t_sprintf("%%%02X", static_cast<uint8_t>(c));
    }
    return encoded;
}

/// The names of most update files begin with "data/", and so may end the address: it is wanted once.
static std::string BuildDownloadUrl(std::string_view base, std::string_view name) {
    while (base.ends_with('/')) base.remove_suffix(1);
    while (name.starts_with('/')) name.remove_prefix(1);
    if (g_StrLower(g_SlashPath(base)).ends_with("/data") && name.size() > 5 &&
        g_StrLower(std::string(name)).starts_with("data/"))
        name.remove_prefix(5);
    return std::string(base) + (base.empty() ? "" : "/") + std::string(name);
}

/// "host:port" of an address.
static std::string MachineOf(std::string_view address) {
    if (const auto scheme = address.find("://"); scheme != address.npos) address.remove_prefix(scheme + 3);
    return std::string(address.substr(0, address.find('/')));
}

// --- Files ----------------------------------------------------------------------------------------------------------------

static void Remove(const std::string& path) { std::remove(path.c_str()); }

/// Some servers send a page where they should refuse.
static bool LooksLikeErrorPage(const std::string& path) {
    std::array<char, 127> head;
    KFile file;
    if (!file.Open(path)) return false;
    const std::string_view text(head.data(), file.Read(head.data(), head.size()));
    return std::ranges::any_of(std::array<std::string_view, 3>{"update file not found", "<html", "<!DOCTYPE"},
                               [&](std::string_view sign) { return text.find(sign) != text.npos; });
}

/// In bytes. Whatever would grow past it is given up, so that no server can fill the disk.
static int64_t LargestSize(const DownloadRequest& request) {
    constexpr int64_t kKilo = 1024, kMega = 1024 * kKilo;
    switch (request.kind) {
        case DownloadKind::List: return 256 * kKilo;
        case DownloadKind::Music: return std::clamp<int64_t>(request.room, 0, 256 * kMega);
        case DownloadKind::Package: break;
    }
    return request.size && !request.revision.empty() ? static_cast<int64_t>(request.size) : 2048 * kMega;
}

/// One file on its way. It arrives in "TARGET.part"; "TARGET.part.sha256" notes the revision to which that belongs.
struct downloadFile::Job {
    std::string url, target;
    std::string sha256;  ///< "": any
    int64_t largest;     ///< in bytes
    DownloadKind kind;
    int64_t size = 0;     ///< in bytes, 0 or less: unknown
    bool isPack = false;  ///< large and of known size: it may take any time, but must not stand still
    std::string part = target + ".part";
    std::string revisionFile = part + ".sha256";

    int64_t Arrived() const { return std::max<int64_t>(engine::fileSize(part), 0); }
    bool IsWhole() const { return size > 0 ? Arrived() == size : Arrived() > 0; }

    /// Drops what arrived of another revision, and notes this one.
    bool Prepare() const {
        const auto noted = TrimUpdateValue(engine::asText(engine::readFile(revisionFile)));
        if (noted != sha256) Remove(part);
        if (!sha256.empty()) return noted == sha256 || KFile::Save(revisionFile, sha256);
        Remove(revisionFile);
        return true;
    }

    /// Puts what arrived in the place of the file in use, if it is what was wanted.
    bool Commit(const std::stop_token& stop) const {
        if (!sha256.empty() && !ZqPakUpdate::Verify(part, sha256, std::max<int64_t>(size, 0), stop)) {
            if (stop.stop_requested()) return false;  // not read to its end: it may still be right
            Remove(part);
            Remove(revisionFile);
            return false;
        }
        if (std::rename(part.c_str(), target.c_str()) != 0) return false;
        Remove(revisionFile);
        return true;
    }
};

// --- Transfers ------------------------------------------------------------------------------------------------------------

namespace {

using Curl = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

/// What both kinds of requests have in common.
Curl NewRequest(const std::string& url) {
    Curl curl(curl_easy_init(), curl_easy_cleanup);
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // the program's end does not wait for a name look-up
    return curl;
}

constexpr long kHasChanged = 412;  // HTTP status: the file is newer than the part that arrived of it

struct Sink {
    std::FILE* file;
    const std::string& name;
    int64_t allowed;  ///< bytes that may still come
    bool isFull = false;
};

size_t Write(const char* data, size_t, size_t count, Sink* sink) {
    sink->isFull = std::cmp_greater(count, sink->allowed);
    if (sink->isFull) return 0;  // ends the transfer
    const size_t written = std::fwrite(data, 1, count, sink->file);
    if (written < count) engine::tellUnwritten(sink->name);
    sink->allowed -= static_cast<int64_t>(written);
    return written;
}

int ShowProgress(std::atomic<float>* percent, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
    *percent = total > 0 ? static_cast<float>(now) * 100 / static_cast<float>(total) : 0;
    return 0;
}

/// How long a transfer has brought nothing.
class Silence {
public:
    std::chrono::milliseconds Measure(CURL* curl) {
        long head = 0;
        curl_off_t body = 0;
        curl_easy_getinfo(curl, CURLINFO_HEADER_SIZE, &head);
        curl_easy_getinfo(curl, CURLINFO_SIZE_DOWNLOAD_T, &body);
        if (head + body != m_bytes) m_since = Clock::now();
        m_bytes = head + body;
        return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - m_since);
    }

private:
    using Clock = std::chrono::steady_clock;
    curl_off_t m_bytes = 0;
    Clock::time_point m_since = Clock::now();
};

std::string AddressOf(CURL* curl) {
    const char* address = nullptr;
    curl_easy_getinfo(curl, CURLINFO_EFFECTIVE_URL, &address);
    return address ? address : "";
}

}  // namespace

downloadFile::downloadFile(std::string baseAddress, std::string rootPath, DownloadPatience patience)
    : m_base(std::move(baseAddress)),
      m_root(std::move(rootPath)),
      m_patience(patience),
      m_connections(curl_multi_init()) {}

downloadFile::~downloadFile() { curl_multi_cleanup(m_connections); }

/// As curl_easy_perform, but it ends at once when it is told to stop, and when nothing has come for too long.
int downloadFile::Perform(void* curl, const std::stop_token& stop, std::chrono::milliseconds longestSilence) {
    constexpr int kLook = 100;  // milliseconds
    const std::stop_callback wake(stop, [this] { curl_multi_wakeup(m_connections); });
    curl_multi_add_handle(m_connections, curl);
    Silence silence;
    std::chrono::milliseconds lasts{0};
    for (int running = 1; running && lasts < longestSilence && !stop.stop_requested() && !IsOver();) {
        curl_multi_perform(m_connections, &running);
        lasts = silence.Measure(curl);
        SetWaitsFor(lasts < m_patience.quiet ? "" : AddressOf(curl));
        if (running) curl_multi_poll(m_connections, nullptr, 0, kLook, nullptr);
    }
    int waiting = 0;
    const CURLMsg* message = curl_multi_info_read(m_connections, &waiting);
    const int result = message                 ? message->data.result
                       : stop.stop_requested() ? CURLE_ABORTED_BY_CALLBACK
                                               : CURLE_OPERATION_TIMEDOUT;
    curl_multi_remove_handle(m_connections, curl);
    SetWaitsFor("");

    const bool isOutOfReach = result == CURLE_COULDNT_RESOLVE_HOST || result == CURLE_COULDNT_CONNECT;
    if (m_musicEnd && (isOutOfReach || lasts >= longestSilence)) m_musicEnd = std::chrono::steady_clock::now();
    if (isOutOfReach || result == CURLE_OPERATION_TIMEDOUT)
        m_silentMachines.insert(MachineOf(m_base));
    else
        m_silentMachines.erase(MachineOf(m_base));
    return result;
}

bool downloadFile::IsMachineSilent() const { return m_silentMachines.contains(MachineOf(m_base)); }

/// -1 when the server does not tell.
int64_t downloadFile::getDownloadFileLenth(const std::string& url, const std::stop_token& stop) {
    const Curl curl = NewRequest(url);
    curl_easy_setopt(curl.get(), CURLOPT_NOBODY, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_TIMEOUT_MS, static_cast<long>(m_patience.size.count()));
    curl_off_t length = -1;
    if (Perform(curl.get(), stop) == CURLE_OK)
        curl_easy_getinfo(curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length;
}

bool downloadFile::DownLoadFileAtomic(const DownloadRequest& request, std::stop_token stop) {
    m_status = Fetch(request, stop);
    return m_status == DownloadStatus::Downloaded || m_status == DownloadStatus::UpToDate;
}

DownloadStatus downloadFile::Fetch(const DownloadRequest& request, const std::stop_token& stop) {
    const auto revised = ZqPakUpdate::Revision(request.revision);
    if (!revised || revised->sha256.empty() != request.revision.empty()) return DownloadStatus::LocalFileError;
    if (!IsSafeRelativePath(request.remoteName) || !IsSafeRelativePath(request.localName))
        return DownloadStatus::LocalFileError;

    const auto remoteName = g_SlashPath(request.remoteName);
    Job job{.url = BuildDownloadUrl(m_base, PercentEncoded(remoteName)),
            .target = m_root + g_SlashPath(request.localName),
            .sha256 = revised->sha256,
            .largest = LargestSize(request),
            .kind = request.kind};
    const bool anyWillDo = job.sha256.empty() && !request.force;
    if (anyWillDo && request.keepExisting && engine::fileSize(job.target) > 0) {
        m_bytesBefore = m_remoteSize = 0;
        m_percent = 100;
        return DownloadStatus::UpToDate;
    }
    if (!engine::createFolders(g_ExtractFilePath(job.target)) || !job.Prepare()) return DownloadStatus::LocalFileError;

    const int64_t there = anyWillDo ? engine::fileSize(job.target) : 0;
    const auto nobodyTells = [&] { return there > 0 && IsMachineSilent(); };  // whether the file is out of date
    if (nobodyTells()) return DownloadStatus::TransferFailed;
    job.size = job.sha256.empty() ? getDownloadFileLenth(job.url, stop) : static_cast<int64_t>(request.size);
    if (nobodyTells()) return DownloadStatus::TransferFailed;
    job.isPack = !job.sha256.empty() && job.size > 0 && ZqPakUpdate::PakPath(g_StrLower(remoteName));
    m_remoteSize = job.size;
    if (job.size > 0 && there == job.size) return DownloadStatus::UpToDate;
    if (job.size > job.largest || IsOver()) return DownloadStatus::TransferFailed;
    return Transfer(job, request.resume, stop);
}

DownloadStatus downloadFile::Transfer(const Job& job, bool resume, const std::stop_token& stop) {
    const auto startOver = [&] {
        Remove(job.part);
        return Transfer(job, false, stop);
    };
    const int64_t arrived = resume ? job.Arrived() : 0;
    if (arrived > job.largest) return startOver();
    if (job.size > 0 && arrived >= job.size) {
        if (job.IsWhole() && !LooksLikeErrorPage(job.part) && job.Commit(stop)) return DownloadStatus::UpToDate;
        return stop.stop_requested() ? DownloadStatus::TransferFailed : startOver();
    }

    std::FILE* file = std::fopen(job.part.c_str(), arrived > 0 ? "abe" : "wbe");
    if (!file) {
        engine::tellUnwritten(job.part);
        return DownloadStatus::LocalFileError;
    }
    m_bytesBefore = arrived;
    m_status = DownloadStatus::InProgress;
    const auto [code, status, isTooLarge] = Receive(job, arrived, file, stop);
    const bool isWritten = std::fclose(file) == 0;
    if (!isWritten && code == CURLE_OK) engine::tellUnwritten(job.part);

    const bool isComplete = code == CURLE_OK && isWritten && job.IsWhole();
    const bool cannotGoOn = arrived > 0 && (status == 200 || status == kHasChanged || code == CURLE_RANGE_ERROR);
    const bool isErrorPage = LooksLikeErrorPage(job.part);
    if (isComplete && status < 400 && !cannotGoOn && !isErrorPage)
        return job.Commit(stop) ? DownloadStatus::Downloaded : DownloadStatus::LocalFileError;
    if (cannotGoOn || (arrived > 0 && code == CURLE_OK && !isComplete)) return startOver();

    if (status >= 400 || isErrorPage || isTooLarge) Remove(job.part);
    return status >= 400 ? DownloadStatus::ServerRefused : DownloadStatus::TransferFailed;
}

downloadFile::Reply downloadFile::Receive(const Job& job, int64_t arrived, std::FILE* file,
                                          const std::stop_token& stop) {
    Sink sink{file, job.part, job.largest - arrived};
    const Curl curl = NewRequest(job.url);
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };
    set(CURLOPT_CONNECTTIMEOUT, 10L);
    set(CURLOPT_RESUME_FROM_LARGE, static_cast<curl_off_t>(arrived));
    if (struct stat part; arrived > 0 && job.sha256.empty() && fstat(fileno(file), &part) == 0) {
        // Nothing else would tell that the halves of two versions were joined.
        set(CURLOPT_TIMECONDITION, static_cast<long>(CURL_TIMECOND_IFUNMODSINCE));
        set(CURLOPT_TIMEVALUE_LARGE, static_cast<curl_off_t>(part.st_mtime));
    }
    set(CURLOPT_WRITEFUNCTION, Write);
    set(CURLOPT_WRITEDATA, &sink);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, ShowProgress);
    set(CURLOPT_XFERINFODATA, &m_percent);
    if (job.isPack) {
        set(CURLOPT_LOW_SPEED_LIMIT, 1024L);  // bytes a second
        set(CURLOPT_LOW_SPEED_TIME, 45L);
    } else {
        // A server that sends a list byte by byte holds the start up as a silent one does.
        const std::chrono::milliseconds whole =
            job.kind == DownloadKind::List ? 3 * m_patience.list : std::chrono::minutes(3);
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(whole.count()));
    }
    const bool isPackage = job.kind == DownloadKind::Package;
    Reply reply{.code = isPackage ? Perform(curl.get(), stop) : Perform(curl.get(), stop, m_patience.list)};
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &reply.status);
    reply.isTooLarge = sink.isFull;
    return reply;
}

// --- What the scene shows -------------------------------------------------------------------------------------------------

static std::string SizeText(int64_t bytes) {
    struct Unit {
        int64_t size;
        const char* name;
    };
    for (const auto& [size, name] : {Unit{1 << 30, "GB"}, Unit{1 << 20, "MB"}, Unit{1 << 10, "KB"}})
        if (bytes >= size) return t_sprintf("%.0f %s", static_cast<double>(bytes) / static_cast<double>(size), name);
    return std::to_string(bytes) + " b";
}

void downloadFile::SetWaitsFor(std::string address) {
    std::lock_guard lock(m_lock);
    m_waitsFor = std::move(address);
}

std::string downloadFile::WaitsFor() const {
    std::lock_guard lock(m_lock);
    return m_waitsFor;
}

std::string downloadFile::getCurFileSizeInfo() const {
    const int64_t whole = m_remoteSize;
    return whole <= 0 ? "0m/0g" : SizeText(m_bytesBefore) + " / " + SizeText(whole) + "  ";
}
