/*
 * Checks the texts that describe an item, from the single tokens of a template up to whole
 * descriptions with their colour tags. The rig writes the tables that templates, map names and
 * fitting places come from, the tests build items from recipes or set their fields directly, and
 * GetDesc puts the lines together. Most of the expected text is Chinese in GBK, so literals go
 * through Gbk before they are compared. A further test lets a script write the introduction of an
 * item.
 */
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "core/item/KMagicDesc.h"
#include "core/player/KPlayer.h"
#include "tests/core/item/ItemRig.h"

#include <gtest/gtest.h>

using namespace TestItems;
using enum MagicAttribId;

TEST(KMagicDesc, Tokens) {
    // Supplies the faction that the last case asks for by number: 0 finds "Temple", and 11 finds
    // nothing and leaves its place empty.
    ItemRig rig({{"settings/faction/" + Gbk("门派设定.ini"), Gbk("[0]\nSeries=金\nName=Temple\nCamp=正派\n")}});
    // The digit in a token chooses what is read from the three values, and the sign behind it the
    // form: for -8, "~" drops the minus and "=" keeps it. -65531 is 0xFFFF0005, so #f4 reads its
    // low half as 5 and #f7 its high half as -1. #t divides by 18 and cuts toward zero: 90 gives 5
    // and -20 gives -1. INT32_MIN without its sign does not fit into 32 bits, so it must be
    // widened first.
    const struct {
        const char* pattern;
        std::array<int, 3> values;
        const char* text;
    } cases[] = {
        {"#d1+ life", {25}, "+25 life"},
        {"#d1- #d1~ #d1=", {-8}, "-8 8 -8"},
        {"#d1-% #d2-% #d1~% #d2=", {-1, -1}, "-1% -100% 100% -1"},
        {"#z6=#d1+", {-1}, "-100"},
        {"#d1~", {INT32_MIN}, "2147483648"},
        {"#f3+ #f4= #f7= #f9=", {-65531, 2, 3}, "3 5 -1 2"},
        {"#t1= #t2=", {90, -20}, "5 -1"},
        {"#s1= #s3=", {3, 0, 7}, "Hỏa null series"},
        {"#k1= #k2=", {0, 1}, "nội lực sinh lực"},
        {"#x1= #x2=", {0, 5}, "Nam Nữ"},
        {"#l1=, #l2=", {1, 1999}, "mọi võ công, võ công không rõ"},
        {"#m1=|#m2=|", {0, 11}, "Temple||"},
    };
    for (const auto& c : cases) {
        // Every case writes its own template for the same attribute, so the table has to be read
        // anew before it counts.
        rig.folder.AddLoose("settings/magicdesc_mobile.ini", std::string("[Descript]\nlife_v=") + c.pattern + "\n");
        ASSERT_TRUE(g_MagicDesc.Init());
        // GetDesc puts a space behind the text, which the expected strings in the table leave out.
        EXPECT_EQ(g_MagicDesc.GetDesc({life_v, c.values[0], c.values[1], c.values[2]}), c.text + std::string(" "));
    }
}

TEST(KMagicDesc, WithoutATemplateTheTextStays) {
    ItemRig rig({{"settings/magicdesc_mobile.ini", "[Descript]\nskill_begin=none\nmana_v=\nlife_v=cut #d\n"}});
    std::string text = "before";
    // An id with no template, or with an empty one, leaves the caller's string untouched.
    for (const MagicAttribId id : {Empty, None, mana_v, stamina_v}) g_MagicDesc.GetDesc_New(text, {id});
    EXPECT_EQ(text, "before");
    // With a template the old text is replaced, not added to. The token is cut off after "#d",
    // with neither digit nor sign, and still gives the first value.
    g_MagicDesc.GetDesc_New(text, {life_v, 4});
    EXPECT_EQ(text, "cut 4");
}

