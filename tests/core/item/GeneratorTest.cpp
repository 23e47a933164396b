/*
 * Builds items from recipes with fixed seeds and compares them with draws replayed by hand in
 * Draws. An ItemRig supplies the tables, Blade and Fused vary the recipes, and the finished item
 * is read back from the global Item array or passed in directly. The seed left in the global
 * generator is often checked as well as the values, because an extra or lost draw can leave the
 * present item right and still shift all that is drawn after it. Expected draws must therefore be
 * replayed in the generator's own order.
 */
#include "base/common/KRandom.h"
#include "base/text/Literals.h"
#include "core/item/KItemGenerator.h"
#include "core/item/ZqFoundryItem.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using namespace TestItems;
using enum MagicAttribId;

namespace {

/// The server's side: each test spells out the draws that it expects, in their order.
struct Draws {
    // The state after the latest draw, in the form that g_GetRandomSeed returns, so the two can be
    // compared directly.
    uint32_t seed;

    // The new state is stored whole and only the result is reduced. Unsigned arithmetic wraps at
    // 32 bits, which is part of the sequence. From seed 1 the state becomes 3877 + 29573 = 33450,
    // and Below(11) gives 33450 % 11 = 10.
    int Below(uint32_t n) { return static_cast<int>((seed = seed * 3877 + 29573) % n); }
    // Both ends are included, and a range such as 5 to 5 still uses up a draw. The range must not
    // be reversed: with most one below least the modulus would be 0.
    int Between(int least, int most) { return least + Below(most - least + 1); }
    // Advances this object and returns it, so a chained call also moves a named Draws for the
    // lines that follow it.
    Draws& Skip(int count) {
        while (count--) Below(1);
        return *this;
    }
    /// An attribute of the tests' tables, whose second and third ranges are 0 to 0.
    KMagicAttrib Attrib(MagicAttribId id, int least, int most) {
        // Takes three draws in total: the first value, then one each for the two ranges of 0 to 0,
        // which move the seed although their result is known.
        const KMagicAttrib attrib{id, Between(least, most)};
        Skip(2);
        return attrib;
    }
};

constexpr uint32_t kSeed = 20240229;

ItemRecipe Blade(int mode, MagicLevels levels) {
    return With(kBlade, [&](auto& r) { r.seed = kSeed, r.mode = mode, r.magicLevels = levels; });
}

// Overwrites the seed as well. The 0 in the second place ends the fusion levels: the tests expect
// one fusion attribute and no draws for the last 4, while the count of 2 is stored as given.
ItemRecipe Fused(ItemRecipe recipe) {
    return With(recipe, [](auto& r) { r.seed = kSeed, r.fusionLevels = {4, 0, 4}, r.fusionCount = 2; });
}

}  // namespace

TEST(KItemGenerator, PlainEquipmentDrawsItsSevenBaseSlots) {
    ItemRig rig;
    const KItem& blade = Built(With(kBlade, [](auto& r) { r.seed = kSeed, r.level = 4, r.series = 3, r.luck = 6; }));
    Draws draws{kSeed};
    EXPECT_EQ(blade.m_BaseAttribs[0], (KMagicAttrib{weapondamagemin_v, draws.Between(5, 15)}));
    EXPECT_EQ(blade.m_BaseAttribs[1], (KMagicAttrib{weapondamagemax_v, draws.Between(20, 40)}));
    EXPECT_EQ(blade.m_Durability, draws.Between(30, 60));
    // Three of the seven slots were drawn above. The other four hold nothing that is checked here,
    // but each must still take its draw.
    EXPECT_EQ(g_GetRandomSeed(), draws.Skip(4).seed);
    EXPECT_EQ(blade.m_RequireAttribs[0], (KMagicAttrib{requirelevel, 4}));
    EXPECT_EQ((std::array{blade.m_Price, blade.m_Series, blade.m_Luck, blade.m_Width, blade.m_StackCount}),
              (std::array{400, 3, 6, 2, 1}));
    EXPECT_TRUE(blade.m_Usable);
}

