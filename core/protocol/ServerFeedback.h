#pragma once

#include <cstdint>

/// What the server has confirmed lately, by which the assistant judges its own actions: that messages still come, where
/// the own character stands, which casts were taken, and how the characters fare that it fights. Any thread may call.
namespace ZqAutoServerFeedback {

// --- Told by the handlers --------------------------------------------------------------------------------------------

void Receive();          ///< some message has come
void Ping(uint32_t ms);  ///< a round trip; one of more than a minute is no measurement
void Npc(uint32_t id);   ///< the server has spoken of this character
void NpcLife(uint32_t id, int life, int maxLife);

/// Where the server has a character and where the client has it, in map pixels. A tolerance below 64 counts as 64.
void Position(uint32_t id, int x, int y, int clientX, int clientY, int tolerance);
void Cast(uint32_t casterId, int skillId, bool refused, uint32_t targetId);

// --- Asked by the assistant ------------------------------------------------------------------------------------------

/// Whose positions and casts count. Another character or another map forgets everything.
void SetContext(uint32_t ownId, int mapId);

/// Ages are milliseconds, -1 for what has not happened. A revision counts reports, and is 0 only before the first.
struct Sample {
    int receiveAge = -1;
    int pingAge = -1;
    int roundTrip = -1;  ///< milliseconds; -1 when none was measured in the last 15 seconds

    int positionAge = -1;
    int serverX = 0, serverY = 0;
    uint32_t positionRevision = 0;
    uint32_t mismatchCount = 0;  ///< reports in a row, at most 3, far from the client's position; 0 after 10 seconds

    uint32_t castRevision = 0;
    int lastCastSkill = 0;
    bool lastCastRefused = false;
    uint32_t rejectRevision = 0;
    int rejectSkill = 0;
    int rejectAge = -1;

    uint32_t targetRevision = 0;
    int targetAge = -1;
    uint32_t targetId = 0;  ///< 0: nothing is known of the target
    uint32_t targetAcceptedCasts = 0;
    uint32_t targetLifeRevision = 0;
    uint32_t targetLifeProgressRevision = 0;  ///< life reports that were the first, lower, or of another maximum
    int targetLifeAge = -1;
};

Sample Read(uint32_t targetId);

}  // namespace ZqAutoServerFeedback
