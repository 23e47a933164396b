#include "base/file/KPakFile.h"
#include "core/bridge/PushedFiles.h"
#include "core/item/KBuySell.h"
#include "tests/base/Damage.h"
#include "tests/core/CoreRig.h"
#include "tests/core/FileBundle.h"

#include <gtest/gtest.h>

using ServerSays::Message;
namespace fs = std::filesystem;

static std::string Whole(const std::string& bundle) { return "\xC9" + Words({9 + bundle.size(), 0}) + bundle; }

static Message Piece(std::string_view bytes, uint8_t flags) {
    return Message(ServerSays::Answer::FilePiece, 13 + bytes.size()).Put(8, flags).Text(13, bytes);
}

static std::set<std::string> FilesOutsideSettings() {
    std::set<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(fs::path(g_GetRootPath()).parent_path()))
        if (!entry.path().string().starts_with(g_GetRootPath() + "/settings")) files.insert(entry.path());
    return files;
}

TEST(PushedFiles, OnlySettingsTablesAreWritten) {
    CoreRig rig;
    const struct {
        std::string name;
        bool written;
    } rows[] = {
        {"\\settings\\shop\\new.txt", true},
        {"/Settings/NPCS.txt", true},
        {"script/a.txt", false},
        {"data/package.ini", false},
        {"settings/../a.txt", false},
        {"settings/c:a.txt", false},
        {"settings/a.LUA", false},
        {std::string("settings/a.lua\0.txt", 19), false},
        {"settings/serverlist.ini", false},
        {"settings/./ServerList.ini", false},
        {"settings\\\\ServerProfile.ini", false},
        {"settings/Ver/xfsverzq.ini", false},
        {"settings/obj/ObjData.txt", false},
        {"settings/soundlist.txt", false},
        {"settings/serverprofile.ini/x", false},
        {"settings/a/.", false},
        {"settings/" + std::string(247, 'a'), false},
        {"\\\\/", false},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(StoreServerFileBundle(AsBytes(Bundle({{row.name, "new"}}))), row.written) << row.name;
        EXPECT_TRUE(!row.written || KPakFile::ReadText(row.name) == "new") << row.name;
    }
    rig.Receive(AsBytes(Whole(Bundle({{"settings/npcs.txt", "newer"}}))));
    EXPECT_EQ(KPakFile::ReadText("settings/NPCS.txt"), "newer");
    EXPECT_FALSE(ZqZarvHasItemMallSync());
}

TEST(PushedFiles, ShopTablesInCompressedPiecesAreReadAtOnce) {
    CoreRig rig;
    const std::string stream =
        Whole(Bundle({{"script/refused.lua", "x"},
                      {"settings/BuySell.txt", "1\t2\n1\t1\n1\t1\n1\t1\n"},
                      {"settings/goods.txt", "Genre\tDetail\tParticular\tSeries\tLevel\n1\t0\t0\t0\t1\n"}},
                     true));
    rig.Receive(Piece("left over", 0x40));
    rig.Receive(Piece(stream.substr(0, 20), 0x80));
    rig.Receive(Piece(stream.substr(20, 20), 0));
    EXPECT_FALSE(ZqZarvHasItemMallSync());
    rig.Receive(Piece(stream.substr(40), 0x04));
    EXPECT_TRUE(ZqZarvHasItemMallSync());
    EXPECT_EQ(BuySell.GetShopCount(), 3);
}

TEST(PushedFiles, WhatIsTooLargeIsDropped) {
    CoreRig rig;
    EXPECT_FALSE(StoreServerFileBundle(AsBytes(Bundle({{"settings/a.txt", std::string(100000, 'a')}}, true))));

    rig.Receive(Piece(Whole(Bundle({{"settings/a.txt", "a"}})), 0x40));
    for (int i = 0; i < 280; i++) rig.Receive(Piece(std::string(60000, 'x'), i == 279 ? 0x08 : 0));
    EXPECT_FALSE(KPakFile::ReadText("\\settings\\a.txt"));
    rig.Receive(Piece(Whole(Bundle({{"settings/a.txt", "a"}})), 0x08));
    EXPECT_EQ(KPakFile::ReadText("\\settings\\a.txt"), "a");
}

