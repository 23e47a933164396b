#pragma once

#include "base/common/FixedText.h"

#include <cstdint>

/// What a player has achieved in a battle.
struct BattleResults {
    struct Event {
        int32_t count = 0, points = 0;
    };
    int32_t grade = 0, deaths = 0, bestStreak = 0;
    Event playerKills, npcKills, streaks, items, flags;
    int32_t reserved = 0;
};

/// The battle and the own part in it. A message of the server carries this record as it is.
struct TMissionLadderSelfInfo {
    FixedText<64> battleName;
    uint8_t side = 0;  ///< 1 or 2
    int32_t sideScores[2]{};
    int32_t framesLeft = 0;  ///< logic frames; 0: no countdown
    int32_t inUse = 0;
    int32_t reserved = 0;
    BattleResults results;
};

/// One of the ten best players of the battle. A message of the server carries this record as it is.
struct TMissionLadderInfo {
    static constexpr int kRows = 10;

    uint8_t side = 0;
    FixedText<32> name;
    int32_t inUse = 0;
    int32_t reserved = 0;
    BattleResults results;
};

/// As the player keeps it, and as the server's message has it.
struct BattleLadder {
    TMissionLadderSelfInfo self;
    TMissionLadderInfo rows[TMissionLadderInfo::kRows];
};
static_assert(sizeof(TMissionLadderSelfInfo) == 144 && sizeof(TMissionLadderInfo) == 100);
