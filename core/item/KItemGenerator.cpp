/*
 * Builds medicine, quest items, scripts, fusion items, ores and town portals. Each method finds a
 * row in m_BPTLib, has Fill assign it to the item, and then writes the stack and, where the genre
 * has them, level and series over what the row gave. The shop variants call the plain method and
 * put the ShopTerms on top. A false result means that there was no row, but the item may already
 * have lost its generation data by then.
 */
#include "core/item/KItemGenerator.h"

#include "base/common/KRandom.h"
#include "base/data/KTabFile.h"
#include "core/FreshAtStart.h"
#include "core/item/ItemTableFiles.h"
#include "core/shell/SystemMessage.h"

#include <algorithm>

// The start, and every genre but equipment.

KItemGenerator ItemGen;
// Must stay below ItemGen: objects of one source file are constructed in the order of their
// definitions, and this one refers to it.
static const FreshAtStart l_fresh(ItemGen);

bool KItemGenerator::Init(int version) {
    if (m_BPTLib.Init(version)) return true;
    ccMessageBox_new("m_BPTLib() error!", "KItemGenerator::Init");
    return false;
}

void ShopTerms::ApplyTo(KItem& item) const {
    // Runs after the item is filled, since CopyCommon sets both prices and zeroes bound and
    // currency. Those last two are written even when they are 0.
    if (price > 0) item.m_Price = price;
    if (basePrice > 0) item.m_BasePrice = basePrice;
    item.m_Bound = bound;
    item.m_StallCurrency = static_cast<uint8_t>(currency);
}

/// An item that draws nothing keeps none of what it would be drawn from, but for its luck.
static void ClearGeneration(KItem& item) {
    // CopyCommon leaves these fields alone, so they have to be emptied here.
    item.m_RandSeed = 0;
    item.m_MagicLevels = item.m_FusionLevels = {};
    item.m_OreWords = {};
    item.m_TableVersion = 0;
}

template <class Row>
static bool Fill(KItem& item, const Row* row, int stack) {
    // The type of the row selects the operator= below. That assignment sets the stack to 1, so the
    // count is written after it.
    if (!row) return false;
    item = *row;
    item.m_StackCount = stack;
    return true;
}

bool KItemGenerator::GetMedicineCommonAttrib(int detail, int level, KItem& item) const {
    constexpr int kLevels = 5;
    // Five levels lie together for each detail, counted from 1: detail 2 at level 3 is 2 * 5 + 3 -
    // 1 = row 12. The product is formed in 64 bits before it is brought back to an int.
    return Fill(item, m_BPTLib.GetMedicineRecord(Wrap(int64_t{detail} * kLevels + level - 1)), 1);
}

bool KItemGenerator::Gen_Medicine(int detail, int level, KItem& item, int stack) const {
    // Medicine keeps its m_RandSeed instead of clearing it, and seeds the generator before the row
    // is read.
    g_RandomSeed(item.m_RandSeed);
    if (!GetMedicineCommonAttrib(detail, level, item)) return false;
    item.m_StackCount = stack;
    return true;
}

bool KItemGenerator::Gen_Quest(int detail, KItem& item, int stack, int level) const {
    ClearGeneration(item);
    if (!Fill(item, m_BPTLib.GetQuestRecord(detail), stack)) return false;
    item.m_Level = level;
    return true;
}

bool KItemGenerator::Gen_MagicScript(int detail, int particular, KItem& item, int stack, int level) const {
    ClearGeneration(item);
    const KBASICPROP_MAGICSCRIPT* row = m_BPTLib.FindMagicScriptRecord(detail, particular);
    // An exact match of detail and particular is preferred; otherwise the record is taken by
    // detail alone.
    if (!Fill(item, row ? row : m_BPTLib.GetMagicScriptRecord(detail), stack)) return false;
    item.m_Level = std::max(level, 1);
    return true;
}

bool KItemGenerator::Gen_Fusion(int index, KItem& item, int stack, int level, int series) const {
    ClearGeneration(item);
    if (!Fill(item, m_BPTLib.GetFusionRecord(index), stack)) return false;
    item.m_Level = level;
    item.m_Series = series;
    return true;
}

bool KItemGenerator::Gen_TownPortal(KItem& item) const {
    ClearGeneration(item);
    return Fill(item, m_BPTLib.GetTownPortalRecord(0), 1);
}

namespace {
/// Where the base values of an ore come from.
enum class OreValues { None = -1, Luck = 0, Words = 1 };
}  // namespace

static OreValues ValuesOfOre(int particular) {
    const KTabFile& table = KeptTable("\\Settings\\ItemMine.txt");
    const int ore = table.FindColumn("nMineItemID");
    for (int row = 2; row <= table.GetHeight(); row++)
        if (table.GetInteger(row, ore, -1) == particular) return OreValues{table.GetInteger(row, "nMagciType")};
    return OreValues::None;
}

bool KItemGenerator::Gen_Mine(const ItemRecipe& recipe, KItem& item) const {
    if (recipe.oreWords)
        item.m_OreWords = *recipe.oreWords;
    else
        ClearGeneration(item);
    if (!Fill(item, m_BPTLib.GetMine(recipe.particular), recipe.stack)) return false;
    item.m_Level = recipe.level;
    item.m_Series = recipe.series;

    OreWords values{};
    // Goes by the particular type that the row gave, not by the recipe's number, which only
    // selected the row.
    const OreValues source = ValuesOfOre(item.m_ParticularType);
    if (source == OreValues::Luck) values[0] = item.m_Luck = recipe.luck;
    if (source == OreValues::Words)
        std::ranges::transform(item.m_OreWords, values.begin(), [](int word) { return std::max(word, 0); });

    KEQCP_BASIC base;
    // Equal ends leave the draw a single value: a word of 30 becomes the range {30, 30}, and one
    // of -1 was raised to 0 above.
    for (int slot = 0; slot < kBaseSlots; slot++) base.slots[slot].range = {values[slot], values[slot]};
    item.SetAttrib_Base(base);
    return true;
}

bool KItemGenerator::Gen_MedicineShop(int detail, int level, KItem& item, int stack, const ShopTerms& terms) const {
    if (!Gen_Medicine(detail, level, item, stack)) return false;
    // The selling price serves as base price too, and terms.basePrice is not used: a price of 50
    // sets both to 50, one of 0 leaves both from the table.
    ShopTerms{terms.price, terms.price, terms.bound, terms.currency}.ApplyTo(item);
    return true;
}

bool KItemGenerator::Gen_QuestShop(int detail, KItem& item, int stack, int level, const ShopTerms& terms) const {
    if (!Gen_Quest(detail, item, stack, level)) return false;
    terms.ApplyTo(item);
    return true;
}

bool KItemGenerator::Gen_MineShop(ItemRecipe recipe, KItem& item, const ShopTerms& terms) const {
    // The recipe is a copy, so the caller keeps its words. Without them Gen_Mine clears the
    // generation data.
    recipe.oreWords.reset();
    if (!Gen_Mine(recipe, item)) return false;
    terms.ApplyTo(item);
    return true;
}
