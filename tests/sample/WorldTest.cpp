#include "base/file/KPakFile.h"
#include "base/file/KSprFile.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "base/text/ZqTextEncoding.h"
#include "engine/draw/ImageFile.h"
#include "sample/world/Texts.h"
#include "sample/world/World.h"
#include "sample/world/WorldFiles.h"
#include "tests/Folders.h"
#include "tests/base/GameFolder.h"

#include <atomic>
#include <filesystem>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

static const std::string kWorld = SourceFolder() + "/build/world";

TEST(World, PacksHoldWhatTheScenesAskFor) {
    MakeWorld(kWorld);
    g_SetRootPath(kWorld + "/update");
    ASSERT_GT(g_pPakList->Open("\\package.ini"), 0);

    const std::string roles = "\\Spr\\Ui3\\loginui\\saverole\\role_";
    struct {
        std::string path;
        int frames, width;
    } rows[] = {
        {"\\ui\\btn_start\\btn_start.spr", 2, 216},
        {"\\ui\\login\\btn_login.spr", 3, 126},
        {Gbk("\\Spr\\Ui3\\登入界面\\界面小动画\\叶子飘过.spr"), 20, 800},
        {roles + "jin_man_0.spr", 8, 800},  // scenes expect the figure in the middle of such a canvas
        {roles + "tu_girl_2.spr", 2, 800},
    };
    for (const auto& row : rows) {
        const auto bytes = KPakFile::ReadBytes(row.path);
        const auto sprite = bytes ? KSprFile::FromBytes(*bytes) : std::nullopt;
        ASSERT_TRUE(sprite) << row.path;
        EXPECT_EQ(sprite->Head().frames, row.frames) << row.path;
        EXPECT_EQ(sprite->Head().width, row.width) << row.path;
    }
    const auto texts = KPakFile::ReadText("\\update10\\stringtable_core.txt");
    ASSERT_TRUE(texts);
    EXPECT_NE(texts->find(Tcvn3("Vui lòng chọn quê quán")), texts->npos);
    g_pPakList->Close();
}

TEST(World, TheOldFontShowsTcvn3Bytes) {
    MakeWorld(kWorld);
    FT_Library library;
    FT_Face unicode, old;
    ASSERT_EQ(FT_Init_FreeType(&library), 0);
    ASSERT_EQ(FT_New_Face(library, (kWorld + "/assets/fonts/VNCOUR.TTF").c_str(), 0, &unicode), 0);
    ASSERT_EQ(FT_New_Face(library, (kWorld + "/assets/fonts/VNCOUR_TCVN3.ttf").c_str(), 0, &old), 0);
    struct {
        char32_t letter, shownAt;
    } rows[] = {{U'a', U'a'}, {U'ă', 0xA8}, {U'ế', 0xD5}, {U'Ú', 0x01}, {U'ờ', 0xEA}};
    for (const auto& [letter, shownAt] : rows) {
        const auto glyph = FT_Get_Char_Index(unicode, letter);
        EXPECT_NE(glyph, 0u);
        EXPECT_EQ(FT_Get_Char_Index(old, shownAt), glyph) << std::hex << uint32_t{shownAt};
    }
    EXPECT_EQ(FT_Load_Char(old, 0xD5, FT_LOAD_RENDER), 0);
    FT_Done_FreeType(library);
}

TEST(World, EveryLetterHasAGlyph) {
    constexpr int kCell = 16, kInARow = 64, kNoBreakSpace = 0xA0;
    MakeWorld(kWorld);
    const auto glyphs =
        engine::readImage(engine::readFile(kWorld + "/assets/fonts/zqfont/font_atlas_gbk_fs14_fill.bin"));
    ASSERT_TRUE(glyphs);
    const auto isDrawn = [&](int byte) {
        for (int y = 0; y < kCell; y++)
            for (int x = 0; x < kCell; x++) {
                const int row = byte / kInARow * kCell + y, column = byte % kInARow * kCell + x;
                if (glyphs->rgba[(size_t(row) * glyphs->width + column) * 4 + 3]) return true;
            }
        return false;
    };
    for (int byte = 0x80; byte < 256; byte++) EXPECT_EQ(isDrawn(byte), byte != kNoBreakSpace) << std::hex << byte;
}

