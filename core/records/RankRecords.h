#pragma once

#include "base/common/FixedText.h"

#include <cstdint>

/// One of the rankings that the server offers.
struct KRankIndex {
    uint8_t appended = 0;
    uint8_t sortFlag = 0;
    uint16_t id = 0;
};

/// A row of a ranking. Its bytes go into the cache file of rankings as they are.
struct KRankMessage {
    FixedText<128> name;
    int16_t nameLength = 0;
    int16_t trend = 0;  ///< places gained or lost
    int32_t value = 0;
};
static_assert(sizeof(KRankMessage) == 136);
