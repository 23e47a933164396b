#include "sample/server/GameSession.h"

#include "sample/server/GameMessages.h"

namespace practice {

void GameSession::Receive(std::span<const uint8_t> message) {
    if (!m_character.empty()) return;
    if (message[0] == GameRequest::Login.id && message.size() == GameRequest::Login.size)
        m_character = m_passes.Take(message.subspan(1));
    if (m_character.empty()) m_client.End();
}

}  // namespace practice
