/*
 * Writes small INI texts to a file, reads them back as a package manifest or a pack list, and
 * compares either the parsed values or the exact refusal text. The fixture overwrites the same
 * list.ini before a read, so cases share that file and the error string and nothing else. The last
 * two tests need no file: they join the list's paths with the names a manifest requires, and turn
 * a configured address into a base address.
 */
#include "startup/update/PakUpdate.h"
#include "startup/update/UpdateAddress.h"
#include "startup/update/UpdateReaders.h"
#include "tests/base/Damage.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

static const std::string kHash(64, 'a');

struct UpdateReaders : testing::Test {
    GameFolder files;
    // Declared after files, so GameFolder's constructor has already run when storage() is asked
    // for the folder.
    std::string path = engine::storage() + "list.ini";
    // Kept from one read to the next. A reader that appended to it, or left the old text standing,
    // would fail the tables of reasons below.
    std::string error;

    std::optional<PackageManifest> Manifest(std::string_view text) {
        files.AddLoose("list.ini", text);
        return ReadPackageManifest(path, error);
    }
    std::optional<std::vector<Kpaklistdata>> PakList(std::string_view text) {
        files.AddLoose("list.ini", text);
        return ReadPakList(path, error);
    }
};

TEST_F(UpdateReaders, ManifestNamesAddressAndPacks) {
    // Blanks around values are dropped, the numbers may have gaps (0, then 7), and the ending may
    // be in capitals. The backslash in Maps\a.PAK stays as written; turning it round is left to a
    // later step.
    const auto manifest =
        Manifest("[Package]\r\ndown= game.example:8011/a \r\nPath=\\Data\\\r\n0=ui.pak\r\n7=Maps\\a.PAK ");
    ASSERT_TRUE(manifest) << error;
    EXPECT_EQ(manifest->down, "game.example:8011/a");
    EXPECT_EQ(manifest->entries, (std::vector<std::string>{"ui.pak", "Maps\\a.PAK"}));
}

TEST_F(UpdateReaders, ManifestIsRefusedWithItsReason) {
    // head lacks an address and good has one, so a case built on either differs from a usable
    // manifest in the point its reason names.
    const std::string head = "[Package]\r\nPath=data\r\n", good = head + "down=a\r\n";
    // The text of 256 * 1024 + 1 = 262145 bytes has no section either, yet the size is the reason
    // given: it is judged before the content.
    const struct {
        std::string text;
        const char* reason;
    } cases[] = {
        {"", "manifest size is invalid"},
        {std::string(256 * 1024 + 1, 'x'), "manifest size is invalid"},
        {"[Other]\r\na=b", "Package section is missing"},
        {head + "0=a.pak", "Package.down is invalid"},
        {head + "down=user@host\r\n0=a.pak", "Package.down is invalid"},
        {head + "down=ftp://host\r\n0=a.pak", "Package.down is invalid"},
        {head + "down=http:///x\r\n0=a.pak", "Package.down is invalid"},
        {head + "down=a b\r\n0=a.pak", "Package.down is invalid"},
        {"[Package]\r\ndown=a\r\nPath=data/more\r\n0=a.pak", "Package.Path is invalid"},
        {good, "manifest contains no PAK entries"},
        {good + "0=a.pak\r\n3= ", "invalid PAK entry: 3"},
        {good + "0=../a.pak", "invalid PAK entry: 0"},
        {good + "0=/a.pak", "invalid PAK entry: 0"},
        {good + "0=a.txt", "invalid PAK entry: 0"},
    };
    for (const auto& c : cases) {
        // Cut to 200 characters because one case is over 256 KB long and would flood the output.
        EXPECT_FALSE(Manifest(c.text)) << c.text.substr(0, 200);
        EXPECT_EQ(error, c.reason) << c.text.substr(0, 200);
    }
    // A file that is not there has a reason of its own, unlike the empty file in the table.
    std::filesystem::remove(path);
    EXPECT_FALSE(ReadPackageManifest(path, error));
    EXPECT_EQ(error, "manifest is missing");
}

