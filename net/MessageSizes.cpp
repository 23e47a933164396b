#include "net/MessageSizes.h"

#include <iterator>

constexpr int kFirstId = 65;

// clang-format off
constexpr int16_t kSizes[] = {
    /*  65 */ -1, -1, 1, 88, -1, 16, -1, -1, 14, 284,
    /*  75 */ 280, -1, 48, 21, -1, 6, 6, 6, 9, 13,
    /*  85 */ 13, 13, 17, 5, 6, 6, 21, 5, 37, 306,
    /*  95 */ 1, 5, 2, 3, 5, 38, 5, 13, 8, 1,
    /* 105 */ 5, 9, 30, 6, 14, 25, 215, 229, 5, 13,
    /* 115 */ 7, -1, 127, 10, -1, 5, 2, -1, 13, 5,
    /* 125 */ 5, 21, 265, 21, 605, 5, -1, -1, 5, 9,
    /* 135 */ 6, 5, 13, 35, 33, 9, 34, 7, 2, 2,
    /* 145 */ -1, -1, 5, 6, 1485, 255, -1, 35, 5, 9,
    /* 155 */ 9, 126, 9, 1, 9, 81, 9, 19, 17, 9,
    /* 165 */ 2137, 5, 1209, 609, 9, 9, 22, 2, 36, 45,
    /* 175 */ 45, 5, 2, 5, 14, -1, 149,
};
// clang-format on
static_assert(std::size(kSizes) == 181 - kFirstId + 1);

int GetProtocolSize(uint8_t id) {
    if (id == 249) return 7;
    if (id < kFirstId || id >= 250) return -1;
    const size_t place = id - kFirstId;
    return place < std::size(kSizes) ? kSizes[place] : 0;
}
