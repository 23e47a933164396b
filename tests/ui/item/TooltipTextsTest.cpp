/*
 * Checks the wording and colours of item tooltips without opening one, along with price texts and
 * the chat link. A test makes an item, changes its record and asks for the lines again; Texts and
 * Colors pick the lines of one name, such as set or terms, and join them for comparison. Since the
 * same record is changed step by step, a field set early stays in force until it is reset. Tests
 * of sets also depend on what the list holds and on the tables in the rig's folder.
 */
#include "base/common/Formatter.h"
#include "core/item/ShopOffer.h"
#include "core/market/ZqMarketplaceCurrency.h"
#include "tests/ui/item/TooltipTest.h"
#include "ui/item/ChatItemLink.h"
#include "ui/item/SetPieces.h"
#include "ui/item/TooltipLines.h"

#include <ctime>

using namespace TestItems;

namespace {

struct TooltipTexts : TooltipTest {
    /// The lines of one name, with "|" between them and without the blanks at their ends.
    static std::string Texts(const TooltipLines& lines, std::string_view name) {
        std::string all;
        // For a line of blanks only, find_last_not_of gives npos, and npos + 1 is 0, so the text
        // becomes empty.
        for (const TooltipLine& line : lines)
            if (line.name == name)
                all += (all.empty() ? "" : "|") + line.text.substr(0, line.text.find_last_not_of(' ') + 1);
        return all;
    }
    static std::string Colors(const TooltipLines& lines, std::string_view name) {
        std::string all;
        for (const auto& [lineName, text, color, smaller] : lines)
            if (lineName == name) all += FormatText("(%d,%d,%d)", color.r, color.g, color.b);
        return all;
    }
    static TooltipLines Edition(int item, In container = In::Bag, Mode mode = Mode::Bag) {
        return EditionLines(Shown(item, container), mode);
    }
    static TooltipLines Plain(int item) { return PlainLines(Shown(item), Mode::Bag); }
};

}  // namespace

TEST_F(TooltipTexts, TheNameShowsEnhancementAndTheLastDigitsOfTheLevel) {
    const int sword = Make(kSword);
    Item[sword].m_Name = Tcvn3("Kiếm");
    // Level 25 shows its last digit 5, and 30 shows 10 rather than 0. 100 stays 100, 150 shows 50,
    // and 1200 shows no level. In that last row the edition text drops the +3 as well, while the
    // plain one keeps it.
    const struct {
        int level, enhanced;
        const char *edition, *plain;
    } rows[] = {{10, 0, "Kiếm[Lv10]", "Kiếm [Lv10]"},  {25, 3, "Kiếm+3[Lv5]", "Kiếm +3[Lv5]"},
                {30, 0, "Kiếm[Lv10]", "Kiếm [Lv10]"},  {100, 0, "Kiếm[Lv100]", "Kiếm [Lv100]"},
                {150, 0, "Kiếm[Lv50]", "Kiếm [Lv50]"}, {1200, 3, "Kiếm", "Kiếm +3"}};
    for (const auto& row : rows) {
        Item[sword].m_Level = row.level;
        Item[sword].m_EnhanceLevel = row.enhanced;
        EXPECT_EQ(Texts(Edition(sword), "name"), row.edition);
        EXPECT_EQ(Texts(Plain(sword), "name"), row.plain);
    }

    const int ore = Make(kJadeOre), gold = Make(kGoldHelm, GenerationKind::Gold);
    // Colour tags inside a name are stripped, and the level follows in the ore's own form. The
    // gold piece ignores its changed m_Name and shows the name from its table.
    Item[ore].m_Name = "<color=red>jade<color>";
    Item[gold].m_Name = "renamed";
    EXPECT_EQ(Texts(Edition(ore), "name"), FormatText("jade[%d]Lv", Item[ore].m_Level));
    EXPECT_TRUE(Texts(Edition(gold), "name").starts_with("gold helm["));
    EXPECT_EQ(Colors(Edition(ore), "name") + Colors(Edition(gold), "name"), "(140,255,255)(255,255,0)");
}

