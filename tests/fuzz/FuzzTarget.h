#pragma once

#include <memory>
#include <string>
#include <vector>

/// One reader of outside input under libFuzzer; see "tests/fuzz/run". An input is a row of pieces, such as the payloads of a
/// session or the sections of a file, so that one of them can grow without moving the fields of the others.
class FuzzTarget {
public:
    using Pieces = std::vector<std::string>;

    virtual ~FuzzTarget() = default;

    virtual std::vector<Pieces> Seeds() = 0;       ///< good inputs, from which the search starts
    virtual std::vector<std::string> Words() = 0;  ///< that mean something to the reader, to be put in anywhere
    virtual size_t MostPieces() const = 0;

    /// With at least one piece. What the checkers cannot see is told by `Fail`.
    virtual void Run(const Pieces&) = 0;
};

std::unique_ptr<FuzzTarget> MakeFuzzTarget();  ///< each program has its own

[[noreturn]] void Fail(const char* why);

/// Numbers as they stand in files and messages.
inline std::vector<std::string> WordsOf(std::initializer_list<int> numbers) {
    std::vector<std::string> words;
    for (const int number : numbers) words.emplace_back(reinterpret_cast<const char*>(&number), sizeof number);
    return words;
}