TEST(World, NeverReplacesAFolderOfSomethingElse) {
    GameFolder files;
    files.AddLoose("diary/page.txt", "mine");
    const std::string folder = engine::storage() + "diary";
    EXPECT_THROW(MakeWorld(folder), std::runtime_error);
    EXPECT_EQ(engine::fileSize(folder + "/page.txt"), 4);
}

TEST(World, AGroupIsMadeAgainOnlyWhenItsOwnOriginChanged) {
    GameFolder checkout;
    const std::string folder = engine::storage() + "made";
    const auto change = [&](const std::string& source, const std::string& text) {
        WorldFiles(engine::storage()).Write(source, {text.begin(), text.end()});
    };
    std::atomic<int> paintings = 0, tables = 0;
    const auto counted = [](std::atomic<int>& count, const std::string& pack) -> Task {
        return [&count, pack](WorldFiles& files) { files.Pack(pack, "\\" + pack, engine::Bytes(8, ++count)); };
    };
    const std::vector<Group> groups = {{"pictures", {"Paint.cpp"}, {counted(paintings, "pictures.pak")}},
                                       {"tables", {"tables"}, {counted(tables, "tables.pak")}}};
    change("sample/world/Paint.cpp", "#include \"base/Brush.h\"\n");
    change("base/Brush.h", "thin");

    struct {
        const char* changed;
        int paintings, tables;
    } steps[] = {
        {"sample/world/tables/items.txt", 1, 1},  {"base/Unused.h", 1, 1},
        {"sample/world/tables/skills.txt", 1, 2}, {"base/Brush.cpp", 2, 2},
        {"sample/world/OfNoGroup.cpp", 3, 3},
    };
    for (const auto& step : steps) {
        change(step.changed, "new");
        MakeWorld(folder, groups, engine::storage());
        EXPECT_EQ(paintings, step.paintings) << step.changed;
        EXPECT_EQ(tables, step.tables) << step.changed;

        g_SetRootPath(folder + "/update");
        ASSERT_EQ(g_pPakList->Open("\\package.ini"), 2);
        EXPECT_EQ(KPakFile::ReadBytes("\\pictures.pak"), engine::Bytes(8, step.paintings));
        EXPECT_EQ(KPakFile::ReadBytes("\\tables.pak"), engine::Bytes(8, step.tables));
        g_pPakList->Close();
    }

    const auto written = std::filesystem::last_write_time(folder + "/update/package.ini");
    MakeWorld(folder, groups, engine::storage());
    EXPECT_EQ(std::filesystem::last_write_time(folder + "/update/package.ini"), written);

    auto clashing = groups;
    clashing.push_back({"more", {}, {counted(tables, "tables.pak")}});
    EXPECT_ANY_THROW(MakeWorld(folder, clashing, engine::storage()));
    EXPECT_GT(engine::fileSize(folder + "/update/data/tables.pak"), 0);
}

TEST(World, TextsGetLevelsAndTheGamesEncodings) {
    struct {
        std::string path, source, expected;
    } rows[] = {
        {"a.txt", "Kiếm\t\\spr\\剑.spr\n", Tcvn3("Kiếm\t") + Gbk("\\spr\\剑.spr\n")},
        {"a.ini", "[剑]\nTên=剑\n", Gbk("[剑]\n") + Tcvn3("Tên=") + Gbk("剑\n")},
        {"potion.txt", "a\t1..5\t10..-10\nb\n", "a\t1\t10\na\t2\t5\na\t3\t0\na\t4\t-5\na\t5\t-10\nb\n"},
        {"a.txt", "0..3", "0\n0\n1\n1\n1\n2\n2\n2\n3\n3"},
        {"a.txt", "1..2 men\t..\\up\t1...\n", "1..2 men\t..\\up\t1...\n"},
        {"a.lua", "1..2\n", "1..2\n"},
    };
    for (const auto& row : rows) EXPECT_EQ(engine::asText(GameText(row.path, row.source)), row.expected) << row.source;
}