// A filled slot takes five draws: a threshold, a pick among the candidates and three values. Slots
// 0 and 2 choose from life and strength, slots 1 and 3 from mana and dexterity, and a chosen
// attribute leaves the candidates. Slot 4 then has none left, draws its threshold and ends the
// list, so slot 5 draws nothing although the recipe gives it a level.
TEST(KItemGenerator, RandomMagicNeverRepeatsAndEndsAtTheFirstGap) {
    ItemRig rig;
    for (uint32_t seed = 1; seed <= 20; seed++) {
        const KItem& blade = Built(With(Blade(0, {1, 1, 1, 1, 1, 1}), [&](auto& r) { r.seed = seed * 7919; }));
        Draws draws{seed * 7919};
        // Seven base slots and one threshold come before the pick between two candidates.
        const bool lifeFirst = draws.Skip(7 + 1).Below(2) == 0;
        MagicAttribs expected{};
        // Calling this or the next lambda advances draws, so the calls must stay in slot order.
        const auto open = [&](bool life) {
            return life ? draws.Attrib(lifemax_v, 10, 20) : draws.Attrib(strength_v, 5, 5);
        };
        const auto hidden = [&](bool mana) {
            return mana ? draws.Attrib(manamax_v, 30, 40) : draws.Attrib(dexterity_v, 7, 7);
        };
        expected[0] = open(lifeFirst);
        const bool manaFirst = draws.Skip(1).Below(2) == 0;
        expected[1] = hidden(manaFirst);
        // With one candidate left the pick is certain but still drawn, hence two skipped draws:
        // threshold and pick.
        draws.Skip(2), expected[2] = open(!lifeFirst);
        draws.Skip(2), expected[3] = hidden(!manaFirst);
        EXPECT_EQ(blade.m_MagicAttribs, expected);
        EXPECT_EQ(g_GetRandomSeed(), draws.Skip(1).seed) << "the slot without a candidate draws its threshold";
    }
    // The level 0 in the second place ends the list, so the 5 behind it has no effect: one
    // attribute, five draws after the base slots.
    const KItem& blade = Built(Blade(0, {3, 0, 5}));
    EXPECT_EQ(std::ranges::count_if(blade.m_MagicAttribs, &KMagicAttrib::IsSet), 1);
    EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(7 + 5).seed);
}

TEST(KItemGenerator, LuckLowersTheThresholdByTheRuleOfTheVersion) {
    // Both start from the same seed, so they are the same first draw reduced in two ways. Versions
    // 2 to 5 in the cases below use the million, version 1 the hundred.
    const int million = Draws{kSeed}.Below(1'000'000), hundred = Draws{kSeed}.Below(100);
    const struct {
        int version, luck, threshold;
    } cases[] = {
        {4, 0, million},      {4, 20, million / 3}, {5, -10, million * 100}, {4, -11, 0},
        {3, 20, million / 5}, {2, -5, million},     {2, -10, -million},      {1, 9, hundred / 2},
    };
    for (const auto& c : cases) {
        const auto row = [](int id, int weight) -> std::vector<TabText::Cell> {
            return {"n", 1, -1, 1, id, 1, 1, 0, 0, 0, 0, "t", weight};
        };
        // The two weights pin the threshold to the exact number. A row needs a weight above it, so
        // the one equal to it drops out and only lifemax_v remains. A threshold one higher would
        // leave no candidate, and one lower would let in the row of id 89. Luck 20, for instance,
        // divides the draw by 3 in version 4 but by 5 in version 3.
        ItemRig rig({{"magicattrib.txt", TabText(24).Row(row(89, c.threshold)).Row(row(85, c.threshold + 1)).Text()}});
        g_RandomSeed(kSeed);
        EXPECT_EQ(ItemGen.Gen_MagicAttrib(0, {1}, 0, c.luck, c.version), (MagicAttribs{{{lifemax_v, 1}}})) << c.luck;
        EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(5).seed);
    }
}

TEST(KItemGenerator, KindsAboveTheMaskHaveNoRandomMagicButAreHandedOut) {
    ItemRig rig;
    const KItem& cape = Built(With(kCape, [](auto& r) { r.magicLevels = {1, 1}; }));
    // The name shows that the cape was really built, since an empty record would have no magic
    // attributes either.
    EXPECT_EQ(cape.m_Name, "cape");
    EXPECT_EQ(cape.m_MagicAttribs, MagicAttribs{});
}

