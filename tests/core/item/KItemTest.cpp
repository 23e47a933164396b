/*
 * Checks single items, mostly without the generator: how table ids and ranges become stored
 * attributes, and how quality, expiry, enhancement, wear and stacking follow from the fields. Many
 * cases fill a KItem by its setters. Those that depend on settings files make an ItemRig first,
 * and those on pool indexes build through it. Attribute values, durability and enhancement level
 * are shared state, so the steps within a test build on each other and cannot be reordered.
 */
#include "base/common/KRandom.h"
#include "base/text/Literals.h"
#include "core/item/MagicDraw.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using namespace TestItems;
using enum MagicAttribId;

TEST(MagicAttribId, NamesAndNumbers) {
    // Every number from 0 to 347 has a name that leads back to it. Outside that range the lookup
    // by number gives "normal_end", even though a name such as item_noseries may stand for a
    // higher number.
    for (int number = 0; number <= 347; number++)
        EXPECT_EQ(g_String2MagicID(g_MagicID2String(MagicAttribId{number})), MagicAttribId{number});
    EXPECT_EQ(g_String2MagicID("lifemax_v"), MagicAttribId{85});
    EXPECT_EQ(g_String2MagicID("item_noseries"), MagicAttribId{354});
    for (const char* name : {"LIFEMAX_V", "", "lifemax"}) EXPECT_EQ(g_String2MagicID(name), None);
    for (const int number : {348, -1}) EXPECT_EQ(g_MagicID2String(MagicAttribId{number}), "normal_end");
}

TEST(KItem, DrawsInRanges) {
    // One step from seed 1 gives 1 * 3877 + 29573 = 33450.
    constexpr uint32_t kSeed = 1, kNext = 33450;
    const struct {
        ValueRange range;
        int value;
        uint32_t seedAfter;
    } cases[] = {
        {{10, 20}, 10 + kNext % 11, kNext},
        {{7, 7}, 7, kNext},
        {{-3, -9}, -3 - int{kNext % 7}, kNext},
        {{-3, 3}, -3 + int{kNext % 7}, kNext},
        {{5, 4}, 5, kSeed},
        {{20, 10}, 0, kSeed},
        {{-8, -3}, 0, kSeed},
    };
    for (const auto& c : cases) {
        g_RandomSeed(kSeed);
        // A negative range is written with the end farther from zero second: -3 to -9 gives -3 -
        // 33450 % 7 = -7. A range whose end is just below its start gives the start, other
        // reversed ones give 0, and neither kind moves the seed.
        EXPECT_EQ(DrawInRange(c.range), c.value) << c.range.min;
        EXPECT_EQ(g_GetRandomSeed(), c.seedAfter) << c.range.min;
    }
}

TEST(KItem, SettersTurnTableIdsAndKnowWhatNeverWears) {
    KItem item;
    // Table id 31 sets the durability, and 229 is turned into the game's own id on the way in.
    item.SetAttrib_Base({{{{31, {40, 40}}, {229, {1, 1}}}}});
    EXPECT_EQ(item.m_Durability, 40);
    EXPECT_EQ(item.m_BaseAttribs[1].attribId, lightingres_yan_p);

    item.SetAttrib_MA({{{MagicAttribId{246}, 5}, {MagicAttribId{242}}}});
    // The setter fills the backup too, with ids already turned. Id 242 has no other form and stays
    // as it is.
    EXPECT_EQ(item.m_MagicBackup, (MagicAttribs{{{five_elements_enhance_v, 5}, {MagicAttribId{242}}}}));
    EXPECT_EQ(item.m_Durability, 40);
    item.SetAttrib_Yin({{{}, {indestructible_b}}});
    // A durability of -1 means that the item never wears. The attribute is enough even when it
    // arrives among the dark ones.
    EXPECT_EQ(item.m_Durability, -1);

    item.SetAttrib_Base({{{{31, {20, 10}}}}});
    EXPECT_EQ(item.m_Durability, -1) << "a durability of 0";

    item.SetAttrib_Req({{{{39, 2}, {36, 9}}}}, true);
    EXPECT_FALSE(item.CheckRequirement(requiremenpai));
    EXPECT_EQ(*item.GetRequirement(1), (KMagicAttrib{requirelevel, 9}));
    EXPECT_EQ(item.GetRequirement(6), nullptr);

    // These setters store ids as given, so 229 stays 229, unlike in SetAttrib_Base. The magic
    // level accessors work on the first value of the base slot here: 4 becomes 5.
    item.SetBaseAttrib(std::array<KMagicAttrib, kBaseSlots>{{{MagicAttribId{229}, 4}}});
    item.SetRequireAttrib(std::array<KMagicAttrib, kRequireSlots>{{{MagicAttribId{229}}}});
    item.SetItemMagicLevel(0, item.GetItemMagicLevel(0) + 1);
    EXPECT_EQ(item.m_BaseAttribs[0], (KMagicAttrib{MagicAttribId{229}, 5}));
    EXPECT_TRUE(item.CheckReqability(MagicAttribId{229}));
}

