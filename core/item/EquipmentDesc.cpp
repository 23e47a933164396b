/*
 * Builds the coloured markup text that describes a piece of equipment: durability, requirements,
 * magic, dark and fusion attributes, activation hints, refining counts and the pieces of its set.
 * The public functions take the item, leave it unchanged and return finished lines, or an empty
 * string where a section does not apply, so a caller can join them freely. Wording of attributes
 * comes from g_MagicDesc, while requirements and set pieces are also checked against the client
 * player's item list. The colour therefore depends on the player as well as on the item.
 */
#include "base/common/Formatter.h"
#include "core/item/GbkLiteral.h"
#include "core/item/ItemDescParts.h"
#include "core/item/ItemFigures.h"
#include "core/item/KItemGenerator.h"
#include "core/item/KMagicDesc.h"
#include "core/player/KPlayer.h"
#include "core/shell/CoreTables.h"
#include "core/shell/Series.h"

#include <algorithm>

// What the description says of attributes, and of wearing a piece.

static std::string DescribeDurability(const KItem& item) {
    // The order matters: the two special values, broken and indestructible, must be caught before
    // the value is printed as a remaining amount. A mask counts uses, so it never reaches the
    // repair warning.
    const int left = item.m_Durability, full = item.GetMaxDurability();
    if (left == 0) return "<c=Red>Trang bi hong<c>\n";
    if (left == KItem::kIndestructible) return "<c=Yellow>Khong the pha huy<c>\n";
    if (item.IsEquipment() && item.GetEquipmentKind() == EquipmentKind::Mask)
        return ColouredLine("blue", FormatText("剩余使用次数：%d/%d"_gbk, left, full));
    if (NeedsRepair(left)) return ColouredLine("red", FormatText("耐久度(需要修理)：%d/%d"_gbk, left, full));
    return ColouredLine("White", FormatText("耐久度：%d/%d"_gbk, left, full));
}

/// Nothing for an attribute without a description.
static std::string AttribLine(std::string_view colour, const KMagicAttrib& attrib) {
    const std::string text = g_MagicDesc.GetDesc(attrib);
    return text.empty() ? text : ColouredLine(colour, text);
}

// The durability attribute only marks where the line goes; its text comes from the item's current
// state. An item without that attribute shows no durability at all.
std::string DescribeBaseAttribs(const KItem& item) {
    std::string text;
    for (const KMagicAttrib& attrib : item.m_BaseAttribs)
        text += attrib.attribId == MagicAttribId::durability_v ? DescribeDurability(item) : AttribLine("White", attrib);
    return text;
}

std::string DescribeRequirements(const KItem& item) {
    std::string text;
    for (const KMagicAttrib& requirement : item.m_RequireAttribs) {
        if (!requirement.IsSet()) continue;
        // Tested against the player at this moment, so the text must be built again after the
        // player's attributes change.
        const bool met = ClientPlayer().m_ItemList.EnoughAttrib(requirement);
        text += ColouredLine(met ? "White" : "Red", g_MagicDesc.GetDesc(requirement));
    }
    return text;
}

// Gold is tested first and keeps its own pair of colours. An inactive attribute looks the same on
// blue and purple pieces.
static std::string_view MagicColour(const KItem& item, bool active) {
    if (item.m_GoldId > 0) return active ? "HYellow" : "DYellow";
    if (!active) return "DBlue";
    return item.IsPurple() ? "Purple" : "HBlue";
}

// The value activeHidden is handed to IsMagicSlotActive and affects only the colour: inactive
// attributes are still listed, in the dim shade.
std::string DescribeMagicAttribs(const KItem& item, int activeHidden) {
    static const std::string s_notInlaid = Tcvn3("Chưa khảm nạm");
    std::string text;
    for (int slot = 0; slot < kMagicSlots; slot++) {
        const KMagicAttrib& attrib = item.m_MagicAttribs[slot];
        const bool active = KItem::IsMagicSlotActive(slot, activeHidden);
        if (attrib.IsSet()) text += ColouredLine(MagicColour(item, active), g_MagicDesc.GetDesc(attrib));
        // Independent of the test above, so an empty slot of a purple piece can still produce a
        // line.
        if (item.IsPurpleMagicSlotUninlaid(slot)) text += ColouredLine("Yellow", s_notInlaid);
    }
    return text;
}