/// As sparse files, which take no room on the disk of who tests.
static void AddLargeFile(const std::string& name, uint64_t size) {
    const std::string path = g_GetDiskPath(name);
    std::ofstream(path).close();
    fs::resize_file(path, size);
}

TEST(PushedFiles, TogetherTheyHaveAnEnd) {
    constexpr uint64_t kMostLoose = 256 << 20;
    CoreRig rig;
    AddLargeFile("/settings/old.txt", kMostLoose - (8 << 20));
    const auto push = [](const char* name, size_t size) {
        return StoreServerFileBundle(AsBytes(Bundle({{name, std::string(size, 'x')}})));
    };
    EXPECT_TRUE(push("settings/a.txt", 4 << 20));
    EXPECT_FALSE(push("settings/b.txt", 4 << 20));
    EXPECT_TRUE(push("settings/a.txt", 4 << 20)) << "in place of itself";
    EXPECT_TRUE(push("settings/old.txt", 4 << 20)) << "in place of a larger one";
    EXPECT_TRUE(push("settings/b.txt", 4 << 20));
}

/// "settings/a.txt", "settings/b.txt" and so on, which all name the same data at the bundle's end.
static std::string BundleWithSharedData(size_t files, const std::string& data) {
    constexpr size_t kEntryHead = 16, kName = 14;
    const size_t dataAt = 17 + files * (8 + kEntryHead + kName), end = dataAt + data.size();
    std::string index, entries;
    for (size_t file = 0; file < files; file++) {
        const size_t at = 17 + 8 * files + entries.size();
        index += Words({at, end - at});
        entries += Words({kEntryHead, kName, dataAt - at, data.size()}) + "settings/" + char('a' + file) + ".txt";
    }
    return Words({end, files, 0}) + '\0' + Words({0}) + index + entries + data;
}

TEST(PushedFiles, NoMoreIsWrittenThanTheBundleHolds) {
    CoreRig rig;
    EXPECT_TRUE(StoreServerFileBundle(AsBytes(BundleWithSharedData(3, std::string(1000, 'x')))));
    EXPECT_EQ(KPakFile::ReadText("settings/a.txt"), std::string(1000, 'x'));
    EXPECT_FALSE(KPakFile::ReadText("settings/b.txt") || KPakFile::ReadText("settings/c.txt"));
}

// Some kilobytes of these would take more memory than there is, at each start.
TEST(PushedFiles, NoTableIsMuchLargerThanItsText) {
    CoreRig rig;
    const struct {
        size_t columns, rows;
        bool written;
    } rows[] = {{300, 3000, true}, {1, 30'000, true}, {3000, 3000, false}, {1, 40'000, false}};
    for (const auto& [columns, lines, written] : rows) {
        const std::string table = std::string(columns - 1, '\t') + std::string(lines, '\n');
        EXPECT_EQ(StoreServerFileBundle(AsBytes(Bundle({{"settings/buysell.txt", table}}))), written)
            << columns << "x" << lines;
    }
}

TEST(PushedFiles, SmallBundlesDoNotGoOnForEver) {
    constexpr size_t kMostFiles = 512;
    CoreRig rig;
    const std::string index(8 * kMostFiles, '\xFF');  // of entries that are not there
    const std::string many = Words({17 + index.size(), kMostFiles, 0}) + '\0' + Words({0}) + index;
    const auto push = [] { return StoreServerFileBundle(AsBytes(Bundle({{"settings/a.txt", "a"}}))); };
    for (int i = 0; i < 10; i++) StoreServerFileBundle(AsBytes(many));
    EXPECT_TRUE(push());
    for (int i = 0; i < 10; i++) StoreServerFileBundle(AsBytes(many));
    EXPECT_FALSE(push());
}

TEST(PushedFiles, DamagedBundlesWriteNothingElsewhere) {
    CoreRig rig;
    const auto before = FilesOutsideSettings();
    for (const bool compressed : {false, true})
        WithDamagedCopies(Whole(Bundle({{"settings/a/b.txt", "data"}, {"settings/c.txt", ""}}, compressed)),
                          [&](const std::string& damaged) { rig.Receive(AsBytes(damaged)); });
    EXPECT_EQ(FilesOutsideSettings(), before);
}