TEST(KItem, Quality) {
    using enum ItemQuality;
    const struct {
        int goldId, point;
        MagicAttribId first;
        ItemQuality quality;
        int stateValue;
    } cases[] = {
        {0, 0, Empty, Normal, 0},  {0, 0, lifemax_v, Blue, -2},  {0, 7, lifemax_v, Blue, -2},
        {0, 6, Empty, Purple, -2}, {0, 8, lifemax_v, Normal, 0}, {3, 2, lifemax_v, Gold, 9},
    };
    for (const auto& c : cases) {
        KItem item;
        item.SetMagicAttrib({{{c.first}}});
        item.m_GoldId = c.goldId, item.m_Point = c.point;
        item.m_Level = 9, item.m_RefineState = -2;
        // A gold id decides before all else. Then point 6 means purple even without attributes,
        // and point 8 means normal even with one. The state value is the level for gold, the
        // refine state for blue and purple, and 0 for normal.
        EXPECT_EQ(item.getItemKind(), c.quality) << c.point;
        EXPECT_EQ(item.GetQualityState().value, c.stateValue) << c.point;
        EXPECT_EQ((std::array{item.IsGold(), item.GetPoint(), item.GetIsWhere(), item.IsRong()}),
                  (std::array{c.goldId, c.point, -2, 0}));
    }
}

TEST(KItem, ExpiryTimesCarryOver) {
    using Time = std::array<int, 5>;
    const std::pair<Time, Time> cases[] = {
        {{2024, 2, 30, 25, 61}, {2024, 3, 2, 2, 1}},  {{2023, 2, 29, 0, 0}, {2023, 3, 1, 0, 0}},
        {{2023, 12, 31, 23, 60}, {2024, 1, 1, 0, 0}}, {{2024, 12, 91, 0, 0}, {2025, 2, 29, 0, 0}},
        {{2023, 14, 1, 0, 0}, {2024, 2, 1, 0, 0}},    {{2023, 1, 731, 0, 0}, {2025, 1, 1, 0, 0}},
        {{2023, -3, 0, -5, -5}, {2023, 1, 1, 1, 0}},  {{0, 5, 5, 5, 5}, {}},
    };
    KItem item;
    for (const auto& [given, stored] : cases) {
        // Excess carries from the smallest unit up. In the first case 61 minutes make hour 25 into
        // 26, which is 2 on the next day, and 31 February 2024 becomes 2 March. A year of 0 clears
        // all five fields.
        item.SetTime(given[0], given[1], given[2], given[3], given[4]);
        EXPECT_EQ(
            (Time{item.m_ExpireYear, item.m_ExpireMonth, item.m_ExpireDay, item.m_ExpireHour, item.m_ExpireMinute}),
            stored);
    }
}

TEST(KItem, EnhancementRaisesListedAttributesFromTheirFirstValues) {
    // Ids 97 and 85 are strength and life, so mana is left alone throughout.
    ItemRig rig({{"settings/forbititmap.txt", "ForBitEn\n97\n85\n"}});
    KItem item;
    item.SetAttrib_MA({{{lifemax_v, 100}, {manamax_v, 100}, {strength_v, 3}, {strength_v, 6}}});
    item.SetAttrib_RON({{{lifemax_v, 100}}});
    const auto values = [&] {
        const MagicAttribs& magic = item.m_MagicAttribs;
        return std::array{
            magic[0].value1,    magic[1].value1, magic[2].value1, magic[3].value1, item.m_FusionAttribs[0].value1,
            item.m_EnhanceLevel};
    };
    item.EnChance(3);
    // EnChance leaves the fusion attribute as it was, while EnChanceRong raises both kinds.
    EXPECT_EQ(values(), (std::array{196, 100, 3, 12, 100, 3}));
    item.EnChanceRong(1);
    // Life goes from 196 down to 125 because each call starts from the backup of 100 and not from
    // the present value.
    EXPECT_EQ(values(), (std::array{125, 100, 3, 8, 125, 1}));
    item.EnChance(31);
    // A level above 30 is stored as 30, and the values stay as they were.
    EXPECT_EQ(values(), (std::array{125, 100, 3, 8, 125, 30}));
    // Makes the raised 125 the new starting value of the fusion attribute, so level 0 no longer
    // brings back its 100.
    item.SetBackUpRmagicAttrib();
    item.EnChanceRong(0);
    EXPECT_EQ(values(), (std::array{100, 100, 3, 6, 125, 0}));
    item.EnChance(1);
    // Taken at 125, this backup makes the next level count from there, hence 156 and not 125
    // again.
    item.SetBackUpMagicAttrib();
    item.EnChance(1);
    EXPECT_EQ(values()[0], 156);
}