// Gold pieces only. Below level 5 all three attributes are shown dim; from 5 to 9 the first is
// bright, the second dim and the third left out; from 10 all three are bright.
std::string DescribeDarkAttribs(const KItem& item) {
    if (item.m_GoldId <= 0) return {};
    const bool firstActive = item.m_Level >= 5, allActive = item.m_Level >= 10;
    std::string text = AttribLine(MagicColour(item, firstActive), item.m_DarkAttribs[0]);
    text += AttribLine(MagicColour(item, allActive), item.m_DarkAttribs[1]);
    if (firstActive == allActive) text += AttribLine(MagicColour(item, allActive), item.m_DarkAttribs[2]);
    return text;
}

// The count must not be negative, because it becomes the length of a span; DescribeFusionAttribs
// returns earlier for zero or less. The upper limit keeps the span inside the array.
static std::string FusionList(const KItem& item, bool refined) {
    const auto onBlue = [](std::string_view text) {
        return FormatText("<bclr=Blue><color=White>%s<color><bclr>\n", text);
    };
    std::string text;
    for (const KMagicAttrib& attrib :
         std::span(item.m_FusionAttribs).first(std::min(item.m_FusionCount, kMagicSlots))) {
        // Unset entries within the count are printed as empty slots rather than skipped, so the
        // number of lines equals the number of slots.
        if (!attrib.IsSet())
            text += onBlue(refined ? "[未洗练]"_gbk : "[未纹钢]"_gbk);
        else
            text += refined ? ColouredLine("Cyan", g_MagicDesc.GetDesc(attrib)) : onBlue(g_MagicDesc.GetDesc(attrib));
    }
    return text;
}

std::string DescribeFusionAttribs(const KItem& item) {
    if (item.m_RefineSlots <= 0 || item.m_FusionCount <= 0) return {};
    // Gold and purple pieces go first because m_RefineState is interpreted for blue ones only.
    if (item.m_GoldId > 0 || item.IsPurple()) return FusionList(item, false);
    if (!item.IsBlue()) return {};
    if (item.m_RefineState == KItem::kRefinable) return ColouredLine("yellow", "该装备可以洗练出随机特殊属性"_gbk);
    if (item.m_RefineState == KItem::kRefinedHidden) return ColouredLine("yellow", "该装备洗练属性不可见"_gbk);
    // The named states are handled above. Of the rest, 0 lists the slots as not refined, a
    // positive state as refined, and a negative one shows nothing.
    return item.m_RefineState >= 0 ? FusionList(item, item.m_RefineState > 0) : "";
}

/// Which two other pieces must have which series.
static std::string ActivationHint(EquipmentKind kind, int series) {
    const auto needs = [&](const std::string& first, const std::string& second) -> std::string {
        // Must come before the lookups, since the series indexes both g_nAccruedSeries and the
        // colour table.
        if (!IsSeries(series)) return {};
        const int wanted = g_nAccruedSeries[series];
        return FormatText(
            "<color=%s>需要<color=Cyan>%s系<color><color=%s>%s<color>和<color=%s>%s<color>激活暗属性<color>\n"_gbk,
            kSeriesColours[series], SeriesWord(wanted), kSeriesColours[wanted], first, kSeriesColours[wanted], second);
    };
    using enum EquipmentKind;
    switch (kind) {
        case Armor:
        case Amulet: return needs("下戒"_gbk, "腰带"_gbk);
        case MeleeWeapon:
        case RangeWeapon:
        case Helm: return needs("衣服"_gbk, "项链"_gbk);
        case Cuff:
        case Pendant: return needs("上戒"_gbk, "靴子"_gbk);
        case Boot: return needs("头盔"_gbk, "武器"_gbk);
        case Belt: return needs("护腕"_gbk, "玉佩"_gbk);
        // The item alone does not tell which finger it will be worn on, so the hint covers both
        // ring places.
        case Ring:
            return ColouredLine(
                IsSeries(series) ? kSeriesColours[series] : "White",
                "上戒需要<color=Cyan>衣服和头盔,<color><color=Cyan>下戒<color>需要<color=Cyan>护腕和玉佩<color>激活暗属性"_gbk);
        // Relies on the order of EquipmentKind: only kinds declared after Pendant get the general
        // hint.
        default: return kind > Pendant ? ColouredLine("Cyan", "请看F1帮助五行激活图"_gbk) : "";
    }
}

