/*
 * Feeds game bytes in GBK, TCVN3 and UTF-8 through the text functions and compares the UTF-8 that
 * comes out. The translate functions depend on the global client language, which a scoped object
 * sets for one case at a time; DecodeDisplayText takes its options as an argument and also reports
 * what it found. The last tests cover colour tags in names and the folding of names for a search.
 */
#include "base/text/Literals.h"
#include "base/text/NameFold.h"
#include "base/text/Translate.h"

#include <gtest/gtest.h>

using namespace ServerTextNormalize;
using namespace std::string_literals;

// The destructor puts back 1, not the value found before, so two of these must not be nested.
struct ClientLanguage {
    explicit ClientLanguage(int language) { _clientlanguage = language; }
    ~ClientLanguage() { _clientlanguage = 1; }
};

TEST(Translate, ShowsTextsOfTheClientsLanguage) {
    constexpr int kChinese = 1, kVietnamese = 2;
    struct {
        int language;
        std::string text, shown;
    } cases[] = {
        {kVietnamese, "", ""},
        {kVietnamese, "Sword", "Sword"},
        {kVietnamese, "Tiền", "Tiền"},          // UTF-8 already
        {kVietnamese, "\uFEFFSword", "Sword"},  //
        {kVietnamese, Tcvn3("TỪ từ"), "TỪ từ"},
        {kVietnamese, "ab\0cd"s, "ab"},
        {kChinese, "Sword", "Sword"},
        {kChinese, Gbk("你好"), "你好"},
        {kChinese, "a\x01z", "az"},
    };
    for (const auto& [language, text, shown] : cases) {
        const ClientLanguage client(language);
        // translate adds one blank to a Vietnamese text that is not empty, and translate2 adds
        // none. SameName has to overlook that blank.
        const bool blank = language == kVietnamese && !text.empty();
        EXPECT_EQ(translate(text), shown + (blank ? " " : ""));
        EXPECT_EQ(translate2(text), shown);
        EXPECT_TRUE(SameName(translate(text), shown));
    }
    EXPECT_FALSE(SameName("Sword ", "Swords"));
}

TEST(Translate, TypedTextBecomesGameBytes) {
    EXPECT_EQ(translateUTF8ToTCVN3("Tiền"), "Tiền");
    const ClientLanguage client(2);
    // In this direction the blank is added to an empty text too, as the next check shows.
    EXPECT_EQ(translateUTF8ToTCVN3("Tiền"), Tcvn3("Tiền "));
    EXPECT_EQ(translateUTF8ToTCVN3(""), " ");
    EXPECT_EQ(translateChinaToUTF8(Gbk("你好")), "你好");
}

TEST(Translate, Splits) {
    using Parts = std::vector<std::string>;
    // A separator at the end yields an empty last part, and an empty separator leaves the text
    // whole.
    EXPECT_EQ(split_str("a,b,", ","), (Parts{"a", "b", ""}));
    EXPECT_EQ(split_str("", ","), Parts{""});
    EXPECT_EQ(split_str("a b", ""), Parts{"a b"});
}

TEST(DisplayText, ReportsWhatItRead) {
    struct {
        std::string bytes;
        ZqDecodeOptions options;
        ZqDecodedText expected;
    } cases[] = {
        {"", {}, {"", ZqSourceEncoding::Auto, false, false}},
        {"\uFEFF", {.stripBom = true}, {"", ZqSourceEncoding::Utf8, true, true}},
        {"\uFEFFa", {}, {"\uFEFFa", ZqSourceEncoding::Utf8, true, true}},
        {"\xEF\xBB", {ZqSourceEncoding::Utf8}, {"\xEF\xBB", ZqSourceEncoding::Utf8, false, false}},
        {Gbk("你好"), {ZqSourceEncoding(7)}, {"你好", ZqSourceEncoding::Gbk, false, true}},
        {"a\u00A0b\u3000c",
         {ZqSourceEncoding::Utf8, ZqDecodeMode::Name},
         {"a b c", ZqSourceEncoding::Utf8, false, true}},
        {"\x02\xFF\x80\x00x\x03\x06\x04\x00\x06\xFF\xFF\r\n\x07\x01\x00zB\0C"s,
         {ZqSourceEncoding::Tcvn3, ZqDecodeMode::ShopRichText, false, true},
         {"<c=#FF8000>x<c>(:5)\nzB", ZqSourceEncoding::Tcvn3, false, true}},
    };
    for (const auto& each : cases) {
        // validUtf8 speaks of the decoded text: it is true for GBK bytes once they are converted,
        // but false for an empty text. In the last row 02 FF 80 00 becomes <c=#FF8000>, picture 4
        // becomes (:5), picture FFFF vanishes, the link leaves its one byte z, and the zero after
        // B ends the text.
        const auto result = DecodeDisplayText(each.bytes, each.options);
        EXPECT_EQ(result.text, each.expected.text);
        EXPECT_EQ(result.encoding, each.expected.encoding) << each.expected.text;
        EXPECT_EQ(result.hadBom, each.expected.hadBom) << each.expected.text;
        EXPECT_EQ(result.validUtf8, each.expected.validUtf8) << each.expected.text;
    }
}

TEST(Names, ColorTagsAreStripped) {
    struct {
        std::string text, normal, plain;
    } cases[] = {
        {"<color=red>A<color=blue>B</color>", "<c=red>A<c><c=blue>B<c>", "AB"},
        {"<COLOR=#00FF00>x", "<c=green>x", "x"},
        {"< color= Teal >x", "<c=teal>x", "x"},
        {"<color=>a<font=3>b", "<color=>a<font=3>b", "<color=>a<font=3>b"},
        {"a<c=b", "a<c=b", "a<c=b"},
    };
    for (const auto& each : cases) {
        // A second colour closes the one still open, hence the <c> between A and B, but a colour
        // open at the end stays open. Tags without a usable colour remain as plain text.
        EXPECT_EQ(NormalizeColorTags(each.text), each.normal);
        EXPECT_EQ(StripColorTags(each.text), each.plain);
    }
    EXPECT_EQ(NormalizeName(Tcvn3("<color=yellow>Ánh\u00A0Kiếm</color>")), "Ánh Kiếm");
}

TEST(Names, FoldForSearching) {
    struct {
        std::string text, folded;
    } cases[] = {
        {"Nguyễn Văn Ánh", "nguyen van anh"},
        {"ĐÌNH Ỹ ự 12", "dinh y u 12"},
        {"e\u0302\u0301", "e"},
        {"中ß", ""},
        {"X\xFFY", "x\xFFy"},
    };
    // Combining marks and letters without an ASCII base are dropped, while a byte that is not
    // UTF-8, such as FF, passes through unchanged.
    for (const auto& each : cases) EXPECT_EQ(FoldVietnameseToAsciiLower(each.text), each.folded);
}
