/*
 * Resets the shared settings record to its built-in defaults and then lays the values of
 * g_GameSetTing over them, so those settings must be loaded before Init runs.
 */
#include "core/shell/KGameglobalSet.h"

#include "core/shell/CoreTables.h"

KGameglobalSet _gameGlobalSet;

void KGameglobalSet::Init() {
    Release();
    // Passes the current value as the fallback, which is why Release has to come first.
    const auto read = [](const char* section, std::string_view key, int& value) {
        value = g_GameSetTing.GetInteger(section, key, value);
    };
    read("Item", "loadItemMagic", loadItemMagic);
    read("SYSTEM", "ThrowAwayItem", throwAwayItem);
    read("SYSTEM", "ItemUseLevel", itemUseLevel);
    read("SYSTEM", "GoldAllActive", goldAllActive);
    read("SYSTEM", "EquipAllActive", equipAllActive);
    read("SKILLSET", "SeriesTrimMax", seriesTrimMax);
    for (int number = 1; int& value : seriesTrimParam)
        read("SKILLSET", "SeriesTrimParam" + std::to_string(number++), value);
    read("Gameconfig", "attackRadius", attackRadius);
    read("Gameconfig", "SamePlayerMaskID", samePlayerMaskId);

    g_GameSetTing.GetInteger2("SYSTEM", "NpcAttackSpeed", npcAttackSpeed[0], npcAttackSpeed[1]);
    int least = 0, most = 0;
    g_GameSetTing.GetInteger2("SYSTEM", "ItemDropRate", least, most);
    // The pair is taken only if it rises from above 0; 10 and 5 would leave the defaults standing.
    if (0 < least && least < most) itemDropRate = {least, most};
}
