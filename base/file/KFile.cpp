#include "base/file/KFile.h"

#include "base/file/Path.h"
#include "engine/io/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

static bool IsFile(const std::string& path) { return engine::fileSize(path) >= 0; }

bool KFile::Open(std::string_view name) {
    Close();
    std::string path(name);
    if (!name.starts_with('/') || !IsFile(path)) path = g_GetDiskPath(name);
    return IsFile(path) && OpenStream(path, "rbe");
}

bool KFile::Create(std::string_view name) {
    Close();
    return OpenStream(g_GetDiskPath(name), "wb+e");
}

bool KFile::Append(std::string_view name) {
    Close();
    return OpenStream(g_GetDiskPath(name), "abe") && Seek(0, SEEK_END) >= 0;
}

bool KFile::OpenStream(const std::string& path, const char* mode) {
    m_stream.reset(std::fopen(path.c_str(), mode));
    return m_stream != nullptr;
}

size_t KFile::Read(void* out, size_t count) { return m_stream ? std::fread(out, 1, count, m_stream.get()) : 0; }

size_t KFile::Write(const void* data, size_t count) {
    return m_stream && count ? std::fwrite(data, 1, count, m_stream.get()) : 0;
}

int64_t KFile::Seek(int64_t offset, int origin) {
    if (m_stream) fseeko(m_stream.get(), offset, origin);
    return Tell();
}

int64_t KFile::Tell() const { return m_stream ? ftello(m_stream.get()) : -1; }

int64_t KFile::Size() const {
    struct stat info;
    if (!m_stream || std::fflush(m_stream.get()) != 0 || fstat(fileno(m_stream.get()), &info) != 0) return 0;
    return info.st_size;
}

/// A disk that fills up takes a part; only the next call says why it takes no more.
static bool WriteAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        if (count < 0) return false;
        bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

bool KFile::Save(std::string_view name, std::string_view bytes, Readers readers) {
    const auto path = g_GetDiskPath(name), beside = path + ".new";
    unlink(beside.c_str());  // what a killed program has left there may be open to other readers
    const int file =
        open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, readers == Readers::Owner ? 0600 : 0666);
    const bool written = file >= 0 && WriteAll(file, bytes);
    if (file >= 0 && close(file) == 0 && written && std::rename(beside.c_str(), path.c_str()) == 0) return true;
    engine::tellUnwritten(path);
    unlink(beside.c_str());
    return false;
}
