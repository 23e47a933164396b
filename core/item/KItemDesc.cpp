/*
 * Builds the text that describes an item. GetDesc joins the blocks in a fixed order, and each
 * block here brings its own line ends and colour tags; most return an empty string when they have
 * nothing to tell, so GetDesc can append them without asking. Wording in Chinese passes through
 * the GBK literals, and new wording has to do the same to match the rest of the text.
 */
#include "base/common/Formatter.h"
#include "core/item/GbkLiteral.h"
#include "core/item/ItemDescParts.h"
#include "core/item/ItemFigures.h"
#include "core/item/ZqFoundryItem.h"
#include "core/shell/CoreTables.h"
#include "core/shell/Series.h"

// The description of an item: its head, its foot, and the order of all blocks.

const std::string& SeriesWord(int series) {
    static const std::string s_words[] = {Gbk("金"), Gbk("木"), Gbk("水"), Gbk("火"), Gbk("土")};
    // The index is not checked here; DescribeSeries asks IsSeries before it calls this.
    return s_words[series];
}

static std::string_view NameColour(const KItem& item) {
    if (!item.IsEquipment()) return "<color=White>";
    // Must come before the gold test, which a platinum piece would pass too. It opens two tags,
    // and DescribeName closes both.
    if (item.IsPlatina()) return "<bclr=blue><color=white>";
    if (item.m_GoldId > 0) return "<color=Yellow>";
    if (item.IsPurple()) return "<color=Purple>";
    return item.m_MagicAttribs[0].attribId != MagicAttribId::Empty ? "<color=Blue>" : "<color=White>";
}

static std::string EquipmentName(const KItem& item, bool worn) {
    std::string name = worn ? item.m_Name + "(已装备)"_gbk : item.m_Name;
    // A platinum name goes on in its own colours, while other names set the number off with tags
    // that are closed again at once.
    if (item.m_EnhanceLevel > 0)
        name += FormatText(item.IsPlatina() ? "+%d" : "<bclr=White><color=blue>+%d<color><bclr>", item.m_EnhanceLevel);
    if (const auto level = ShownLevel(item.m_Level)) name += FormatText("[等级%d]"_gbk, *level);
    return name;
}

static std::string DescribeName(const KItem& item, bool worn) {
    std::string line(NameColour(item));
    line += item.IsEquipment() ? EquipmentName(item, worn) : item.m_Name;
    // Other genres show a level only above 10.
    if (!item.IsEquipment() && item.m_Level > 10) line += FormatText("[%d]级"_gbk, item.m_Level);
    return line + (item.IsPlatina() ? "<color><bclr>\n" : "<color>\n");
}

static std::string DescribeSoulLock(const KItem& item) {
    if (item.m_SoulLockId <= 0) return {};
    // The same field serves two purposes: as a level bound it is printed directly, as a map it
    // becomes a key, so that 53 looks up "53_name".
    const std::string owner =
        item.m_SoulLockShowsLevel
            ? FormatText("等级<%d级"_gbk, item.m_SoulLockId)
            : g_NpcMapDropRate.GetString("List", FormatText("%d_name", item.m_SoulLockId), "暂无数据"_gbk);
    return ColouredLine("yellow", (item.IsEquipment() ? "该装备已被锁魂："_gbk : "该物品已被锁魂："_gbk) + owner);
}

static std::string DescribeOwnership(const KItem& item) {
    std::string text = ColouredLine("green", item.m_Bound >= 1 ? "该物品已永久绑定"_gbk : "该物品还未绑定"_gbk);
    text += DescribeSoulLock(item);
    // Whether an item may be traded is told only of items that are not equipment.
    if (item.IsEquipment()) return text;
    return text + (item.m_Tradable == 1 ? ColouredLine("Green", "该物品可以交易"_gbk)
                                        : ColouredLine("Red", "该物品不可以交易"_gbk));
}

static std::string DescribeEnhancement(int level) {
    if (level <= 0) return {};
    std::string stars;
    // Level 3 draws three stars, but level 12 is written as the number and a single star to keep
    // the line short.
    if (level > 10)
        stars = FormatText("%d ★"_gbk, level);
    else
        for (int star = 0; star < level; star++) stars += "★"_gbk;
    return FormatText("强化星级：<bclr=blue><color=White>%s<color><bclr>\n"_gbk, stars);
}

