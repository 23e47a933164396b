/*
 * Writes the description blocks of quest items, fusion materials and ores as text with the game's
 * colour markup. The item's own fields choose the lines, and gems and fusion materials add values
 * looked up in the attribute tables. Words sought in an item's name are GBK literals because the
 * search compares bytes, so the name must be in the same encoding.
 */
#include "base/common/Formatter.h"
#include "base/data/KTabFile.h"
#include "core/item/GbkLiteral.h"
#include "core/item/ItemDescParts.h"
#include "core/item/ItemTableFiles.h"
#include "core/item/ZqFoundryItem.h"

// What the description says of the materials for crafting. Some are known only by a word in their name.

static bool NameHas(const KItem& item, const std::string& word) { return item.m_Name.find(word) != std::string::npos; }

static std::string Caption(const std::string& caption, std::string_view text) {
    return "<color=Yellow>" + caption + "<color>" + ColouredLine("Cyan", text);
}

static std::string DescribeQuestLevel(const KItem& item) {
    constexpr int kSmelter = 371, kFirstGraded = 374, kSecondGraded = 375;
    const int level = item.m_Level;
    switch (item.m_DetailType) {
        case kSmelter:
            // A level that is no possible count of attributes is shown as the full kMagicSlots.
            return FormatText("\n<color=Blue>(可熔炼:%d个属性)<color>"_gbk,
                              level >= 1 && level <= kMagicSlots ? level : kMagicSlots);
        case kFirstGraded:
        case kSecondGraded: return FormatText("\n<color=Blue>(品质等级:%d品)<color>"_gbk, level);
        default: return {};
    }
}

static std::string DescribeGem(const KItem& item) {
    const KTabFile& index = MagicLevelIndex();
    // Two lookups in a row: the index row gives the first row of the gem's attribute, and the
    // level is added to it. With m_MagicLevelRow 4, index row 5 is read; if its start is 100, a
    // gem of level 3 takes its bonus from row 103.
    const int entry = WrapAdd(item.m_MagicLevelRow, 1);
    const int row = WrapAdd(index.GetInteger(entry, "MAGATTRLVL_START", 1), item.m_Level);
    const int bonus = KeptTable(ItemTablePath("magicattrib.txt")).GetInteger(row, "参数1最小值"_gbk, 1);
    return Caption("灵合属性:"_gbk, index.GetString(entry, "DESC")) +
           Caption("灵合位置:"_gbk, index.GetString(entry, "FIT_EQUIP")) +
           FormatText("<color=Blue>品质等级:%d品(增加:%d点)<color>"_gbk, item.m_Level, bonus);
}

std::string DescribeQuestItem(const KItem& item) {
    std::string text = DescribeQuestLevel(item) + "\n";
    if (NameHas(item, "玄火炭"_gbk)) text += ColouredLine("Blue", "可以提炼所有纹钢"_gbk);
    // Zero or less names no index row, so neither the gem block nor the closing line break is
    // added.
    if (item.m_MagicLevelRow <= 0) return text;
    if (NameHas(item, "宝石"_gbk)) text += DescribeGem(item);
    return text + "\n";
}

// The names stand in the order of EquipmentKind. Only the upper end is checked, so the caller must
// keep negative kinds out, as DescribeFusionItem does. The view returned points into the static
// array and stays valid.
static std::string_view SubBuWei(int kind) {
    static const std::string s_names[kEquipmentKinds] = {
        Gbk("武器"),     Gbk("暗器"),     Gbk("衣服"), Gbk("戒子"), Gbk("项链"), Gbk("靴子"), Gbk("腰带"), Gbk("帽子"),
        Gbk("手镯护腕"), Gbk("玉佩香囊"), Gbk("马匹"), Gbk("面具"), Gbk("披风"), Gbk("印鉴"), Gbk("饰品")};
    return kind < kEquipmentKinds ? s_names[kind] : std::string_view();
}

std::string DescribeFusionItem(const KItem& item) {
    constexpr int kNameColumn = 1, kLeastValueColumn = 6;
    const KTabFile& table = KeptTable(ItemTablePath("magicattrib_ge.txt"));
    std::string text = FormatText("<color=Yellow>纹钢属性：<color><color=Cyan>%s\n"_gbk,
                                  table.GetString(item.m_MagicLevelRow, kNameColumn, "暂无数据"_gbk));
    text += FormatText("<color=Blue>品质等级：%d品(增加:%d%s)<color>\n"_gbk, item.m_QualityGrade,
                       table.GetInteger(item.m_MagicLevelRow, kLeastValueColumn, 1),
                       NameHas(item, "专属"_gbk) ? "%%" : "点"_gbk);
    // On a fusion item value1 holds a kind of equipment the material fits, not a strength. Below 0
    // the slot names none, while 0 is a real kind, the melee weapon.
    for (const KMagicAttrib& fits : item.m_MagicAttribs) {
        if (fits.value1 < 0) continue;
        text += FormatText("<bclr=blue><color=White>可纹纲的部位：%s<color><bclr>\n"_gbk, SubBuWei(fits.value1));
    }
    return text;
}

std::string DescribeOre(const KItem& item) {
    std::string text;
    const auto [attribute, parts] = ZqFoundryItem::GetOreDetails(item);
    // One known text is enough to show both captions; the other is then followed by an empty line
    // part. The level line below does not depend on either.
    if (!attribute.empty() || !parts.empty())
        text = Caption("镶嵌属性: "_gbk, attribute) + Caption("镶嵌位置: "_gbk, parts);
    if (ZqFoundryItem::HasOreLevel(item.m_ParticularType))
        text += ColouredLine("Blue", FormatText("Level: %d", item.m_Level));
    return text;
}
