/*
 * Builds a bundle in memory: a header of 17 bytes, an index of offsets and lengths, then the
 * entries. Everything behind the header can be packed with zlib.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>
#include <zlib.h>

// The bundles in which a server pushes files: pairs of a name and its data.

inline std::string Words(std::initializer_list<size_t> words) {
    std::string bytes;
    // Each word is cut to 32 bits and stored in the machine's byte order.
    for (const uint32_t word : words) bytes.append(reinterpret_cast<const char*>(&word), 4);
    return bytes;
}

inline std::string Bundle(const std::vector<std::pair<std::string, std::string>>& files, bool compressed = false) {
    std::string index, entries;
    for (const auto& [name, data] : files) {
        // Four words take 16 bytes, so the name starts at 16; with a name of 5 bytes the data
        // starts at 21.
        const std::string entry = Words({16, name.size(), 16 + name.size(), data.size()}) + name + data + "pad.";
        // Offsets count from the start of the unpacked bundle, header included: with 2 files the
        // first entry lies at 17 + 16 = 33.
        index += Words({17 + 8 * files.size() + entries.size(), entry.size()});
        entries += entry;
    }
    std::string body = index + entries;
    if (compressed) {
        std::string packed(compressBound(body.size()), '\0');
        uLongf length = packed.size();
        compress(reinterpret_cast<Bytef*>(packed.data()), &length, reinterpret_cast<const Bytef*>(body.data()),
                 body.size());
        body = packed.substr(0, length);
    }
    // The total length is that of the body as sent, so after packing.
    return Words({17 + body.size(), files.size(), 0}) + char(compressed) + Words({0}) + body;
}

inline std::span<const uint8_t> AsBytes(const std::string& text) {
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}
