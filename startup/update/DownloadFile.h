#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <cstdio>
#include <mutex>
#include <optional>
#include <set>
#include <stop_token>
#include <string>

enum class DownloadStatus {
    InProgress,
    TransferFailed,  ///< no whole answer
    LocalFileError,  ///< a bad name or revision, or the disk refuses
    ServerRefused,   ///< HTTP status 400 or more
    Downloaded,
    UpToDate,  ///< nothing had to be fetched
};

/// Decides how large a file may become, whatever the server says of it, and how long it may stand still.
enum class DownloadKind {
    Package,  ///< game data, or the program itself
    Music,
    List,  ///< a manifest too: small, and the player waits for it
};

struct DownloadRequest {
    std::string remoteName;  ///< below the base address
    std::string localName;   ///< below the root folder
    DownloadKind kind = DownloadKind::Package;
    bool resume = false;        ///< goes on with what an earlier call left
    bool force = false;         ///< also when the file seems current
    bool keepExisting = false;  ///< any file that is there will do
    std::string revision;       ///< the SHA-256 it must have; "": any
    uint64_t size = 0;          ///< in bytes, 0: unknown; counts only with a revision, else it may be out of date
    int64_t room = INT64_MAX;   ///< in bytes: larger music is not fetched
};

/// How long a server may say nothing.
struct DownloadPatience {
    std::chrono::milliseconds size = std::chrono::seconds(5);    ///< until it has told how large a file is
    std::chrono::milliseconds list = std::chrono::seconds(10);   ///< between bytes of lists and music
    std::chrono::milliseconds quiet = std::chrono::seconds(1);   ///< before the player reads what is waited for
    std::chrono::milliseconds music = std::chrono::minutes(10);  ///< for all music of one start
};

/// Fetches one file at a time over HTTP. It arrives under another name, is checked, and only then replaces the file in use; what
/// an interruption leaves is resumed by the next call. One thread downloads; the figures may be read by any.
class downloadFile {
public:
    downloadFile(std::string baseAddress, std::string rootPath, DownloadPatience = {});  ///< the folder ends with "/"
    ~downloadFile();
    downloadFile(const downloadFile&) = delete;

    const std::string& BaseAddress() const { return m_base; }
    void SetBaseAddress(std::string address) { m_base = std::move(address); }

    /// Blocks until the file is there (true) or cannot be had. Ends at once, as TransferFailed, when `stop` asks for it.
    bool DownLoadFileAtomic(const DownloadRequest& request, std::stop_token stop = {});
    DownloadStatus Status() const { return m_status; }

    /// Music is fetched last. From now on, all transfers together have as long as a start waits for it, and the
    /// first that falls silent or cannot reach its machine is the last.
    void BeginMusic() { m_musicEnd = std::chrono::steady_clock::now() + m_patience.music; }

    /// Whether the machine of the base address could not be reached, or took too long, when it was last asked. It is then not
    /// asked whether a file that is there is out of date.
    bool IsMachineSilent() const;

    float Percent() const { return m_percent; }  ///< of the running transfer, 0 while its size is unknown
    void SetPercent(float percent) { m_percent = percent; }
    std::string getCurFileSizeInfo() const;  ///< "2 KB / 3 MB  ": what was there before, and the whole
    std::string WaitsFor() const;            ///< the address of a file of which nothing comes, else ""

private:
    struct Job;
    struct Reply {
        int code;                 ///< curl's
        long status = 0;          ///< HTTP's
        bool isTooLarge = false;  ///< and therefore not taken to its end
    };
    DownloadStatus Fetch(const DownloadRequest& request, const std::stop_token& stop);
    DownloadStatus Transfer(const Job& job, bool resume, const std::stop_token& stop);
    Reply Receive(const Job& job, int64_t arrived, std::FILE* file, const std::stop_token& stop);
    int64_t getDownloadFileLenth(const std::string& url, const std::stop_token& stop);
    bool IsOver() const { return m_musicEnd && std::chrono::steady_clock::now() >= *m_musicEnd; }
    int Perform(void* curl, const std::stop_token& stop,
                std::chrono::milliseconds longestSilence = std::chrono::milliseconds::max());
    void SetWaitsFor(std::string address);

    std::string m_base, m_root;
    const DownloadPatience m_patience;
    std::optional<std::chrono::steady_clock::time_point> m_musicEnd;  ///< once music has begun: of all transfers
    std::set<std::string> m_silentMachines;
    std::atomic<DownloadStatus> m_status = DownloadStatus::InProgress;
    std::atomic<float> m_percent = 0;
    std::atomic<int64_t> m_bytesBefore = 0;
    std::atomic<int64_t> m_remoteSize = 0;  ///< -1: the server did not tell
    void* const m_connections;              ///< curl's handle for all transfers: connections stay open between files
    mutable std::mutex m_lock;              ///< guards the next
    std::string m_waitsFor;
};
