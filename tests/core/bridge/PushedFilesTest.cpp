/*
 * Pushes bundles of files as the server would and checks which of them replace the shop tables the
 * client has on disk. Bundle packs the files, Whole puts a header in front and Piece wraps a part
 * of that stream into a message, while Push skips the messages and stores a bundle directly. A
 * table that is taken counts until SessionReset, after which the rig's own one is read again. Two
 * tests compare the files on disk before and after, since nothing may be written there.
 */
#include "core/bridge/PushedFiles.h"
#include "core/item/KBuySell.h"
#include "net/BridgePort.h"
#include "tests/base/Damage.h"
#include "tests/core/FileBundle.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using ServerSays::Message;
namespace fs = std::filesystem;

static constexpr int kOwnShops = 2;  // of the rig's own table
// Four lines but three shops: the first line is not counted as one.
static const std::string kThreeShops = "1\t2\n1\t1\n1\t1\n1\t1\n";

// The first word is the length of the whole, header included: one byte, two words of four bytes,
// and the bundle.
static std::string Whole(const std::string& bundle) { return "\xC9" + Words({9 + bundle.size(), 0}) + bundle; }

static Message Piece(std::string_view bytes, uint8_t flags) {
    return Message(ServerSays::Answer::FilePiece, 13 + bytes.size()).Put(8, flags).Text(13, bytes);
}

static bool Push(const std::string& name, const std::string& data, bool compressed = false) {
    return StoreServerFileBundle(AsBytes(Bundle({{name, data}}, compressed)));
}

// Starts at the parent of the root path, so that a file written beside the game folder would be
// noticed too.
static std::set<std::string> Files() {
    std::set<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(fs::path(g_GetRootPath()).parent_path()))
        files.insert(entry.path());
    return files;
}

TEST(PushedFiles, OnlyTheShopsTablesAreTakenAndEndWithTheServer) {
    ItemRig rig;
    const auto before = Files();
    // Case and the kind or number of slashes do not matter, but a dot as a folder, a further part
    // behind the name or a zero byte make it another name. The length 21 keeps that zero byte, as
    // the name before it has 20.
    const std::pair<std::string, bool> rows[] = {
        {"settings/buysell.txt", true},
        {"\\/Settings\\BuySell.TXT", true},
        {"settings/maplist.ini", false},
        {"settings/buysell.txt/x", false},
        {"settings/goods.txt.new/x", false},
        {"settings/./buysell.txt", false},
        {std::string("settings/buysell.txt\0", 21), false},
        {"script/buysell.txt", false},
        {"", false},
    };
    for (const auto& [name, isTaken] : rows) {
        EXPECT_EQ(Push(name, kThreeShops), isTaken) << name;
        EXPECT_EQ(ZqZarvHasItemMallSync(), isTaken) << name;
        EXPECT_EQ(BuySell.GetShopCount(), isTaken ? 3 : kOwnShops) << name;
        // Without the reset a table taken in one row would still count in the next, and a refusal
        // could not be told from it.
        g_pBridge->SessionReset();
        EXPECT_FALSE(ZqZarvHasItemMallSync());
        EXPECT_EQ(BuySell.GetShopCount(), kOwnShops);
    }
    EXPECT_EQ(Files(), before);
}

TEST(PushedFiles, TablesComeWholeOrInCompressedPieces) {
    CoreRig rig;
    const std::string goods = "Genre\tDetail\tParticular\tSeries\tLevel\n1\t0\t0\t0\t1\n";
    const std::string stream = Whole(Bundle(
        {{"script/refused.lua", "x"}, {"settings/BuySell.txt", kThreeShops}, {"settings/goods.txt", goods}}, true));
    // These bytes belong to no complete bundle; the piece that follows begins anew, so they must
    // not end up in front of the stream.
    rig.Receive(Piece("left over", 0x40));
    rig.Receive(Piece(stream.substr(0, 20), 0x80));
    rig.Receive(Piece(stream.substr(20, 20), 0));
    EXPECT_FALSE(ZqZarvHasItemMallSync());
    rig.Receive(Piece(stream.substr(40), 0x04));
    EXPECT_TRUE(ZqZarvHasItemMallSync());
    EXPECT_EQ(BuySell.GetShopCount(), 3);

    // A later bundle replaces the goods table alone; it has one row more, hence 2.
    rig.Receive(AsBytes(Whole(Bundle({{"settings/goods.txt", goods + "1\n"}}))));
    EXPECT_EQ(BuySell.GetGoodsCount(), 2);
}

TEST(PushedFiles, ABundleThatIsTooLongIsDropped) {
    ItemRig rig;
    const std::string start = Whole(Bundle({{"settings/buysell.txt", kThreeShops}}));
    rig.Receive(Piece(start, 0x40));
    // 280 pieces of 60,000 bytes make 16,800,000, a little more than 16 MiB, and that mark is
    // passed with the last piece. The good bundle at the beginning must not be taken from the
    // remains.
    for (int i = 0; i < 280; i++) rig.Receive(Piece(std::string(60000, 'x'), i == 279 ? 0x08 : 0));
    EXPECT_EQ(BuySell.GetShopCount(), kOwnShops);
    rig.Receive(Piece(start, 0x08));
    EXPECT_EQ(BuySell.GetShopCount(), 3);
}

TEST(PushedFiles, ATableHidesTheOwnOneOnlyIfItsReaderCanBearIt) {
    constexpr size_t kMost = 64 << 20;
    ItemRig rig;
    // Puts all tabs into the first line and leaves the other rows empty, so a short text asks for
    // many cells: 300 by 3000 is 900,000 in about 3 KB, and 3000 by 3000 is 9 million in about 6
    // KB.
    const auto grid = [](size_t columns, size_t rows) {
        return std::string(columns - 1, '\t') + std::string(rows, '\n');
    };
    std::string pairs;
    for (int row = 0; row < 30'000; row++) pairs += "\r\n";
    const struct {
        std::string what, table;
        bool isTaken;
    } rows[] = {
        {"many cells", grid(300, 3000), true},
        {"many rows", grid(1, 30'000), true},
        {"many rows that end with two bytes", pairs, true},
        {"nothing", "", false},
        {"too many cells", grid(3000, 3000), false},
        {"too many rows", grid(1, 40'000), false},
        {"tabs behind the first line", "1\n" + std::string(5'000'000, '\t'), false},
        {"compressed a hundredfold", std::string(100'000, 'a'), false},
        {"beside the other too long", std::string(kMost - 10, 'a'), false},
    };
    // This table stays in place through all rows. Its 25 bytes are what brings the last one, 10
    // bytes short of 64 MiB, over that size.
    ASSERT_TRUE(Push("settings/goods.txt", "ItemGenre\tDetailType\n1\t0\n"));
    // The size of 100,000 picks out the one row that is sent compressed.
    for (const auto& [what, table, isTaken] : rows)
        EXPECT_EQ(Push("settings/buysell.txt", table, table.size() == 100'000), isTaken) << what;
}

TEST(PushedFiles, DamagedBundlesWriteNothing) {
    ItemRig rig;
    const auto before = Files();
    for (const bool compressed : {false, true})
        WithDamagedCopies(
            Whole(Bundle({{"settings/buysell.txt", kThreeShops}, {"settings/shop/type.txt", ""}}, compressed)),
            [&](const std::string& damaged) {
                rig.Receive(AsBytes(damaged));
                // Makes the reader go through whatever was taken. The count is not compared, as a
                // damaged copy may still hold a readable table.
                BuySell.GetShopCount();
            });
    EXPECT_EQ(Files(), before);
}
