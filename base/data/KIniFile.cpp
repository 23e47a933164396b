/*
 * Holds settings as a list of sections, each with a list of keys in the order of their first
 * appearance, beside maps from a name's id to its position in the list. LoadText takes plain or
 * packed text, Parse cuts it into lines, and SetKeyValue enters the keys; the Write methods reach
 * it too, after the checks in WriteString. Values stay text, which the getters fetch through
 * GetValue and convert on each call. List and map must change together, or a lookup lands on the
 * wrong entry.
 */
#include "base/data/KIniFile.h"

#include "base/common/KCodec.h"
#include "base/common/KStrBase.h"
#include "base/file/KFile.h"
#include "base/file/KPakFile.h"
#include "base/file/Path.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace {

/// Packed settings: this header and then the text, which no codec changes.
struct PackedHeader {
    char signature[4];
    uint32_t unpacked, packed;
    int32_t method;  ///< see g_InitCodec
};
// The header is copied byte for byte from the file, so padding or a wider field would shift what
// is read.
static_assert(sizeof(PackedHeader) == 16);
constexpr std::string_view kPacked = "PACK";

constexpr std::string_view kLineEnds = "\r\n";

// Parse takes only lines that begin with an ASCII letter or digit as keys; this passes over empty
// lines, section lines and those that begin with a sign such as ";".
bool BeginsKey(std::string_view line) {
    const char c = line.empty() ? '\0' : line.front();
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

std::string Bracketed(std::string_view section) {
    // Sections are stored and looked up with their brackets, so "Main" and "[Main]" mean the same
    // one. A name that begins with a bracket is taken as it stands, including anything behind the
    // closing one.
    return section.starts_with('[') ? std::string(section) : "[" + std::string(section) + "]";
}

bool IsOneLine(std::string_view text) { return text.find_first_of(kLineEnds) == text.npos; }

/// Reads numbers that are separated by "," alone; a blank may stand before a number, not after it.
template <class Number, class Convert>
int ReadNumbers(const std::string* value, std::span<Number> out, Convert convert) {
    if (!value) return 0;
    // strtol and strtof need the terminating zero that c_str guarantees; it stops them at the end
    // of the value.
    const char* at = value->c_str();
    int count = 0;
    for (auto& number : out) {
        char* end = nullptr;
        const auto read = static_cast<Number>(convert(at, &end));
        // Nothing could be read, so this number and those after it keep what the caller put there.
        if (end == at) break;
        number = read;
        count++;
        // "1, 2,3 ,4" gives three numbers, because the blank after the 3 ends the list.
        if (*end != ',') break;
        at = end + 1;
    }
    return count;
}

std::pair<std::string_view, std::string_view> SplitAtComma(std::string_view value) {
    const auto comma = std::min(value.find(','), value.size());
    // Without a comma the second part is empty, which the number readers turn into 0.
    return {value.substr(0, comma), value.substr(std::min(comma + 1, value.size()))};
}

uint8_t HexDigit(char c) { return static_cast<uint8_t>(c >= '0' && c <= '9' ? c - '0' : c - 'A' + 10); }

}  // namespace

bool KIniFile::Load(std::string_view name, bool create, PackName form) {
    // The old settings go first, so a failed load leaves the object empty.
    Clear();
    if (name.empty()) return false;
    if (KPakFile::TakeText(name, form, [this](const std::string& text) { return LoadText(text); })) return true;
    if (!create || KPakFile().Open(name, form)) return false;  // a damaged file is no missing one
    KFile().Create(name);
    return true;
}

bool KIniFile::LoadText(std::string_view bytes) {
    Clear();
    if (!bytes.starts_with(kPacked)) {
        Parse(bytes);
        return true;
    }
    PackedHeader header;
    if (bytes.size() < sizeof(header)) return false;
    std::memcpy(&header, bytes.data(), sizeof(header));
    bytes.remove_prefix(sizeof(header));
    // As the text is stored unchanged, both sizes must agree, and the bytes that are there must
    // reach as far as the header says. Bytes beyond that are ignored.
    if (!g_InitCodec(header.method) || header.packed != header.unpacked || header.packed > bytes.size()) return false;
    Parse(bytes.substr(0, header.packed));
    return true;
}

void KIniFile::Parse(std::string_view text) {
    // A byte-order mark left in place would hide the first section or key, as the line would begin
    // with neither a bracket nor a letter.
    text = WithoutBom(text);
    // Keys before the first section line go to "[MAIN]".
    std::string_view section = "MAIN";
    while (!text.empty()) {
        const auto line = text.substr(0, text.find_first_of(kLineEnds));
        // One line-end byte is removed at a time, so "\r\n" leaves an empty line in between, which
        // BeginsKey rejects. Files with a single "\r" or "\n" are read by the same loop.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        // A section line by itself stores nothing; the section comes into being with its first
        // key.
        if (line.starts_with('[')) section = line;
        if (!BeginsKey(line)) continue;
        // The first "=" divides the line: "a=b=c" is key "a" with value "b=c". A line without one
        // is a key with an empty value. Blanks are kept, so "a = 1" has the key "a " with a blank
        // at its end.
        const auto equals = std::min(line.find('='), line.size());
        SetKeyValue(section, line.substr(0, equals), line.substr(std::min(equals + 1, line.size())));
    }
}

