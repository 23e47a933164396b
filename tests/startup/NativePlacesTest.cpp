/*
 * Checks which entries of the native place list are read from its ini file, and which id replaces
 * one that is not known.
 */
#include "base/text/Translate.h"
#include "startup/role/NativePlaces.h"
#include "tests/base/GameFolder.h"

#include <gtest/gtest.h>

TEST(NativePlaces, IncompleteEntriesAreLeftOut) {
    GameFolder files;
    _clientlanguage = 2;
    EXPECT_TRUE(LoadNativePlaces().empty());
    const std::string rest = "\r\nRevID=1\r\nImg=a.jpg\r\n";
    // Count is far larger than the number of sections, so it cannot be relied on. [1] has no Img
    // and is left out, and [1000] is not taken although it is complete.
    files.AddLoose("settings/nativeplacelist_vn.ini",
                   "[List]\r\nCount=2000000000\r\n"
                   "[0]\r\nId=53\r\nName=A" +
                       rest +
                       "[1]\r\nId=2\r\nRevID=1\r\nName=B\r\n"
                       "[2]\r\nId=65537\r\nName=C" +
                       rest + "[1000]\r\nId=3\r\nName=D" + rest);
    const auto places = LoadNativePlaces();
    ASSERT_EQ(places.size(), 2u);
    EXPECT_EQ(places[0].name, "A");
    EXPECT_EQ(places[0].picture, "a.jpg");
    EXPECT_EQ(places[1].name, "C");
    // The file says 65537, which is 65536 + 1, so only the low 16 bits are kept.
    EXPECT_EQ(places[1].id, 1);
}

TEST(NativePlaces, UnknownOnesBecomeTheUsualOne) {
    const std::pair<int, int> rows[] = {{238, 238}, {1, 1}, {50, 53}, {-1, 53}, {0, 53}};
    for (const auto& [asked, sent] : rows) EXPECT_EQ(CheckNativePlace(asked), sent) << asked;
}