std::string DescribeActivation(const KItem& item) {
    constexpr int kAlwaysHint = 2;
    // Without a first magic attribute there is no hint, unless the item's hint kind is 2.
    if (item.m_ElementHintKind != kAlwaysHint && item.m_MagicAttribs[0].attribId == MagicAttribId::Empty) return {};
    if (g_GameSetTing.GetInteger("SYSTEM", "IsShowDesc", 1) == 0) return {};
    // The leading blank line is returned even when ActivationHint has nothing to say, for example
    // for an invalid series.
    return " \n" + ActivationHint(item.GetEquipmentKind(), item.m_Series);
}

// A refinable blue or purple piece always shows 0 of its slots. A gold piece shows how many fusion
// attributes are set, so two set with three slots reads 2/3.
static std::string RefineCounts(const KItem& item) {
    const int slots = item.m_RefineSlots;
    if (slots <= 0) return {};
    if (item.m_RefineState == KItem::kRefinable && (item.IsBlue() || item.IsPurple()))
        return FormatText("\n<color=Green>已洗练属性：0/%d个\n最大洗练属性数量为%d<color>\n"_gbk, slots, slots);
    if (item.m_GoldId <= 0) return {};
    return FormatText("\n<color=Green>已熔炼纹钢数量：%d/%d个\n最大可熔炼纹钢等级为%d<color>\n"_gbk,
                      std::ranges::count_if(item.m_FusionAttribs, &KMagicAttrib::IsSet), slots, item.m_QualityGrade);
}

std::string DescribeRefining(const KItem& item) {
    if (item.m_BaseArmorValue <= 0) return RefineCounts(item);
    return RefineCounts(item) + ColouredLine("HGREEN", FormatText("基础兵甲值：%d\n专用端"_gbk, item.m_BaseArmorValue));
}

// The pieces of a set follow each other in their table.
std::string DescribeSet(const KItem& item) {
    static constexpr std::string_view kLackedOwnedWorn[] = {"DGreen", "HGreen", "Fire"};
    if (item.m_GoldId <= 0) return {};
    const KLibOfBPT& tables = ItemGen.Tables();
    std::string text = "\n";
    for (int piece = 0; piece < std::min(item.m_SetPieces, kMostSetPieces); piece++) {
        // The value m_SetFirstRow is subtracted, so it works as a distance back from this piece.
        // With m_GoldId 105 and m_SetFirstRow 3, the pieces are looked up at 102, 103, 104 and so
        // on. The sum is formed in 64 bits so that it cannot overflow before Wrap.
        const int index = Wrap(int64_t{piece} + item.m_GoldId - item.m_SetFirstRow);
        const ItemRow* row = tables.GetGoldItemRecord(index);
        if (item.m_Platinum) row = tables.GetPlatinaRecord(index);
        // Pieces count from 1 here. The result indexes the three colours directly and so must be
        // 0, 1 or 2.
        const int state = ClientPlayer().m_ItemList.GetGoldColor(item.m_SetId, piece + 1);
        // A missing row still yields a blank line, so the other pieces are listed regardless.
        text += ColouredLine(kLackedOwnedWorn[state], row ? row->Name : " ");
    }
    return text;
}
