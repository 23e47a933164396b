#pragma once

#include "net/PacketReader.h"
#include "net/ServerMessageId.h"

#include <cstdint>
#include <span>

/// Hands each message of the game server to its handler. A subject keeps its handlers and its rows of the table in a
/// file of its own:
///
///     static bool s2cPlayerExp(PacketReader in) { ... }
///
///     Rows OwnValueRows() {
///         static constexpr Row kRows[] = {{ServerMessageId::PlayerExp, s2cPlayerExp}, ...};
///         return kRows;
///     }
namespace KProtocolProcess {

/// `message` begins with its id, in the client's numbering. One without a handler leaves no trace.
void ProcessNetMsg(std::span<const uint8_t> message);

/// The reader stands behind the id and holds the whole message, no more and no less: a message of fixed size has that
/// size, any other the length that it tells at offset 1. False: it lacks a field, and nothing was changed.
using Handler = bool (*)(PacketReader in);

struct Row {
    ServerMessageId id;
    Handler handler;
};
using Rows = std::span<const Row>;

/// The handler of messages that only show that the server is there.
inline bool Ignore(PacketReader) { return true; }

Rows EnterWorldRows();    ///< 67, 68, 73, and the pings 124, 130, 153
Rows OwnValueRows();      ///< 69, 70, 92, 103-107, 109, 110, 164
Rows NpcSyncRows();       ///< 76-78, 83, 181
Rows PlayerLookRows();    ///< 74, 75
Rows NpcCommandRows();    ///< 84-91, 125-127
Rows NpcStateRows();      ///< 128, 132, 135, 136, 148, 159, 161, 191
Rows ObjectRows();        ///< 79-82
Rows ItemRows();          ///< 111-115, 129, 142
Rows FoundryRows();       ///< 249
Rows ScriptRows();        ///< 116, 117
Rows TeamRows();          ///< 93-102, 108, 122
Rows TradeRows();         ///< 118-121, 123
Rows PlayerNoticeRows();  ///< 134, 137, 143-147, 149, 154-158, 165, 166, 168, 202
Rows ShowMsgRows();       ///< 131
Rows RankingRows();       ///< 150, 151, 167
Rows ChatRows();          ///< 188, 189, 250, 251
Rows FriendRows();        ///< 182-187, 190, 252
Rows TongRows();          ///< 152, 253

}  // namespace KProtocolProcess
