/*
 * Builds small archives in memory, opens them as the pack list of a temporary game folder and
 * reads the files back through KPakFile. The tests cover the packing methods, the order in which
 * loose, packaged and packed files are searched, the encodings of names, and archives that are
 * damaged or incomplete. Several of them change bytes near the end of an archive, where its index
 * stands. The last one reads in several threads while the list is opened again.
 */
#include "base/file/KPakFile.h"
#include "base/file/XPackFile.h"
#include "base/text/Literals.h"
#include "tests/base/Damage.h"
#include "tests/base/GameFolder.h"

#include <atomic>
#include <cstring>
#include <gtest/gtest.h>
#include <thread>

// The seed gives each file its own text, so that a mix-up shows. The text ends with the line that
// reaches the size, so it may be a little longer.
static std::string LongText(int seed, size_t size = 5000) {
    std::string text;
    for (int i = seed; text.size() < size; i++) text += "line " + std::to_string(i * i % 977) + "\r\n";
    return text;
}

static engine::Bytes PackOf(std::initializer_list<std::pair<const char*, std::string>> files) {
    PackWriter pack;
    for (const auto& [name, bytes] : files) pack.Add(name, bytes);
    return pack.Finish();
}

TEST(Pack, EveryMethodByte) {
    const struct {
        PackMethod packed;
        uint8_t method;
    } rows[] = {
        {PackMethod::Stored, 0x00}, {PackMethod::Nrv2b, 0x01}, {PackMethod::Nrv2b, 0x02}, {PackMethod::Nrv2b, 0x10},
        {PackMethod::Nrv2b, 0x20},  {PackMethod::Nrv2b, 0x07}, {PackMethod::Nrv2d, 0x03}, {PackMethod::Nrv2d, 0x30},
        {PackMethod::Nrv2e, 0x04},  {PackMethod::Nrv2e, 0x40},
    };
    GameFolder folder;
    for (const auto& r : rows) {
        PackWriter writer;
        ASSERT_TRUE(writer.Add("\\maps\\a.txt", LongText(1), r.packed));
        auto pack = writer.Finish();
        // Several method bytes stand for the same packing, so the byte is changed afterwards while
        // the data stays as packed.
        pack.back() = r.method;  // the index stands last, and in its last entry the method
        ASSERT_EQ(folder.OpenPacks({pack}), 1);
        EXPECT_EQ(KPakFile::ReadText("\\maps\\a.txt"), LongText(1)) << int{r.method};
    }
}

TEST(Pack, ADamagedStreamWritesNothingBehindItsElement) {
    PackWriter writer;
    // The length is given because the bytes contain zeros. They are stored as they are and only
    // later declared to be packed data.
    writer.Add("\\a.txt", {"\x98\x41\0\0", 4}, PackMethod::Stored);  // unpacks to four bytes
    auto pack = writer.Finish();
    // With a single file the last entry is the only one. Its size now says 3, one byte less than
    // the stream gives.
    pack[pack.size() - sizeof(XPackIndexEntry) + offsetof(XPackIndexEntry, size)] = 3;
    pack.back() = static_cast<uint8_t>(PackMethod::Nrv2d);
    GameFolder folder;
    ASSERT_EQ(folder.OpenPacks({pack}), 1);

    KPakFile file;
    ASSERT_TRUE(file.Open("\\a.txt"));
    std::string out(8, '.');
    EXPECT_EQ(file.Read(out.data(), 3), 0u);
    // Only the bytes behind the element have to be untouched; what the failed read leaves in the
    // first three doesn't matter.
    EXPECT_EQ(out.substr(3), ".....");
}

TEST(Pack, ASizeThatTheStoredBytesCannotGiveIsDamage) {
    constexpr uint32_t kZeros = 3 << 20;
    auto pack = PackOf({{"\\a.txt", std::string(kZeros, '\0')}});
    GameFolder folder;
    // The first round writes the size that is there already and must still open, although zeros
    // pack very tightly. The second claims the largest size for the same few bytes and has to fail
    // in Open, before anything is read.
    for (const uint32_t size : {kZeros, kLargestElement}) {
        std::memcpy(&pack[pack.size() - sizeof(XPackIndexEntry) + offsetof(XPackIndexEntry, size)], &size, sizeof size);
        ASSERT_EQ(folder.OpenPacks({pack}), 1);
        EXPECT_EQ(KPakFile().Open("\\a.txt"), size == kZeros) << size;
    }
}

