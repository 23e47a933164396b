#include "core/item/KItemSet.h"
#include "core/item/StackMerge.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/ports/MarketPort.h"
#include "core/send/Senders.h"
#include "core/send/StallPrices.h"
#include "tests/core/ClientRecords.h"
#include "tests/core/CoreRig.h"
#include "tests/core/ItemTables.h"
#include "tests/core/SkillTables.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(Senders, EachLeavesTheTranslationAsTheServerReadsIt) {
    CoreRig rig;
    rig.EnterWorld();
    const std::pair<void (*)(), std::string> rows[] = {
        {[] { SendClientCmdJump(1, 2); }, "4E 01 00*3 02 00*7"},
        {[] { SendClientCmdSit(true); }, "71 01"},
        {[] { SendClientCmdRide(); }, "7B 00*15"},
        {[] { SendClientCmdRevive(); }, "74 00*12"},
        {[] { SendClientCmdRequestNpc(0x04030201); }, "49 01..04"},
        {[] { SendObjMouseClick(1, 2); }, "72 02 00*3 01 00*3"},
        {[] { SendClientCmdRepair(7); }, "7A 07 00*7"},
        {[] { SendClientOpenShopTextCommand(); }, "A3 13 00 'OpenShop' 20 'T' B9 'p' 20 'H' E3 'a' 00"},
        {[] { SendClientOpenShopTextCommand(std::string(119, 'x')); }, "A3 83 00 'OpenShop' 20 78*119 00"},
        {[] { SendClientOpenShopTextCommand(std::string(120, 'x')); }, ""},
        {[] { SendClientRequestDynamicShopPage(0); }, "AB 0E 00 03 00 08 00 00*6 F0 3F"},
        {[] { SendClientOpenMarket(3, 11); }, "AC 0B 00*3"},
        {[] { SendClientOpenMarket(3, 12); }, "AC 03 00*3"},
        {[] { SendClientOpenMarket(-1, 20); }, ""},
        {[] { SendClientAskNumberLinux(-2); }, "82 07 00 03 FE FF*3"},
        {[] { SendClientAskStringLinux(""); }, "82 06 00 02 01 00 00"},
        {[] { SendClientAskStringLinux(std::string(300, 'x')); }, "82 F6 00 02 F1 00 78*240 00"},
        {[] { SendClientCmdQueryLadder(9); }, "79 07 00 01 09 00*3"},
        {[] { SendClientCmdQueryLadder(0); }, ""},
        {[] { SendClientApplySyncFile(-1, 2); }, "A7 00*4 02 00*3"},
        {[] { SendClientOffline(); }, "8C 00*32 'Ann' 00*29"},
    };
    for (const auto& row : rows) {
        rig.Forget();
        row.first();
        EXPECT_EQ(Words(rig.wire), Words(row.second)) << &row - rows;
        EXPECT_EQ(rig.sent.size(), rig.wire.size()) << &row - rows;
    }

    rig.Forget();
    SendClientCmdStoreMoney(MoneyDirection::Withdraw, 0x0201);
    EXPECT_TRUE(Words(rig.wire).starts_with(Words("73 01 01 02 00 00"))) << Words(rig.wire);
}

TEST(Senders, TheSameMoveIsNotRepeatedWithin80Milliseconds) {
    CoreRig rig;
    const struct {
        std::chrono::milliseconds pause;
        void (*send)(int, int);
        int x;
        const char* begins;
    } rows[] = {
        {0ms, SendClientCmdRun, 1, "4C 01 00*3 02"},  {79ms, SendClientCmdRun, 1, nullptr},
        {1ms, SendClientCmdRun, 1, "4C 01 00*3 02"},  {0ms, SendClientCmdWalk, 1, "4B 01 00*3 02"},
        {0ms, SendClientCmdWalk, 3, "4B 03 00*3 02"}, {0ms, SendClientCmdWalk, 3, nullptr},
    };
    for (const auto& row : rows) {
        rig.Forget();
        rig.Wait(row.pause);
        row.send(row.x, 2);
        EXPECT_TRUE(row.begins ? Words(rig.wire).starts_with(row.begins) : rig.wire.empty()) << &row - rows;
    }
}

TEST(Senders, ASaleWaitsForTheLockAndTakesIt) {
    CoreRig rig;
    for (const auto sell : {SendClientCmdSell, SendClientCmdDirectSell}) {
        rig.Forget();
        ClientPlayer().m_ItemList.UnlockOperation();
        sell(7, 3);
        sell(8, 3);
        EXPECT_EQ(Words(rig.wire), Words("5C 07 00*11"));
        EXPECT_EQ(rig.sent.at(0).back(), 3);
    }
}

