#include "sample/server/GameSession.h"

#include "sample/server/game/Courier.h"
#include "sample/server/game/Entering.h"
#include "sample/server/game/Realm.h"
#include "sample/server/game/Requests.h"

namespace practice {

static void Deliver(Realm* realm, Connection& client, Link::Bytes payload) {
    const auto send = [&client](Link::Bytes bytes) { client.Send(bytes); };
    if (!realm || !realm->State<Courier>().carry) return send(payload);
    realm->State<Courier>().carry(payload, send);
}

GameSession::GameSession(Accounts& accounts, Passes& passes, Realm* realm, Connection& client)
    : m_accounts(accounts),
      m_passes(passes),
      m_realm(realm),
      m_link([realm, &client](Link::Bytes payload) { Deliver(realm, client, payload); }, [&client] { client.End(); }) {}

GameSession::~GameSession() {
    if (m_realm) LogOut(*m_realm, m_link);
}

void GameSession::Receive(std::span<const uint8_t> message) {
    if (!m_isAdmitted) return Admit(message);
    if (m_realm) Serve(*m_realm, m_link, message);
}

void GameSession::Admit(std::span<const uint8_t> login) {
    const bool isLogin = login[0] == GameRequest::Login.id && login.size() == GameRequest::Login.size;
    Character* const character = isLogin ? m_accounts.Find(m_passes.Take(login.subspan(1))) : nullptr;
    if (!character) return m_link.End();
    m_isAdmitted = true;
    if (m_realm && ConductFor(*m_realm, login) != Conduct::StaySilent) LogIn(*m_realm, *character, m_link);
}

}  // namespace practice