TEST_F(TooltipTexts, DurabilityWarnsBeforeItIsGone) {
    const int sword = Make(kSword);
    // From the top: plenty left, close to breaking, broken and in need of repair, and -1 for a
    // piece that cannot break. The plain text makes no special case of 0 and still prints 0/50.
    const std::pair<int, const char*> rows[] = {
        {20, "\nĐộ bền: 20/50"}, {2, "\nSắp hỏng: 2/50"}, {0, "\nĐã hỏng, cần sửa chữa"}, {-1, "\nKhông thể phá hủy"}};
    for (const auto& [left, text] : rows) {
        Item[sword].m_Durability = left;
        EXPECT_TRUE(Texts(Edition(sword), "base").ends_with(text)) << Texts(Edition(sword), "base");
    }
    Item[sword].m_Durability = 0;
    EXPECT_TRUE(Texts(Plain(sword), "base").ends_with("Độ bền: 0/50"));
}

TEST_F(TooltipTexts, WhatThePlayerLacksIsRedAndWhatSleepsIsGrey) {
    const int blade = Make(kBlade), gold = Make(kGoldHelm, GenerationKind::Gold);
    EXPECT_EQ(Colors(Edition(blade), "requirement"), "(255,0,0)(255,255,255)") << "strength above level";
    EXPECT_EQ(Colors(Edition(gold), "magic"), "(255,255,0)(166,166,166)");

    // Six equal attributes leave only the position to decide the colour. With 1 passed in, the
    // fourth and sixth lines are grey while the second is lit like the first, third and fifth.
    Item[blade].m_MagicAttribs.fill({MagicAttribId::lifemax_v, 5});
    EXPECT_EQ(Colors(ItemTexts::MagicAttributes(Item[blade], 1, ZqItemMagicLineColor), "magic"),
              "(100,100,255)(100,100,255)(100,100,255)(120,120,120)(100,100,255)(120,120,120)");

    Item[blade].m_Point = 2;
    Item[blade].m_MagicAttribs = {{{MagicAttribId::lifemax_v, 5}}};
    // A magic level of -1 is an empty socket: it gets a line of its own in yellow, after the
    // filled one in purple.
    Item[blade].m_MagicLevels = {1, -1};
    EXPECT_TRUE(Texts(Edition(blade), "magic").ends_with("|Chưa khảm nạm"));
    EXPECT_EQ(Colors(Edition(blade), "magic"), "(255,0,255)(255,255,0)");
}

