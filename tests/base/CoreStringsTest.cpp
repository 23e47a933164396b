/*
 * Loads the text table of the client's language and looks texts up by key.
 */
#include "base/file/Path.h"
#include "base/text/CoreStrings.h"
#include "base/text/Translate.h"
#include "tests/engine/TestFolder.h"

#include <gtest/gtest.h>

TEST(CoreStrings, TextsOfTheClientsLanguage) {
    const TestFolder folder;
    g_SetRootPath(folder.path);
    // The first of two equal keys wins, and an empty value reads as "no value".
    folder.write("update10/stringtable_core.txt", "key\tvalue\r\nMSG_A\tfirst\r\nMSG_A\tsecond\r\nMSG_B\t\r\n");
    // The columns are swapped here, so they must be found by their headings.
    folder.write("settings/lang/zh/stringtable_core.txt", "value\tkey\r\nchinese\tMSG_A\r\n");
    const int language = std::exchange(_clientlanguage, 2);

    CoreStrings texts;
    EXPECT_TRUE(texts.Load());
    EXPECT_EQ(texts["MSG_A"], "first");
    EXPECT_EQ(texts["MSG_B"], "no value");
    EXPECT_EQ(texts["MSG_C"], "");

    _clientlanguage = 1;
    CoreStrings chinese;
    EXPECT_TRUE(chinese.Load());
    EXPECT_EQ(chinese["MSG_A"], "chinese");
    _clientlanguage = language;

    g_SetRootPath(folder.path + "nowhere");
    // A failed load keeps the texts loaded before.
    EXPECT_FALSE(texts.Load());
    EXPECT_EQ(texts["MSG_A"], "first");
    g_SetRootPath();
}
