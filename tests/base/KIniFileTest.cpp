/*
 * Loads ini texts into KIniFile and checks which lines count, how values convert, and that written
 * text reads back the same. The texts come straight from a string, from a file in a fresh game
 * folder, or behind a packed header. KResourceIniFile reads the packaged layout files and is more
 * lenient about blanks, so its rules are tested separately.
 */
#include "base/data/KIniFile.h"
#include "base/data/KResourceIniFile.h"
#include "tests/base/Damage.h"
#include "tests/base/GameFolder.h"

#include <cstring>
#include <gtest/gtest.h>

static KIniFile IniOf(std::string_view text) {
    KIniFile ini;
    EXPECT_TRUE(ini.LoadText(text));
    return ini;
}

// Builds a header of 16 bytes, the word PACK and three 32-bit numbers, followed by the text as it
// is. Both sizes are the same because nothing is compressed.
static std::string PackedIni(std::string_view text, uint32_t method = 0) {
    const auto size = static_cast<uint32_t>(text.size());
    const uint32_t numbers[] = {size, size, method};
    std::string bytes = "PACK" + std::string(12, '\0') + std::string(text);
    std::memcpy(bytes.data() + 4, numbers, sizeof(numbers));
    return bytes;
}

TEST(KIniFile, WhichLinesCount) {
    const auto ini = IniOf(
        "\xEF\xBB\xBF"
        "a=1\r\n"
        " b=2\n;c=3\n_d=4\r"
        "[Main] ; a comment\nx=1\n[Main]\nkey = a = b\nbare\n[Empty]\n[Other]\ny=1\n[Main]\nkey2=2\ny=1\ny=2");
    const struct {
        const char *section, *key, *value;
    } rows[] = {
        {"MAIN", "a", "1"},         {"MAIN", "b", nullptr},   {"Main", "x", nullptr},
        {"Main", "key ", " a = b"}, {"Main", "key", nullptr}, {"[Main]", "bare", ""},
        {"Main", "key2", "2"},      {"Main", "y", "2"},       {"main", "y", nullptr},
    };
    // Keys before the first header belong to MAIN. A key is what stands before the first equals
    // sign, blanks included, so "key " is found and "key" is not. A repeated header continues its
    // section, and of two equal keys the last wins. Letter case counts.
    for (const auto& r : rows) {
        const auto* value = ini.GetValue(r.section, r.key);
        EXPECT_EQ(value ? value->c_str() : "(none)", std::string(r.value ? r.value : "(none)")) << r.section << r.key;
    }
    // A header without keys makes no section that can be found.
    EXPECT_FALSE(ini.IsSectionExist("Empty"));
    EXPECT_EQ(ini.GetSectionCount(), 4);
}

TEST(KIniFile, TypedValues) {
    const auto ini =
        IniOf("i=12x\nf=1.5\nT=True\nt=true\none=3\nmany=3,4,5\ngap=3 ,4\nfs=1.5, 2.5\nrect= 1, -2 ,3,4\nhex=0AFF");
    EXPECT_EQ(ini.GetInteger("MAIN", "i", 7), 12);
    EXPECT_EQ(ini.GetInteger("MAIN", "none", 7), 7);
    EXPECT_EQ(ini.GetFloat("MAIN", "f"), 1.5f);
    EXPECT_TRUE(ini.GetBool("MAIN", "T"));
    // Only some spellings are understood: true in small letters gives false, even though the
    // default is true.
    EXPECT_FALSE(ini.GetBool("MAIN", "t", true));

    int a = -1, b = -1;
    EXPECT_FALSE(ini.GetInteger2("MAIN", "none", a, b));
    EXPECT_EQ(a, -1);
    EXPECT_TRUE(ini.GetInteger2("MAIN", "one", a, b));
    // The key exists, so the call succeeds and the missing second number becomes 0; without the
    // key both numbers stay untouched.
    EXPECT_EQ(std::pair(a, b), std::pair(3, 0));
    EXPECT_TRUE(ini.GetInteger2("MAIN", "many", a, b));
    EXPECT_EQ(std::pair(a, b), std::pair(3, 4));

    int numbers[3] = {-1, -1, -1};
    // The blank before the comma ends the list after 3, and the rest of the array keeps its
    // values. A blank after a comma does no harm, as the floats show.
    EXPECT_EQ(ini.GetInts("MAIN", "gap", numbers), 1);
    EXPECT_EQ(numbers[1], -1);
    EXPECT_EQ(ini.GetInts("MAIN", "many", numbers), 3);
    float floats[3] = {};
    EXPECT_EQ(ini.GetFloats("MAIN", "fs", floats), 2);
    EXPECT_EQ(floats[1], 2.5f);

    tagRECT rect;
    EXPECT_TRUE(ini.GetRect("MAIN", "rect", rect));
    EXPECT_EQ(rect.top, -2);
    EXPECT_EQ(rect.bottom, 4);

    uint8_t bytes[3] = {1, 1, 1};
    // Four hex digits make two bytes, so the size must be exactly 2. With 3 nothing is written.
    EXPECT_FALSE(ini.GetStruct("MAIN", "hex", bytes));
    EXPECT_EQ(bytes[0], 1);
    EXPECT_TRUE(ini.GetStruct("MAIN", "hex", std::span(bytes, 2)));
    EXPECT_EQ(bytes[0] << 8 | bytes[1], 0x0AFF);
}

