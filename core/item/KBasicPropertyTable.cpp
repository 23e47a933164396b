/*
 * Tries the file names in order and hands the first table that opens to the subclass.
 */
#include "core/item/KBasicPropertyTable.h"

#include "base/data/KTabFile.h"
#include "core/item/ItemTableFiles.h"

static bool Open(KTabFile& table, std::string_view name, int version) {
    // The gold attributes may be shared by all versions.
    if (name == "magicattrib_ge.txt" && table.Load(std::string(kItemFolder).append(name))) return true;
    return table.Load(ItemTablePath(name, version));
}

bool KBasicPropertyTable::Load(int version, std::initializer_list<std::string_view> names) {
    if (IsLoaded()) return false;
    KTabFile table;
    // The first file that opens decides: if it has only its heading row, the later names are not
    // tried.
    for (const std::string_view name : names)
        if (Open(table, name, version)) return table.GetHeight() >= 2 && LoadRecords(table);
    return false;
}
