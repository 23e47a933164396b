#include "sample/server/game/Link.h"

#include "sample/server/GameMessages.h"

namespace practice {

constexpr size_t kLongestPayload = 65'533;

/// The client acts on these as soon as their payload arrives, before the messages that stand ahead of them in it.
static bool Overtakes(uint8_t id) {
    using namespace GameAnswer;
    return id == Notice.id || id == ItemMoved.id || id == Durability.id || id == StackCount.id ||
           id == CurrentAttributes.id || id == Resistances.id || id == Purse.id;
}

Link::Link(std::function<void(Bytes)> deliver, std::function<void()> hangUp)
    : m_deliver(std::move(deliver)), m_hangUp(std::move(hangUp)) {}

void Link::Send(Bytes message) {
    const uint8_t id = message[0];
    if ((m_holdsItems && Overtakes(id)) || m_payload.size() + message.size() > kLongestPayload) Flush();
    m_payload.insert(m_payload.end(), message.begin(), message.end());
    m_holdsItems |= id == GameAnswer::SyncItem.id || id == GameAnswer::SyncCurPlayer.id;
    if (id == GameAnswer::SwitchServer.id) Flush();  // the client drops what follows it
}

void Link::Flush() {
    if (!m_payload.empty()) m_deliver(m_payload);
    m_payload.clear();
    m_holdsItems = false;
}

void Link::End() {
    Flush();
    m_hangUp();
}

}  // namespace practice
