/*
 * Builds gold and platinum equipment from a recipe and a row of the item tables, either by index
 * or with fusion. Each of the four builders restarts the random sequence from the item's seed,
 * looks up its row, and then sets the base, magic and dark attributes. The draws share that one
 * sequence, so moving, adding or dropping one changes the values drawn after it. A builder that
 * finds no row returns false, but by then the item's levels have already been overwritten.
 */
#include "base/common/KRandom.h"
#include "core/item/GeneratorSteps.h"
#include "core/item/KItemGenerator.h"
#include "core/item/MagicDraw.h"

#include <algorithm>

// Gold and platinum equipment. A gold piece's id is its index + 1, a platinum piece's its index: the server counts so.

static constexpr int kFullLuck = 10;

/// Luck 0 gives the range of `low`, full luck that of `high`. The draw is made in the low range and then stretched.
static int InterpolateValue(ValueRange low, ValueRange high, int luck) {
    // Both ends move by luck tenths of the way from low to high. With low 10..20, high 30..60 and
    // luck 5 they become 20 and 40. A draw of 15 in the low range then gives 20 + 5 * 20 / 10 =
    // 30.
    const auto between = [&](int from, int to) { return WrapAdd(from, WrapMul(WrapSub(to, from), luck) / kFullLuck); };
    const auto [least, most] = std::minmax({between(low.min, high.min), between(low.max, high.max)});
    const auto [drawFrom, drawTo] = std::minmax(low.min, low.max);

    const int drawn = DrawInRange({drawFrom, drawTo});
    const int span = WrapSub(drawTo, drawFrom);
    // A low range of a single value has span 0 and would divide by zero below. The lower end is
    // then the result: low 5..5 and high 10..20 at luck 10 give 10.
    if (span < 1) return least;
    return WrapAdd(least, WrapMul(WrapSub(drawn, drawFrom), WrapSub(most, least)) / span);
}

static KMagicAttrib InterpolatePlatinaAttrib(const KLibOfBPT& tables, int lowRow, int highRow, int luck) {
    const KMACP* low = FindAttribRow(tables, AttribTable::Gold, lowRow);
    const KMACP* high = FindAttribRow(tables, AttribTable::Gold, highRow);
    // Without two different rows there is nothing to interpolate, so the low row is drawn plainly.
    // If only the high row exists the slot stays empty.
    if (!low || !high || low == high) return FillAttribFromRecord(low);
    const auto value = [&](int i) {
        // A luck outside 0..10 would carry the result beyond the ranges of both rows.
        return InterpolateValue(low->Values[i], high->Values[i], std::clamp(luck, 0, kFullLuck));
    };
    // The braces matter: they fix the evaluation from left to right, so the three values are drawn
    // in their order. Function arguments in parentheses would leave that order open.
    return {MagicAttribId{low->AttribId}, value(0), value(1), value(2)};
}

static MagicAttribs DrawPlatinumMagic(const KLibOfBPT& tables, const KBASICPROP_EQUIPMENT_PLATINA& row, int luck) {
    MagicAttribs attribs;
    for (int slot = 0; slot < kMagicSlots; slot++)
        attribs[slot] = InterpolatePlatinaAttrib(tables, row.MagicRowLow[slot], row.MagicRowHigh[slot], luck);
    return attribs;
}

static void DrawDark(const KLibOfBPT& tables, const SetPieceRow& row, KItem& item) {
    DarkAttribs attribs;
    for (int slot = 0; slot < kDarkSlots; slot++)
        attribs[slot] = FillAttribFromRecord(FindAttribRow(tables, AttribTable::Gold, row.DarkRows[slot]));
    item.SetAttrib_Yin(attribs);
}

// --- By index ---

static void BeginByIndex(const ItemRecipe& recipe, KItem& item) {
    constexpr int kHighestLevel = 10;
    // Must come before the levels, which may be drawn from the sequence it restarts. When the
    // recipe brings its own levels nothing is drawn for them, and the later draws begin that much
    // earlier.
    SkipBaseDraws(item);
    if (recipe.magicLevels)
        item.m_MagicLevels = *recipe.magicLevels;
    else
        for (int32_t& level : item.m_MagicLevels) level = static_cast<int>(g_Random(kHighestLevel + 1));
}