static constexpr int kWan = 10'000, kYi = 100'000'000;  // large sums are told in these

static std::string DescribeValue(const KItem& item, const ItemDescOptions& options) {
    // The test of the divisor also keeps the division below from dividing by zero.
    if (!options.showValue || options.valueDivisor <= 0) return {};
    const int value = item.m_Price / options.valueDivisor;
    const std::string& unit = item.m_StallCurrency == 0 ? "两"_gbk : item.m_StallCurrency == 1 ? "金"_gbk : "点"_gbk;
    if (value < kWan) return FormatText("价值：%d%s\n"_gbk, value, unit);
    if (value % kWan == 0) return FormatText("价值：%d万%s\n"_gbk, value / kWan, unit);
    // A price of 250000 with divisor 4 gives 62500, shown as 6万2500 and the unit.
    return FormatText("价值：%d万%d%s\n"_gbk, value / kWan, value % kWan, unit);
}

static std::string DescribeSeries(const KItem& item) {
    const bool oreWithSeries = item.m_Genre == ItemGenre::Ore && ZqFoundryItem::HasOreSeries(item.m_ParticularType);
    if (!item.IsEquipment() && !oreWithSeries) return {};
    // Equipment or ore without a valid series still gets an empty line, and the tables below are
    // not indexed with -1.
    if (!IsSeries(item.m_Series)) return "\n";
    return "<color=White>五行属性：<color>"_gbk +
           ColouredLine(kSeriesColours[item.m_Series], SeriesWord(item.m_Series));
}

static std::string DescribeExpiry(const KItem& item) {
    if (item.m_ExpireYear <= 0) return {};
    const std::string time = FormatText("%d年%d月%d日%d时%d分"_gbk, item.m_ExpireYear, item.m_ExpireMonth,
                                        item.m_ExpireDay, item.m_ExpireHour, item.m_ExpireMinute);
    // Only an item whose refine state is at least 1 is called expired when it is not usable;
    // another one keeps its date and gets the line that it cannot be worn.
    if (item.m_RefineState >= 1 && !item.m_Usable) return ColouredLine("Red", "已到期:"_gbk + time) + " \n";
    std::string text = ColouredLine("Green", "使用期限至:"_gbk + time);
    if (!item.m_Usable) text += ColouredLine("red", "不可装备"_gbk);
    return text + " \n";
}

static std::string DescribeStallPrice(const KItem& item) {
    const int price = item.m_StallPrice;
    if (price <= 0) return {};
    std::string text = "摆摊价值："_gbk;
    if (price >= kYi) text += FormatText("%d亿"_gbk, price / kYi);
    // 123456789 reads 1亿2345万6789. Once a larger unit is shown the smaller ones follow even when
    // they are 0, as in 1亿0万0.
    if (price >= kWan) text += FormatText("%d万"_gbk, price % kYi / kWan);
    // Currency 2 has the word here that DescribeValue gives to currency 1, because the field is
    // counted differently for stall prices and for goods.
    text += std::to_string(price % kWan) + (item.m_StallCurrency == 2 ? "金"_gbk : "两"_gbk);
    return "\n" + ColouredLine("Yellow", text);
}

std::string KItem::GetDesc(const ItemDescOptions& options) const {
    std::string text = DescribeName(*this, options.equipped == 1);
    text += DescribeOwnership(*this);
    text += DescribeEnhancement(m_EnhanceLevel);
    text += DescribeValue(*this, options);
    if (m_Genre == ItemGenre::Quest) text += DescribeQuestItem(*this);
    text += DescribeSeries(*this);
    // The line end is added even when there is no description text.
    text += m_Intro + "\n";
    if (m_Genre == ItemGenre::Fusion) text += DescribeFusionItem(*this);
    if (m_Genre == ItemGenre::Ore) text += DescribeOre(*this);
    text += DescribeBaseAttribs(*this);
    text += DescribeRequirements(*this);
    if (IsEquipment()) text += DescribeMagicAttribs(*this, options.activeHidden) + DescribeDarkAttribs(*this);
    text += DescribeFusionAttribs(*this);
    text += DescribeExpiry(*this);
    // The name is marked only for 1 but the hints need 0, so a value such as 2 gives neither.
    if (options.equipped == 0) text += DescribeActivation(*this) + DescribeRefining(*this);
    text += DescribeStallPrice(*this);
    return text + DescribeSet(*this);
}
