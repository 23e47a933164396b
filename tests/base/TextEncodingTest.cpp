/*
 * Checks the change of text between TCVN3, UTF-8, GBK and the Windows code pages 1258 and 1252,
 * and the guess at which of them a text is in. The tables are compared with iconv byte by byte,
 * while damaged and mixed texts have their results written out. TCVN3 uses some control bytes as
 * letters, which explains several of the odd cases.
 */
#include "base/text/Iconv.h"
#include "base/text/Literals.h"
#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"

#include <gtest/gtest.h>

using namespace ServerTextNormalize;
using namespace std::string_literals;

// The C library knows the same code pages.
TEST(TextEncoding, TablesAreTheCodePages) {
    for (int byte = 1; byte < 256; ++byte) {
        const std::string text(1, byte);
        EXPECT_EQ(ZqTextEncoding::Tcvn3ToUtf8(text), ConvertEncoding(text, "TCVN5712-1", "UTF-8")) << byte;
        // The way back has to give the same byte, so no two bytes may share a character.
        EXPECT_EQ(ZqTextEncoding::Utf8ToTcvn3(ZqTextEncoding::Tcvn3ToUtf8(text)), text) << byte;
        if (byte >= 0x80) {
            // A byte that code page 1258 leaves undefined becomes the replacement character,
            // whereas for 1252 it becomes the code point of the same number.
            std::string expected = ConvertEncoding(text, "CP1258", "UTF-8").value_or("\uFFFD");
            EXPECT_EQ(DecodeDisplayText(text, {.encoding = ZqSourceEncoding::Cp1258}).text, expected) << byte;
            expected = ConvertEncoding(text, "CP1252", "UTF-8").value_or("");
            if (expected.empty()) ZqTextEncoding::AppendUtf8(expected, byte);
            if (byte == 0xA0 || byte == 0xAD) expected = " ";
            EXPECT_EQ(BytesToCp1252Utf8(text), expected) << byte;
        }
    }
}

TEST(TextEncoding, LiteralsBecomeGameBytes) {
    EXPECT_EQ(Gbk("\\settings\\武器.txt"), "\\settings\\\xCE\xE4\xC6\xF7.txt");
    EXPECT_EQ(ConvertGbkToUtf8(Gbk("你好")), "你好");
    // "Ừ" is the control byte 4 in TCVN3, and a character without a TCVN3 letter becomes a
    // question mark.
    EXPECT_EQ(Tcvn3("Tiền Ừ 中"), "Ti\xD2n \x04 ?");
}

TEST(TextEncoding, DamagedUtf8ToTcvn3) {
    // Each byte that cannot be read gives one question mark, so half a pair in three bytes gives
    // three.
    struct {
        std::string utf8, expected;
    } cases[] = {
        {"\uFEFFa", "a"},              // byte-order mark
        {"\x01", "?"},                 // that byte would be a letter
        {"a\0b"s, "a\0b"s},            //
        {"\xC0\x80", "??"},            // too long a form
        {"\xED\xA0\x80", "???"},       // half a pair
        {"\xF4\x90\x80\x80", "????"},  // above the last code point
        {"\xE1\xBB", "??"},            // cut off
        {"\xE1xy", "?xy"},             // letters behind it stay
    };
    for (const auto& each : cases) {
        EXPECT_EQ(ZqTextEncoding::Utf8ToTcvn3(each.utf8), each.expected) << each.utf8;
        // A question mark in the result means invalid UTF-8, except for \x01, which is valid but
        // has to be replaced.
        EXPECT_EQ(IsValidUtf8(each.utf8), each.expected.find('?') == std::string::npos || each.utf8 == "\x01");
    }
}

TEST(TextEncoding, Detected) {
    // Plain ASCII reads the same either way and counts as TCVN3. GBK needs whole pairs with an
    // ideograph among them, so a single byte left over at the end turns the answer back to TCVN3.
    struct {
        std::string text;
        ZqSourceEncoding expected;
    } cases[] = {
        {"", ZqSourceEncoding::Tcvn3},
        {"plain", ZqSourceEncoding::Tcvn3},
        {"\uFEFFplain", ZqSourceEncoding::Utf8},
        {"Tiền", ZqSourceEncoding::Utf8},
        {Tcvn3("được Kiếm"), ZqSourceEncoding::Tcvn3},
        {Gbk("你好, abc"), ZqSourceEncoding::Gbk},
        {Gbk("。"), ZqSourceEncoding::Tcvn3},  // no ideograph
        {Gbk("你好") + "\xE1", ZqSourceEncoding::Tcvn3},
    };
    for (const auto& each : cases) EXPECT_EQ(DetectAutoResourceEncoding(each.text), each.expected) << each.text;
}

TEST(TextEncoding, ToTcvn3FromAny) {
    // Text that is already TCVN3 ends at the first zero byte. Broken UTF-8 gives an empty result
    // here, not question marks as in Utf8ToTcvn3. The byte A0 stays a no-break space from 1258 but
    // becomes a blank from 1252. Auto detects the encoding, and an unknown one such as 6 gives
    // nothing.
    struct {
        std::string text;
        ZqSourceEncoding encoding;
        std::string expected;
    } cases[] = {
        {"\x11\xE1\0x"s, ZqSourceEncoding::Tcvn3, "\x11\xE1"},
        {"Tiền", ZqSourceEncoding::Utf8, Tcvn3("Tiền")},
        {"Ti\xE1", ZqSourceEncoding::Utf8, ""},
        {"\xD0\xA0x", ZqSourceEncoding::Cp1258, Tcvn3("Đ\u00A0x")},
        {"\xC0\xA0x", ZqSourceEncoding::Cp1252, Tcvn3("À x")},
        {Gbk("你a"), ZqSourceEncoding::Gbk, "?a"},
        {"Tiền", ZqSourceEncoding::Auto, Tcvn3("Tiền")},
        {"a", ZqSourceEncoding(6), ""},
    };
    for (const auto& each : cases) EXPECT_EQ(ToTcvn3Bytes(each.text, each.encoding), each.expected) << each.text;
}