TEST_F(TooltipTexts, LocksPricesAndExpiry) {
    const int index = Make(kSword);
    KItem& sword = Item[index];
    // The word locks only together with the flag, while m_Bound locks by itself. A bound item with
    // 0xFFFD gets the text for items tied to the character instead. The last row's values stay on
    // the sword for the steps that follow.
    const struct {
        uint16_t word;
        bool flag, bound;
        const char* text;
    } locks[] = {{0, true, false, ""},
                 {7, false, false, ""},
                 {7, true, false, "Vat pham da khoa"},
                 {0, false, true, "Vat pham da khoa"},
                 {0xFFFD, false, true, "Vat pham dinh kem theo nhan vat"}};
    for (const auto& lock : locks) {
        std::tie(sword.m_WireWord1, sword.m_WireFlag3, sword.m_Bound) = std::tuple(lock.word, lock.flag, lock.bound);
        EXPECT_EQ(Texts(Edition(index), "lock"), lock.text);
    }

    // No name is found for the id 77, hence the null data. The price splits at ten thousand: 10005
    // is 1 vạn and 5, with the rest padded to 005.
    sword.m_SoulLockId = 77;
    sword.m_StallPrice = 10'005;
    sword.m_StallCurrency = 2;
    EXPECT_EQ(Texts(Edition(index), "terms"), "Chỉ trang bị được: null data\nGiá bán: <c=yellow>1 vạn 005 xu<c>");
    sword.m_SoulLockId = sword.m_StallCurrency = 0;
    // 305070 is 30 vạn and 5070. The edition text puts a dot in the rest and GoodsLines does not;
    // GoodsLines also opens with the lock line, as the sword is still bound.
    sword.m_Price = 305'070;
    EXPECT_EQ(Texts(Edition(index, kShopGoodsContainer, Mode::Container), "terms"), "Giá: 30 vạn 5.070 lượng");
    EXPECT_EQ(Texts(GoodsLines({.goods = &sword, .unitPrice = sword.m_Price}), "terms"),
              "Đã khóa\nGiá: 30 vạn 5070 lượng");

    sword.SetTime(2031, 2, 3, 4, 5);
    EXPECT_EQ(Texts(Edition(index), "expiry"), "Han su dung: 04:05 03-02-2031");
    // tm_mon counts from 0 and tm_year from 1900, so this is 4 March 2030 in local time; -1 leaves
    // daylight saving to mktime.
    std::tm local{.tm_sec = 7, .tm_min = 6, .tm_hour = 5, .tm_mday = 4, .tm_mon = 2, .tm_year = 130, .tm_isdst = -1};
    const int stamp = static_cast<int>(mktime(&local));
    // The key is understood both as a full time stamp and as one counted from 1451581200 seconds
    // later. Either way it is shown in place of the time from SetTime.
    for (const int key : {stamp, stamp - 1451581200}) {
        sword.m_StackKey = key;
        EXPECT_EQ(Texts(Edition(index), "expiry"), "Han su dung: 05:06:07 04-03-2030");
    }
}

