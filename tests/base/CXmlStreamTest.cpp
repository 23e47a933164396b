/*
 * Looks up texts by key in a packaged property list, under both client languages and through the
 * old and the new function.
 */
#include "base/text/CXmlStream.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(CXmlStream, TextsByKey) {
    GameFolder folder;
    folder.AddPackaged(
        "words.xml",
        "<plist><dict><key>YES</key><string>好</string><key>NO</key><string>Không</string></dict></plist>");
    struct {
        const char *file, *key;
        std::string vietnamese, chinese;
    } cases[] = {
        {"words.xml", "YES", "好", Gbk("好")},
        {"words.xml", "NO", "Không", "Không"},  // GB2312 lacks a letter
        {"words.xml", "MAYBE", "", ""},
        {"missing.xml", "YES", "", ""},
    };
    for (const auto& each : cases) {
        // With language 1 this function converts the text to GBK where it can, while the old one
        // returns it as stored.
        EXPECT_EQ(CXmlStream::GetStringByKeyFromFile(each.file, each.key), each.chinese);
        EXPECT_EQ(CXmlStream::GetStringByKeyFromFile_old(each.file, each.key), each.vietnamese);
        _clientlanguage = 2;
        EXPECT_EQ(CXmlStream::GetStringByKeyFromFile(each.file, each.key), each.vietnamese);
        // The next round and other tests expect language 1 again.
        _clientlanguage = 1;
    }
}
