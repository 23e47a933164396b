/*
 * Checks how a pack is compared with an expected SHA-256 and size, and how the cache remembers
 * hashes so that an unchanged pack need not be read again. Current gives the verdict on a file,
 * while IsChanged tells whether the cache learned something new, which the tests take as the sign
 * that the file was hashed. Save and Load carry the entries from one Cache to the next.
 */
#include "startup/update/PakHashCache.h"
#include "tests/base/Damage.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

using ZqPakUpdate::Cache;

// The SHA-256 of the three bytes "abc", which SetUp writes into the pack.
static const std::string kAbc = "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad";

struct PakHashCache : testing::Test {
    GameFolder folder;
    const std::string path = engine::storage() + "data/UI.pak", file = engine::storage() + "cache.ini";
    void SetUp() override { folder.AddLoose("data/UI.pak", "abc"); }
};

TEST_F(PakHashCache, TellsWhetherAFileIsWhatItShallBe) {
    // A size of 0 means that the size is not checked: the right hash passes with 3 and 0 but not
    // with 4.
    const struct {
        std::string sha256;
        uint64_t size;
        bool expected;
    } cases[] = {{kAbc, 3, true}, {kAbc, 0, true}, {kAbc, 4, false}, {std::string(64, '0'), 3, false}};
    for (const auto& c : cases) {
        EXPECT_EQ(ZqPakUpdate::Verify(path, c.sha256, c.size), c.expected) << c.sha256 << c.size;
        // A new Cache for each case, so no verdict can come from an earlier one.
        EXPECT_EQ(Cache().Current("data/UI.pak", path, c.sha256, c.size), c.expected) << c.sha256 << c.size;
    }
    EXPECT_FALSE(ZqPakUpdate::Verify(path + "x", kAbc, 0));
}

TEST_F(PakHashCache, ReadsAPackOnlyWhenItsStampIsNew) {
    Cache first;
    EXPECT_TRUE(first.Current("data/UI.pak", path, kAbc, 3));
    EXPECT_TRUE(first.IsChanged());
    ASSERT_TRUE(first.Save(file));

    Cache second;
    second.Load(file);
    // Written with another slash and other capitals than above: names are matched regardless of
    // both, so the entry is kept and found.
    second.Keep(std::vector<std::string>{"data\\ui.PAK"});
    EXPECT_TRUE(second.Current("data/ui.pak", path, kAbc, 3));
    EXPECT_FALSE(second.IsChanged());

    // The size stays 3, so the change has to be noticed by something else in the stamp.
    folder.AddLoose("data/UI.pak", "abd");  // as large as before
    EXPECT_FALSE(second.Current("data/ui.pak", path, kAbc, 3));

    // Keeping nothing drops every entry, which leaves only the heading in the saved file.
    second.Keep({});
    ASSERT_TRUE(second.Save(file));
    EXPECT_EQ(engine::asText(engine::readFile(file)), "[PakSHA256-v1]\n");
}

TEST_F(PakHashCache, ReadsWhatIsSoundOfItsFile) {
    Cache cache;
    cache.Remember("data/ui.pak", path, kAbc);
    ASSERT_TRUE(cache.Save(file));
    const std::string good(engine::asText(engine::readFile(file))), line = good.substr(good.find('\n') + 1);
    // Blanks after the heading and a line of nonsense do no harm. Another version in the heading,
    // an extra field on the line or a file of more than 256 KiB leaves the entry unknown; the pack
    // is then hashed again, so Current is still true.
    const struct {
        std::string text;
        bool known;
    } cases[] = {
        {"[PakSHA256-v1] \t\r\nnonsense\n" + line, true},
        {"[PakSHA256-v2]\n" + line, false},
        {"[PakSHA256-v1]\n" + line.substr(0, line.size() - 1) + " 7\n", false},
        {"[PakSHA256-v1]\n" + line + std::string(256 * 1024, '\n'), false},
    };
    for (const auto& c : cases) {
        folder.AddLoose("cache.ini", c.text);
        cache.Load(file);
        EXPECT_TRUE(cache.Current("data/ui.pak", path, kAbc, 3));
        EXPECT_EQ(!cache.IsChanged(), c.known) << c.text.substr(0, 200);
    }
    // Damage may cost the entry, but it must never turn the verdict on an intact pack.
    WithDamagedCopies(good, [&](const std::string& text) {
        folder.AddLoose("cache.ini", text);
        cache.Load(file);
        EXPECT_TRUE(cache.Current("data/ui.pak", path, kAbc, 3));
    });
}
