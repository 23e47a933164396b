#include "base/file/KPakFile.h"
#include "base/file/KSprFile.h"
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "base/text/ZqTextEncoding.h"
#include "sample/world/World.h"
#include "tests/Folders.h"
#include "tests/base/GameFolder.h"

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

TEST(World, NeverReplacesAFolderOfSomethingElse) {
    GameFolder files;
    files.AddLoose("diary/page.txt", "mine");
    const std::string folder = engine::storage() + "diary";
    EXPECT_THROW(MakeWorld(folder), std::runtime_error);
    EXPECT_EQ(engine::fileSize(folder + "/page.txt"), 4);
}
