/*
 * Fills the name table from a tab file whose first row holds headings, so names begin at row 2.
 */
#include "base/text/NpcNames.h"

#include "base/data/KTabFile.h"

NpcNames strNpcInfo;

bool NpcNames::Load() {
    KTabFile table;
    if (!table.Load("\\update10\\settings\\vn\\npc.txt")) return false;
    m_texts.clear();
    int source = table.FindColumn("sourcename"), target = table.FindColumn("targetname");
    // The headings count only as a pair; when either is missing, the first two columns serve.
    if (source < 1 || target < 1) source = 1, target = 2;
    for (int row = 2; row <= table.GetHeight(); row++) {
        const auto name = table.GetString(row, source, table.GetString(row, 1));
        const auto shown = table.GetString(row, target, table.GetString(row, 2));
        if (!name.empty() && !shown.empty()) m_texts[name] = shown;
    }
    return true;
}
