/*
 * Puts questions to the core through Ask and compares the answers with state that the tests have
 * written into the player, the items and the tables or sent as messages beforehand. Settings and
 * scripts come from a lambda that fills the game folder of the rig. Some questions also act:
 * asking can empty a room, run a script or set an activity value, and laying out a shop makes it
 * the current one. CoreRig stands for the time before there is a character, when questions still
 * have to be answered.
 */
#include "base/script/ScriptSet.h"
#include "base/text/CoreStrings.h"
#include "core/item/KBuySell.h"
#include "core/player/KViewItem.h"
#include "core/shell/GameDataKind.h"
#include "tests/core/Allocations.h"
#include "tests/core/shell/ShellRig.h"

namespace Kind = GameDataKind;
using namespace TestItems;

TEST(Queries, BaseDataOfTheOwnAndOfAnotherCharacter) {
    ShellRig rig(
        [](GameFolder& folder) { folder.AddLoose("settings/ranksetting.txt", "ID\tRANKSTR\n40\tKing\n4\tElder\n"); });
    rig.player.m_Faction.m_nCurFaction = 2;
    KNpc& other = Npc[rig.Meet(ServerSays::OtherPlayer(7, "Bob"))];
    other.m_nRankId = 4;
    other.m_nPKValue = 9;
    other.m_nRebirthCount = 2;

    const auto shown = [](uint32_t id) {
        const KUiRoleBaseData data = Ask(Kind::NpcBaseInfo{id});
        return std::tuple(data.name, data.rankText, data.faction, data.pkValue, data.rebirthCount,
                          Ask(Kind::NpcGone{id}));
    };
    // Id 0 stands for the own character. Another's faction is not told, hence -1, and an unknown
    // id gives an empty record and counts as gone. Rank 4 is looked up by its ID, not by its row,
    // which is the second.
    EXPECT_EQ(shown(0), std::tuple("Ann", "", 2, 0, 0, false));
    EXPECT_EQ(shown(7), std::tuple("Bob", "Elder", -1, 9, 2, false));
    EXPECT_EQ(shown(8), std::tuple("", "", -1, 0, 0, true));
    EXPECT_EQ(Ask(Kind::AroundPlayers{}).at(0).name, "Bob");
    EXPECT_EQ(Ask(Kind::AroundPlayersForTeamInvite{}).at(0).id, 7u);

    rig.Receive(ServerSays::World(2, 5376, 10752, 2000));
    EXPECT_TRUE(Ask(Kind::NpcGone{7}));
}

TEST(Queries, StatusAllocatesNothing) {
    ShellRig rig;
    rig.Receive(ServerSays::OwnPools(120, 60, 30));
    rig.own.SendSerCommand(NPCCMD::Sit);
    rig.Step();
    // Built outside the measured call, so the count covers asking and assigning alone.
    KUiRoleStatusData status;
    EXPECT_EQ(AllocationsIn([&] { status = Ask(Kind::PlayerStatus{}); }), 0u);
    EXPECT_EQ(std::tie(status.life, status.maxLife, status.mana, status.maxMana, status.stamina, status.maxStamina),
              std::tuple(120, 500, 60, 300, 30, 200));
    EXPECT_EQ(std::tie(status.nextLevelExperience, status.runs, status.sits), std::tuple(1000, true, true));
}

