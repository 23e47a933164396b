/*
 * Copies sounds from the packs to the disk through g_StrCopy and checks which names it turns away,
 * then looks for files in the three places where they can lie: packs, loose files and packaged
 * files.
 */
#include "base/file/FileTools.h"
#include "base/text/Literals.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(FileTools, CopiesSoundsAloneOutOfThePacks) {
    GameFolder folder;
    PackWriter pack;
    pack.Add(Gbk("\\sound\\人物\\a.wav"), "wave");
    for (const char* name : {"\\..\\out.wav", "\\ClientSettings.ini", "\\accinfo.key", "\\sound\\a.ogg.lua", "\\B.MP3"})
        pack.Add(name, "text");
    folder.OpenPacks({pack.Finish()});

    // The new file takes its letter case from the request, not from the pack, and its GBK folder
    // name becomes UTF-8.
    const auto path = g_StrCopy(Gbk("\\Sound\\人物\\a.wav"));
    EXPECT_EQ(path, engine::storage() + "Sound/人物/a.wav");
    EXPECT_EQ(engine::asText(engine::readFile(path)), "wave");

    EXPECT_EQ(g_StrCopy("\\B.MP3"), engine::storage() + "B.MP3");
    // The last extension decides, so a.ogg.lua is no sound; a refused name gives an empty path.
    for (const char* name : {"\\..\\out.wav", "\\ClientSettings.ini", "\\accinfo.key", "\\sound\\a.ogg.lua"})
        EXPECT_EQ(g_StrCopy(name), "") << name;
    EXPECT_FALSE(g_isFileExist("/ClientSettings.ini"));

    g_pPakList->Close();
    EXPECT_EQ(g_StrCopy(Gbk("\\sound\\人物\\a.wav")), path);  // it lies there already
    EXPECT_EQ(g_StrCopy("\\sound\\b.wav"), "");
}

TEST(FileTools, WhatExists) {
    GameFolder folder;
    PackWriter pack;
    pack.Add("\\packed.txt", "");
    folder.OpenPacks({pack.Finish()});
    folder.AddLoose("loose.txt", "");
    folder.AddPackaged("packaged.txt", "text");
    // An empty file exists as well, be it packed or loose.
    for (const char* name : {"\\packed.txt", "\\Loose.txt", "packaged.txt"}) EXPECT_TRUE(g_FileExists(name)) << name;
    for (const char* name : {"", "\\none.txt"}) EXPECT_FALSE(g_FileExists(name)) << name;
}
