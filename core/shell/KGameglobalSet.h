#pragma once

#include <array>

/// The values of the game settings that the rules read often.
struct KGameglobalSet {
    int loadItemMagic = 1;
    std::array<int, 2> itemDropRate{50, 500000};
    std::array<int, 2> npcAttackSpeed{100, 100};
    int throwAwayItem = 1;  ///< 0: bound items cannot be thrown away
    int itemUseLevel = 1;
    int goldAllActive = 14;
    int equipAllActive = 13;
    int seriesTrimMax = 95;
    std::array<int, 5> seriesTrimParam{1, 1, 1, 1, 1};
    int attackRadius = 400;      ///< the limit of skills, in map pixels
    int samePlayerMaskId = 134;  ///< template row of the uniform look; women take the next

    void Init();  ///< from g_GameSetTing
    void Release() { *this = {}; }
};
extern KGameglobalSet _gameGlobalSet;