TEST(Queries, Attributes) {
    ShellRig rig;
    rig.own.m_cSeries = 2;
    rig.own.m_nCurAttackSpeed = rig.own.m_nCurCastSpeed = 10;
    // 0 is an override and -1 is none: the attack speed becomes 0, while the cast speed stays at
    // the current 10.
    rig.own.m_shAttackSpeedOverride = 0;
    rig.own.m_shCastSpeedOverride = -1;
    // The low 16 bits are what counts: 0x10005 is reported as 5.
    rig.player.m_nAttributePoints = 0x10005;
    rig.player.m_nSkillPoints = 65535;
    rig.player.m_Repute.SetReputeValue(11);
    rig.player.m_FuYuan.SetFuYuanValue(12);
    rig.player.m_Task.SetSaveVal(TaskId::Fortune, 40);
    rig.player.m_Task.SetSaveVal(TaskId::ShopPoints, 13);
    rig.items.SetServer(14);

    const KUiRoleAttributeData data = Ask(Kind::PlayerAttributes{});
    EXPECT_EQ(std::tie(data.money, data.coins, data.level, data.seriesName), std::tuple(1000, 14, 10, "Thủy"));
    EXPECT_EQ(std::tie(data.attributePoints, data.attackSpeed, data.castSpeed, data.repute, data.fortune),
              std::tuple(5, 0, 10, 11, 40));
    EXPECT_EQ(Ask(Kind::RemainingSkillPoints{}), 0);
    std::vector<int> purses;
    for (int currency = 0; currency <= 5; currency++) purses.push_back(Ask(Kind::Money{Kind::Currency{currency}}));
    // The position is the currency number: carried money, coins, FuYuan, repute, nothing for 4,
    // then shop points. The 14 given to SetServer also answers StorageMoney.
    EXPECT_EQ(purses, (std::vector{1000, 14, 12, 11, 0, 13}));
    EXPECT_EQ(Ask(Kind::StorageMoney{}), 14);
    EXPECT_EQ(Ask(Kind::OwnTeamInfo{}).nextLevelExperience, 100);

    rig.own.m_cSeries = 5;
    EXPECT_EQ(Ask(Kind::PlayerAttributes{}).seriesName, "");
}

TEST(Queries, AResistanceBeyondItsMaximumCountsLittle) {
    // What lies over the maximum counts a twentieth. In the third row yan 155 is 80 over 75 and
    // gives 4; adding the 20 first would make 100 over and give 5, so the two are not summed.
    // INT32_MAX less 75, divided by 20, is 107374178 with the rest cut off. A negative value shows
    // 0%, and a maximum of 0 sets no limit.
    const struct {
        int resistance, yan, maximum;
        std::string text;
    } rows[] = {
        {60, 0, 75, "60%"}, {75, 0, 75, "75%"},  {20, 155, 75, "75%+4%"},
        {-5, -9, 75, "0%"}, {120, 0, 0, "120%"}, {INT32_MAX, 0, 75, "75%+107374178%"},
    };
    ShellRig rig;
    for (const auto& r : rows) {
        rig.own.m_nCurResist[kElementCold] = r.resistance;
        rig.own.m_ResistStack[kElementCold].yan = r.yan;
        rig.own.m_nCurResistMax[kElementCold] = r.maximum;
        EXPECT_EQ(Ask(Kind::PlayerAttributes{}).resistances.cold, r.text);
    }
}

TEST(Queries, Skills) {
    ShellRig rig;
    rig.player.SetRightSkill(SkillTables::kFireball);
    EXPECT_EQ(Ask(Kind::SkillLevel{SkillTables::kFireball}), 3);
    EXPECT_EQ(Ask(Kind::SkillLevel{SkillTables::kAura}), 0);
    EXPECT_EQ(Ask(Kind::QuickSlotItems{}).rightSkill, (KUiObjRef{UiObjKind::SkillShortcut, SkillTables::kFireball}));
    EXPECT_NE(Ask(Kind::PlayerAttributes{}).right.attackRating, KUiRoleAttributeData::kNoSkill);
    EXPECT_EQ(Ask(Kind::SkillList{}).size(), 1u);
    EXPECT_EQ(Ask(Kind::LeftSkillList{}).size(), 2u);
    EXPECT_EQ(Ask(Kind::RightSkillList{}).size(), 2u);
}

TEST(Queries, BeforeThereIsACharacter) {
    CoreRig rig;
    EXPECT_TRUE(Ask(Kind::NpcGone{}));
    EXPECT_EQ(Ask(Kind::NpcBaseInfo{}).name, "");
    EXPECT_EQ(Ask(Kind::PlayerAttributes{}).left.attackRating, KUiRoleAttributeData::kNoSkill);
    EXPECT_EQ(Ask(Kind::ActivityTimeText{}).level, 0);
    EXPECT_TRUE(Ask(Kind::SkillList{}).empty());
    EXPECT_TRUE(Ask(Kind::InventoryItems{}).empty());
}

