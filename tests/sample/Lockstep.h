#pragma once

#include "sample/server/PracticeServer.h"

#include <vector>

class MobileRainbowSession;

/// Keeps the clients of a test in step with its practice server while the clock is held. After each frame of the client:
///
///     lockstep.Exchange();
///
/// The server then has read all that was sent to it and has run the steps that are due by the clock, and all that it said
/// waits in the clients' queues. So no answer depends on how fast a thread was. Only a flood and delays keep to
/// real time.
class Lockstep {
public:
    explicit Lockstep(practice::PracticeServer& server) : m_server(server) {}

    void Exchange();  ///< from the first one on, the realm steps only here

    std::vector<MobileRainbowSession*> guests;  ///< beside the two sessions of `g_pClient`

private:
    practice::PracticeServer& m_server;
};
