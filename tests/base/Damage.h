#pragma once

#include <cstring>
#include <string>
#include <string_view>

/// Calls `read` with damaged copies of good bytes: cut short, single bytes changed, sizes made huge. Whatever it does with
/// them, it must neither crash nor read outside of them; each copy ends where its memory ends.
template <class Read>
void WithDamagedCopies(std::string_view good, Read read) {
    const size_t step = good.size() / 200 + 1;
    for (size_t i = 0; i < good.size(); i += step) read(std::string(good.substr(0, i)));
    for (size_t i = 0; i < good.size(); i += step)
        for (const char flip : {'\x01', '\x80', '\xFF'}) {
            std::string bytes(good);
            bytes[i] ^= flip;
            read(bytes);
        }
    for (size_t i = 0; i + 4 <= good.size(); i += 4 * (step / 4 + 1))
        for (const unsigned huge : {0x7FFFFFFFu, 0x80000000u, 0xFFFFFFFFu}) {
            std::string bytes(good);
            std::memcpy(bytes.data() + i, &huge, 4);
            read(bytes);
        }
}
