#pragma once

#include "net/ServerMessageId.h"
#include "net/bridge/RecordWriter.h"

#include <cstddef>
#include <initializer_list>

/// A server message, or one kind of it, that becomes a client record by moving fields alone.
struct RecordLayout {
    uint8_t key;     ///< the server's message id, or the kind
    uint16_t needs;  ///< bytes that the message must have
    ServerMessageId id;
    uint16_t size;
    std::initializer_list<FieldMove> moves;

    RecordWriter Append(std::span<const uint8_t> message, std::vector<uint8_t>& out) const {
        return RecordWriter(out, id, size).move(message, {moves.begin(), moves.size()});
    }
};
