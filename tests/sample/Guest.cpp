#include "tests/sample/Guest.h"

#include "tests/net/Attempts.h"

#include <stdexcept>

using namespace practice;

Guest::Guest(PracticeServer& server, Lockstep& lockstep, const std::string& character, int sex)
    : m_lockstep(lockstep), m_buffers(256 * 1024, 1), m_session(m_buffers, {}) {
    const auto ticket = server.Admit(character, sex);
    if (!Reaches(m_session, ticket.port)) throw std::runtime_error("no game server for " + character);
    lockstep.guests.push_back(&m_session);
    Send(Message(GameRequest::Login).Put(1, ticket.pass));
    Send(Message(GameRequest::SyncEndReply).Put(1, kCheckWord));
    Arrive();
    lockstep.Exchange();
}

Guest::~Guest() { std::erase(m_lockstep.guests, &m_session); }

void Guest::Arrive() { Send(Message(GameRequest::PingReply).Put(1, UINT32_MAX)); }

void Guest::Run(Point to) { Send(Message(GameRequest::Run).Put(1, to.x).Put(5, to.y).Put(9, kCheckWord)); }

void Guest::Cast(int skill, Point at) {
    Send(Message(GameRequest::Skill).Put(1, at.y).Put(5, skill).Put(9, at.x).Put(13, kCheckWord));
}

std::vector<Guest::Bytes> Guest::TakePayloads() {
    std::vector<Bytes> payloads;
    for (Bytes payload; m_session.PopPacket(payload);) payloads.push_back(payload);
    return payloads;
}
