/*
 * Fills in an equipment item from a recipe: base attributes from the tables, then magic
 * attributes, fusion attributes and enhancement. The three main generators seed g_Random from the
 * item's own seed first, so the same item, recipe and tables give the same result again. The
 * recipe's mode then chooses between weighted random draws, rows named by the item's levels and a
 * plain number of attributes. Because all draws share one sequence, adding, dropping or reordering
 * one changes those after it.
 */
#include "base/common/KRandom.h"
#include "core/item/GeneratorSteps.h"
#include "core/item/KItemGenerator.h"
#include "core/item/MagicDraw.h"
#include "core/item/ZqFoundryItem.h"

#include <algorithm>

// Ordinary, blue and purple equipment. The roads differ in small things on purpose: each follows the server's own.

using namespace GenerationMode;

/// What a candidate's weight must exceed: luck lowers it.
static int DrawThreshold(int luck, int version) {
    // Keeps a luck value that cancels the formula from dividing by zero: luck -10 gives 0 percent
    // in the newer formula and is treated as 1.
    const auto divisor = [](int value) { return value != 0 ? value : 1; };
    if (version >= 4) {
        // Luck 0 gives 100 percent and leaves the draw as it is; luck 10 gives 200, so a draw of
        // 600,000 becomes 300,000 and more rows pass.
        const uint32_t percent = divisor(Wrap(int64_t{luck} * 10 + 100));
        return static_cast<int>(g_Random(1'000'000) * 100 / percent);
    }
    // Luck works here in steps of five: 4 changes nothing, while 10 divides the draw by 3.
    // Versions below 2 draw from 100 instead of a million.
    return static_cast<int>(g_Random(version >= 2 ? 1'000'000 : 100)) / divisor(luck / 5 + 1);
}

// Fills the slots in order and stops at the first that has no rows or no candidates, leaving it
// and the later ones empty. Only a kind out of range gives nullopt; an empty result is still a
// success.
std::optional<MagicAttribs> KItemGenerator::Gen_MagicAttrib(int kind, const MagicLevels& levels, int series, int luck,
                                                            int version) const {
    if (kind < 0 || kind >= kMagicKinds) return std::nullopt;
    MagicAttribs attribs{};
    std::vector<const KMACP*> candidates;
    for (int slot = 0; slot < kMagicSlots; slot++) {
        // The first argument alternates, 1 for slots 0, 2, 4 and 0 for slots 1, 3, 5, so
        // neighbouring slots draw from different lists.
        const KBPT_ClassMAIT* rows = m_BPTLib.GetCMIT(1 - slot % 2, kind, series, levels[slot]);
        if (!rows) break;
        // One threshold serves the whole slot. It is drawn only once a row list is found, so a
        // slot without one uses up no random number.
        const int threshold = DrawThreshold(luck, version);

        // No attribute comes twice, and so no row.
        const auto chosen = std::span(attribs).first(slot);
        candidates.clear();
        for (const int index : *rows) {
            const KBASICPROP_MAGICATTRIB* row = m_BPTLib.GetMARecord(index);
            const bool isNew = !std::ranges::count(chosen, MagicAttribId{row->AttribId}, &KMagicAttrib::attribId);
            // The weight must be strictly greater: against a threshold of 40, a row weighing 40 is
            // out and one weighing 41 is in.
            if (row->KindWeights[kind] > threshold && isNew) candidates.push_back(row);
        }
        if (candidates.empty()) break;
        attribs[slot] = FillAttribFromRecord(candidates[g_Random(static_cast<uint32_t>(candidates.size()))]);
    }
    return attribs;
}

// When the tables have no such piece it returns false before touching the item. The series comes
// from the recipe and is set after the row is applied, so it has the last word.
bool KItemGenerator::GetEquipmentCommonAttrib(const ItemRecipe& recipe, KItem& item) const {
    const auto* row = m_BPTLib.FindEquipment(EquipmentKind{recipe.detail}, recipe.particular, recipe.level);
    if (!row) return false;
    item.SetAttrib_CBR(*row);
    item.m_Series = recipe.series;
    return true;
}