TEST(KItem, WearAndRepair) {
    ItemRig rig({{"settings/item/abraderate.ini", "[Repair]\nItemPriceScale=50\nLevelPriceScale=7\n"}});
    KItem& sword = Built(With(kSword, [](auto& r) { r.level = 9, r.magicLevels = {1, 1, 1}; }));
    EXPECT_FALSE(sword.CanBeRepaired());
    // At full durability only the level counts: 9 * 7 = 63.
    EXPECT_EQ(sword.GetRepairPrice(), 63);

    // A rate of 0 never wears and returns -1, while -1 always takes a point.
    EXPECT_EQ(sword.Abrade(0), -1);
    EXPECT_EQ(sword.Abrade(-1), 49);
    g_RandomSeed(1);
    // A rate of 2 wears on an even draw. Seed 1 leads to 33450, which takes a point, and then to
    // an odd number, which does not.
    EXPECT_EQ(sword.Abrade(2), 48);
    EXPECT_EQ(sword.Abrade(2), 48);
    sword.SetChatLinkDurability(70, 33);
    EXPECT_TRUE(sword.CanBeRepaired());
    // In whole numbers 450 * 37 / 70 is 237, times 13 / 10 is 308, plus 63 is 371. The 37 is the
    // durability lost, 70 - 33.
    EXPECT_EQ(sword.GetRepairPrice(), 450 * 37 / 70 * 13 / 10 + 63);
    sword.m_Durability = 0;
    EXPECT_EQ(sword.GetRepairPrice(), 0);

    KItem& ring = Built(kRing);
    // A ring never wears, and setting its durability must not change that.
    ring.SetChatLinkDurability(70, 33);
    EXPECT_EQ((std::array{ring.Abrade(-1), ring.GetMaxDurability(), ring.GetRepairPrice()}), (std::array{-1, -1, 0}));
}

TEST(KItem, Stacks) {
    // The life potion is listed under NeedLevel and the iron ore under NeedSeries. Listed items
    // must agree in that field to stack, so mana potions of different levels still do.
    ItemRig rig({{"settings/forbititmap.txt", "NeedLevel\tNeedSeries\n\t7|0|0\n1|0|0\t\n"}});
    // Changes one record and asks a second, freshly built one whether it stacks with the first.
    const auto stacks = [](const ItemRecipe& recipe, void (*differ)(KItem&)) {
        KItem& other = Built(recipe);
        differ(other);
        return Built(recipe).CanStack(other.m_PoolIndex);
    };
    EXPECT_TRUE(stacks(kLifePotion, [](KItem& other) { other.m_StackCount = 199, other.m_Series = 2; }));
    EXPECT_TRUE(stacks(kManaPotion, [](KItem& other) { other.m_Level = 2; }));
    EXPECT_FALSE(stacks(kLifePotion, [](KItem& other) { other.m_Level = 2; }));
    EXPECT_FALSE(stacks(kIronOre, [](KItem& other) { other.m_Series = 2; }));
    EXPECT_FALSE(stacks(kLifePotion, [](KItem& other) { other.m_StackCount = 200; }));
    // The override replaces the limit of 200, so a stack of 50 is already full.
    EXPECT_FALSE(stacks(kLifePotion, [](KItem& other) { other.m_StackCount = other.m_MaxDurabilityOverride = 50; }));
    EXPECT_FALSE(stacks(kLifePotion, [](KItem& other) { other.m_Bound = 1; }));
    EXPECT_FALSE(stacks(kLifePotion, [](KItem& other) { other.m_StackKey = 1; }));
    EXPECT_FALSE(stacks(kLifePotion, [](KItem& other) { other.m_DetailType = 1; }));
    EXPECT_FALSE(stacks(kElixir, [](KItem&) {}));

    KItem& potions = Built(kLifePotion);
    EXPECT_FALSE(potions.CanStack(kMaxItem));
    EXPECT_TRUE(potions.Stack(199));
    // Stack adds first and then reports whether the total is within the limit. The count is 1 +
    // 199 + 3 = 203 despite the false.
    EXPECT_FALSE(potions.Stack(3));
    EXPECT_EQ(potions.m_StackCount, 203);
}