TEST(Pack, ReadsInPieces) {
    GameFolder folder;
    const auto text = LongText(1);
    // The same text comes once from the packaged files and once from an archive, and both have to
    // read alike.
    folder.AddPackaged("settings/a.txt", text);
    folder.OpenPacks({PackOf({{"\\maps\\a.txt", text}})});
    for (const char* name : {"\\maps\\a.txt", "\\settings\\a.txt"}) {
        KPakFile file;
        ASSERT_TRUE(file.Open(name)) << name;
        const auto size = static_cast<int64_t>(text.size());
        EXPECT_EQ(file.Size(), size);
        EXPECT_EQ(file.Seek(-10, SEEK_END), size - 10);
        char part[100] = {};
        // Asked for 100 bytes with 10 left, it gives those 10, and after them 0. The rest of the
        // buffer stays zero and ends the text for the comparison.
        EXPECT_EQ(file.Read(part, sizeof(part)), 10u);
        EXPECT_EQ(part, text.substr(text.size() - 10));
        EXPECT_EQ(file.Read(part, sizeof(part)), 0u);
        // Seek answers with the new position and stops at both ends: before the start it gives 0,
        // beyond the end the size.
        EXPECT_EQ(file.Seek(-5, SEEK_SET), 0);
        EXPECT_EQ(file.Seek(size + 5, SEEK_CUR), size);
    }
}

TEST(Pack, WhereAFileComesFrom) {
    GameFolder folder;
    const struct {
        // The last column is the place that has to win, or empty when the file must not be found
        // even though it is there. A loose file wins wherever there is one. A packaged file comes
        // before the packs for some names, behind them for others, and for some it does not count
        // at all.
        const char *name, *places, *from;
    } rows[] = {
        // Which of the places hold the file: loose, packaged, first pack, second pack.
        {"\\maps\\a.txt", "L12", "L"},
        {"\\maps\\b.txt", "P12", "1"},
        {"\\maps\\c.txt", "2", "2"},
        {"Maps\\C.TXT", "2", "2"},
        {"\\settings\\a.txt", "LP1", "L"},
        {"\\settings\\b.txt", "P1", "P"},
        {"settings/ServerList.ini", "P", "P"},
        {"Settings/ServerList2.ini", "P", ""},
        {"\\settings\\goods.txt", "P1", "1"},
        {"settings\\buysell.txt", "P1", "1"},
        {"/settings/shop/Type.txt", "P", ""},
        {"\\ui\\ui3\\World_Rank.ini", "P", "P"},
        {"\\ui\\ui3\\other.ini", "P", ""},
        {"\\ui\\ui3\\SkillState.ini", "LP1", "1"},
        {"\\settings\\partner\\partner_bag.ini", "LP", "L"},
    };
    PackWriter first, second;
    for (const auto& r : rows) {
        const std::string_view places = r.places;
        // The files on disk get the name without its leading slash, while the archives keep it as
        // written in the row.
        const auto path = g_SlashPath(r.name[0] == '\\' || r.name[0] == '/' ? r.name + 1 : r.name);
        if (places.find('L') != places.npos) folder.AddLoose(path, "L");
        if (places.find('P') != places.npos) folder.AddPackaged(path, "P");
        if (places.find('1') != places.npos) first.Add(r.name, "1");
        if (places.find('2') != places.npos) second.Add(r.name, "2");
    }
    ASSERT_EQ(folder.OpenPacks({first.Finish(), second.Finish()}), 2);
    // The content of each file is the letter of its place, so the text read tells where it came
    // from.
    for (const auto& r : rows) EXPECT_EQ(KPakFile::ReadText(r.name).value_or(""), r.from) << r.name;
}

TEST(Pack, NamesInGbkAndUtf8) {
    GameFolder folder;
    const std::string utf8 = "\\maps\\武器.txt", gbk = Gbk(utf8);
    const std::string vietnamese = "\\maps\\rừng.txt";  // GBK has no such letter
    const struct {
        std::string packed, asked;
        // Any finds the name in either encoding, Gbk and Utf8 turn the asked name into that one,
        // and AsWritten compares the bytes as they are. A name that GBK can't express stays in
        // UTF-8, so the last row is found.
        PackName form;
        bool found;
    } rows[] = {
        {gbk, gbk, PackName::Any, true},    {gbk, utf8, PackName::Any, true},
        {utf8, gbk, PackName::Any, true},   {gbk, utf8, PackName::Gbk, true},
        {utf8, gbk, PackName::Utf8, true},  {gbk, utf8, PackName::AsWritten, false},
        {utf8, utf8, PackName::Gbk, false}, {vietnamese, vietnamese, PackName::Gbk, true},
    };
    for (const auto& r : rows) {
        PackWriter pack;
        pack.Add(r.packed, "text");
        folder.OpenPacks({pack.Finish()});
        EXPECT_EQ(KPakFile().Open(r.asked, r.form), r.found) << r.packed << " " << r.asked;
    }
}