TEST(Senders, ASkillThatCannotBeUsedIsNotSent) {
    CoreRig rig(SkillTables()
                    .Skill(3, {{"ReqLevel", 10}, {"CostValue", 99}})
                    .Skill(4, {{"ReqLevel", 11}})
                    .Skill(5, {{"CostValue", 100}})
                    .Skill(6, {{"CostValue", 900}, {"SkillCostType", 1}})
                    .Skill(7, {{"HorseLimit", 2}})
                    .Skill(9, {{"CostValue", 900}, {"SkillCostType", 3}}));
    rig.EnterWorld({.mana = 100}, {{3}, {4}, {5}, {6}, {7}, {9}});
    const std::pair<int, std::string> rows[] = {
        {3, ""},
        {9, ""},
        {6, "Khong du the luc de dung ky nang. Can 900, hien co 200."},
        {53, ""},
        {4, "Ky nang 4 can cap 11 moi su dung. Cap hien tai 10."},
        {5, "Khong du mana de dung ky nang 5. Can 100, hien co 100."},
        {8, "Ban chua hoc ky nang 8."},
    };
    for (const auto& [skill, refusal] : rows) {
        rig.Forget();
        SendClientCmdSkill(skill, 1, 2);
        EXPECT_EQ(rig.wire.size(), refusal.empty()) << skill;
        EXPECT_EQ(rig.SystemMessages(), refusal.empty() ? Lines{} : Lines{SystemText("<c=red>" + refusal + "<c>")});
    }
    rig.Forget();
    SendClientCmdSkill(7, 1, 2);  // only for riders
    SendClientCmdSkill(3, 1, 2);
    EXPECT_EQ(rig.wire.size(), 1u);
    EXPECT_TRUE(Words(rig.wire).starts_with("4D 02 00*3 03 00*3 01")) << Words(rig.wire);
}

TEST(Senders, AnUnlearnedPlainAttackAtATargetBecomesThatOfTheWeapon) {
    CoreRig rig(SkillTables::Usual());
    rig.EnterWorld();
    rig.Meet();
    SendClientCmdSkill(1, -1, 20001);
    SendClientCmdSkill(1, 5, 20001);
    ASSERT_EQ(rig.sent.size(), 2u);
    EXPECT_EQ(rig.sent[0][1], 53);
    EXPECT_EQ(rig.sent[1][1], 1);
}

TEST(Senders, AGiftNamesWhereItsItemsLie) {
    CoreRig rig(AddItemTables);
    rig.EnterWorld();
    const int ring = ItemSet.AddCilentItem(TestItems::kRing), foreign = ItemSet.AddCilentItem(TestItems::kRing);
    Item[ring].m_ID = 7;
    Item[foreign].m_ID = 8;
    ASSERT_TRUE(ClientPlayer().m_ItemList.Add(ring, {pos_equiproom, 4, 2}));

    PLAYER_GIVEUI give{.items = {{ring, 6, 0}, {ring, 0, 4}, {foreign}, {5000}, {ring, 5, 3}, {ring}}, .parameter = 9};
    SendClientCmdGive(give, 5, true);
    EXPECT_EQ(Words(rig.wire), Words("89 0F 00 09 00*3 01 00*3 03 04 02 05 03"));

    give.items.assign(30, {ring});
    SendClientCmdGive(give, 30, true);
    EXPECT_EQ(rig.wire.back().size(), 11u + 24 * 5);

    rig.Forget();
    ClientPlayer().m_dwPlayerId = 0x44;
    SendClientCmdGive(give, 30, false);
    EXPECT_EQ(Words(rig.sent), Words("60 01 00*7 44 00*7 0D 00*32"));
    EXPECT_EQ(Words(rig.wire), Words("5F 01 00*15"));
}

TEST(Senders, AStallWithPriceTypesIsLeftToTheMarketplace) {
    struct Market : MarketPort {
        std::string heard;
        bool UsesPriceTypes() const override { return true; }
        bool SetPrice(uint32_t item, int price, int currency) override {
            return heard += t_sprintf("%u for %d in %d, ", item, price, currency), true;
        }
        void SetStallName(std::string_view name) override { heard += name; }
        bool StartStall() override { return heard += " opens", true; }
    };
    CoreRig rig;
    const auto& market = rig.Plug<Market>(g_pMarket);
    SendClientCmdSetPrice(7, 500, StallPriceCurrency::Coins);
    SendClientCmdStartTrade(true, "rings");
    EXPECT_EQ(market.heard, "7 for 500 in 2, rings opens");
    EXPECT_TRUE(rig.sent.empty());
}

TEST(StackMerge, OnlyLikeStacksMergeAndOnlyIntoOneWithRoom) {
    CoreRig rig(AddItemTables);
    const int target = ItemSet.AddCilentItem(TestItems::kLifePotion),
              source = ItemSet.AddCilentItem(TestItems::kLifePotion);
    const KItem potion = Item[target];
    using Change = void (*)(KItem & to, KItem & from);
    const std::pair<Change, bool> rows[] = {
        {[](KItem& to, KItem& from) { to.m_StackCount = 199, from.m_StackCount = 200; }, true},
        {[](KItem& to, KItem&) { to.m_MaxDurabilityOverride = 200; }, true},
        {[](KItem& to, KItem&) { to.m_MaxDurabilityOverride = 50; }, false},
        {[](KItem& to, KItem&) { to.m_StackCount = 200; }, false},
        {[](KItem& to, KItem&) { to.m_Stackable = false; }, false},
        {[](KItem&, KItem& from) { from.m_StackCount = 0; }, false},
        {[](KItem&, KItem& from) { from.m_DetailType++; }, false},
        {[](KItem&, KItem& from) { from.m_RandSeed++; }, false},
        {[](KItem&, KItem& from) { from.m_MagicLevels[5]++; }, false},
    };
    for (const auto& row : rows) {
        Item[target] = Item[source] = potion;
        row.first(Item[target], Item[source]);
        EXPECT_EQ(ZqCanMergeItemStacks(target, source), row.second) << &row - rows;
    }
    EXPECT_FALSE(ZqCanMergeItemStacks(target, target));
    EXPECT_FALSE(ZqCanMergeItemStacks(target, kMaxItem));
}