TEST(ItemDescription, AWholeBluePiece) {
    ItemRig rig;
    // Level 3 is below the 5 that the helm needs, so that line is red.
    rig.EnterWorld({.level = 3});
    KItem& helm = Built(With(kHelm, [](auto& r) {
        r.level = 5, r.series = 2, r.mode = 7, r.enhanceLevel = 2, r.expiry = {2030, 1, 2, 3, 4};
        // The third slot is empty and gives no line. The second and fourth are hidden attributes:
        // with one active, the second is in the bright blue of the open ones and the fourth in the
        // dark one.
        r.magicLevels = {kStrengthRow, kDexterityRow, 0, kDexterityRow};
    }));
    // Large sums are split at ten thousand: 3,200,007 is 320 times 10,000 and 7, and the zeros
    // between are left out.
    helm.m_StallPrice = 3'200'007;
    EXPECT_EQ(helm.GetDesc({.showValue = true, .valueDivisor = 4, .activeHidden = 1}),
              Gbk("<color=Blue>helm<bclr=White><color=blue>+2<color><bclr>[等级5]<color>\n"
                  "<color=green>该物品还未绑定<color>\n"
                  "强化星级：<bclr=blue><color=White>★★<color><bclr>\n"
                  "价值：125两\n"
                  "<color=White>五行属性：<color><color=Water>水<color>\n"
                  "About helm\n"
                  "<color=White>defence 10 <color>\n"
                  "<color=White>耐久度：40/40<color>\n"
                  "<color=Red>needs level 5 <color>\n"
                  "<color=HBlue>strength +5 <color>\n"
                  "<color=HBlue>dexterity +7 <color>\n"
                  "<color=DBlue>dexterity +7 <color>\n"
                  "<color=Green>使用期限至:2030年1月2日3时4分<color>\n \n"
                  " \n<color=Water>需要<color=Cyan>金系<color><color=Metal>衣服<color>和<color=Metal>项链<color>"
                  "激活暗属性<color>\n"
                  "\n<color=Yellow>摆摊价值：320万7两<color>\n"));
}

TEST(ItemDescription, AWholeWornGoldPiece) {
    ItemRig rig;
    rig.EnterWorld();
    const int armor = ItemSet.AddGold(With(kGoldArmor, [](auto&r) { r.level = 5; })), helm = ItemSet.AddGold(kGoldHelm);
    ItemSet.SetID(armor);
    ItemSet.SetID(helm);
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(armor, {pos_equip, static_cast<int>(EquipPart::Body), 0}));
    // The helm is carried in the equipment room but not worn. The list of the set at the end of
    // the text shows the difference by colour: the worn armor in Fire, the carried helm in HGreen,
    // and the sword the player lacks in DGreen.
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(helm, {pos_equiproom, 0, 0}));
    EXPECT_EQ(
        Item[armor].GetDesc({.equipped = 1}),
        Gbk("<color=Yellow>gold armor(已装备)[等级5]<color>\n"
            "<color=green>该物品还未绑定<color>\n"
            "<color=White>五行属性：<color><color=Metal>金<color>\n"
            "About armor\n"
            "<color=White>defence 30 <color>\n"
            "<color=White>耐久度：40/40<color>\n"
            "<color=White>needs level 1 <color>\n"
            "<color=HYellow>life +100 <color>\n"
            "<color=DYellow>mana +50 <color>\n"
            "<color=HYellow>dark life +30 <color>\n"
            "\n<color=HGreen>gold helm<color>\n<color=Fire>gold armor<color>\n<color=DGreen>gold sword<color>\n"));
}

// Builds and describes the same items twice and deletes the settings folder in between. Equal
// texts show that the second round lives on what was already loaded.
TEST(ItemDescription, NeitherItNorBuildingReadsATableAgain) {
    ItemRig rig({{"settings/maplist.ini", "[List]\n7_name=Cave\n"},
                 {"magicattriblevel_index.txt", "MAGIC_ID\tMAGIC_TTPE\tDESC\tFIT_EQUIP\n85\t0\tlife\tbelts\n"}});
    const auto buildAndDescribe = [] {
        KItem &ore = Built(kJadeOre), &steel = Built(kSteel), &token = Built(kToken);
        // Row 85 of the index table supplies "belts", and map 7 below supplies "Cave".
        ore.m_BaseAttribs[0].value1 = 85;
        token.m_SoulLockId = 7;
        const KItem& blue = Built(With(kSword, [](auto& recipe) { recipe.magicLevels = {3, 3, 3}; }));
        std::string texts;
        for (const KItem* item : std::initializer_list<const KItem*>{&ore, &steel, &token, &blue, &BuiltGold(kGoldHelm),
                                                                     &BuiltGold(kPlatinumSword)})
            texts += item->GetDesc({true, 1});
        return texts;
    };
    const std::string texts = buildAndDescribe();
    // Makes sure that the texts really contain words from the tables; without them the comparison
    // at the end would prove nothing.
    for (const char* fromTable : {"belts", "gold life", "Cave", "life +"})
        EXPECT_NE(texts.find(fromTable), texts.npos) << fromTable;
    // remove_all returns how many entries it deleted, so this also proves that the folder was
    // there and filled.
    ASSERT_GT(std::filesystem::remove_all(g_GetDiskPath("\\settings")), 26u);
    EXPECT_EQ(buildAndDescribe(), texts);
}

