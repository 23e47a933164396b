// The files that a game server pushes. The shop's tables among them are read at once.
//
// A piece is one bundle behind a byte that says how it comes: see `Way`.

#include "core/bridge/PushedFiles.h"
#include "tests/core/CoreRig.h"
#include "tests/core/FileBundle.h"
#include "tests/fuzz/FuzzTarget.h"

#include <bit>
#include <climits>
#include <optional>
#include <set>

namespace {

namespace fs = std::filesystem;

constexpr size_t kBundleHead = 17, kCompressedAt = 12;

struct Way {
    uint8_t isCompressed : 1;
    uint8_t isInPieces : 1;
    uint8_t : 6;
};

std::string Piece(Way way, const std::string& bundle) { return std::bit_cast<char>(way) + bundle; }

std::string Compressed(std::string bundle) {
    std::string packed(compressBound(bundle.size() - kBundleHead), '\0');
    uLongf length = packed.size();
    compress(reinterpret_cast<Bytef*>(packed.data()), &length, &AsBytes(bundle)[kBundleHead],
             bundle.size() - kBundleHead);
    bundle.replace(kBundleHead, std::string::npos, packed, 0, length);
    bundle[kCompressedAt] = 1;
    return bundle;
}

std::string Fragment(char flags, const std::string& bytes) {
    return std::string(8, '\0') + flags + std::string(4, '\0') + bytes;
}

void Receive(Way way, std::string bundle) {
    if (way.isCompressed && bundle.size() > kBundleHead) bundle = Compressed(bundle);
    const std::string message = "\xC9" + Words({9 + bundle.size(), 0}) + bundle;
    if (!way.isInPieces) return ReceiveServerFileBundle(AsBytes(message));
    const size_t half = message.size() / 2;
    AccumulateServerFileBundle(AsBytes(Fragment(0x40, message.substr(0, half))));
    AccumulateServerFileBundle(AsBytes(Fragment(0x04, message.substr(half))));
}

std::set<fs::path> FilesOutsideSettings() {
    std::set<fs::path> files;
    const fs::path root = g_GetRootPath();
    for (auto file = fs::recursive_directory_iterator(root.parent_path()); file != fs::end(file); ++file) {
        if (file->path() == root / "settings") file.disable_recursion_pending();
        files.insert(file->path());
    }
    return files;
}

uintmax_t SizeOfSettings() {
    uintmax_t size = 0;
    for (const auto& file : fs::recursive_directory_iterator(g_GetRootPath() + "/settings"))
        if (file.is_regular_file()) size += file.file_size();
    return size;
}

class Pushed : public FuzzTarget {
public:
    std::vector<Pieces> Seeds() override {
        const std::string shops = Bundle({{"settings/BuySell.txt", "1\t2\n1\t1\n1\t1\n1\t1\n"},
                                          {"\\settings\\goods.txt", "Genre\tDetail\tLevel\n1\t0\t1\n"},
                                          {"settings/shop/type.txt", "a\t1\n"}}),
                          refused = Bundle({{"settings/serverlist.ini", "[a]"}, {"settings/../a.txt", "a"}});
        return {{Piece({}, shops)},
                {Piece({.isCompressed = 1}, shops), Piece({}, refused)},
                {Piece({.isInPieces = 1}, refused), Piece({.isCompressed = 1, .isInPieces = 1}, shops)}};
    }
    std::vector<std::string> Words() override {
        auto words = WordsOf({0, 1, 16, 17, 21, 25, 512, 65536, -1, INT_MAX, INT_MIN});
        words.insert(words.end(), {"settings/", "\\", "/", "..", "./", ":", ".new", ".lua", "ver/xfsverzq.ini",
                                   "serverprofile.ini", "soundlist.txt", "obj/objdata.txt", "\t", "\n"});
        return words;
    }
    size_t MostPieces() const override { return 4; }

    void Run(const Pieces& pieces) override {
        constexpr int kRunsOfAFolder = 100;  // the core takes only so much in a run of its own
        if (m_runs++ % kRunsOfAFolder == 0) Begin();
        for (const std::string& piece : pieces)
            if (!piece.empty()) Receive(std::bit_cast<Way>(piece[0]), piece.substr(1));

        if (FilesOutsideSettings() != m_outside) Fail("a file was written outside of the settings");
        for (const char* name :
             {"ver/xfsverzq.ini", "serverlist.ini", "serverprofile.ini", "soundlist.txt", "obj/objdata.txt"})
            if (fs::exists(g_GetDiskPath("/settings/" + std::string(name)))) Fail("a protected table was written");
    }

private:
    void Begin() {
        constexpr uintmax_t kMostLoose = 256 << 20;
        if (m_rig && SizeOfSettings() > kMostLoose) Fail("the files have no end");
        m_rig.emplace().recording = false;
        m_outside = FilesOutsideSettings();
    }

    std::optional<CoreRig> m_rig;
    std::set<fs::path> m_outside;
    int m_runs = 0;
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Pushed>(); }
