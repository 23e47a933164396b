#pragma once

#include <cstdint>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

/// Writes a message as a person reads it, in words between blanks: "5B" a byte, "01..18" each byte from the first to the last,
/// "00*20" twenty (decimal) of one, "'Ann'" a text without blanks.
inline std::vector<uint8_t> MessageBytes(const std::string& words) {
    std::vector<uint8_t> bytes;
    std::istringstream in(words);
    for (std::string word; in >> word;) {
        if (word[0] == '\'') {
            bytes.insert(bytes.end(), word.begin() + 1, word.end() - 1);
            continue;
        }
        const int first = std::stoi(word.substr(0, 2), nullptr, 16);
        if (const auto last = word.find(".."); last != std::string::npos)
            for (int byte = first; byte <= std::stoi(word.substr(last + 2), nullptr, 16); byte++) bytes.push_back(byte);
        else
            bytes.insert(bytes.end(), word.size() > 2 ? std::stoul(word.substr(3)) : 1, first);
    }
    return bytes;
}

/// The same, so that a failed comparison can be read.
inline std::string MessageWords(const std::vector<uint8_t>& bytes) {
    std::ostringstream out;
    out << std::hex << std::uppercase;
    for (size_t at = 0; at < bytes.size();) {
        size_t end = at + 1;
        while (end < bytes.size() && bytes[end] == bytes[at]) end++;
        out << (at ? " " : "") << (bytes[at] < 16 ? "0" : "") << int{bytes[at]};
        if (end - at > 1) out << "*" << std::dec << end - at << std::hex;
        at = end;
    }
    return out.str();
}