TEST(Queries, EachListHoldsItsPlace) {
    ShellRig rig;
    const auto at = [](int item, int x, int y, int width, int height) {
        return KUiObjAtRegion{{UiObjKind::Item, item}, x, y, width, height};
    };
    const int sword = rig.Own(kSword, {pos_equiproom, 1, 2}), potion = rig.Own(kLifePotion, {pos_equiproom}, 5);
    // The list follows the cells, not the order of adding: the sword was added first.
    EXPECT_EQ(Ask(Kind::InventoryItems{}), (std::vector{at(potion, 0, 0, 1, 1), at(sword, 1, 2, 1, 3)}));
    EXPECT_EQ(Ask(Kind::SameItemCount{potion}), 5);
    Item[sword].m_StallPrice = 1;
    EXPECT_EQ(Ask(Kind::PricedItemCount{}), 1);

    const auto expectOnly = [&](auto kind, ITEM_POSITION place, int money) {
        const int ring = rig.Own(kRing, {place, 0, 0});
        EXPECT_EQ(Ask(kind).items, std::vector{at(ring, 0, 0, 1, 1)}) << place;
        EXPECT_EQ(Ask(kind).money, money) << place;
    };
    expectOnly(Kind::StorageBoxItems{}, pos_repositoryroom, 300);
    expectOnly(Kind::StorageBox2Items{}, pos_exbox1room, 0);
    expectOnly(Kind::StorageBox3Items{}, pos_exbox2room, 0);
    expectOnly(Kind::StorageBox4Items{}, pos_exbox3room, 0);
    expectOnly(Kind::ExtraBagItems{}, pos_partnerroom, 0);

    const int quick = rig.Own(kManaPotion, {pos_immediacy, 8, 0});
    EXPECT_EQ(Ask(Kind::QuickSlotItems{}).items[8], (KUiObjRef{UiObjKind::Item, quick}));
    EXPECT_EQ(Ask(Kind::QuickSlotItems{}).items[0], KUiObjRef{});

    const int boots = rig.Own(kBoots, {pos_equip, static_cast<int>(EquipPart::Foot)});
    // The y of an entry does not follow its index: entry 4 has 9 in this list and in that of the
    // viewed player below, where entry 3 has 1. An empty entry still carries its y, so code that
    // reads the list must look at the object to see whether something is worn.
    EXPECT_EQ(Ask(Kind::EquippedItems{})[4], at(boots, 0, 9, 2, 2));
    EXPECT_EQ(Ask(Kind::EquippedItems{})[16], (KUiObjAtRegion{.y = 16}));

    practice::Message viewed({149, 1485});  // a sword, on part 3
    constexpr size_t kPart = 3 * 87;
    viewed.Put(kPart + 6, 1).Put(kPart + 23, 1).Put<uint8_t>(kPart + 87, kItemTableVersion);
    ASSERT_TRUE(g_cViewItem.GetData(PacketReader(viewed)));
    EXPECT_EQ(Ask(Kind::ViewedPlayerEquipment{})[3], at(g_cViewItem.GetItems()[3], 0, 1, 1, 3));
    EXPECT_EQ(Ask(Kind::ViewedPlayerEquipment{})[4], (KUiObjAtRegion{.y = 9}));

    rig.SeeInStall(2500);
    const KUiStallRow row = Ask(Kind::ViewedStallItems{}).at(0);
    EXPECT_EQ(std::tie(row.obj.kind, row.x, row.y, row.height, row.price),
              std::tuple(UiObjKind::StallGoods, 2, 3, 3, 2500));
}

TEST(Queries, WhatCannotBeWorn) {
    ShellRig rig;
    const int sword = rig.Own(kSword), blade = rig.Own(kBlade, {pos_equiproom, 1});
    const int letter = rig.Own(kLetter, {pos_equiproom, 3});
    BuySell.SetDynamicShopItem(4, Item[blade]);
    g_pCoreShell->GetDataNpcShop(0);

    using enum UiObjKind;
    // True means that the player is kept from wearing a thing, not that it is no equipment: the
    // letter, index 1024 and goods 9 give false. StallGoods with the blade's index is false too,
    // since the kind decides where the number is looked up.
    const std::pair<KUiObjRef, bool> rows[] = {
        {{UiObjKind::Item, sword}, false}, {{UiObjKind::Item, blade}, true}, {{UiObjKind::Item, letter}, false},
        {{UiObjKind::Item, 1024}, false},  {{StallGoods, blade}, false},     {{ShopItemData, 4}, true},
        {{ShopGoods, 0}, false},           {{ShopGoods, 9}, false},
    };
    for (const auto& [object, cannot] : rows) EXPECT_EQ(Ask(Kind::ItemCannotEquip{object}), cannot) << object.id;
    rig.own.m_nLevel = 0;
    EXPECT_TRUE(Ask(Kind::ItemCannotEquip{{ShopGoods, 0}}));

    rig.own.m_nLevel = 10;
    EXPECT_FALSE(Ask(Kind::ItemCannotEquipAt{sword, EquipPart::Weapon}));
    EXPECT_TRUE(Ask(Kind::ItemCannotEquipAt{sword, EquipPart{16}}));
    EXPECT_FALSE(Ask(Kind::ItemCannotEquipAt{sword, EquipPart{17}}));
}

