#pragma once

#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"

#include <initializer_list>

/// A server message, or one kind of it, that becomes a client record by moving fields.
template <class Key>
struct RecordLayoutOf {
    Key key;         ///< the server's id of the message, or the kind
    uint16_t needs;  ///< bytes of the message that the moves may read
    ServerMessageId id;
    uint16_t size;
    std::initializer_list<FieldMove> moves;

    RecordWriter Append(std::span<const uint8_t> message, std::vector<uint8_t>& out) const {
        return RecordWriter(out, id, size).move(message, {moves.begin(), moves.size()});
    }

    /// No move leaves either message. Assert it for every table of layouts.
    constexpr bool IsSound() const {
        for (const auto& move : moves)
            if (move.to + move.count > size || move.from + move.count > needs) return false;
        return true;
    }
};
using RecordLayout = RecordLayoutOf<uint8_t>;
