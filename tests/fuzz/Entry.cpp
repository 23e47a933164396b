// What libFuzzer calls.

#include "tests/fuzz/FuzzTarget.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <fstream>
#include <random>
#include <sanitizer/common_interface_defs.h>

// Connects libFuzzer, which knows flat bytes, with a `FuzzTarget`, which reads a row of pieces.
// `LLVMFuzzerInitialize` has to come first, as it makes the target and gathers the seed pieces and
// words that the changes draw on. The mutator and the crossover split an input, work on whole
// pieces or inside one, and join them again. A run splits the input in the same way and hands it
// to the target.
extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t mostSize);

using Pieces = FuzzTarget::Pieces;

static FuzzTarget* l_target;  // never destroyed: libFuzzer ends the program in the middle of the rig's life
// Neither may be empty once changing begins, since a random index is taken modulo their size.
static std::vector<std::string> l_seedPieces, l_words;

// --- An input as a file: its pieces, with a mark between them --------------------------------------------------------

constexpr std::string_view kBetween = "\n--piece--\n";

// Yields at least one piece as long as the target allows one: empty input becomes a single empty
// piece. Marks side by side give empty pieces, and pieces beyond the target's limit are dropped.
static Pieces Split(const uint8_t* data, size_t size) {
    std::string_view rest(reinterpret_cast<const char*>(data), size);
    Pieces pieces;
    for (size_t end; (end = rest.find(kBetween)) != rest.npos; rest.remove_prefix(end + kBetween.size()))
        pieces.emplace_back(rest.substr(0, end));
    pieces.emplace_back(rest);
    pieces.resize(std::min(pieces.size(), l_target->MostPieces()));
    return pieces;
}

static std::string Join(const Pieces& pieces) {
    // Needs at least one piece, which `Split` provides and the changes below preserve.
    std::string bytes = pieces.front();
    for (size_t i = 1; i < pieces.size(); i++) bytes.append(kBetween).append(pieces[i]);
    return bytes;
}

static size_t CopyOut(const Pieces& pieces, uint8_t* out, size_t mostSize) {
    // `copy` stops at `mostSize`, so a row that is too long loses its end, perhaps in the middle
    // of a mark.
    return Join(pieces).copy(reinterpret_cast<char*>(out), mostSize);
}

// --- Changing an input -----------------------------------------------------------------------------------------------

static void ChangeBytes(std::string& piece, size_t room) {
    const size_t size = piece.size();
    // The buffer grows first, and the mutator is told both the old size and the new limit. A piece
    // of 10 bytes with room for 256 may come back with up to 266. An empty piece still gets one
    // byte to work in.
    piece.resize(std::max<size_t>(size + room, 1));
    piece.resize(LLVMFuzzerMutate(reinterpret_cast<uint8_t*>(piece.data()), size, piece.size()));
}

static void ChangeOnePiece(Pieces& pieces, std::minstd_rand& dice) {
    const auto any = [&](const auto& list) { return list[dice() % list.size()]; };
    const auto piece = pieces.begin() + dice() % pieces.size();
    const bool mayGrow = pieces.size() < l_target->MostPieces();
    // Most fields lie near the head, and most pieces are short.
    const size_t at = dice() % (std::min<size_t>(piece->size(), dice() % 2 ? 32 : SIZE_MAX) + 1);
    const std::string word = any(l_words);

    // Three numbers of the twelve, 9 to 11, fall to the default, which changes bytes without
    // growth. Adding or erasing a piece does nothing when the row is full or has one piece left.
    switch (dice() % 12) {
        case 0:
            if (mayGrow) pieces.insert(piece + dice() % 2, any(l_seedPieces));
            break;
        case 1:
            // `any` returns a copy, so the vector may move its elements while the piece goes in.
            if (mayGrow) pieces.insert(piece + dice() % 2, any(pieces));
            break;
        case 2:
            if (pieces.size() > 1) pieces.erase(piece);
            break;
        case 3: piece->insert(at, word); break;
        case 4:
        // Overwrites as many bytes as the word has. Near the end the piece grows: 3 bytes, a word
        // of 4 put at 2, make 6.
        case 5: piece->replace(at, word.size(), word); break;
        case 6: piece->replace(at, 1, 1, static_cast<char>(dice() % 32)); break;  // kinds and counts are small
        case 7:
        case 8: ChangeBytes(*piece, 256); break;
        default: ChangeBytes(*piece, 0);
    }
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t mostSize, unsigned seed) {
    std::minstd_rand dice(seed);
    Pieces pieces = Split(data, size);
    // A run costs far more than a change, so a long input gets several.
    for (size_t changes = 1 + dice() % pieces.size(); changes > 0; changes--) ChangeOnePiece(pieces, dice);
    return CopyOut(pieces, data, mostSize);
}

extern "C" size_t LLVMFuzzerCustomCrossOver(const uint8_t* first, size_t firstSize, const uint8_t* second,
                                            size_t secondSize, uint8_t* out, size_t mostSize, unsigned seed) {
    std::minstd_rand dice(seed);
    Pieces head = Split(first, firstSize);
    const Pieces tail = Split(second, secondSize);
    // Keeps one or more pieces of the first input, then appends the second from a random piece to
    // its end.
    head.resize(1 + dice() % head.size());
    head.insert(head.end(), tail.begin() + dice() % tail.size(), tail.end());
    head.resize(std::min(head.size(), l_target->MostPieces()));
    return CopyOut(head, out, mostSize);
}

// --- Running ---------------------------------------------------------------------------------------------------------

void Fail(const char* why) {
    __sanitizer_report_error_summary(why);  // the program's own output is muted
    std::abort();
}

/// Writes the seeds into the folder that FUZZ_SEEDS names, if any.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
    l_target = MakeFuzzTarget().release();
    l_words = l_target->Words();
    const char* const folder = std::getenv("FUZZ_SEEDS");
    int number = 0;
    for (const Pieces& seed : l_target->Seeds()) {
        l_seedPieces.insert(l_seedPieces.end(), seed.begin(), seed.end());
        // The parentheses make a string first, as two plain character pointers could not be added.
        if (folder) std::ofstream(folder + ("/seed-" + std::to_string(number++)), std::ios::binary) << Join(seed);
    }
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    l_target->Run(Split(data, size));
    return 0;
}
