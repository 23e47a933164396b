#pragma once

#include <cstdint>

/// What a value of a script command is. In a schema each is its digit: "113" stands for number, number, table.
enum class ScriptValueType : uint8_t { Number = 1, String = 2, Table = 3, Nil = 4 };

/// A command that the server's scripts and the client exchange, with the values that go along. Without a schema it is never sent
/// in that direction; an empty one stands for no values.
struct ScriptCommand {
    int16_t id;
    const char* name;
    const char* clientScript;    ///< where the client would answer it; null: nowhere
    const char* clientFunction;  ///< null: none
    const char* toClient;
    const char* toServer;
    bool isRead = false;  ///< the network client takes the server's answer itself
};

const ScriptCommand* FindScriptCommand(int id);  ///< null: there is no such command