bool KIniFile::Save(std::string_view name) const { return KFile::Save(name, Text()); }

// The text is built from the lists alone, so comments of a loaded file are gone after saving, and
// packed settings come out plain.
std::string KIniFile::Text() const {
    std::string text;
    for (const auto& section : m_sections) {
        text.append(section.name).append("\r\n");
        for (const auto& key : section.keys) text.append(key.name).append("=").append(key.value).append("\r\n");
        text.append("\r\n");
    }
    return text;
}

void KIniFile::Clear() { *this = KIniFile(); }

const KIniFile::Section* KIniFile::FindSection(std::string_view name) const {
    // Only ids are compared, so names to which g_FileName2Id gives the same id are one section.
    // The pointer returned is good until the sections change, since adding one may move them.
    const auto place = m_places.find(g_FileName2Id(Bracketed(name)));
    return place == m_places.end() ? nullptr : &m_sections[place->second];
}

const std::string* KIniFile::GetValue(std::string_view section, std::string_view key) const {
    const auto* found = FindSection(section);
    if (!found) return nullptr;
    const auto place = found->places.find(g_FileName2Id(key));
    return place == found->places.end() ? nullptr : &found->keys[place->second].value;
}

std::string KIniFile::GetString(std::string_view section, std::string_view key, std::string_view fallback) const {
    const auto* value = GetValue(section, key);
    return value ? *value : std::string(fallback);
}

int KIniFile::GetInteger(std::string_view section, std::string_view key, int fallback) const {
    const auto* value = GetValue(section, key);
    return value ? g_Atoi(*value) : fallback;
}

float KIniFile::GetFloat(std::string_view section, std::string_view key, float fallback) const {
    return static_cast<float>(GetDouble(section, key, fallback));
}

double KIniFile::GetDouble(std::string_view section, std::string_view key, double fallback) const {
    const auto* value = GetValue(section, key);
    return value ? g_Atof(*value) : fallback;
}

bool KIniFile::GetInteger2(std::string_view section, std::string_view key, int& first, int& second) const {
    const auto* value = GetValue(section, key);
    if (!value) return false;
    // Both parts are views into the stored value. "5" gives 5 and 0, and success means that the
    // key exists, not that two numbers were found.
    const auto [one, two] = SplitAtComma(*value);
    first = g_Atoi(one);
    second = g_Atoi(two);
    return true;
}

bool KIniFile::GetRect(std::string_view section, std::string_view key, tagRECT& rect) const {
    const auto* value = GetValue(section, key);
    if (!value) return false;
    std::string_view cursor = *value;
    // All four sides are set: "10,20" gives 10, 20, 0, 0. The comma may be missing, so "1 2 3 4"
    // is a rectangle too.
    for (auto* side : {&rect.left, &rect.top, &rect.right, &rect.bottom}) {
        *side = QVT_StringGetInt(cursor, 0);
        QVT_StringSkipSymbol(cursor, ',');
    }
    return true;
}

int KIniFile::GetInts(std::string_view section, std::string_view key, std::span<int> out) const {
    return ReadNumbers(GetValue(section, key), out,
                       [](const char* text, char** end) { return std::strtol(text, end, 10); });
}

bool KIniFile::GetStruct(std::string_view section, std::string_view key, std::span<uint8_t> out) const {
    const auto* value = GetValue(section, key);
    if (!value || value->size() / 2 != out.size()) return false;  // one digit too many is let pass
    // Lower-case digits work as well: HexDigit gives 0x2A for "a", and the extra bits are dropped
    // by the cast in the upper half and by the mask in the lower, so "a5" becomes 0xA5.
    for (size_t i = 0; i < out.size(); i++)
        out[i] = static_cast<uint8_t>(HexDigit((*value)[2 * i]) << 4 | (HexDigit((*value)[2 * i + 1]) & 0x0F));
    return true;
}

bool KIniFile::IsSectionExist(std::string_view section) const { return FindSection(section) != nullptr; }

void KIniFile::SetKeyValue(std::string_view section, std::string_view key, std::string_view value) {
    auto name = Bracketed(section);
    // A new section is entered under the current size of the list, which is the position that
    // push_back then gives it; nothing may be added in between.
    const auto [place, isNew] = m_places.try_emplace(g_FileName2Id(name), m_sections.size());
    if (isNew) m_sections.push_back({.name = std::move(name)});
    // The references are taken after push_back, which may move the sections.
    auto& [sectionName, keys, places] = m_sections[place->second];

    const auto [keyPlace, isNewKey] = places.try_emplace(g_FileName2Id(key), keys.size());
    if (isNewKey) keys.push_back({.name = std::string(key)});
    // A key that exists keeps its place and spelling and gets the new value, so of duplicate keys
    // in a file the last value counts.
    keys[keyPlace->second].value = value;
}