TEST(ItemDescription, SingleLines) {
    ItemRig rig(
        {{"settings/maplist.ini", "[List]\n7_name=Cave\n"},
         {"magicattrib.txt", Gbk("n\t参数1最小值\t-\t-\t-\t-\t-\t-\t-\t-\t-\t-\n") + "n\t44\t\t\t\t\t\t\t\t\t\tt\n"},
         {"magicattriblevel_index.txt", "MAGIC_ID\tMAGIC_TTPE\tDESC\tFIT_EQUIP\n85\t0\tlife\tbelts\n"}});
    // One magic attribute is enough to make a plain item blue.
    static constexpr auto blue = [](KItem& item) { item.m_MagicAttribs[0] = {lifemax_v, 1}; };
    // Adds four refine slots and one fused attribute to a blue item; the refine state then decides
    // how that part is shown.
    static constexpr auto fused = [](KItem& item) {
        blue(item), item.m_RefineSlots = 4, item.m_FusionCount = 2, item.m_FusionAttribs[0] = {lifemax_v, 9};
    };
    // Each row builds an item, changes fields that its recipe does not set, and names a piece of
    // text that has to appear. The level is not shown as it is stored: 30 reads 10, 125 reads 25,
    // and 1000 gives no level. Sums are split at ten thousand and a hundred million, so
    // 200,000,005 reads 2亿0万5.
    const struct {
        ItemRecipe recipe;
        void (*prepare)(KItem&);
        const char* line;
    } cases[] = {
        // clang-format off
        {kRing, [](KItem& i) { i.m_Level = 30; }, "<color=White>ring[等级10]<color>\n"},
        {kRing, [](KItem& i) { i.m_Level = 125, i.m_Point = 1; }, "<color=Purple>ring[等级25]<color>\n"},
        {kRing, [](KItem& i) { i.m_Level = 1000; }, ">ring<color>\n"},
        {kRing, [](KItem& i) { i.m_GoldId = 1, i.m_Platinum = true, i.m_EnhanceLevel = 12; },
         "<bclr=blue><color=white>ring+12[等级1]<color><bclr>\n<color=green>该物品还未绑定<color>\n强化星级：<bclr=blue><color=White>12 ★<"},
        {kLetter, [](KItem& i) { i.m_Level = 11, i.m_Bound = 1; },
         "[11]级<color>\n<color=green>该物品已永久绑定<color>\n<color=Red>该物品不可以交易<color>\n"},
        {kToken, [](KItem& i) { i.m_SoulLockId = 7; }, "<color=yellow>该物品已被锁魂：Cave<color>\n<color=Green>该物品可以交易"},
        {kRing, [](KItem& i) { i.m_SoulLockId = 8; }, "该装备已被锁魂：暂无数据<"},
        {kRing, [](KItem& i) { i.m_SoulLockId = 8, i.m_SoulLockShowsLevel = 1; }, "：等级<8级<"},
        {kRing, [](KItem& i) { i.m_Price = 30'000, i.m_StallCurrency = 1; }, "价值：3万金\n"},
        {kRing, [](KItem& i) { i.m_Price = 30'005, i.m_StallCurrency = 2; }, "价值：3万5点\n"},
        {kRing, [](KItem& i) { i.m_StallPrice = 200'000'005, i.m_StallCurrency = 2; }, "摆摊价值：2亿0万5金<"},
        {kHelm, [](KItem& i) { i.m_Durability = 2; }, "<color=red>耐久度(需要修理)：2/40<color>\n"},
        {kMask, [](KItem& i) { i.m_Durability = 2; }, "<color=blue>剩余使用次数：2/20<color>\n"},
        {kHelm, [](KItem& i) { i.m_Durability = 0; }, "<c=Red>Trang bi hong<c>\n"},
        {kHelm, [](KItem& i) { i.m_Durability = -1; }, "<c=Yellow>Khong the pha huy<c>\n"},
        {kRing, [](KItem& i) { i.m_ExpireYear = 9, i.m_Usable = false; }, "分<color>\n<color=red>不可装备<color>\n \n"},
        {kRing, [](KItem& i) { i.m_ExpireYear = 9, i.m_Usable = false, i.m_RefineState = 1; }, "<color=Red>已到期:9年"},
        {kRing, [](KItem& i) { blue(i), i.m_Series = 9; }, "<color=White>上戒需要<color=Cyan>衣服和头盔,"},
        {kHorse, [](KItem& i) { i.m_ElementHintKind = 2; }, " \n<color=Cyan>请看F1帮助五行激活图<color>\n"},
        {kAmulet, blue, "<color=Metal>需要<color=Cyan>土系<color><color=Earth>下戒<color>和<color=Earth>腰带<color>激活暗属性<color>\n"},
        {kRing, fused, "<bclr=Blue><color=White>life +9 <color><bclr>\n<bclr=Blue><color=White>[未纹钢]<color><bclr>\n \n"},
        {kRing, [](KItem& i) { fused(i), i.m_RefineState = 1; }, "<color=Cyan>life +9 <color>\n<bclr=Blue><color=White>[未洗练]"},
        {kRing, [](KItem& i) { fused(i), i.m_RefineState = -2; }, "<color=yellow>该装备洗练属性不可见<color>\n"},
        {kRing, [](KItem& i) { fused(i), i.m_RefineState = -1; }, "\n<color=Green>已洗练属性：0/4个\n最大洗练属性数量为4<color>\n"},
        {kRing, [](KItem& i) { fused(i), i.m_GoldId = 1, i.m_QualityGrade = 6, i.m_BaseArmorValue = 5; },
         "已熔炼纹钢数量：1/4个\n最大可熔炼纹钢等级为6<color>\n<color=HGREEN>基础兵甲值：5\n专用端<color>\n"},
        {kLetter, [](KItem& i) { i.m_DetailType = 371, i.m_Level = 7; }, "\n<color=Blue>(可熔炼:6个属性)<color>\nAbout"},
        {kLetter, [](KItem& i) { i.m_DetailType = 375, i.m_Name = Gbk("玄火炭"); }, "(品质等级:1品)<color>\n<color=Blue>可以提炼所有纹钢"},
        {kLetter, [](KItem& i) { i.m_MagicLevelRow = 1, i.m_Name = Gbk("红宝石"); },
         "灵合位置:<color><color=Cyan>belts<color>\n<color=Blue>品质等级:1品(增加:44点)<color>\nAbout"},
        {kSteel, [](KItem& i) { i.m_MagicAttribs[2].value1 = 15; },
         "<color=Cyan>gold life\n<color=Blue>品质等级：3品(增加:100点)<color>\n<bclr=blue><color=White>可纹纲的部位：武器<color><bclr>\n"
         "<bclr=blue><color=White>可纹纲的部位：衣服<color><bclr>\n<bclr=blue><color=White>可纹纲的部位：<color><bclr>\n"},
        {kSteel, [](KItem& i) { i.m_Name = Gbk("专属"); }, "(增加:100%%)"},
        {kJadeOre, [](KItem& i) { i.m_BaseAttribs[0].value1 = 85; },
         "金<color>\nAbout jade ore\n<color=Yellow>镶嵌属性: <color><color=Cyan>life<color>\n"
         "<color=Yellow>镶嵌位置: <color><color=Cyan>belts<color>\n<color=Blue>Level: 1<color>\n"},
        // clang-format on
    };
    // In the rows with a fused attribute the refine state picks the wording: 0 and 1 show the
    // attribute with different notes, -1 counts the refined ones out of four, and -2 says that
    // they cannot be seen. Durability has its special values too: 0 reads as broken and -1 as
    // indestructible, and a mask shows uses left instead.
    for (const auto& c : cases) {
        KItem& item = Built(c.recipe);
        c.prepare(item);
        // Searches for the piece anywhere in the text, so a row says nothing about the lines
        // around it.
        EXPECT_NE(item.GetDesc({true, 1}).find(Gbk(c.line)), std::string::npos) << c.line;
    }

    const KItem& purple = Built({.magicLevels{{-1}}, .mode = 1});
    // The literal is split behind \xAD because the "a" that follows is a hexadecimal digit and
    // would otherwise be read as part of the escape.
    EXPECT_TRUE(
        purple.GetDesc({}).ends_with("<color=Yellow>Ch\xAD"
                                     "a kh\xB6m n\xB9m<color>\n"));
}

TEST(ItemDescription, AScriptMayWriteTheText) {
    ItemRig rig({{"script/item/about.lua",
                  "function GetItemDescription(name, level)\n"
                  "if level == 1 then return 7.5 elseif level > 2 then return name .. level end end"}});
    // The script answers level 1 with 7.5, which is cut to 7, and level 2 with nothing, which
    // gives the error text. Level 0 reaches it as 25, so name and level are joined to "ring25".
    for (const auto& [level, text] : {std::pair{1, "7"}, {2, "<color=Red>data error<color>"}, {0, "ring25"}}) {
        KItem& ring = Built(kRing);
        ring.SetItemInfo(level);
        // An introduction that is plain text stays as it is.
        EXPECT_EQ(ring.m_Intro, "About ring");
        // A path to a script in the introduction makes SetItemInfo run it and put the answer in
        // the place of the path.
        ring.m_Intro = "\\script\\item\\about.lua";
        ring.SetItemInfo(level);
        EXPECT_EQ(ring.m_Intro, text);
    }
}
