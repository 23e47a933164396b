#pragma once

#include <array>
#include <cstdint>

// The server often speaks of a character before the client knows it. What it says is applied at once if it can be, and else
// waits here until the character is there, or the game session ends.

struct ZqLinuxPlayerSpeeds {
    uint8_t walk = 0, run = 0;  ///< 0: as before
    uint8_t attack = 0, cast = 0;
};

struct ZqLinuxCurrentAttributes {
    int maxLife = 0, maxMana = 0, maxStamina = 0;
    int life = 0, mana = 0, stamina = 0;
    int walkSpeed = 0, runSpeed = 0, jumpSpeed = 0;
};

/// As on the wire.
struct ZqLinuxResistRecord {
    std::array<int32_t, 5> normal, yan;  ///< in five-element order
    std::array<int32_t, 15> rest;
};

void ZqApplyLinuxPlayerSpeeds(uint32_t npcId, const ZqLinuxPlayerSpeeds& speeds);
// Of the own character. False: it is not there yet, and the record waits in place of an older one.
bool ZqApplyLinuxCurrentAttributes(const ZqLinuxCurrentAttributes& record);
bool ZqApplyLinuxSyncResist(const ZqLinuxResistRecord& record);
void ZqQueueLinuxPendingTaskValue(uint32_t id, uint32_t value);  ///< always waits for the next call below

// True: something waited and was applied.
bool ZqApplyLinuxPendingPlayerSpeeds(uint32_t npcId);
bool ZqApplyLinuxPendingCurrentAttributes();
bool ZqApplyLinuxPendingSyncResist();
bool ZqApplyLinuxPendingTaskValues();
