/*
 * Reads a tree of script values from a byte buffer by recursion: a value starts with its type, a
 * table's content with the count of its key and value pairs. All calls draw on the same reader, so
 * after a false the parse can't be taken up again. Strings, tables and depth have limits, which
 * are checked before the bytes or pairs in question are read.
 */
#include "net/bridge/ScriptValueNode.h"

#include "base/script/ScriptValues.h"

#include <bit>

constexpr uint32_t kLongestString = 8192, kMostEntries = 512;
constexpr int kLastPlace = 512, kDeepest = 8;

static const ScriptValueNode s_none;

// The array points into the map, whose nodes stay put when others are added or a field gets a new
// value. A lone place 3 makes an array of three, the first two being s_none.
static void AddNumbered(ScriptValueNode& table, int place, ScriptValueNode&& value) {
    const auto field = table.fields.insert_or_assign(std::to_string(place), std::move(value)).first;
    if (place < 1 || place > kLastPlace) return;
    const auto places = static_cast<size_t>(place);
    if (table.array.size() < places) table.array.resize(places, &s_none);
    table.array[places - 1] = &field->second;
}

int ScriptValueNode::GetNumberField(const std::string& key, int defaultValue) const {
    const auto field = fields.find(key);
    if (field == fields.end() || field->second.type != ScriptValueType::Number) return defaultValue;
    return ScriptInteger(field->second.number);
}

bool ScriptValueParser::ParseValue(ScriptValueNode& node, int depth) {
    node.type = static_cast<ScriptValueType>(m_in.u8());
    switch (node.type) {
        case ScriptValueType::Number: node.number = std::bit_cast<double>(m_in.u64()); return m_in.ok();
        case ScriptValueType::String: return ParseString(node.text);
        case ScriptValueType::Table: return ParseTable(node, depth + 1);
        case ScriptValueType::Nil: return true;
        default: return false;
    }
}

bool ScriptValueParser::ParseString(std::string& text) {
    const uint32_t length = m_in.u32();
    if (length > kLongestString) return false;
    const auto bytes = m_in.bytes(length);
    text.assign(bytes.begin(), bytes.end());
    if (text.ends_with('\0')) text.pop_back();
    return m_in.ok();
}

bool ScriptValueParser::ParseTable(ScriptValueNode& node, int depth) {
    const uint32_t count = m_in.u32();
    // ParseValue and ParseTable each add one to the depth, so nesting costs two: from ParseValue
    // at depth 0, tables lie at 1, 3, 5 and 7, and a fifth, at 9, fails.
    if (!m_in.ok() || depth > kDeepest || count > kMostEntries) return false;
    node.type = ScriptValueType::Table;
    node.fields.clear();
    node.array.clear();
    for (uint32_t i = 0; i < count; i++) {
        ScriptValueNode key, value;
        if (!ParseValue(key, depth + 1) || !ParseValue(value, depth + 1)) return false;
        // A pair with another type of key is still read, to stay in step, and then left out.
        if (key.type == ScriptValueType::Number) AddNumbered(node, ScriptInteger(key.number + 0.5), std::move(value));
        if (key.type == ScriptValueType::String) node.fields.insert_or_assign(key.text, std::move(value));
    }
    return true;
}
