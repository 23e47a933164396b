#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <span>

/// Nothing calls this yet: the two buffers of one coding step. Coding shortens the one it writes to what it holds then.
struct TCodeInfo {
    std::span<uint8_t> data, pack;
};

/// Packs and unpacks the text of packed settings files. Both methods that these files name store it as it is.
class KCodec {
    // Nothing calls these yet.
public:
    /// Room for the packed form.
    static size_t GetPackLen(size_t dataLength) { return dataLength + dataLength / 10 + 1024; }

    static bool Encode(TCodeInfo& info) { return Copy(info.data, info.pack); }
    static bool Decode(TCodeInfo& info) { return Copy(info.pack, info.data); }  ///< false: the buffer is too small

private:
    static bool Copy(std::span<const uint8_t> from, std::span<uint8_t>& to) {
        if (from.size() > to.size()) return false;
        std::ranges::copy(from, to.begin());
        to = to.first(from.size());
        return true;
    }
};

/// The codec that a packed file's header names, 0 or 2; nothing for any other method.
inline std::optional<KCodec> g_InitCodec(int method) {
    if (method == 0 || method == 2) return KCodec();
    return std::nullopt;
}
