#pragma once

#include "base/file/KFile.h"
#include "base/file/KPakList.h"
#include "engine/io/Files.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

/// The one way to open a game data file for reading, wherever it lies: loose below the root folder, packaged with the program
/// (settings and a few interface files), or in a pack, in this order. An object belongs to one thread at a time.
class KPakFile {
public:
    // The whole file in one call, as text or as bytes; nothing when it is missing or cannot be read to its end. A game server
    // may once have written a loose text: one that is too long for its readers' memory, or no good, hides nothing.
    static constexpr int64_t kLongestLoose = 4 << 20;
    static std::optional<std::string> ReadText(std::string_view name, PackName form = PackName::Any);
    static std::optional<engine::Bytes> ReadBytes(std::string_view name, PackName form = PackName::Any);

    /// ReadText for a reader that can tell whether the text is any good. False: there is no good one.
    static bool TakeText(std::string_view name, PackName form, const std::function<bool(std::string)>& take,
                         int64_t longestLoose = kLongestLoose);

    /// Past loose files: what came with the program or lies in a pack.
    static std::optional<std::string> ReadShippedText(std::string_view name, PackName form = PackName::Any);

    bool Open(std::string_view name, PackName form = PackName::Any);
    void Close() { *this = KPakFile(); }

    size_t Read(void* out, size_t count);      ///< the number of bytes read
    int64_t Seek(int64_t offset, int origin);  ///< origin as in fseek; the new position
    int64_t Tell() const;
    int64_t Size() const;
    bool IsFileInPak() const { return m_element.archive != nullptr; }

private:
    bool OpenShipped(std::string_view name, PackName form);  ///< packaged or in a pack
    bool OpenPackaged(std::string_view name);

    KFile m_loose;
    XPackElemFileRef m_element;
    engine::Bytes m_packaged;  ///< a packaged file is held whole; empty when the file lies elsewhere
    size_t m_position = 0;     ///< in m_packaged
};