// "id@page:x,y" for each row, then the last page.
static std::string Layout(const KUiShopPages& pages) {
    std::ostringstream text;
    for (const KUiShopRow& row : pages.rows)
        text << row.obj.id << '@' << row.page << ':' << row.x << ',' << row.y << ' ';
    text << pages.lastPage;
    return text.str();
}

TEST(Queries, ShopsAreLaidOutInPages) {
    ShellRig rig([](GameFolder& folder) {
        constexpr int kSword = 1, kPotion = 2, kArmor = 4, kUnknown = 77;
        TabText shops(13);
        shops.Row({kArmor, "", kSword, kPotion, kUnknown, kArmor});
        for (int shop = 1; shop <= 139; shop++) shops.Row(std::vector<TabText::Cell>(13, kSword));
        folder.AddLoose("settings/buysell.txt", shops.Text());
    });
    // The id is the place in the shop's row, so the empty cell 1 and the unknown goods 4 leave
    // gaps. The first armor takes two columns and three rows: the sword goes to column 2, the
    // potion to row 3, and the second armor no longer fits and opens page 1.
    EXPECT_EQ(Layout(g_pCoreShell->GetDataNpcShop(0)), "0@0:0,0 2@0:2,0 3@0:0,3 5@1:0,0 1");
    EXPECT_EQ(Layout(g_pCoreShell->GetDataDynamicShop(0)), "0@0:0,0 2@0:2,0 3@0:0,3 5@1:0,0 1");

    const KUiShopPages treasures = g_pCoreShell->GetDataDynamicShop(139);
    // Shop 139 shows its swords one cell high and fills a page by columns of three: goods 10,
    // which is 3 * 3 + 1, go to column 3, row 1. After 12 goods a new page starts.
    EXPECT_TRUE(Layout(treasures).ends_with(" 10@0:3,1 11@0:3,2 12@1:0,0 1"));
    EXPECT_EQ(treasures.rows.at(0).height, 1);

    // The table has 140 shops, 0 to 139. Unknown numbers give no rows and a last page of 0, and
    // they leave the current shop as it was.
    for (const int none : {-1, -2, 140})
        EXPECT_EQ(Layout(g_pCoreShell->GetDataNpcShop(none)) + Layout(g_pCoreShell->GetDataDynamicShop(none)), "00");
    EXPECT_EQ(rig.player.m_BuyInfo.currentShop, 139);

    // The server's own goods, one of them larger than a page.
    KItem goods = Item[rig.Own(kRing)];
    for (const int slot : {0, 3}) BuySell.SetDynamicShopItem(slot, goods);
    goods.m_Width = 4;
    BuySell.SetDynamicShopItem(2, goods);
    BuySellInfo& open = rig.player.m_BuyInfo;
    open.tabCount = 2;
    open.shops[1] = 500;
    open.flags[1] = 1;
    // Shop 500 lies beyond the table but is found in the second tab. Goods 2, four cells wide,
    // take a page to themselves, so goods 3 start page 2.
    EXPECT_EQ(Layout(g_pCoreShell->GetDataDynamicShop(500)), "0@0:0,0 2@1:0,0 3@2:0,0 2");
    EXPECT_EQ(open.currentShop, 500);
}

