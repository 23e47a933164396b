/*
 * Encodes numbers, texts and tables as tagged bytes and packs them into a script command. Tag 1 is
 * a number, 2 a text, and 3 a table, whose values `Array` numbers from 1.
 */
#pragma once

#include "tests/core/ServerSays.h"

#include <string>
#include <vector>

/// The values of a script of the server, and the command that stocks a shop with them.
namespace ServerSays {

inline std::string Number(double value) { return "\x01" + std::string(reinterpret_cast<const char*>(&value), 8); }
inline std::string Count(uint32_t count) { return {reinterpret_cast<const char*>(&count), 4}; }
inline std::string Key(const std::string& name) { return "\x02" + Count(name.size()) + name; }

inline std::string Array(const std::vector<std::string>& values) {
    std::string table = "\x03" + Count(values.size());
    // The values must be encoded already, by `Number`, `Key` or `Array` itself.
    for (size_t i = 0; i < values.size(); i++) table += Number(i + 1) + values[i];
    return table;
}

inline std::string ValuesOf(const std::vector<std::string>& goods) {
    // The outer table loses its tag byte and follows 16 zero bytes.
    return std::string(16, '\0') + Array(goods).substr(1);
}

inline Message Goods(const std::string& values) {
    return Message(Answer::ScriptCommand, 7 + values.size())
        .Put<uint16_t>(3, 3)
        .Put<uint16_t>(5, values.size())
        .Text(7, values);
}

}  // namespace ServerSays
