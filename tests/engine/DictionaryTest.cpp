/*
 * Checks how a property list becomes a flat map of strings and when the result is kept. Each test
 * points the engine at a fresh folder and writes its lists there.
 */
#include "TestFolder.h"
#include "engine/io/Dictionary.h"
#include "engine/io/Files.h"

#include <gtest/gtest.h>

namespace {

TEST(Dictionary, ReadsTheTopLevelOfAPropertyListOnce) {
    const TestFolder folder;
    engine::setFolders(folder.path, folder.path);
    EXPECT_EQ(engine::dictionary("texts.xml"), nullptr);  // a missing file may still come
    // The text of HELLO comes in pieces, plain, escaped and CDATA, which must be joined. INNER is
    // dropped with its key, and HIDDEN must not rise to the top level.
    folder.write("texts.xml", R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Example//DTD PLIST 1.0//EN" "http://localhost/none.dtd">
<plist version="1.0"><dict>
    <key>HELLO</key><string>Xin chào &lt;b&gt;<![CDATA[ & ]]>bạn</string>
    <key>BLANK</key><string> </string>
    <key>EMPTY</key><string/>
    <key>COUNT</key><integer>12</integer>
    <key>INNER</key><dict><key>HIDDEN</key><string>x</string></dict>
    <key>LAST</key><string>end</string>
</dict></plist>)");
    const auto* texts = engine::dictionary("texts.xml");
    ASSERT_TRUE(texts);
    EXPECT_EQ(*texts,
              (engine::Dictionary{
                  {"HELLO", "Xin chào <b> & bạn"}, {"BLANK", " "}, {"EMPTY", ""}, {"COUNT", "12"}, {"LAST", "end"}}));
    // Reading the emptied file again would give null; the same pointer shows that the first result
    // was kept, whatever the letter case.
    folder.write("texts.xml", "");
    EXPECT_EQ(engine::dictionary("TEXTS.xml"), texts);
}

TEST(Dictionary, DamagedListsAreNull) {
    const TestFolder folder;
    engine::setFolders(folder.path, folder.path);
    for (const char* text : {"", "no list", "<plist><dict><key>A</key><string>b", "<plist><array/></plist>"}) {
        // The lengths 0, 7, 34 and 23 differ, so each text gets a file of its own.
        const auto name = "damaged" + std::to_string(std::string_view(text).size());
        folder.write(name, text);
        EXPECT_EQ(engine::dictionary(name), nullptr) << text;
    }
}

}  // namespace