TEST(PriceTexts, CountInTenThousands) {
    // The second argument divides the amount: 610140 / 2 = 305070, which is 30 W and 5070. A rest
    // of 0 is left out, and a divisor of 0 gives an empty text instead of a division.
    EXPECT_EQ(ZqShopTooltipText::Price(610'140, 2, "L", "U", "W"), "L 30 W 5070 U");
    EXPECT_EQ(ZqShopTooltipText::Price(50'000, 1, "L", "U", "W"), "L 5 W U");
    EXPECT_EQ(ZqShopTooltipText::Price(9999, 1, "L", "U", "W"), "L 9999 U");
    EXPECT_EQ(ZqShopTooltipText::Price(9999, 0, "L", "U", "W"), "");

    // 98765432 splits into 9876 and 5432, each with a dot for thousands. A negative amount gives
    // no text, and neither does type 2, although a stall currency of 2 is shown as xu in the
    // tooltip.
    const std::tuple<int, uint16_t, const char*> rows[] = {{1234, 3, "1.234 xu"},
                                                           {10'000, 8, "1 vạn KNB"},
                                                           {98'765'432, 1, "9.876 vạn 5.432 lượng"},
                                                           {-1, 1, ""},
                                                           {5, 2, ""}};
    for (const auto& [amount, type, text] : rows) EXPECT_EQ(ZqMarketplaceCurrency::Amount(amount, type), Tcvn3(text));
}

TEST_F(TooltipTexts, ASetShowsWhatIsWornCarriedAndLacking) {
    const int helm = Make(kGoldHelm, GenerationKind::Gold), armor = Make(kGoldArmor, GenerationKind::Gold);
    ASSERT_TRUE(list.Add(helm, {pos_equip, int(EquipPart::Head)}));
    ASSERT_TRUE(list.Add(Make(kGoldHelm, GenerationKind::Gold), {pos_equiproom, 3, 0}));
    ASSERT_TRUE(list.Add(armor, {pos_equiproom, 0, 0}));
    EXPECT_EQ(Texts(Edition(armor), "set"), "gold sword|gold armor|gold helm");
    // The sword is nowhere and gets the darkest green, the armor in the bag the brightest. The
    // helm is both worn and carried, and being worn decides its colour.
    EXPECT_EQ(Colors(Edition(armor), "set"), "(0,75,0)(0,255,0)(0,100,0)");

    const int ring = Make(kGoldRing, GenerationKind::Gold);  // of no set
    EXPECT_EQ(Texts(Edition(ring), "set") + Colors(Edition(ring), "set"), "gold ring(0,255,0)");
    // The same ring seen in storage does not count as carried, so its own row goes dark.
    EXPECT_EQ(Colors(Edition(ring, In::Storage), "set"), "(0,75,0)");
    EXPECT_EQ(Texts(Edition(Make(kSword)), "set"), "");
}

TEST_F(TooltipTexts, APlatinumPieceLightsItsOwnRowAndAGoldOneNone) {
    rig.folder.AddLoose("settings/item/004/platinaequip.txt",
                        "Name\tGroup\tNeedToActive2\nring\t1\t25\nsword\t1\t25\narmor\t1\t25\nother\t2\n");
    const int sword = Make(kPlatinumSword, GenerationKind::Platinum);
    // With the item's own set fields at zero, the pieces have to come from the table: the three
    // rows of group 1, in reverse order. The gold helm carried along lights none of them.
    Item[sword].m_SetId = Item[sword].m_SetFirstRow = Item[sword].m_SetPieces = Item[sword].m_SetReserved = 0;
    ASSERT_TRUE(list.Add(sword, {pos_equiproom, 0, 0}));
    ASSERT_TRUE(list.Add(Make(kGoldHelm, GenerationKind::Gold), {pos_equiproom, 3, 0}));
    EXPECT_EQ(Texts(Edition(sword), "set"), "armor|sword|ring");
    EXPECT_EQ(Colors(Edition(sword), "set"), "(0,75,0)(0,255,0)(0,75,0)");
}

TEST_F(TooltipTexts, ADamagedSetTableListsNothingAndLeavesTheName) {
    const int helm = Make(kGoldHelm, GenerationKind::Gold);
    Item[helm].m_Name = "own name";
    // The table is emptied after the helm was made, so the texts are what must cope with it: no
    // set lines, and the item's own name where the table's would stand.
    rig.folder.AddLoose("settings/item/004/goldequip.txt", "");
    EXPECT_EQ(Texts(Edition(helm), "set"), "");
    EXPECT_TRUE(Texts(Edition(helm), "name").starts_with("own name["));
}

TEST(ChatItemLink, CarriesAllThatBuildsTheItemAgain) {
    KItem potions;
    potions.m_Genre = ItemGenre::Medicine;
    potions.m_DetailType = 2;
    potions.m_ParticularType = 3;
    potions.m_StackCount = 20;
    EXPECT_TRUE(ChatItemLink(potions).starts_with("<item=0,0,0,33,3,20,")) << ChatItemLink(potions);

    KItem piece;
    piece.m_GoldId = 7;
    piece.m_Platinum = true;
    piece.m_ParticularType = 1;
    piece.m_Level = 9;
    piece.m_Series = 2;
    piece.m_TableVersion = 4;
    piece.m_RandSeed = 0xFFFFFFFE;
    piece.m_MagicLevels = {10, 11, 12, 13, 14, 15};
    piece.m_Luck = 8;
    piece.m_BaseAttribs[0] = {MagicAttribId::durability_v, 50};
    piece.m_Durability = 30;
    // The gold id 7 is written as 7 - 1 = 6, and the seed 0xFFFFFFFE as the signed -2. The magic
    // levels follow in the index order 1, 2, 4, 3, 5, 0, then luck and the durability as 50 and
    // 30. The reader of a link goes by position, so this order must stay.
    EXPECT_EQ(ChatItemLink(piece), "<item=0,0,0,64,6,1,9,2,4,-2,11,12,14,13,15,10,8,50,30,4,6,0,0,-1,-625,0,0>");
    // At durability 0 the field after it changes too, from 4 to 5.
    piece.m_Durability = 0;
    EXPECT_NE(ChatItemLink(piece).find(",50,0,5,6,"), std::string::npos);
}