TEST(KItemGenerator, EachRoadAndModeDrawsWhatTheServerDraws) {
    ItemRig rig;
    // The first name of both enums must stay 0, because the loop tests the values as conditions.
    enum Magic { kNone, kFromRows };
    enum Fusion { kNoFusion, kOrdinaryRow, kGoldRow };
    using Road = std::function<bool(const ItemRecipe&, KItem&)>;
    // The cases hold references to these functions, so they need names that outlive the table.
    const Road own = std::bind_front(&KItemGenerator::Gen_EquipmentCilent, &ItemGen),
               stall = std::bind_front(&KItemGenerator::Gen_EquipmentRong, &ItemGen),
               fusedStall = std::bind_front(&KItemGenerator::Gen_paiEquipment, &ItemGen),
               fusedShop = std::bind_front(&KItemGenerator::Gen_ExistEquipment, &ItemGen),
               shop = [](const ItemRecipe&recipe, KItem&item) { return ItemGen.Gen_Equipment(recipe, item, {}); };
    const struct {
        const Road& road;
        int mode;
        Magic magic;
        Fusion fusion;
        int point, refineState;
    } cases[] = {
        {own, 7, kFromRows, kNoFusion, 7, -2},     {own, 8, kNone, kOrdinaryRow, 0, 0},
        {own, 9, kFromRows, kGoldRow, 9, 0},       {own, -1, kNone, kGoldRow, -1, 0},
        {stall, 7, kFromRows, kNoFusion, 7, -2},   {stall, 8, kFromRows, kNoFusion, 8, -2},
        {stall, 9, kFromRows, kNoFusion, 9, 0},    {shop, 3, kFromRows, kNoFusion, 3, 0},
        {shop, 7, kFromRows, kNoFusion, 7, -2},    {fusedStall, 9, kFromRows, kGoldRow, 9, 0},
        {fusedShop, 3, kFromRows, kGoldRow, 3, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        KItem item;
        // The seed is in the item as well as in the recipe, so the expected draws hold whichever
        // of the two a road starts from.
        item.m_RandSeed = kSeed;
        ASSERT_TRUE(
            c.road(With(Fused(Blade(c.mode, {kLifeRow, 99, kManaRow})), [](auto& r) { r.refineState = -2; }), item));

        // After the base slots, the missing row 99 leaves a gap without taking a draw and without
        // ending the list: mana follows life directly in the sequence but lands in slot 2. The
        // braces evaluate from left to right, which keeps the draws in that order.
        Draws draws = Draws{kSeed}.Skip(7);
        MagicAttribs magic{}, fusion{};
        if (c.magic) magic = {draws.Attrib(lifemax_v, 10, 20), {}, draws.Attrib(manamax_v, 30, 40)};
        // Fusion level 4 names a different row in each table, 10 to 20 life among the gold rows
        // and 7 dexterity among the ordinary ones, so the attribute tells which table was read.
        if (c.fusion)
            fusion[0] = c.fusion == kGoldRow ? draws.Attrib(lifemax_v, 10, 20) : draws.Attrib(dexterity_v, 7, 7);
        EXPECT_EQ(item.m_MagicAttribs, magic);
        EXPECT_EQ(item.m_FusionAttribs, fusion);
        EXPECT_EQ(g_GetRandomSeed(), draws.seed);
        // The recipe always asks for a refine state of -2 and a fusion count of 2. The state
        // survives only in mode 7 and in the stall's mode 8, the count only where fusion is
        // expected.
        EXPECT_EQ((std::array{item.m_Point, item.m_RefineState, item.m_FusionCount}),
                  (std::array{c.point, c.refineState, c.fusion ? 2 : 0}));
    }
}

TEST(KItemGenerator, OnlyTheStallRoadFeelsAReversedBaseRange) {
    TabText swords(46);
    // The last three cells give attribute 28 a range from 9 down to 1. The client road takes a
    // draw for it all the same, seven in all, while the stall road leaves it out and takes six.
    // The five that follow are those of one random attribute.
    swords.Row({"n", 0, 0, 0, "i", 0, 1, 1, "t", 0, 0, 1, 0, 28, 9, 1});
    ItemRig rig({{"meleeweapon.txt", swords.Text()}});
    const ItemRecipe recipe{.magicLevels{{1}}, .seed = kSeed};
    ItemSet.AddCilentItem(recipe);
    EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(7 + 5).seed);
    ItemSet.AddOther(recipe);
    EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(6 + 5).seed);
}

