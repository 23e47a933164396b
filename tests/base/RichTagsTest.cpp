/*
 * Checks the way of rich text from its many spellings of tags, or from binary control records, to
 * one normal form in TCVN3. NormalizeRichControlTags settles the spelling, and ToTcvn3RichText
 * also turns records into tags and changes the encoding. The last test runs these functions and
 * the layout helpers over damaged input, where mostly the bounds of the results count.
 */
#include "base/text/EncodedText.h"
#include "base/text/LineLayout.h"
#include "base/text/Literals.h"
#include "base/text/NameFold.h"
#include "base/text/RichTags.h"
#include "tests/base/Damage.h"

#include <gtest/gtest.h>

using namespace ServerTextNormalize;
using namespace std::string_literals;

TEST(RichTags, EverySpellingBecomesTheNormalOne) {
    const std::string far(40, '.');
    // Colours with a known value become names, others stay as trimmed lower-case text, even 256 or
    // -1. Picture numbers rise by one, so <pic=12> gives (:13), while 70000 or no number drops the
    // tag. A line break tag cut off by the end still breaks the line, but an unfinished colour tag
    // stays as text.
    const std::pair<std::string, std::string> cases[] = {
        {"<COLOR = Red>Hi</color>", "<c=red>Hi<c>"},
        {"<c=#FF0000><color=0xff0000><c=255, 0,255 >", "<c=red><c=red><c=pink>"},
        {"<c=#6464FF><c=#EABD0B><c=Violet>", "<c=blue><c=yellow><c=purple>"},
        {"<c= Chartreuse ><c=#FF00><c=1,2,256><c=-1,2,3>", "<c=chartreuse><c=#ff00><c=1,2,256><c=-1,2,3>"},
        {"<color><c=>", "<c><c>"},
        {"<pic=0><pic= 12 ><pic=smile><pic=70000><pic>", "(:1)(:13)(:smile)"},
        {"<bclr=red>x</bclr><link=item1>Sword<player= Ann >", "xSwordAnn"},
        {"<b>bold</b> <> < a < b", "<b>bold</b> <> < a < b"},
        {"a<br>b<p/>c</p>d<ENTER>e<newline=1>f", "a\nb\nc\nd\ne\nf"},
        {R"(a\r\nb\nc\rd\te)", "a\nb\nc\nd\\te"},
        {"x nter>y winter> >R>", "x \ny winter> >\n"},
        {"(:<br>)<br>(:<br>", "(:<br>)\n(:<br>"},
        {"(:", "(:"},
        {"abc<br", "abc\n"},
        {"a<p " + far, "a\n"},
        {"<hello " + far + ">", "<hello " + far + ">"},
        {"<c=red", "<c=red"},
    };
    for (const auto& [text, normal] : cases) EXPECT_EQ(NormalizeRichControlTags(text), normal);
}

TEST(RichTags, ToTcvn3) {
    // Read in order: 02 with the colour EA BD 0B, which is yellow, the text OK, and 03 to end the
    // colour; a record from 04 to 05 that leaves nothing; then 06 with the picture number 4, low
    // byte first, which gives (:5). The s suffix keeps the zero at the end.
    const std::string records = "\x02\xEA\xBD\x0BOK\x03\x04\x01\x02\x03\x05\x06\x04\x00"s;
    struct {
        std::string text;
        ZqSourceEncoding encoding;
        std::string expected;
    } cases[] = {
        {"<color=red>Tiền", ZqSourceEncoding::Utf8, Tcvn3("<c=red>Tiền")},
        {records + Tcvn3("TỨ\x08"), ZqSourceEncoding::Tcvn3, Tcvn3("<c=yellow>OK<c>(:5)TỨ")},
        {records + "Tiền\x11", ZqSourceEncoding::Utf8, Tcvn3("<c=yellow>OK<c>(:5)Tiền")},
        {"OK", ZqSourceEncoding::Auto, ""},
    };
    for (const auto& each : cases) {
        // The encoding has to be named here: Auto gives an empty text even for plain ASCII.
        EXPECT_EQ(ToTcvn3RichText(EncodedText(each.text), each.encoding), each.expected);
    }
}

TEST(Texts, DamagedOnesAreReadWithinTheirBytes) {
    const std::string good = "\x02\xFF\x00\x00<color=red>"s + Gbk("你好") + "\x07\x03\x00xyz"s + Tcvn3("Tiền") +
                             "\x06\x05\x00<pic=12>(:7)\\n<p>\x04\x01\x02\x03\x05 <c=1,2,3>Ừ"s;
    WithDamagedCopies(good, [](const std::string& text) {
        EXPECT_LE(EncodedTextLength(text), text.size());
        for (uint32_t encoding = 0; encoding < 7; ++encoding) {
            const auto source = ZqSourceEncoding(encoding);
            const auto decoded = DecodeDisplayText(text, {source, ZqDecodeMode::ShopRichText, true, true});
            // Decoding from the other encodings has to yield valid UTF-8 whatever the bytes are;
            // text declared as UTF-8 may be found invalid instead.
            EXPECT_TRUE(text.empty() || source == ZqSourceEncoding::Utf8 || decoded.validUtf8);
            ToTcvn3RichText(EncodedText(text), source);
            ToTcvn3RichText(text, source);
        }
        const std::string encoded(TEncodeText(text).bytes());
        // Encoding may shorten a text but not lengthen it, and its result has to be one that
        // EncodedTextLength accepts to the last byte.
        EXPECT_LE(encoded.size(), text.size());
        EXPECT_EQ(EncodedTextLength(encoded), encoded.size());
        for (const std::string& each : {text, encoded}) {
            EXPECT_LE(TGetEncodeStringLineHeadPos(each, 2, 7, 12), each.size());
            EXPECT_LE(TGetLimitLenEncodedString(each, 12, 7, 20, 3).size(), 19u);
            EXPECT_EQ(TRemoveCtrlInEncodedText(EncodedText(each)).find_first_of("\x02\x04\x06"), std::string::npos);
            // The result is dropped here, as with the two calls below: they run just to show that
            // damaged text is read without leaving its bytes.
            TGetEncodedTextEffectCtrls(each);
        }
        StripColorTags(text);
        FoldVietnameseToAsciiLower(text);
    });
}