static void SetLevelAndSeries(const ItemRecipe& recipe, KItem& item) {
    item.m_Level = recipe.level;
    // A valid series costs no draw, an invalid one costs one. The builders therefore call this
    // before they draw the magic attributes.
    item.m_Series = IsSeries(recipe.series) ? recipe.series : static_cast<int>(g_Random(kSeriesCount));
}

static void FinishByIndex(const KLibOfBPT& tables, const SetPieceRow& row, const ItemRecipe& recipe, KItem& item) {
    item.m_FusionCount = recipe.fusionCount;
    item.EnChance(recipe.enhanceLevel);
    DrawDark(tables, row, item);
}

bool KItemGenerator::GetGoldItemByIndex(const ItemRecipe& recipe, KItem& item) const {
    BeginByIndex(recipe, item);
    const auto* row = m_BPTLib.GetGoldItemRecord(recipe.detail);
    if (!row) return false;
    item.SetAttrib_CBR(*row);
    item.m_GoldId = recipe.detail + 1;
    SetLevelAndSeries(recipe, item);
    item.SetAttrib_MA(DrawFromRows(m_BPTLib, AttribTable::Gold, row->MagicRows));
    FinishByIndex(m_BPTLib, *row, recipe, item);
    return true;
}

bool KItemGenerator::GetPlatinaByIndex(const ItemRecipe& recipe, KItem& item) const {
    BeginByIndex(recipe, item);
    const auto* row = m_BPTLib.GetPlatinaRecord(recipe.detail);
    if (!row) return false;
    item.SetAttrib_BCBR(*row);
    item.m_GoldId = recipe.detail;
    SetLevelAndSeries(recipe, item);
    // The luck is read from the item, not from the recipe as on the fused road, so it must be set
    // before the call.
    item.SetAttrib_MA(DrawPlatinumMagic(m_BPTLib, *row, item.m_Luck));
    FinishByIndex(m_BPTLib, *row, recipe, item);
    return true;
}

// --- With fusion ---

static void BeginFused(const ItemRecipe& recipe, KItem& item) {
    // Unlike the road by index, this one discards no base draws, and levels the recipe lacks
    // become zero instead of being drawn.
    g_RandomSeed(item.m_RandSeed);
    item.m_MagicLevels = recipe.magicLevels.value_or(MagicLevels{});
    item.m_FusionLevels = recipe.fusionLevels.value_or(MagicLevels{});
}

static void FinishFused(const KLibOfBPT& tables, const SetPieceRow& row, const ItemRecipe& recipe, KItem& item) {
    item.m_Level = recipe.level;
    item.m_Series = recipe.series;
    // The fusion levels are row numbers of the gold attribute table, counted from 1. Only the
    // first fusionCount are used: with a count of 2 a row named in the third slot is ignored.
    item.SetAttrib_RON(DrawFromRows(tables, AttribTable::Gold, item.m_FusionLevels, recipe.fusionCount));
    item.m_FusionCount = recipe.fusionCount;
    item.EnChanceRong(recipe.enhanceLevel);
    DrawDark(tables, row, item);
}

bool KItemGenerator::GetGoldItemByRong(const ItemRecipe& recipe, KItem& item) const {
    BeginFused(recipe, item);
    const auto* row = m_BPTLib.GetGoldItemRecord(recipe.detail);
    if (!row) return false;
    item.SetAttrib_RCBR(*row, false);
    item.m_GoldId = recipe.detail + 1;
    item.SetAttrib_MA(DrawFromRows(m_BPTLib, AttribTable::Gold, row->MagicRows));
    FinishFused(m_BPTLib, *row, recipe, item);
    return true;
}

bool KItemGenerator::GetPlatinaItemByRong(const ItemRecipe& recipe, KItem& item) const {
    BeginFused(recipe, item);
    const auto* row = m_BPTLib.GetPlatinaRecord(recipe.detail);
    if (!row || recipe.detail == m_BPTLib.GetPlatinaNumber() - 1) return false;  // the last row is never fused
    item.SetAttrib_BCBR(*row);
    item.m_GoldId = recipe.detail;
    item.SetAttrib_MA(DrawPlatinumMagic(m_BPTLib, *row, recipe.luck));
    FinishFused(m_BPTLib, *row, recipe, item);
    return true;
}