TEST(KItemGenerator, ShopsRaiseLevelledAttributes) {
    ItemRig rig({{"magicattrib.txt", TabText(24).Row({"n", 1, -1, 1, 85, 1, 1, 0, 0, 2, 3, "t"}).Text()},
                 {"magicattriblevel.txt", TabText(11).Row({"1"}).Row({"2"}).Row({"3", 70, 70, 0, 0, 8, 8}).Text()}});
    KItem item;
    ASSERT_TRUE(
        ItemGen.Gen_Equipment(With(Blade(7, {1}), [](auto& r) { r.refineState = 5; }), item, {.price = 9, .bound = 1}));
    // The values 70 and 8 are those of the third level row. They replace the 1 and the 2 to 3 that
    // the attribute's own row offers.
    EXPECT_EQ(item.m_MagicAttribs[0], (KMagicAttrib{lifemax_v, 70, 0, 8}));
    EXPECT_EQ((std::array{item.m_Price, item.m_BasePrice, item.m_Bound}), (std::array{9, 0, 1}));
}

TEST(KItemGenerator, PurpleMagicHasASequenceOfItsOwn) {
    ItemRig rig;
    KItem& blade =
        Item[ItemSet.AddServerItem(GenerationKind::Purple, Blade(0, {kLifeRow, 99, kManaRow, -1, kLifeRow}))];
    // Only the seven base draws show in the global seed. The purple attributes are drawn from
    // kSeed afresh and leave the global sequence where it was.
    EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(7).seed);
    Draws draws{kSeed};
    // Unlike in the ordinary modes, the missing row 99 uses up three draws here. The -1 marks slot
    // 3 as uninlaid, and the life row behind it yields no attribute.
    EXPECT_EQ(blade.m_MagicAttribs,
              (MagicAttribs{draws.Attrib(lifemax_v, 10, 20), {}, draws.Skip(3).Attrib(manamax_v, 30, 40)}));
    EXPECT_EQ(blade.IsPurple(), 5);
    EXPECT_TRUE(blade.IsPurpleMagicSlotUninlaid(3));

    // Changes the shared record, so each call starts from the state that the last one left.
    const auto rebuiltFor = [&](int version) {
        blade.m_TableVersion = version;
        ZqFoundryItem::RebuildPurpleMagic(blade);
        return blade.m_MagicAttribs[0];
    };
    // Version 2 has no table yet. The failed attempt is not remembered, since the file added next
    // is found.
    EXPECT_EQ(rebuiltFor(2), KMagicAttrib{});
    for (const std::string folder : {"002", "1000"})
        rig.folder.AddLoose("settings/item/" + folder + "/magicattriblevel.txt",
                            TabText(11).Row({"n", 0, 0, 0, 233, 4, 4, 9, 1, 6, 6}).Text());
    // Id 233 is stored as lifemax_yan_v, and the reversed range of 9 to 1 gives 0 for the second
    // value.
    EXPECT_EQ(rebuiltFor(2), (KMagicAttrib{lifemax_yan_v, 4, 0, 6}));
    EXPECT_EQ(rebuiltFor(1000), KMagicAttrib{});
    rig.folder.AddLoose("settings/item/002/magicattriblevel.txt", "");
    EXPECT_TRUE(rebuiltFor(2).IsSet()) << "a table is read once";
    blade.m_DetailType = static_cast<int>(EquipmentKind::Mask);
    EXPECT_EQ(rebuiltFor(2), KMagicAttrib{});
}

