// The files that a game server pushes. The shops' tables among them are read.
//
// A piece is one bundle behind a byte that says how it comes: see `Way`.

#include "core/bridge/PushedFiles.h"
#include "core/item/KBuySell.h"
#include "net/BridgePort.h"
#include "tests/core/CoreRig.h"
#include "tests/core/FileBundle.h"
#include "tests/fuzz/FuzzTarget.h"

#include <bit>
#include <climits>
#include <set>

namespace {

namespace fs = std::filesystem;

constexpr size_t kBundleHead = 17, kCompressedAt = 12;

// Has to be one byte in size, as it is cast to and from the first character of a piece. Any value
// of that byte will do, since the six unnamed bits are not looked at.
struct Way {
    uint8_t isCompressed : 1;
    uint8_t isInPieces : 1;
    uint8_t : 6;
};

std::string Piece(Way way, const std::string& bundle) { return std::bit_cast<char>(way) + bundle; }

// Packs all that follows the head, leaves the head as it is and marks it at `kCompressedAt`.
// `length` goes in as the room that `compressBound` gives for the worst case and comes out as the
// bytes used, and just these are put back. The bundle must be longer than the head, or the
// unsigned subtraction wraps around; `Receive` sees to that.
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
    // An odd byte goes to the second half: 51 bytes are sent as 25 and 26. The first half always
    // carries the flag 0x40 and the second 0x04.
    const size_t half = message.size() / 2;
    AccumulateServerFileBundle(AsBytes(Fragment(0x40, message.substr(0, half))));
    AccumulateServerFileBundle(AsBytes(Fragment(0x04, message.substr(half))));
}

// Starts one level above the game's folder, so that a file which leaves it by "..", as
// "settings/../a.txt" tries with one more step, still shows up in the listing.
std::set<fs::path> Files() {
    const fs::path root = g_GetRootPath();
    return {fs::recursive_directory_iterator(root.parent_path()), fs::recursive_directory_iterator()};
}

class Pushed : public FuzzTarget {
public:
    std::vector<Pieces> Seeds() override {
        const std::string shops = Bundle({{"settings/BuySell.txt", "1\t2\n1\t1\n1\t1\n1\t1\n"},
                                          {"\\settings\\goods.txt", "Genre\tDetail\tLevel\n1\t0\t1\n"},
                                          {"settings/shop/type.txt", "a\t1\n"}}),
                          passedOver = Bundle({{"settings/serverlist.ini", "[a]"}, {"settings/../a.txt", "a"}});
        return {{Piece({}, shops)},
                {Piece({.isCompressed = 1}, shops), Piece({}, passedOver)},
                {Piece({.isInPieces = 1}, passedOver), Piece({.isCompressed = 1, .isInPieces = 1}, shops)}};
    }
    std::vector<std::string> Words() override {
        auto words = WordsOf({0, 1, 16, 17, 21, 25, 512, 65536, -1, INT_MAX, INT_MIN});
        words.insert(words.end(), {"settings/goods.txt", "settings/buysell.txt", "\\", "/", "\t", "\n"});
        return words;
    }
    size_t MostPieces() const override { return 4; }

    void Run(const Pieces& pieces) override {
        // An empty piece has no byte for its `Way` and is passed over.
        for (const std::string& piece : pieces)
            if (!piece.empty()) Receive(std::bit_cast<Way>(piece[0]), piece.substr(1));
        BuySell.GetShopCount();  // reads them
        // The reset stands between the reading and the last check, which wants nothing of the
        // pushed tables to be left after it.
        g_pBridge->SessionReset();
        if (Files() != m_files) Fail("a file was written");
        if (ZqZarvHasItemMallSync()) Fail("a table outlives its server");
    }

private:
    // The rig comes before `m_files`, since members are set up in this order and the listing needs
    // the game's folder in place. It is taken once, and each run is held against it.
    CoreRig m_rig;
    const std::set<fs::path> m_files = Files();
};

}  // namespace

std::unique_ptr<FuzzTarget> MakeFuzzTarget() { return std::make_unique<Pushed>(); }
