#include "base/dataChecksum.h"

#include "base/common/KStrBase.h"

#include <algorithm>
#include <charconv>

namespace dataChecksum {

// A stored text after its swaps are undone, with s from 10 to 30:
//   0              s, in the character's bits 1 to 5
//   1 .. s         key characters
//   s + 1          length of the plain text, in the same bits
//   s + 2 ..       the plain text, each character shifted by its key character
constexpr size_t kStoredLength = 32;
constexpr size_t kLeastStart = 10, kMostStart = 30;
constexpr size_t kMostPlain = 20;

// The characters from blank to "~".
constexpr int kFirst = 32, kCount = 95;

static bool IsPrintable(std::string_view text) {
    return std::ranges::all_of(text, [](char c) { return c >= kFirst && c < kFirst + kCount; });
}

static void Swap(std::string& text, const ClientSettings& shared) {
    for (const auto& [a, b] : shared.addressSwaps) std::swap(text[a], text[b]);
}

static size_t NumberIn(char c, const ClientSettings& shared) { return (c >> 1 & 31) ^ shared.addressMask; }

std::optional<std::string> SimplyDecrypt(std::string_view stored, const ClientSettings& shared) {
    if (stored.size() != kStoredLength || !IsPrintable(stored)) return {};
    std::string text(stored);
    Swap(text, shared);
    const size_t start = NumberIn(text[0], shared);
    if (start < kLeastStart || start > kMostStart) return {};
    const size_t length = NumberIn(text[start + 1], shared);
    if (length > kMostPlain || start + 2 + length > kStoredLength) return {};

    std::string plain = text.substr(start + 2, length);
    for (size_t i = 0; i < length; i++)
        plain[i] = static_cast<char>((plain[i] - text[1 + i % start] + kCount) % kCount + kFirst);
    return plain;
}

uint16_t ReadPort(std::string_view text, uint16_t fallback) {
    uint16_t port = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    return error == std::errc() && end == text.data() + text.size() && port != 0 ? port : fallback;
}

HostAndPort extractIpAndPort(std::string_view text, uint16_t port) {
    text = TrimCopy(text);
    const size_t colon = text.find(':');
    if (colon == text.npos || colon != text.rfind(':')) return {std::string(text), port};
    return {std::string(TrimCopy(text.substr(0, colon))), ReadPort(TrimCopy(text.substr(colon + 1)), port)};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

static char WithNumber(size_t number, const ClientSettings& shared) {
    return static_cast<char>('@' + ((number ^ shared.addressMask) << 1));
}

std::optional<std::string> SimplyEncrypt(std::string_view plain, const ClientSettings& shared) {
    if (plain.size() > kMostPlain || !IsPrintable(plain)) return {};
    std::string text(kStoredLength, '0');
    for (size_t i = 1; i < kStoredLength; i++) text[i] = static_cast<char>('0' + (i * 7 + plain.size()) % 10);
    text[0] = WithNumber(kLeastStart, shared);
    text[kLeastStart + 1] = WithNumber(plain.size(), shared);
    for (size_t i = 0; i < plain.size(); i++)
        text[kLeastStart + 2 + i] =
            static_cast<char>((plain[i] + text[1 + i % kLeastStart] - 2 * kFirst) % kCount + kFirst);
    for (auto swap = shared.addressSwaps.rbegin(); swap != shared.addressSwaps.rend(); ++swap)
        std::swap(text[swap->first], text[swap->second]);
    return text;
}

}  // namespace dataChecksum