TEST(KItemGenerator, GoldPieces) {
    ItemRig rig({{"settings/forbititmap.txt", "ForBitEn\n85\n"}});
    const KItem& armor =
        BuiltGold(With(kGoldArmor, [](auto& r) { r.seed = kSeed, r.series = 5, r.level = 7, r.enhanceLevel = 1; }));
    Draws draws = Draws{kSeed}.Skip(7);
    // Each magic level is drawn from 0 to 10, in slot order.
    for (const int level : armor.m_MagicLevels) EXPECT_EQ(level, draws.Below(11));
    // Series 5 is outside the drawn range of 0 to 4 and here asks for a random one. The fused
    // piece below keeps its 5 and draws none.
    EXPECT_EQ(armor.m_Series, draws.Skip(7).Below(5));
    EXPECT_EQ(g_GetRandomSeed(), draws.Skip(3 * 3).seed);
    // Life is id 85, which the rig's list names, so enhancement level 1 raises it. Mana is not
    // listed and keeps its table value.
    EXPECT_EQ(armor.m_MagicAttribs, (MagicAttribs{{{lifemax_v, 125}, {manamax_v, 50}}}));
    EXPECT_EQ(armor.m_DarkAttribs[0], (KMagicAttrib{lifemax_yan_v, 30}));
    EXPECT_EQ((std::array{armor.m_GoldId, armor.m_Level, armor.m_SetId, armor.m_SetFirstRow, armor.m_SetPieces}),
              (std::array{2, 7, kGoldSet, 2, 3}));

    const KItem& fused = BuiltGold(With(Fused(kGoldArmor), [](auto& r) { r.series = 5; }));
    // Fusion follows the seven base draws and two magic attributes of three draws each.
    draws = Draws{kSeed}.Skip(7 + 2 * 3);
    EXPECT_EQ(fused.m_FusionAttribs, (MagicAttribs{draws.Attrib(lifemax_v, 10, 20)}));
    EXPECT_EQ(g_GetRandomSeed(), draws.Skip(3).seed);
    EXPECT_EQ(fused.m_Series, 5);
    EXPECT_EQ(Item[ItemSet.AddRong(2, Fused({}))].m_FusionAttribs, fused.m_FusionAttribs);
    // With 0 as the gold row the recipe is built as an ordinary item.
    EXPECT_EQ(Item[ItemSet.AddRong(0, kDart)].m_Name, "dart");
    // The first draw picks one of four gold rows, and gold ids count from 1.
    EXPECT_EQ(Item[ItemSet.AddRondomGold({.seed = kSeed})].m_GoldId, Draws{kSeed}.Below(4) + 1);
}

TEST(KItemGenerator, TheExpectedParticularTypeMayNameTheNextGoldRow) {
    ItemRig rig;
    // Row 2 is the sword and row 3 the ring. Asking for row 2 with particular type 1 gives the
    // ring, but the gold id stays 3, that of the row asked for. If the next row does not match
    // either, or there is none, the row itself is used. An index outside the table gives an item
    // without name or id.
    const struct {
        int index, particular;
        const char* name;
        int goldId;
    } cases[] = {{2, 0, "gold sword", 3}, {2, 1, "gold ring", 3}, {2, -1, "gold sword", 3},
                 {2, 5, "gold sword", 3}, {3, 0, "gold ring", 4}, {4, 0, "", 0},
                 {-1, 0, "", 0}};
    for (const auto& c : cases) {
        const KItem& item = BuiltGold({.detail = c.index, .particular = c.particular});
        EXPECT_EQ(item.m_Name, c.name);
        EXPECT_EQ(item.m_GoldId, c.goldId) << c.name;
    }
}

TEST(KItemGenerator, PlatinumGrowsWithLuck) {
    ItemRig rig;
    const struct {
        int luck, least, most;
    } cases[] = {{-3, 10, 20}, {0, 10, 20}, {3, 40, 80}, {10, 110, 220}, {200, 110, 220}};
    // The range of 10 to 20 is multiplied by 1 + luck, with luck held between 0 and 10: luck 3
    // gives 40 to 80, and luck 200 no more than luck 10.
    for (const auto& c : cases) {
        const ItemRecipe recipe =
            With(kPlatinumSword, [&](auto& r) { r.seed = kSeed, r.luck = c.luck, r.magicLevels = MagicLevels{}; });
        const auto life = [&](int drawsBefore) {
            // One draw of 0 to 10 places the value in tenths of the range. For luck 3 and a draw
            // of 7 it is 40 + 7 * 40 / 10 = 68. Multiplying first keeps whole-number division from
            // losing the fraction.
            return c.least + Draws{kSeed}.Skip(drawsBefore).Below(11) * (c.most - c.least) / 10;
        };
        const KItem& sword = BuiltGold(recipe);
        EXPECT_EQ(sword.m_MagicAttribs, (MagicAttribs{{{lifemax_v, life(7 + 7)}}})) << c.luck;
        EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(7 + 7 + 3).seed);
        EXPECT_TRUE(sword.IsPlatina());
        EXPECT_EQ(sword.m_GoldId, 1);
        // The fused road reaches the attribute seven draws earlier than the plain one.
        EXPECT_EQ(BuiltGold(Fused(recipe)).m_MagicAttribs[0].value1, life(7)) << c.luck;
    }
    const ItemRecipe last{.detail = 2, .platinum = true};
    EXPECT_EQ(BuiltGold(last).m_Name, "last platinum sword");
    EXPECT_EQ(BuiltGold(Fused(last)).m_Name, "");
}