bool KIniFile::WriteString(std::string_view section, std::string_view key, std::string_view value) {
    // These checks make sure that a saved entry is read back as the same one: a line end would
    // split it, a key with another first character would be skipped, and "=" within the key would
    // move the cut. A refused entry changes nothing.
    if (!IsOneLine(section) || !IsOneLine(key) || !IsOneLine(value)) return false;
    if (!BeginsKey(key) || key.find('=') != key.npos) return false;
    SetKeyValue(section, key, value);
    return true;
}

bool KIniFile::WriteInteger(std::string_view section, std::string_view key, int value) {
    return WriteString(section, key, std::to_string(value));
}

bool KIniFile::WriteInteger2(std::string_view section, std::string_view key, int first, int second) {
    return WriteString(section, key, std::to_string(first) + "," + std::to_string(second));
}

bool KIniFile::WriteFloat(std::string_view section, std::string_view key, float value) {
    // to_string writes six decimals: 0.5 becomes "0.500000", and 0.0000001 is stored as zero.
    return WriteString(section, key, std::to_string(value));
}

bool KIniFile::WriteStruct(std::string_view section, std::string_view key, std::span<const uint8_t> data) {
    return data.size() <= 255 && WriteString(section, key, HexDigits(data));
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KIniFile::GetBool(std::string_view section, std::string_view key, bool fallback) const {
    const auto* value = GetValue(section, key);
    // Only a capital T at the beginning means true. "true" and "1" give false, not the fallback,
    // which is for a missing key.
    return value ? value->starts_with('T') : fallback;
}

bool KIniFile::GetFloat2(std::string_view section, std::string_view key, float& first, float& second) const {
    const auto* value = GetValue(section, key);
    if (!value) return false;
    const auto [one, two] = SplitAtComma(*value);
    first = static_cast<float>(g_Atof(one));
    second = static_cast<float>(g_Atof(two));
    return true;
}

int KIniFile::GetFloats(std::string_view section, std::string_view key, std::span<float> out) const {
    return ReadNumbers(GetValue(section, key), out,
                       [](const char* text, char** end) { return std::strtof(text, end); });
}

bool KIniFile::GetNextSection(std::string& section) const {
    size_t next = 0;
    // An empty name asks for the first section. The name returned has its brackets and can be
    // passed in again for the next; at the end it stays as it was and the result is false.
    if (!section.empty()) {
        const auto* found = FindSection(section);
        if (!found) return false;
        next = static_cast<size_t>(found - m_sections.data()) + 1;
    }
    if (next >= m_sections.size()) return false;
    section = m_sections[next].name;
    return true;
}

bool KIniFile::GetNextKey(std::string_view section, std::string& key) const {
    const auto* found = FindSection(section);
    if (!found) return false;
    size_t next = 0;
    if (!key.empty()) {
        const auto place = found->places.find(g_FileName2Id(key));
        // A key that was erased since the last call ends the walk here, so fetch the next key
        // before erasing the current one.
        if (place == found->places.end()) return false;
        next = place->second + 1;
    }
    if (next >= found->keys.size()) return false;
    key = found->keys[next].name;
    return true;
}

bool KIniFile::WriteFloat2(std::string_view section, std::string_view key, float first, float second) {
    return WriteString(section, key, std::to_string(first) + "," + std::to_string(second));
}

void KIniFile::EraseKey(std::string_view section, std::string_view key) {
    const auto found = m_places.find(g_FileName2Id(Bracketed(section)));
    if (found == m_places.end()) return;
    auto& [name, keys, places] = m_sections[found->second];
    const auto place = places.find(g_FileName2Id(key));
    if (place == places.end()) return;
    // The position is copied because erasing the map entry invalidates `place`, and the loop below
    // still needs it.
    const auto gone = place->second;
    keys.erase(keys.begin() + static_cast<std::ptrdiff_t>(gone));
    places.erase(place);
    // Keys behind the gap move up by one. With a, b, c at 0, 1, 2, erasing b makes the comparison
    // 1 for c alone, which then stands at 1.
    for (auto& [id, at] : places) at -= at > gone;
}

void KIniFile::EraseSection(std::string_view section) {
    const auto found = m_places.find(g_FileName2Id(Bracketed(section)));
    if (found == m_places.end()) return;
    // The section is emptied but keeps its place, so the positions in m_places stay valid. It
    // still counts as existing and Text writes its heading, but loading that text again does not
    // bring it back, as it has no keys.
    m_sections[found->second].keys.clear();
    m_sections[found->second].places.clear();
}
