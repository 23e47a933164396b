#pragma once

#include <cstdint>

/// Advances the world by logic frames, and releases it when the player leaves the game.
class KSubWorldSet {
public:
    void MainLoop();
    void Close();  ///< the map, all characters, and the client player with items and party

    int SearchWorld(int mapId) const;  ///< 0 for the loaded map, else -1

    /// Logic frames since the start, also without a map. Not the world frame number, which the server sets.
    uint32_t GetGameTime() const { return m_loops; }

    uint32_t m_dwLatency = 0;  ///< milliseconds: half the round trip of the last ping

private:
    uint32_t m_loops = 0;
};
extern KSubWorldSet g_SubWorldSet;

inline bool _openbackGroundMusic = true;
