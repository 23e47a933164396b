/*
 * Fills one shared table of messages from the tab file that goes with the client's language.
 */
#include "base/text/CoreStrings.h"

#include "base/data/KTabFile.h"
#include "base/text/Translate.h"

CoreStrings strCoreInfo;

bool CoreStrings::Load() {
    KTabFile table;
    const bool chinese = _clientlanguage == 1;
    if (!table.Load(chinese ? "\\settings\\lang\\zh\\stringtable_core.txt" : "\\update10\\stringtable_core.txt"))
        return false;

    const int key = table.FindColumn("key"), value = table.FindColumn("value");
    // The first row of a key wins, since try_emplace drops later ones.
    for (int row = 2; row <= table.GetHeight(); row++)
        m_texts.try_emplace(table.GetString(row, key, "no key"), table.GetString(row, value, "no value"));
    return true;
}