/// The item's random attributes; false and none for a kind that has none.
static bool DrawRandomMagic(const KItemGenerator& generator, const ItemRecipe& recipe, KItem& item) {
    const auto attribs =
        generator.Gen_MagicAttrib(recipe.detail, item.m_MagicLevels, recipe.series, recipe.luck, item.m_TableVersion);
    if (attribs) item.SetAttrib_MA(*attribs);
    return attribs.has_value();
}

/// The attributes of the rows that the item's levels name.
static void DrawFixedMagic(const KLibOfBPT& tables, KItem& item, int point, int count) {
    item.m_Point = point;
    item.SetAttrib_MA(DrawFromRows(tables, AttribTable::Ordinary, item.m_MagicLevels, count));
}

// Draws for all slots whatever the mode, which here only becomes m_Point. Compare
// DrawCountedMagic, where the mode is also the count: mode 3 means three attributes.
static void DrawFixedBlue(const KLibOfBPT& tables, const ItemRecipe& recipe, KItem& item) {
    DrawFixedMagic(tables, item, recipe.mode, kMagicSlots);
    item.m_RefineState = recipe.refineState;
}

/// Every mode without a name of its own is a number of attributes.
static void DrawCountedMagic(const KLibOfBPT& tables, int mode, KItem& item) {
    item.m_Point = mode;
    if (item.IsPurple())
        ZqFoundryItem::RebuildPurpleMagic(item);
    else
        DrawFixedMagic(tables, item, mode, mode);
}

// The table decides how the fusion levels are read: fused items look them up among the ordinary
// attributes, the other callers among the gold ones.
static void DrawFusion(const KLibOfBPT& tables, AttribTable table, int count, KItem& item) {
    item.SetAttrib_RON(DrawFromRows(tables, table, item.m_FusionLevels, count));
    item.m_FusionCount = count;
}

bool KItemGenerator::Gen_EquipmentCilent(const ItemRecipe& recipe, KItem& item) const {
    g_RandomSeed(item.m_RandSeed);
    // Levels absent from the recipe become zero here, whereas Gen_EquipmentRong keeps those the
    // item already has.
    item.m_MagicLevels = recipe.magicLevels.value_or(MagicLevels{});
    item.m_FusionLevels = recipe.fusionLevels.value_or(MagicLevels{});
    item.m_Luck = recipe.luck;
    if (!GetEquipmentCommonAttrib(recipe, item)) return false;

    bool drawn = true;
    switch (recipe.mode) {
        // Fused items leave at once, with neither magic attributes nor enhancement applied on this
        // road.
        case kFused: DrawFusion(m_BPTLib, AttribTable::Ordinary, recipe.fusionCount, item); return true;
        case kFixedBlue:
            DrawFixedBlue(m_BPTLib, recipe, item);
            item.EnChance(recipe.enhanceLevel);
            return true;
        case kRandom:
            // Old attributes are cleared first, so a recipe without magic levels succeeds with a
            // plain piece.
            item.SetAttrib_MA({});
            if (!recipe.magicLevels) return true;
            // Has to stay ahead of the random magic, whose result depends on how far the sequence
            // has advanced.
            SkipBaseDraws(item);
            drawn = DrawRandomMagic(*this, recipe, item);
            item.m_RefineState = recipe.refineState;
            break;
        default: DrawCountedMagic(m_BPTLib, recipe.mode, item);
    }
    item.EnChance(recipe.enhanceLevel);
    DrawFusion(m_BPTLib, AttribTable::Gold, recipe.fusionCount, item);
    // False here means the kind has no random attributes. The item has nevertheless been enhanced
    // and given its fusion attributes.
    return drawn;
}

