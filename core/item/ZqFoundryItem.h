#pragma once

#include <string>

class KItem;

/// What the foundry needs of purple pieces and of ores.
namespace ZqFoundryItem {

/// Makes the magic attributes again from seed, levels and table version. The game's random sequence is not touched.
void RebuildPurpleMagic(KItem&);

struct OreDetails {
    std::string attribute;
    std::string fittingParts;
};

OreDetails GetOreDetails(const KItem&);  ///< empty for an item that is no ore with an attribute
bool ShowsOreQuality(const KItem&);

// Ores come as items of the ore genre or as script items; the particular types are the same.
bool CarriesAttribute(int particular);  ///< one that can be inlaid
bool HasOreLevel(int particular);
bool HasOreSeries(int particular);
bool KeepsMagicLevels(const KItem&);  ///< a script item that is an ore keeps the version, series and levels sent

}  // namespace ZqFoundryItem
