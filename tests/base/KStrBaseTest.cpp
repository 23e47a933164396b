/*
 * Runs the text helpers over small samples: case and hash, replacing, reading numbers, lists read
 * with a moving cursor, digests, marked parts and changes of encoding. Most expectations concern
 * the edges, such as empty texts, numbers that are too large and characters cut short.
 */
#include "base/common/KStrBase.h"

#include <climits>
#include <gtest/gtest.h>

TEST(KStrBase, OnlyAsciiLettersHaveACase) {
    EXPECT_EQ(g_StrLower("AZaz09\xC0\xDF"), "azaz09\xC0\xDF");
    EXPECT_EQ(g_StrUpper("AZaz09\xE0\xFF"), "AZAZ09\xE0\xFF");
    EXPECT_EQ(_ccHash("Sword"), _ccHash("sWORD"));
    // The hash starts at 0, and for each letter, made upper case, it multiplies first and then
    // applies the exclusive or.
    EXPECT_EQ(_ccHash("ab"), ('A' * 16777619u) ^ 'B');
    EXPECT_EQ(_ccHash(""), 0u);
}

TEST(KStrBase, ReplaceAndCompare) {
    // g_StrRep changes the first match only; TReplaceText below changes them all and does not
    // search what it has put in.
    EXPECT_EQ(g_StrRep("elseif a elseif", "elseif", "if"), "if a elseif");
    EXPECT_EQ(g_StrRep("a end", "end", "END!"), "a END!");
    EXPECT_EQ(g_StrRep("a", "b", "c"), "a");
    EXPECT_EQ(TReplaceText("a-b-c", "-", "--"), "a--b--c");
    EXPECT_EQ(TReplaceText("abc", "", "x"), "abc");
    EXPECT_TRUE(g_StrCmpLen("abc", "abcd", 3));
    EXPECT_TRUE(g_StrCmpLen("", "abcd", 3));
    EXPECT_FALSE(g_StrCmpLen("abc", "abd", 3));
}

TEST(KStrBase, Numbers) {
    // The largest unsigned value keeps its 32 bits and reads as -1. The twenty nines give -1 as
    // well, which is not what their low 32 bits would be.
    struct {
        const char* text;
        int expected;
    } rows[] = {{"12", 12},         {" \t-7x", -7}, {"+5", 5},
                {"+-5", 0},         {"abc", 0},     {"3.9", 3},
                {"4294967295", -1}, {"", 0},        {"99999999999999999999", -1}};
    for (const auto& row : rows) EXPECT_EQ(g_Atoi(row.text), row.expected) << row.text;

    EXPECT_EQ(g_Atof(" 1.5x"), 1.5);
    // These begin like infinity or not-a-number, which the standard conversions accept, yet they
    // must read as 0.
    for (const char* word : {"x", "infantry", "Nan"}) EXPECT_EQ(g_Atof(word), 0) << word;
    EXPECT_EQ(g_Atoui(" 4294967295"), 4294967295u);
    // Halves go away from zero, and values outside the range of int stop at its end.
    EXPECT_EQ(g_Round2Int(2.5), 3);
    EXPECT_EQ(g_Round2Int(-2.5), -3);
    EXPECT_EQ(g_Round2Int(1e50), INT_MAX);
}

TEST(KStrBase, NumberListsAreReadWithACursor) {
    std::string_view cursor = "1, - 17 ,, 5";
    EXPECT_EQ(QVT_StringGetInt(cursor, 99), 1);
    EXPECT_TRUE(QVT_StringSkipSymbol(cursor, ','));
    // Spaces may stand between the sign and the digits.
    EXPECT_EQ(QVT_StringGetInt(cursor, 99), -17);
    EXPECT_FALSE(QVT_StringSkipSymbol(cursor, ';'));
    EXPECT_TRUE(QVT_StringSkipSymbol(cursor, ','));
    // With no number at the cursor the default comes back and the cursor stays on the comma.
    EXPECT_EQ(QVT_StringGetInt(cursor, 99), 99);
    EXPECT_EQ(cursor, ", 5");
    cursor = "";
    EXPECT_EQ(QVT_StringGetInt(cursor, 99), 99);
    EXPECT_FALSE(QVT_StringSkipSymbol(cursor, ','));
}

TEST(KStrBase, Md5) {
    EXPECT_EQ(QVT_StringToMD5String("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // An empty text gives an empty answer, not the digest of zero bytes.
    EXPECT_EQ(QVT_StringToMD5String(""), "");
}

TEST(KStrBase, ExtractChar) {
    struct {
        ExtractMode mode;
        const char *first, *second;
    } rows[] = {
        {ExtractMode::LeaveOut, "ace", "bd"}, {ExtractMode::Stop, "a", ""}, {ExtractMode::Split, "a", "b>c<d>e"}};
    for (const auto& row : rows) {
        const Extracted out = g_ExtractChar("a<b>c<d>e", '<', '>', row.mode);
        EXPECT_EQ(out.first, row.first);
        EXPECT_EQ(out.second, row.second);
    }
}

TEST(KStrBase, WideTexts) {
    EXPECT_EQ(Utf8ToUtf16("aé刀"), U"aé刀");
    EXPECT_EQ(Utf8ToUtf16("😀\xE5\x88"), U"??????");  // the last two bytes are a character cut short
    EXPECT_EQ(Utf16ToUtf8(U"aé刀😀"), "aé刀????");
}

TEST(KStrBase, Big5Pairs) {
    EXPECT_EQ(GetBig5Count("\xA4\x40"), 1);
    EXPECT_EQ(GetBig5Count("\xA4\xA4\x40"), 2);  // the second byte is tried as a first one too
    EXPECT_EQ(GetBig5Count("ab"), 0);
}