TEST_F(UpdateReaders, PakListSaysWhatEachPackMustBe) {
    // Pack 0 shows the clean-up: backslash to slash, the SHA256: prefix dropped, capitals in the
    // hash lowered. Its size, 2147483647, is the largest accepted. Pack 1 has 1 in place of a hash
    // and is always fetched; pack 2 has no such line, so there is no hash to compare.
    const auto packs = PakList("[list]\r\ncount=3\r\npak_0=data\\UI.pak\r\npak_0_r=SHA256:" + std::string(64, 'A') +
                               "\r\npak_0_size=2147483647\r\npak_1=data/a.pak\r\npak_1_r=1\r\npak_2=data/b.pak");
    ASSERT_TRUE(packs) << error;
    ASSERT_EQ(packs->size(), 3u);
    EXPECT_EQ((*packs)[0].name, "data/UI.pak");
    EXPECT_EQ((*packs)[0].sha256, kHash);
    EXPECT_EQ((*packs)[0].size, 2147483647u);
    EXPECT_TRUE((*packs)[1].alwaysFetch);
    EXPECT_FALSE((*packs)[2].alwaysFetch);
    EXPECT_EQ((*packs)[2].sha256, "");
}

TEST_F(UpdateReaders, PakListIsRefusedWithItsReason) {
    // two promises a second pack without naming it, so pak_1 is absent at first. With data/A.pak
    // it is a duplicate of data/a.pak, as case does not tell packs apart.
    const std::string one = "[list]\r\ncount=1\r\npak_0=data/a.pak\r\n",
                      two = "[list]\r\ncount=2\r\npak_0=data/a.pak\r\n";
    const struct {
        std::string text;
        const char* reason;
    } cases[] = {
        {"", "paklist.ini missing or too large"},
        {"[list]\r\ncount=129", "invalid PAK count"},
        {two, "invalid or duplicate pak_1"},
        {two + "pak_1=data/A.pak", "invalid or duplicate pak_1"},
        {"[list]\r\ncount=1\r\npak_0=data/../a.pak", "invalid or duplicate pak_0"},
        {one + "pak_0_r=" + std::string(63, 'a'), "invalid SHA-256: pak_0"},
        {one + "pak_0_size=0", "invalid PAK size: pak_0"},
        {one + "pak_0_size=2147483648", "invalid PAK size: pak_0"},
        {one + "pak_0_size=12x", "invalid PAK size: pak_0"},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(PakList(c.text)) << c.text;
        EXPECT_EQ(error, c.reason) << c.text;
    }
}

TEST_F(UpdateReaders, DamagedListsAreHarmless) {
    WithDamagedCopies("[Package]\r\ndown=a\r\nPath=data\r\n0=ui.pak", [&](const std::string& text) { Manifest(text); });
    // A damaged list may still be accepted, but then its first path has to stay inside the folder.
    // An accepted list without packs fails too, since at(0) throws.
    WithDamagedCopies("[list]\r\ncount=1\r\npak_0=data/a.pak\r\npak_0_size=5\r\npak_0_r=" + kHash,
                      [&](const std::string& text) {
                          const auto packs = PakList(text);
                          EXPECT_TRUE(!packs || IsSafeRelativePath(packs->at(0).name));
                      });
}

TEST(PakUpdate, ListAndManifestBecomeOne) {
    // These paths start with data/, while the required names are relative to that folder. In the
    // first case a.pak and B.pak are found in the list and maps\c.pak is appended as
    // data/maps/c.pak, which makes exactly the 3 allowed. With a limit of 2 one new name is
    // already too many.
    const std::vector<std::string> listed{"data/a.pak", "data/B.pak"};
    const struct {
        std::vector<std::string> required;
        size_t limit;
        std::vector<std::string> complete;
        const char* reason;
    } cases[] = {
        {{"B.pak", "maps\\c.pak", "a.pak"}, 3, {"data/a.pak", "data/B.pak", "data/maps/c.pak"}, ""},
        {{"b.pak"}, 3, {}, "PAK path case differs between manifests: data/b.pak"},
        {{"c.pak"}, 2, {}, "too many required PAKs"},
        {{"c.txt"}, 3, {}, "invalid required PAK path: data/c.txt"},
    };
    for (const auto& c : cases) {
        std::string error;
        const auto complete = ZqPakUpdate::CompleteDownloadPaths(listed, c.required, c.limit, error);
        // A refusal counts as an empty list here; the reason compared next tells the two apart.
        EXPECT_EQ(complete.value_or(std::vector<std::string>()), c.complete) << c.reason;
        EXPECT_EQ(error, c.reason);
    }
}

TEST(UpdateAddress, IsABaseForFiles) {
    const struct {
        const char *text, *address;
    } cases[] = {
        {" \thost:80/a/ ", "http://host:80/a/"},
        {"https://host//", "https://host/"},
        {"http://host", "http://host/"},
        {" / ", "http://default/"},
        {"", "http://default/"},
    };
    for (const auto& c : cases) EXPECT_EQ(NormalizeUpdateBase(c.text, "default"), c.address) << c.text;
    EXPECT_EQ(NormalizeUpdateBase("", ""), "");
}