TEST(Pack, ListWithGapsAndDamagedArchives) {
    GameFolder folder;
    const auto good = PackOf({{"\\a.txt", "a"}});
    folder.AddLoose("data/One.pak", engine::asText(good));
    folder.AddLoose("data/bad.pak", "PACK");
    folder.AddLoose("list.ini",
                    "[Package]\r\nPath=\\data\r\n0=one.PAK\r\n3=bad.pak\r\n5=missing.pak\r\n127=one.pak\r\n");
    const auto before = g_pPakList->Generation();
    // Numbers may be left out, and archives that are damaged or missing are passed over. Keys 0
    // and 127 name the same good archive, whose letter case differs on disk, and both count.
    EXPECT_EQ(g_pPakList->Open("\\list.ini"), 2);
    EXPECT_NE(g_pPakList->Generation(), before);

    XPackElemFileRef element;
    // Only the file name of the archive is compared, without its folder and without regard to
    // case.
    EXPECT_TRUE(g_pPakList->pGetFilePathInPak("\\elsewhere\\ONE.pak", "a.txt", element));
    EXPECT_FALSE(g_pPakList->pGetFilePathInPak("two.pak", "a.txt", element));

    folder.AddLoose("list.ini", "[Package]\r\n0=one.pak\r\n");
    // Without a Path line nothing opens, and the archives of the earlier list are gone as well.
    EXPECT_EQ(g_pPakList->Open("\\list.ini"), 0);
    EXPECT_FALSE(g_pPakList->pGetFilePath("\\a.txt", element));
}

TEST(Pack, AnOpenFileOutlivesItsPackList) {
    GameFolder folder;
    folder.OpenPacks({PackOf({{"\\a.txt", LongText(1)}})});
    KPakFile file;
    ASSERT_TRUE(file.Open("\\a.txt"));
    // The new list has another text under the same name. The open file must go on reading the old
    // one, while a new read gets the new one.
    folder.OpenPacks({PackOf({{"\\a.txt", LongText(2)}})});
    std::string text(LongText(1).size(), '\0');
    EXPECT_EQ(file.Read(text.data(), text.size()), text.size());
    EXPECT_EQ(text, LongText(1));
    EXPECT_EQ(KPakFile::ReadText("\\a.txt"), LongText(2));
}

TEST(Pack, DamagedArchives) {
    GameFolder folder;
    PackWriter writer;
    writer.Add("\\b.txt", LongText(1, 300), PackMethod::Nrv2b);
    writer.Add("\\d.txt", LongText(2, 300), PackMethod::Nrv2d);
    writer.Add("\\e.txt", LongText(3, 300), PackMethod::Nrv2e);
    int whole = 0, refused = 0;
    // Each file of a damaged copy either reads or is refused. The text itself is not compared, but
    // both counts must rise, or the damage would have tested only one of the two ways.
    WithDamagedCopies(engine::asText(writer.Finish()), [&](const std::string& bytes) {
        folder.OpenPacks({{bytes.begin(), bytes.end()}});
        for (const char* name : {"\\b.txt", "\\d.txt", "\\e.txt"}) (KPakFile::ReadText(name) ? whole : refused)++;
    });
    EXPECT_GT(whole, 0);
    EXPECT_GT(refused, 0);

    auto nothingStored = PackOf({{"\\b.txt", LongText(1, 300)}});
    // The packed size takes three bytes and the method the last one, so clearing three from four
    // before the end leaves the method as it was.
    std::fill_n(nothingStored.end() - 4, 3, 0);  // the packed size, below the method
    ASSERT_EQ(folder.OpenPacks({nothingStored}), 1);
    EXPECT_FALSE(KPakFile::ReadText("\\b.txt"));
}

TEST(PackThreads, ReadWhileTheListIsOpenedAgain) {
    GameFolder folder;
    std::vector<std::string> names;
    PackWriter writer;
    for (int i = 0; i < 30; i++) {
        names.push_back("\\maps\\" + std::to_string(i) + ".txt");
        writer.Add(names.back(), LongText(i));
    }
    const auto pack = writer.Finish();
    // The same archive stands in the list twice, so each later Open has to report 2.
    ASSERT_EQ(folder.OpenPacks({pack, pack}), 2);

    std::atomic<bool> stop = false;
    std::atomic<int> wrong = 0, read = 0;
    std::vector<std::jthread> readers;
    for (int thread = 0; thread < 3; thread++)
        readers.emplace_back([&, thread] {
            for (size_t i = static_cast<size_t>(thread) * 10; !stop; i++) {
                const auto text = KPakFile::ReadText(names[i % names.size()]);
                // A read that finds nothing differs from the text too, so it counts as wrong.
                wrong += text != LongText(static_cast<int>(i % names.size()));
                read++;
            }
        });
    // At least 50 openings, and more until 300 reads are done, so that the two really overlap.
    for (int i = 0; i < 50 || read < 300; i++) EXPECT_EQ(g_pPakList->Open("\\data\\package.ini"), 2);
    // The readers watch this flag alone, so it has to be set before they are joined, or the wait
    // would not end.
    stop = true;
    // Destroying the threads joins them, so no reader can still add to wrong when it is checked.
    readers.clear();
    EXPECT_EQ(wrong, 0);
}
