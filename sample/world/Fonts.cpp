#include "base/text/ServerTextNormalize.h"
#include "base/text/ZqTextEncoding.h"
#include "sample/world/Contents.h"
#include "sample/world/FontLibrary.h"
#include "sample/world/WorldFiles.h"

#include <map>
#include <string>
#include <string_view>

static const std::string kInterfaceFont = "/usr/share/fonts/truetype/roboto/unhinted/RobotoTTF/Roboto-Medium.ttf";

// --- A font file: a directory of tables, then the tables, all numbers big-endian --------------------------------------------

namespace {

using Text = std::string;

uint32_t Read(std::string_view bytes, size_t at, int size) {
    uint32_t value = 0;
    for (const char c : bytes.substr(at, static_cast<size_t>(size))) value = value << 8 | static_cast<uint8_t>(c);
    return value;
}

void Write(Text& out, uint32_t value, int size) {
    while (size-- > 0) out += static_cast<char>(value >> 8 * size);
}

/// Sum of the 32-bit words; the last one is filled with zeros.
uint32_t Checksum(std::string_view table) {
    uint32_t sum = 0;
    for (size_t at = 0; at < table.size(); at += 4) {
        const auto word = table.substr(at, 4);
        sum += Read(word, 0, static_cast<int>(word.size())) << 8 * (4 - word.size());
    }
    return sum;
}

using Tables = std::map<Text, Text>;

Tables ReadTables(std::string_view font) {
    Tables tables;
    for (uint32_t i = 0; i < Read(font, 4, 2); i++) {
        const size_t entry = 12 + size_t{16} * i;
        tables[Text(font.substr(entry, 4))] = font.substr(Read(font, entry + 8, 4), Read(font, entry + 12, 4));
    }
    return tables;
}

Text WriteTables(const Tables& tables) {
    const auto count = static_cast<uint32_t>(tables.size());
    uint32_t power = 1, log = 0;
    while (power * 2 <= count) power *= 2, log++;
    Text font, data;
    Write(font, 0x00010000, 4);  // TrueType outlines
    for (const uint32_t number : {count, power * 16, log, (count - power) * 16}) Write(font, number, 2);
    for (const auto& [tag, table] : tables) {
        font += tag;
        Write(font, Checksum(table), 4);
        Write(font, static_cast<uint32_t>(12 + 16 * tables.size() + data.size()), 4);
        Write(font, static_cast<uint32_t>(table.size()), 4);
        data += table;
        data.resize((data.size() + 3) / 4 * 4);
    }
    return font + data;
}

/// A character map of single characters, for the Unicode of any plane.
Text CharacterMap(const std::map<char32_t, uint32_t>& glyphs) {
    const auto groups = static_cast<uint32_t>(glyphs.size());
    Text map;
    for (const uint32_t number : {0, 1, 3, 10}) Write(map, number, 2);  // version, one map: Windows, full Unicode
    Write(map, 12, 4);                                                  // that begins here
    Write(map, 12, 2);                                                  // in the form of groups
    Write(map, 0, 2);
    for (const uint32_t number : {16 + 12 * groups, 0u, groups}) Write(map, number, 4);
    for (const auto& [character, glyph] : glyphs)
        for (const uint32_t number : {uint32_t{character}, uint32_t{character}, glyph}) Write(map, number, 4);
    return map;
}

/// The interface font for TCVN3 texts: the letter of each byte stands at the character that Windows-1252 gives to this byte.
Text Tcvn3Font(std::string_view original) {
    FontLibrary library;
    const FT_Face face = library.Open(kInterfaceFont);
    std::map<char32_t, uint32_t> glyphs;
    for (unsigned byte = 1; byte < 256; byte++)
        if (const uint32_t glyph = FT_Get_Char_Index(face, ZqTextEncoding::Tcvn3ToUnicodeTable[byte]))
            glyphs[ServerTextNormalize::Cp1252Character(static_cast<uint8_t>(byte))] = glyph;

    auto tables = ReadTables(original);
    tables["cmap"] = CharacterMap(glyphs);
    return WriteTables(tables);
}

}  // namespace

void MakeFonts(WorldFiles& files) {
    const engine::Bytes unicode = engine::readFile(kInterfaceFont);
    const Text old = Tcvn3Font(engine::asText(unicode));
    for (const char* name : {"fonts/VNCOUR.TTF", "fonts/arial.ttf"}) files.Package(name, unicode);
    files.Package("fonts/VNCOUR_TCVN3.ttf", {old.begin(), old.end()});
}
