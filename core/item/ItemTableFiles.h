#pragma once

#include "core/item/ItemRecipe.h"

#include <string>
#include <string_view>

class KTabFile;

inline constexpr std::string_view kItemFolder = "\\settings\\item\\";

/// The path of a table in the folder of a version; a negative version counts as 0.
std::string ItemTablePath(std::string_view name, int version = kItemTableVersion);

/// A table that is searched as it stands, read on first use and then kept. One that is missing is empty, and is looked
/// for again the next time.
const KTabFile& KeptTable(const std::string& path);

/// For each magic attribute its description, the parts that it fits and its rows in "magicattrib.txt".
const KTabFile& MagicLevelIndex(int version = kItemTableVersion);

/// The row of that index that has the attribute, or 0. Ores count only the rows of type 0.
int FindInMagicLevelIndex(const KTabFile& index, int magicId, bool ofOre);