TEST(KIniFile, WritesWhatReadsBackTheSame) {
    KIniFile ini;
    const struct {
        const char *section, *key, *value;
        bool taken;
    } rows[] = {
        {"S", "k", "v=w ", true}, {"S", "k", "v\nx=1", false}, {"S", "k=", "v", false},
        {"S", " k", "v", false},  {"S", "", "v", false},       {"S\r", "k", "v", false},
    };
    // Refused is whatever would come back as something else: a line break in a value would start a
    // new line, and an equals sign in a key would move the split. An equals sign or a blank at the
    // end of a value is kept.
    for (const auto& r : rows) EXPECT_EQ(ini.WriteString(r.section, r.key, r.value), r.taken) << r.key << r.value;
    EXPECT_EQ(ini.Text(), "[S]\r\nk=v=w \r\n\r\n");

    const uint8_t bytes[] = {0x0A, 0xFF};
    ini.WriteInteger("T", "1", -5);
    ini.WriteStruct("T", "2", bytes);
    ini.WriteFloat2("T", "3", 1, 0.5);
    ini.EraseKey("T", "1");
    ini.WriteInteger2("T", "2b", 3, 4);
    ini.EraseSection("S");
    // Erasing a section takes its keys but leaves the header, and a new key goes behind the
    // existing ones.
    EXPECT_EQ(ini.Text(), "[S]\r\n\r\n[T]\r\n2=0AFF\r\n3=1.000000,0.500000\r\n2b=3,4\r\n\r\n");

    // An empty key starts the walk, and each call then goes on from the key it is given.
    std::string keys, key, section;
    while (ini.GetNextKey("T", key)) keys += key + " ";
    EXPECT_EQ(keys, "2 3 2b ");
    while (ini.GetNextSection(section)) keys += section;
    EXPECT_EQ(keys, "2 3 2b [S][T]");
}

TEST(KIniFile, LoadsAndSaves) {
    GameFolder folder;
    KIniFile ini;
    EXPECT_FALSE(ini.Load("\\a.ini"));
    EXPECT_TRUE(ini.Load("\\a.ini", true));
    EXPECT_EQ(engine::fileSize(engine::storage() + "a.ini"), 0);

    ini.WriteString("S", "k", "v");
    ASSERT_TRUE(ini.Save("\\a.ini"));
    // Saving makes the file but not the folder around it.
    EXPECT_FALSE(ini.Save("\\no folder\\a.ini"));
    KIniFile other;
    ASSERT_TRUE(other.Load("A.ini"));
    EXPECT_EQ(other.GetString("S", "k"), "v");
}

TEST(KIniFile, PackedForm) {
    EXPECT_EQ(IniOf(PackedIni("[S]\nk=v", 2)).GetString("S", "k"), "v");
    KIniFile ini;
    EXPECT_FALSE(ini.LoadText(PackedIni("[S]\nk=v", 1)));
    // Of the 23 bytes 20 are left, so the header promises 7 bytes of text where 4 remain.
    EXPECT_FALSE(ini.LoadText(PackedIni("[S]\nk=v").substr(0, 20)));
    WithDamagedCopies(PackedIni("[S]\nk=v\n[T]\nx=1,2\n"), [&](const std::string& bytes) {
        // A damaged text may still load, but a failed load must not leave sections behind.
        EXPECT_TRUE(ini.LoadText(bytes) || ini.GetSectionCount() == 0);
    });
}

TEST(KResourceIniFile, TrimsAndComments) {
    GameFolder folder;
    folder.AddPackaged(
        "layouts/a.ini",
        "x=0\r\n[Main]\r\n\r\n  MarginX = 12 \r\n# c=1\n;c=1\nx=1\n[ ]\ny=1\n[open\n[ Main ] tail\nx=2\nz\n =3");
    KResourceIniFile ini;
    ASSERT_TRUE(ini.Load("\\layouts\\a.ini"));
    const struct {
        const char *section, *key, *value;
    } rows[] = {
        {"Main", "MarginX", "12"}, {"Main", "x", "2"}, {"main", "x", "-"}, {"", "y", "-"},
        {"Main", "z", "-"},        {"Main", "c", "-"},
    };
    // The header with blanks inside and a tail behind it still means Main, so x=2 replaces x=1.
    // The line z has no equals sign and gives no key.
    for (const auto& r : rows) EXPECT_EQ(ini.GetString(r.section, r.key, "-"), r.value) << r.key;
    EXPECT_FALSE(ini.Load("\\layouts\\b.ini"));
    // A failed load also drops what the object held before.
    EXPECT_EQ(ini.GetValue("Main", "x"), nullptr);
}
