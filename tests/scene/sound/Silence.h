#pragma once

#include <string>

/// A sound file of 8,000 samples of a byte.
inline std::string SecondOfSilence() {
    const char head[] =
        "RIFF\x64\x1F\0\0WAVEfmt \x10\0\0\0\x01\0\x01\0\x40\x1F\0\0\x40\x1F\0\0\x01\0\x08\0data\x40\x1F\0";
    return std::string(head, sizeof(head)) + std::string(8000, '\x80');
}
