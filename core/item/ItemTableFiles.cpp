/*
 * Builds the paths of item tables, keeps the tables by path, and finds the row of a magic
 * attribute in their index.
 */
#include "core/item/ItemTableFiles.h"

#include "base/common/Formatter.h"
#include "base/data/KTabFile.h"
#include "core/FreshAtStart.h"

#include <algorithm>
#include <map>

static std::map<std::string, KTabFile> l_kept;
static const FreshAtStart l_fresh(l_kept);

// Version 4 gives the folder "004" under kItemFolder.
std::string ItemTablePath(std::string_view name, int version) {
    return FormatText("%s%03d\\%s", kItemFolder, std::max(version, 0), name);
}

// The reference stays good while other tables are added, because a std::map does not move its
// elements.
const KTabFile& KeptTable(const std::string& path) {
    KTabFile& table = l_kept[path];
    if (table.GetHeight() == 0) table.Load(path);
    return table;
}

const KTabFile& MagicLevelIndex(int version) { return KeptTable(ItemTablePath("magicattriblevel_index.txt", version)); }

int FindInMagicLevelIndex(const KTabFile& index, int magicId, bool ofOre) {
    const int id = index.FindColumn("MAGIC_ID"), type = index.FindColumn("MAGIC_TTPE");
    for (int row = 2; row <= index.GetHeight(); row++)
        if (index.GetInteger(row, id) == magicId && (!ofOre || index.GetInteger(row, type) == 0)) return row;
    return 0;
}
