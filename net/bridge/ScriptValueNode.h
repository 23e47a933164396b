#pragma once

#include "net/PacketReader.h"
#include "net/bridge/ScriptCommands.h"

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

/// A value that a server script sent, with all that it holds.
struct ScriptValueNode {
    ScriptValueNode() = default;
    ScriptValueNode(ScriptValueNode&&) = default;  ///< a copy's array would point into the original
    ScriptValueNode& operator=(ScriptValueNode&&) = default;

    ScriptValueType type{};  ///< 0: there is no value
    double number = 0;
    std::string text;
    std::map<std::string, ScriptValueNode> fields;  ///< of a table, those with a number by its decimal text
    std::vector<const ScriptValueNode*> array;      ///< the fields 1, 2, 3 ... in order, never null

    int GetNumberField(const std::string& key, int defaultValue) const;
};

/// Takes a buffer of script values apart. False: it is damaged, and the node may hold half a value.
class ScriptValueParser {
public:
    explicit ScriptValueParser(std::span<const uint8_t> buffer) : m_in(buffer) {}

    bool ParseValue(ScriptValueNode& node, int depth);
    bool ParseTable(ScriptValueNode& node, int depth);  ///< without the type in front

private:
    bool ParseString(std::string& text);

    PacketReader m_in;
};
