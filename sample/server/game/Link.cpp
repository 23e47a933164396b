#include "sample/server/game/Link.h"

#include "sample/server/GameMessages.h"

namespace practice {

constexpr size_t kLongestPayload = 65'533;

Link::Link(std::function<void(Bytes)> deliver, std::function<void()> hangUp)
    : m_deliver(std::move(deliver)), m_hangUp(std::move(hangUp)) {}

void Link::Send(Bytes message) {
    if (m_payload.size() + message.size() > kLongestPayload) Flush();
    m_payload.insert(m_payload.end(), message.begin(), message.end());
    if (message[0] == GameAnswer::SwitchServer.id) Flush();  // the client drops what follows it
}

void Link::Flush() {
    if (!m_payload.empty()) m_deliver(m_payload);
    m_payload.clear();
}

void Link::End() {
    Flush();
    m_hangUp();
}

}  // namespace practice
