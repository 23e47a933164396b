#include "core/send/ClientMessage.h"

#include "core/ports/ServerPort.h"

#include <algorithm>

static std::vector<uint8_t> l_spare;  // the memory of the last message

ClientMessage::ClientMessage(ClientMessageId id) : m_bytes(std::move(l_spare)) {
    m_bytes.assign(1, static_cast<uint8_t>(id));
}

ClientMessage::~ClientMessage() {
    std::ranges::fill(m_bytes, 0);  // it may have held a lock code
    l_spare = std::move(m_bytes);
}

ClientMessage& ClientMessage::Number(int64_t value, size_t width) {
    for (size_t byte = 0; byte < width; byte++) m_bytes.push_back(static_cast<uint8_t>(value >> 8 * byte));
    return *this;
}

ClientMessage& ClientMessage::zeros(size_t count) {
    m_bytes.resize(m_bytes.size() + count);
    return *this;
}

ClientMessage& ClientMessage::bytes(std::span<const uint8_t> bytes) {
    m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
    return *this;
}

ClientMessage& ClientMessage::bytes(std::string_view bytes) {
    m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
    return *this;
}

ClientMessage& ClientMessage::text(std::string_view text, size_t width) {
    text = text.substr(0, std::min(text.find('\0'), width - 1));
    return bytes(text).zeros(width - text.size());
}

ClientMessage& ClientMessage::length() {
    m_lengthAt = m_bytes.size();
    return u16(0);
}

bool ClientMessage::Send() {
    if (m_lengthAt) {
        const size_t length = m_bytes.size() - 1;
        m_bytes[m_lengthAt] = static_cast<uint8_t>(length);
        m_bytes[m_lengthAt + 1] = static_cast<uint8_t>(length >> 8);
    }
    return g_pServer->SendPackToServer(m_bytes);
}
