#pragma once

#include "engine/node/Types.h"

/// Decides when the game has lost its server. A server that merely falls silent while the own character is in the world is not
/// lost.
class ConnectionWatch {
public:
    enum class Finding {
        Fine,
        NoWorld,  ///< the server does not bring the own character into the world: there is none to show
        Lost,
    };

    Finding Step(engine::Seconds dt, bool isConnected, bool isInWorld);
    /// While an attempt to connect is under way: that has limits of its own.
    void Restart() { m_amiss = {}; }

private:
    engine::Seconds m_amiss{};  ///< for how long something is, without a break
};
