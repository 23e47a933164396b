/*
 * Adds up in one timer how long the connection or the player has been missing, and judges it by
 * limits that depend on whether the player is in the world.
 */
#include "game/ConnectionWatch.h"

static constexpr engine::Seconds kLongestDown{0.75f};
static constexpr engine::Seconds kLongestWithoutPlayer{5.6f};
static constexpr engine::Seconds kLongestHidden{3};

ConnectionWatch::Finding ConnectionWatch::Step(engine::Seconds dt, bool isConnected, bool isInWorld) {
    if (isConnected && isInWorld) {
        Restart();
        return Finding::Fine;
    }
    m_amiss += dt;
    if (isInWorld) return m_amiss < kLongestDown ? Finding::Fine : Finding::Lost;
    if (m_amiss < kLongestWithoutPlayer) return Finding::Fine;
    // Without a player: fine below 5.6 seconds, `NoWorld` below 8.6, then `Lost`.
    return m_amiss < kLongestWithoutPlayer + kLongestHidden ? Finding::NoWorld : Finding::Lost;
}
