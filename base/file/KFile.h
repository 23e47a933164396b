#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>
#include <string_view>

/// A loose file on the disk, named by a game path or by a full one. Letter case does not count: an existing file or folder is
/// found however its name is written, for reading and for writing. Game data is read through KPakFile.
class KFile {
public:
    bool Open(std::string_view name);    ///< for reading
    bool Create(std::string_view name);  ///< empties an existing file; the folder must exist
    bool Append(std::string_view name);
    void Close() { *this = KFile(); }

    size_t Read(void* out, size_t count);  ///< the number of bytes read
    size_t Write(const void* data, size_t count);
    int64_t Seek(int64_t offset, int origin);  ///< origin as in fseek; the new position, -1 when closed
    int64_t Tell() const;                      ///< -1 when closed
    int64_t Size() const;                      ///< 0 when closed

    enum class Readers { Anyone, Owner };

    /// The one way to store a whole file. It is replaced at once: whoever reads it, now or after the program was killed, finds
    /// the old bytes or the new ones. False: it is as it was.
    static bool Save(std::string_view name, std::string_view bytes, Readers = Readers::Anyone);

private:
    struct Closer {
        void operator()(std::FILE* stream) const { std::fclose(stream); }
    };
    bool OpenStream(const std::string& path, const char* mode);

    std::unique_ptr<std::FILE, Closer> m_stream;
};
