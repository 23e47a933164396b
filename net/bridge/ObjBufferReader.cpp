/*
 * Renders the values of a script command as text and checks them on the way. The schema gives the
 * types of the outer values, one digit each, while keys and values inside a table carry a type
 * byte of their own. All reading goes through one PacketReader, and the first failure sets an
 * error that stops the rest. What is shown is cut short, but everything is still read, so that the
 * count of consumed bytes is right.
 */
#include "net/bridge/ObjBufferReader.h"

#include <algorithm>
#include <bit>
#include <charconv>

constexpr uint32_t kLongestString = 4096, kShownBytes = 96;
constexpr uint32_t kMostEntries = 256, kShownEntries = 6;
constexpr int kTooDeep = 4;  // a table's entries lie one deeper than the table, and tables among them another one

std::optional<ScriptText> ScriptValueSchemaToText(const char* schema, std::span<const uint8_t> buffer) {
    if (!schema) return {};
    ZQLinuxScriptProtocol::ObjBufferReader reader(buffer);
    std::string text = reader.ReadSchema(schema);
    // An empty schema gives empty text, and is exact only for an empty buffer; a null schema gives
    // no result at all.
    return ScriptText{std::move(text), buffer.size() - reader.Left(), !reader.HasError() && reader.Left() == 0};
}

namespace ZQLinuxScriptProtocol {

std::string ObjBufferReader::Fail(const char* error) {
    m_error = true;
    return error;
}

std::string ObjBufferReader::ReadSchema(const char* schema) {
    std::string text;
    for (const char* each = schema; *each && !m_error; each++) {
        if (each != schema) text += ';';
        const auto type = static_cast<ScriptValueType>(*each - '0');
        const bool isKnown = type >= ScriptValueType::Number && type <= ScriptValueType::Nil;
        // Depth -1 puts an outer table at 0, a table in it at 2 and one in that at 4, where
        // entries are refused. So a third level passes only if empty.
        text += isKnown ? ReadTaggedObjectByType(type, -1) : Fail("bad-schema-type");
    }
    return text;
}

std::string ObjBufferReader::ReadNumber() {
    const auto number = std::bit_cast<double>(m_in.u64());
    if (!m_in.ok()) return Fail("bad-number");
    char text[32];
    // Fifteen digits hide the rounding of binary fractions: the sum of 0.1 and 0.2 shows as 0.3.
    // The 32 characters hold the longest such text.
    const auto end = std::to_chars(text, std::end(text), number, std::chars_format::general, 15).ptr;
    return {text, end};
}

std::string ObjBufferReader::ReadString() {
    const uint32_t length = m_in.u32();
    // The limit is tested before the bytes are taken; 4096 itself still passes.
    if (m_error || length > kLongestString) return Fail("bad-string");
    auto bytes = m_in.bytes(length);
    if (!m_in.ok()) return Fail("bad-string");
    // Only one closing zero is dropped; others show as \x00.
    if (!bytes.empty() && bytes.back() == 0) bytes = bytes.first(bytes.size() - 1);

    std::string text = "\"";
    for (const uint8_t byte : bytes.first(std::min<size_t>(bytes.size(), kShownBytes))) AppendEscaped(text, byte);
    if (bytes.size() > kShownBytes) text += "...";
    return text += '"';
}

void ObjBufferReader::AppendEscaped(std::string& text, uint8_t byte) {
    static constexpr char kDigits[] = "0123456789abcdef";
    // The backslash goes in front, and the character itself follows as printable. A line feed
    // becomes \x0a, which keeps the text on one line.
    if (byte == '\\' || byte == '"') text += '\\';
    if (byte >= 0x20 && byte <= 0x7E) {
        text += static_cast<char>(byte);
    } else {
        text += {'\\', 'x', kDigits[byte >> 4], kDigits[byte & 15]};
    }
}

std::string ObjBufferReader::ReadTable(int depth) {
    const uint32_t count = m_in.u32();
    if (!m_in.ok()) return Fail("bad-table");
    if (count > kMostEntries) return Fail("huge-table");

    std::string text = "table(" + std::to_string(count) + "){";
    for (uint32_t i = 0; i < count; i++) {
        // Two declarations in a row fix the order, key before value; as arguments of one call they
        // could be read in either order.
        const std::string key = ReadEntryPart(depth), value = ReadEntryPart(depth);
        // Replaces the text built so far, and the name of the inner error with it.
        if (m_error) return "bad-table-entry";
        if (i < kShownEntries) text += (i ? "," : "") + key + "=" + value;
    }
    if (count > kShownEntries) text += ",...";
    return text += '}';
}

std::string ObjBufferReader::ReadEntryPart(int depth) {
    // The error is tested first, so after a bad key the value isn't read.
    if (m_error || depth >= kTooDeep || m_in.left() == 0) return Fail("bad-table-entry");
    return ReadTaggedObjectByType(static_cast<ScriptValueType>(m_in.u8()), depth + 1);
}

std::string ObjBufferReader::ReadTaggedObjectByType(ScriptValueType type, int depth) {
    switch (type) {
        case ScriptValueType::Number: return ReadNumber();
        case ScriptValueType::String: return ReadString();
        case ScriptValueType::Table: return ReadTable(depth + 1);
        case ScriptValueType::Nil: return "nil";
        default: return Fail("bad-object-type");
    }
}

}  // namespace ZQLinuxScriptProtocol
