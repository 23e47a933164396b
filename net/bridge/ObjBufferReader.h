#pragma once

#include "net/PacketReader.h"
#include "net/bridge/ScriptCommands.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace ZQLinuxScriptProtocol {

/// Reads the values of a script command as one short line for people, and so finds out whether they are sound. After the first
/// error, whose name stands in place of the value, nothing more is read.
class ObjBufferReader {
public:
    explicit ObjBufferReader(std::span<const uint8_t> buffer) : m_in(buffer) {}

    std::string ReadNumber();
    std::string ReadString();
    std::string ReadTable(int depth);
    std::string ReadTaggedObjectByType(ScriptValueType type, int depth);
    std::string ReadSchema(const char* schema);

    bool HasError() const { return m_error; }
    size_t Left() const { return m_in.left(); }

private:
    std::string Fail(const char* error);
    std::string ReadEntryPart(int depth);
    static void AppendEscaped(std::string& text, uint8_t byte);

    PacketReader m_in;
    bool m_error = false;
};

}  // namespace ZQLinuxScriptProtocol

struct ScriptText {
    std::string text;
    size_t consumed;
    bool exact;  ///< all values were sound, and nothing is left over
};

/// The values of a command in one direction. None without a schema.
std::optional<ScriptText> ScriptValueSchemaToText(const char* schema, std::span<const uint8_t> buffer);