// Differs from Gen_EquipmentCilent in that fused and fixed blue pieces are treated alike, only the
// random mode draws fusion attributes, and it does so before the enhancement rather than after.
bool KItemGenerator::Gen_EquipmentRong(const ItemRecipe& recipe, KItem& item) const {
    g_RandomSeed(item.m_RandSeed);
    item.m_MagicLevels = recipe.magicLevels.value_or(item.m_MagicLevels);
    item.m_FusionLevels = recipe.fusionLevels.value_or(item.m_FusionLevels);
    if (!GetEquipmentCommonAttrib(recipe, item)) return false;

    bool drawn = true;
    switch (recipe.mode) {
        case kFused:
        case kFixedBlue: DrawFixedBlue(m_BPTLib, recipe, item); break;
        case kRandom:
            // Succeeds with the base attributes only; the enhancement below is skipped too.
            if (!recipe.magicLevels) return true;
            drawn = DrawRandomMagic(*this, recipe, item);
            DrawFusion(m_BPTLib, AttribTable::Gold, recipe.fusionCount, item);
            item.m_RefineState = recipe.refineState;
            break;
        default: DrawCountedMagic(m_BPTLib, recipe.mode, item);
    }
    item.EnChance(recipe.enhanceLevel);
    return drawn;
}

/// An attribute whose third value is a level, above 1, is raised by `adjust` levels and drawn again from the level table.
static MagicAttribs FillAttribsFromLevels(const KLibOfBPT& tables, const MagicLevels& rows, int adjust) {
    MagicAttribs attribs{};
    for (int slot = 0; slot < kMagicSlots; slot++) {
        const KMACP* record = FindAttribRow(tables, AttribTable::Ordinary, rows[slot]);
        KMagicAttrib& attrib = attribs[slot] = FillAttribFromRecord(record);
        // Such attributes keep their first draw. The record is dereferenced only past this test.
        if (attrib.value3 <= 1) continue;
        // With a third value of 3, an adjustment of 2 and a maximum of 4, the level is capped at 4
        // and read from record 3, as levels start at 1 and records at 0. A level of 0 or less
        // keeps the values already drawn.
        const int level = std::min(WrapAdd(attrib.value3, adjust), record->Values[2].max);
        const auto* ranges = level > 0 ? tables.GetMagicAttribLevelRecord(level - 1) : nullptr;
        if (!ranges) continue;
        attrib.value1 = DrawInRange(ranges->Value1);
        attrib.value3 = DrawInRange(ranges->Value3);
    }
    return attribs;
}

// Here random mode without magic levels is a failure, while the other two generators accept it.
// The fixed blue mode uses the recipe's refine state as the level adjustment as well as storing
// it.
bool KItemGenerator::Gen_Equipment(const ItemRecipe& recipe, KItem& item, const ShopTerms& terms) const {
    g_RandomSeed(item.m_RandSeed);
    item.m_MagicLevels = recipe.magicLevels.value_or(item.m_MagicLevels);
    if (!GetEquipmentCommonAttrib(recipe, item)) return false;

    switch (recipe.mode) {
        case kFixedBlue:
            item.SetAttrib_MA(FillAttribsFromLevels(m_BPTLib, item.m_MagicLevels, recipe.refineState));
            item.m_RefineState = recipe.refineState;
            item.m_Point = kFixedBlue;
            break;
        case kRandom:
            if (!recipe.magicLevels) return false;
            // The result is deliberately not passed on: a kind without random attributes still
            // yields a valid piece here.
            DrawRandomMagic(*this, recipe, item);
            break;
        default: DrawFixedMagic(m_BPTLib, item, recipe.mode, recipe.mode);
    }
    item.EnChance(recipe.enhanceLevel);
    // The terms come last, so they apply to the piece as enhanced.
    terms.ApplyTo(item);
    return true;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KItemGenerator::Gen_ExistEquipment(const ItemRecipe& recipe, KItem& item) const {
    if (!Gen_Equipment(recipe, item, {})) return false;
    item.m_FusionLevels = recipe.fusionLevels.value_or(item.m_FusionLevels);
    // Continues the random sequence that Gen_Equipment seeded, so it has to follow that call
    // directly.
    DrawFusion(m_BPTLib, AttribTable::Gold, recipe.fusionCount, item);
    return true;
}

bool KItemGenerator::Gen_paiEquipment(const ItemRecipe& recipe, KItem& item) const {
    if (!Gen_EquipmentRong(recipe, item)) return false;
    // In random mode Gen_EquipmentRong handles the fusion attributes itself; drawing again would
    // replace them with values from later in the sequence.
    if (recipe.mode != kRandom) DrawFusion(m_BPTLib, AttribTable::Gold, recipe.fusionCount, item);
    return true;
}
