#pragma once

#include "net/MobileRainbowSession.h"
#include "sample/server/GameMessages.h"
#include "tests/sample/Lockstep.h"

#include <span>
#include <string>
#include <vector>

/// A second player beside the client under test, of which a process has room for one only. It has no core: it speaks and
/// hears in the server's own numbering.
///
///     Guest guest(server, lockstep, "Visitor");
///     guest.Run(server.PositionOf("Visitor") + practice::Point{100, 0});
class Guest {
public:
    using Bytes = std::vector<uint8_t>;
    static constexpr uint32_t kCheckWord = 6;

    /// Is in the world when this returns; the others hear of it with the next step. Leaves by closing its connection.
    Guest(practice::PracticeServer&, Lockstep&, const std::string& character, int sex = 0);
    ~Guest();

    void Send(std::span<const uint8_t> request) { m_session.SendPacket(request); }
    /// As a client does when it has heard where its character is. The server takes no move before, also after a `Put`.
    void Arrive();
    void Run(practice::Point to);
    void Cast(int skill, practice::Point at);

    std::vector<Bytes> TakePayloads();
    bool IsConnected() const { return m_session.IsConnected(); }

private:
    Lockstep& m_lockstep;
    CIOBuffer::Allocator m_buffers;
    MobileRainbowSession m_session;
};