TEST(KItem, LooksUpMagicLevels) {
    const std::string levels = Gbk("n\tp\ts\t等级要求\t属性调整类别\t参数1最小值\t参数1最大值\t-\t-\t-\t-\tt\n") +
                               "n\t1\t-1\t1\t97\t1\t50\t\t\t\t\tt\n"
                               "n\t1\t-1\t4\t233\t10\t19\t\t\t\t\tt\n"
                               "n\t1\t-1\t5\t233\t20\t20\t\t\t\t\tt\n";
    ItemRig rig({{"magicattrib.txt", levels},
                 {"magicattrib_ge.txt", levels},
                 {"magicattriblevel_index.txt", "MAGIC_ID\tMAGATTRLVL_START\tMAGATTRLVL_END\n97\t1\t1\n85\t2\t4\n"}});
    EXPECT_EQ((std::array{KItem::GeteventID(lifemax_v), KItem::GeteventID(manamax_v)}), (std::array{2, 0}));
    // Life is looked up in rows 2 to 4, where its id appears as 233. The value 15 lies in 10 to 19
    // and gives level 4, while 21 lies in no row. The second function finds 20 but not 15,
    // although its table has the same text.
    EXPECT_EQ((std::array{KItem::CheckBluePin(lifemax_v, 15), KItem::CheckBluePin(lifemax_v, 21)}), (std::array{4, 0}));
    EXPECT_EQ((std::array{KItem::CheckWenPin(lifemax_v, 20), KItem::CheckWenPin(lifemax_v, 15)}), (std::array{5, 0}));

    KItem item;
    // Numbers are table rows, and 0 leaves its slot empty.
    item.SetAttrib_MAC({0, 3});
    EXPECT_EQ(item.m_MagicAttribs[1], (KMagicAttrib{lifemax_yan_v, 20}));
    using Bounds = std::array<ValueRange, 3>;
    // A bound of -1 is open: the first value must be at least 20, the second may be anything, the
    // third must be 0.
    EXPECT_TRUE(item.HaveMaigc(lifemax_yan_v, Bounds{{{20, -1}, {-1, -1}, {0, 0}}}));
    // The fusion attribute is looked at first, so its 19 hides the matching 20 among the magic
    // ones.
    item.SetAttrib_RON({{{lifemax_yan_v, 19}}});
    EXPECT_FALSE(item.HaveMaigc(lifemax_yan_v, Bounds{{{20, -1}, {-1, -1}, {0, 0}}})) << "the first one found decides";
}

TEST(KItem, UniquePiecesAndMaterials) {
    KBASICPROP_EQUIPMENT ordinary;
    ordinary.Width = 2, ordinary.Height = 3, ordinary.BaseAttribs.slots[0] = {31, {9, 9}};
    KBASICPROP_EQUIPMENT_UNIQUE unique;
    unique.Name = std::string(100, 'n'), unique.MagicAttribs[0] = {233, {{{1, 1}, {2, 2}, {3, 3}}}};
    KItem item;
    item.Gen_Equipment_Unique(ordinary, unique);
    EXPECT_EQ(item.m_Name.size(), 79u);
    EXPECT_EQ(item.m_Durability, 9);
    EXPECT_EQ(item.m_MagicAttribs[0], (KMagicAttrib{lifemax_yan_v, 1, 2, 3}));
    item.Paint(100, 100, 18);
    EXPECT_EQ((std::array{item.m_PaintX, item.m_PaintY}), (std::array{75, 75}));
    EXPECT_EQ(KItem::ExtractChars("abcd", 3), "abc\nd");

    KBASICPROP_MEDMATERIAL material;
    material.Effects[2] = {87, 5};
    // The assignment also clears the magic attribute set above, or the item would not be plain.
    item = material;
    EXPECT_EQ(item.m_BaseAttribs[2], (KMagicAttrib{life_v, 5}));
    EXPECT_FALSE(item.IsBlue());
}