TEST(Queries, Meridians) {
    ShellRig rig([](GameFolder& folder) {
        TabText table(11);
        for (int row = 0; row < 32; row++)
            table.Row({"point " + std::to_string(row)}).At(6, {"life %s"}).At(10, {row, 100 + row});
        folder.AddLoose("settings/meridian/meridian_level.txt", table.Text());
    });
    // The low byte is the level, 7, and the byte above tells how many points are lit: 3 lights 0
    // to 2. The task number is 3500 plus the meridian, so 3508 belongs to 8, where 17 is more than
    // the 16 points there are.
    rig.player.m_Task.SetSaveVal(3502, 3 << 8 | 7);
    rig.player.m_Task.SetSaveVal(3508, 17 << 8);
    const KUiMeridianData second = Ask(Kind::MeridianInfo{2}).value();
    EXPECT_EQ(std::tie(second.level, second.lit[2], second.lit[3], second.beyondLastPoint),
              std::tuple(7, true, false, false));
    EXPECT_TRUE(Ask(Kind::MeridianInfo{8}).value().beyondLastPoint);
    EXPECT_EQ(Ask(Kind::CopyRecord64{}), (std::array{0, 0}));
    EXPECT_FALSE(Ask(Kind::MeridianInfo{0}) || Ask(Kind::MeridianInfo{9}));

    // Meridians count from 0 here, unlike in MeridianInfo: number 1 has rows 16 to 31 of the
    // table, and its point 15 is row 31.
    const KUiMeridianPointText last = Ask(Kind::MeridianPointText{1}).at(15);
    EXPECT_EQ(std::tie(last.name, last.cost, last.secondCost), std::tuple("point 31", 31, 131));
    EXPECT_TRUE(last.text.starts_with("life %s\n") && last.text.ends_with("100%")) << last.text;
    EXPECT_TRUE(Ask(Kind::MeridianPointText{8}).empty());
}

TEST(Queries, TheQuestLogRunsItsScript) {
    ShellRig rig([](GameFolder& folder) {
        folder.AddLoose("ui/script.txt", "\\Ui\\FsNewTaskWindow.lua\n\\Ui\\roomreset.lua\n");
        folder.AddLoose("ui/roomreset.lua", "function RoomMain(room) SetRoomNull(room) end");
        folder.AddLoose("ui/fsnewtaskwindow.lua", R"(
            function newtaskmain()
                NewTask_AddIcon(9, 'nowhere', 20, '')
                NewTask_AddIcon(7, 'Wolves', GetTask(1), strrep('s', 40))
                return GetTask(2)
            end
            function newtaskrequestinfo(task) NewTask_DetailTextOut(task, 'Hunt') end)");
    });
    // newtaskmain returns GetTask(2), which is still 0, and then its icons do not count.
    EXPECT_TRUE(Ask(Kind::TaskWindowData{}).empty());
    rig.player.m_Task.SetSaveVal(1, 19);
    rig.player.m_Task.SetSaveVal(2, 1);
    const auto rows = Ask(Kind::TaskWindowData{});
    ASSERT_EQ(rows.size(), 20u);
    // Rows run from 0 to 19: the icon at 20 is dropped, and a row without an icon is still there,
    // with task 0. The 40 letters of the short text are cut to 31.
    EXPECT_EQ(rows[0].taskId, 0);
    EXPECT_EQ(std::tie(rows[19].taskId, rows[19].text, rows[19].row, rows[19].shortText),
              std::tuple(7, "Wolves", 19, std::string(31, 's')));

    // The answer does not come back from Ask but as a change notice, raised while the script's
    // newtaskrequestinfo runs.
    Ask(Kind::TaskDetails{7});
    EXPECT_EQ(rig.Changes<CoreDataChangedId::TaskClientUpdate>().at(0).message.kind, 7);

    const int ring = rig.Own(kRing);
    rig.items.PlaceItem(0, 0, ring, 1, 1, room_give);
    Ask(Kind::RoomReset{room_give});
    EXPECT_EQ(rig.items.Room(room_give).FindItem(0, 0), 0);
}

TEST(Queries, ActivityTime) {
    CoreRig rig;
    const auto after = [](int frames) {
        while (frames--) g_pCoreShell->Breathe();
        return Ask(Kind::ActivityTimeText{}).text;
    };
    // 64800 frames make the hour, which is 18 a second. The frames add up over the calls, so the
    // single one below completes minute 60.
    EXPECT_EQ(after(64799), strCoreInfo["Label_TimeInfo"] + " 00:59");
    EXPECT_EQ(after(1), strCoreInfo["Label_TimeInfo"] + " 01:00");
    EXPECT_EQ(Ask(Kind::GameTimeSeconds{}), 3600);

    Ask(Kind::SetActivityValue{ActivityValue::Second, 5});
    // There are four values, 0 to 3, so setting number 4 changes nothing.
    Ask(Kind::SetActivityValue{ActivityValue{4}, 6});
    EXPECT_EQ(Ask(Kind::ActivityTimeText{}).values, (std::array{0, 5, 0, 0}));
}
