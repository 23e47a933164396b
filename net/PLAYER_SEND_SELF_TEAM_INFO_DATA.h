/*
 * Lays out the party message byte for byte, with the seven members spread over parallel arrays.
 */
#pragma once

#include <cstdint>

#pragma pack(push, 1)
/// The own party whole: the message UpdataSelfTeamInfo.
struct PLAYER_SEND_SELF_TEAM_INFO_DATA {
    uint8_t id = 0;
    uint8_t open = 0;  ///< takes members
    uint32_t captainId = 0;
    uint32_t memberIds[7]{};
    char captainName[32]{};
    char memberNames[7][32]{};
    int32_t value = -1;
    int32_t leadExperience = 0;
    uint8_t captainLevel = 0;
    uint8_t memberLevels[7]{};
};
#pragma pack(pop)
// 2 + 4 + 28 + 32 + 224 + 8 + 8 = 306; without packing, captainId would move from offset 2 to 4.
static_assert(sizeof(PLAYER_SEND_SELF_TEAM_INFO_DATA) == 306);
