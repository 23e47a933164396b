/*
 * Checks the two readers of script values on buffers written in the word notation of MessageBytes.
 * ScriptValueSchemaToText takes the types of the outer values from a schema and gives one line of
 * text; ScriptValueParser builds a tree of nodes from a table. Inside a table a type byte precedes
 * each key and value: 1 for a number, 2 for a text, 3 for a table, 4 for nil. Damaged buffers go
 * through both readers.
 */
#include "net/bridge/ObjBufferReader.h"
#include "net/bridge/ScriptValueNode.h"
#include "tests/base/Damage.h"
#include "tests/net/MessageBytes.h"

#include <bit>
#include <cmath>
#include <gtest/gtest.h>

static std::string Repeat(int count, const std::string& words) {
    std::string all;
    // The space keeps the last word of one copy apart from the first word of the next.
    for (int i = 0; i < count; i++) all += words + " ";
    return all;
}

// Numbers 1 and 2.5 as a table holds them, and without their type.
static const std::string kOne = "01 00*6 F0 3F ", kPlainOne = "00*6 F0 3F ", kPlainTwoAndHalf = "00*6 04 40 ";

TEST(ScriptValues, AsText) {
    const std::string pair = "04 04 ",
                      table = "01 00*3 ";  // an entry without key and value; the count of a table with one
    // Exact means that the values used up the buffer without an error. With schema "14" nil takes
    // no byte, so the 00 after the number is left over and the row is not exact. A text of 97
    // letters is cut after 96 and a table after six entries, yet both stay exact, because cutting
    // shortens only what is shown. An error word stands where the value would be. A third level of
    // tables is read only while it is empty.
    const struct {
        const char* schema;
        std::string buffer, text;
        bool exact;
    } rows[] = {
        {"", "", "", true},
        {"", "00", "", false},
        {"113", kPlainOne + kPlainTwoAndHalf + "00*4", "1;2.5;table(0){}", true},
        {"14", kPlainOne + "00", "1;nil", false},
        {"2", "05 00*3 'abc' 00 'd'", R"("abc\x00d")", true},
        {"2", "04 00*3 'abc' 00", R"("abc")", true},
        {"2", R"(05 00*3 '"\' 0A 7F FF)", R"("\"\\\x0a\x7f\xff")", true},
        {"2", "61 00*3 41*97", '"' + std::string(96, 'A') + "...\"", true},
        {"3", "07 00*3 " + Repeat(7, kOne + "04"), "table(7){1=nil,1=nil,1=nil,1=nil,1=nil,1=nil,...}", true},
        {"3", table + "04 03 " + table + pair, "table(1){nil=table(1){nil=nil}}", true},
        {"3", table + "04 03 " + table + "04 03 00*4", "table(1){nil=table(1){nil=table(0){}}}", true},

        {"11", "00*7", "bad-number", false},
        {"21", "04 00*3 'abc'", "bad-string", false},
        {"2", "01 10 00*2 41*4097", "bad-string", false},
        {"3", "00*3", "bad-table", false},
        {"3", "2C 01 00*2 " + Repeat(300, pair), "huge-table", false},
        {"3", "02 00*3 " + pair + "04", "bad-table-entry", false},
        {"3", table + "04 05", "bad-table-entry", false},
        {"3", table + "04 03 " + table + "04 03 " + table + pair, "bad-table-entry", false},
        {"51", "00*16", "bad-schema-type", false},
    };
    for (const auto& row : rows) {
        const auto read = ScriptValueSchemaToText(row.schema, MessageBytes(row.buffer));
        ASSERT_TRUE(read);
        EXPECT_EQ(read->text, row.text) << row.buffer;
        EXPECT_EQ(read->exact, row.exact) << row.buffer;
    }
    // A null schema gives no result at all, whereas an empty one gives an empty text.
    EXPECT_FALSE(ScriptValueSchemaToText(nullptr, {}));
}

static std::string NumberWords(double number) {
    // The bytes are taken in the order of the machine's memory, which matches the buffer's low
    // byte first on a little-endian machine.
    const auto bits = std::bit_cast<std::array<uint8_t, 8>>(number);
    return "01 " + MessageWords({bits.begin(), bits.end()}) + " ";
}
static std::string TextWords(const std::string& text) {
    // Only the lowest byte of the length is written, so a text must stay below 256 characters.
    return "02 " + MessageWords({static_cast<uint8_t>(text.size())}) + " 00*3 '" + text + "' ";
}

TEST(ScriptValues, AsTree) {
    // Keys are rounded: 2.6 becomes 3, and NAN becomes 0, where "zero" replaces the earlier
    // "only-named". The last entry has nil as its key and must not upset the rest.
    const std::string words = "07 00*3 " + NumberWords(2.6) + TextWords("third") +  //
                              NumberWords(0) + TextWords("only-named") +            //
                              NumberWords(1e300) + "04 " + NumberWords(NAN) + TextWords("zero") + TextWords("nPrice") +
                              NumberWords(1e10) +                                              //
                              TextWords("tbProp") + "03 01 00*3 " + kOne + NumberWords(7.9) +  //
                              "04 " + kOne;
    const auto buffer = MessageBytes(words);
    ScriptValueNode table;
    ASSERT_TRUE(ScriptValueParser(buffer).ParseTable(table, 0));

    // Key 3 takes the place at index 2, and the places before it are filled with nodes of the
    // default type. Key 0 has a name but no place. The size is asserted since the next lines index
    // into the array.
    ASSERT_EQ(table.array.size(), 3);  // a number far out of range takes no place
    EXPECT_EQ(table.array[0]->type, ScriptValueType{});
    EXPECT_EQ(table.array[2]->text, "third");
    EXPECT_EQ(table.fields.at("3").text, "third");
    EXPECT_EQ(table.fields.at("0").text, "zero");
    // Values, unlike keys, are cut rather than rounded: 7.9 reads as 7, and 1e10 is held at
    // INT_MAX. A field that is missing or holds a text gives the fallback.
    EXPECT_EQ(table.GetNumberField("nPrice", 0), INT_MAX);
    EXPECT_EQ(table.GetNumberField("3", -1), -1);
    EXPECT_EQ(table.GetNumberField("nCount", -1), -1);
    EXPECT_EQ(table.fields.at("tbProp").GetNumberField("1", 0), 7);

    // Nothing is expected of the results: a damaged copy only has to be read to an end by both
    // readers without a crash.
    WithDamagedCopies({reinterpret_cast<const char*>(buffer.data()), buffer.size()}, [](const std::string& damaged) {
        const std::vector<uint8_t> copy(damaged.begin(), damaged.end());
        ScriptValueNode node;
        ScriptValueParser(copy).ParseTable(node, 0);
        ScriptValueSchemaToText("3", copy);
    });
}

TEST(ScriptValues, TreeIsRefused) {
    const std::string nested = "01 00*3 04 03 ";
    // The limits are stricter or looser than those for text: four tables around an empty one pass,
    // five do not. 513 entries (01 02) and a text of 8193 bytes (01 20) are refused although all
    // their bytes are there.
    const struct {
        std::string buffer;
        bool isSound;
    } rows[] = {
        {Repeat(4, nested) + "00*4", true},
        {Repeat(5, nested) + "00*4", false},  // too deep
        {"01 00*3 04 05", false},
        {"01 02 00*2 " + Repeat(513, "04 04"), false},
        {"01 00*3 04 02 01 20 00*2 41*8193", false},
        {"01 00*3 04 02 02 00*3 41", false},
    };
    for (const auto& row : rows) {
        ScriptValueNode node;
        // The temporary buffer lives until the end of this whole expression, so the parser may
        // refer to it while it reads.
        EXPECT_EQ(ScriptValueParser(MessageBytes(row.buffer)).ParseTable(node, 0), row.isSound) << row.buffer;
    }
}
