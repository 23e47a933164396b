/*
 * Works out a purple piece's magic attributes from its seed and levels, and sorts ores by
 * particular type to tell which details they have. `DrawPurpleMagic` only computes, and
 * `RebuildPurpleMagic` puts the result on the item. The ore tests on items join a check of the
 * genre with the tests on the bare type.
 */
#include "core/item/ZqFoundryItem.h"

#include "base/data/KTabFile.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/KItem.h"

namespace ZqFoundryItem {

static bool HasFolder(int version) { return version >= 0 && version <= 999; }

static MagicAttribs DrawPurpleMagic(const KItem& item) {
    constexpr int kIdColumn = 5, kLastColumn = 11, kHighestRow = 32767;
    MagicAttribs attribs{};
    if (!HasFolder(item.m_TableVersion) || item.GetEquipmentKind() == EquipmentKind::Mask) return attribs;
    const KTabFile& table = KeptTable(ItemTablePath("magicattriblevel.txt", item.m_TableVersion));
    if (table.GetWidth() < kLastColumn) return attribs;

    // The server's own copy of the game's sequence: three steps a slot, whether it is filled or not.
    uint32_t seed = item.m_RandSeed;
    // The seed advances even where the range is reversed and the result is 0, so later draws keep
    // their place in the sequence. From seed 1 the step gives 33450; in a range of 10 to 19 that
    // leaves remainder 0 and draws 10. The 64-bit bounds keep the size of the range from
    // overflowing.
    const auto draw = [&](int row, int column) {
        seed = seed * 3877 + 29573;
        const int64_t min = table.GetInteger(row, column), max = table.GetInteger(row, column + 1);
        return max < min ? 0 : Wrap(min + seed % (max - min + 1));
    };
    for (int slot = 0; slot < kMagicSlots; slot++) {
        const int level = item.m_MagicLevels[slot];
        // A level out of range ends the run: the slots behind it stay empty, even if they hold
        // levels.
        if (level < 1 || level > kHighestRow) break;
        // Level 1 is table row 2, below the heading.
        const int row = level + 1;
        // The braces matter: they fix evaluation from left to right, so the draws advance the seed
        // for columns 6, 8 and 10 in that order.
        const KMagicAttrib attrib{MagicAttribId{table.GetInteger(row, kIdColumn)}, draw(row, 6), draw(row, 8),
                                  draw(row, 10)};
        if (attrib.IsSet()) attribs[slot] = attrib;
    }
    return attribs;
}

void RebuildPurpleMagic(KItem& item) { item.SetAttrib_MA(DrawPurpleMagic(item)); }

static constexpr int kCrystal = 147;

static bool IsScriptOre(const KItem& item) { return item.m_Genre == ItemGenre::Script && item.m_DetailType == 1; }

bool CarriesAttribute(int particular) { return particular >= 200 && particular <= 205; }

bool HasOreLevel(int particular) {
    return particular == kCrystal || (particular >= 149 && particular <= 154) || CarriesAttribute(particular);
}

// Narrower than `HasOreLevel`: 147, 149, 151 and 153 have a level but no series.
bool HasOreSeries(int particular) {
    return particular == 150 || particular == 152 || particular == 154 || CarriesAttribute(particular);
}

bool KeepsMagicLevels(const KItem& item) { return IsScriptOre(item) && HasOreLevel(item.m_ParticularType); }

bool ShowsOreQuality(const KItem& item) {
    return IsScriptOre(item) && (item.m_ParticularType == kCrystal || CarriesAttribute(item.m_ParticularType));
}

OreDetails GetOreDetails(const KItem& item) {
    constexpr size_t kLongestText = 255;
    const bool isOre = item.m_Genre == ItemGenre::Ore;
    if ((!isOre && !IsScriptOre(item)) || !CarriesAttribute(item.m_ParticularType)) return {};
    // The two forms keep the attribute's id in different places, and only a script item brings its
    // own table version.
    const int id = isOre ? item.m_BaseAttribs[0].value1 : item.m_MagicLevels[0];
    const int version = isOre ? kItemTableVersion : item.m_TableVersion;
    if (id <= 0 || !HasFolder(version)) return {};

    const KTabFile& index = MagicLevelIndex(version);
    const int row = FindInMagicLevelIndex(index, id, isOre);
    return {index.GetString(row, "DESC").substr(0, kLongestText),
            index.GetString(row, "FIT_EQUIP").substr(0, kLongestText)};
}

}  // namespace ZqFoundryItem