TEST(KItemGenerator, TheOtherGenres) {
    ItemRig rig;
    const struct {
        ItemRecipe recipe;
        std::string name;
        // The name gives the order of the six numbers, which the array in the loop must follow.
        std::array<int, 6> levelSeriesStackQuickUseVersionFirstLevel;
    } cases[] = {
        {kManaPotion, "mana potion", {3, -1, 9, 1, 4, 0}},
        {kLetter, Tcvn3("Túi thư, đỏ"), {3, -1, 9, 0, 0, 0}},
        {kTownPortal, "town portal", {0, -1, 1, 1, 0, 0}},
        {kFirework, "firework", {3, -1, 9, 1, 0, 0}},
        {kScriptOre, "raw jade", {3, 2, 9, 1, 4, 85}},
        {{.genre = ItemGenre::Script, .detail = 0, .particular = 77}, "gift", {3, -1, 9, 1, 0, 0}},
        {kIronOre, "iron ore", {3, 2, 9, 0, 0, 0}},
        {kSteel, "steel", {3, 2, 9, 0, 0, 0}},
        {{.genre = ItemGenre{2}}, "", {0, 0, 0, 0, 4, 0}},
    };
    for (const auto& c : cases) {
        // Each recipe gets the same level, series, stack and magic level, so a differing number
        // shows what that genre ignores. The town portal, for one, drops the level of 3 and the
        // stack of 9.
        const KItem& item =
            Built(With(c.recipe, [](auto& r) { r.level = 3, r.series = 2, r.stack = 9, r.magicLevels = {85}; }));
        EXPECT_EQ(item.m_Name, c.name);
        EXPECT_EQ((std::array{item.m_Level, item.m_Series, item.m_StackCount, item.m_QuickUse, item.m_TableVersion,
                              item.m_MagicLevels[0]}),
                  c.levelSeriesStackQuickUseVersionFirstLevel)
            << c.name;
    }
    EXPECT_EQ(Built(With(kManaPotion, [](auto& r) { r.level = 0; })).m_BaseAttribs[0],
              (KMagicAttrib{manapotion_v, 10, 100}));
}

TEST(KItemGenerator, OresTakeTheirValuesFromLuckOrWords) {
    // The two index rows share id 85 and differ in type, so the text found shows which type an ore
    // was given.
    ItemRig rig({{"settings/itemmine.txt", "nMineItemID\tnMagciType\n200\t0\n0\t1\n"},
                 {"magicattriblevel_index.txt",
                  "MAGIC_ID\tMAGIC_TTPE\tDESC\tFIT_EQUIP\n85\t1\thidden\trings\n85\t0\topen\tbelts\n"}});
    g_RandomSeed(kSeed);
    const KItem& iron = Built(With(kIronOre, [](auto& r) { r.luck = 85, r.oreWords = {5, -3, 8}; }));
    // A negative word leaves its slot empty, and the words behind it keep their places.
    EXPECT_EQ(iron.m_BaseAttribs, (std::array<KMagicAttrib, kBaseSlots>{{{Empty, 5}, {}, {Empty, 8}}}));
    // The recipe names no seed, so the seven draws go on from the one set above.
    EXPECT_EQ(g_GetRandomSeed(), Draws{kSeed}.Skip(7).seed);

    // This ore takes its attribute id from luck, the raw one below from its first magic level.
    const KItem& jade = Built(With(kJadeOre, [](auto& r) { r.luck = 85; }));
    const KItem& raw = Built(With(kScriptOre, [](auto& r) { r.magicLevels = {85}; }));
    EXPECT_EQ(ZqFoundryItem::GetOreDetails(jade).fittingParts, "belts");
    EXPECT_EQ(ZqFoundryItem::GetOreDetails(raw).attribute, "hidden");
    EXPECT_EQ(ZqFoundryItem::GetOreDetails(iron).attribute, "");
    EXPECT_TRUE(ZqFoundryItem::ShowsOreQuality(raw));
    EXPECT_FALSE(ZqFoundryItem::ShowsOreQuality(jade));
}
