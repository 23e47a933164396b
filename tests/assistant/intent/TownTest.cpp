#include "assistant/core/Backends.h"
#include "base/text/Literals.h"
#include "core/player/KTeam.h"
#include "core/send/ShopBuy.h"
#include "tests/assistant/ScriptPack.h"
#include "tests/assistant/intent/IntentRig.h"
#include "tests/core/ItemServer.h"

using namespace std::chrono_literals;
using practice::Get;
using practice::ItemPlace;

constexpr practice::Goods kPotions{.genre = 1, .largestStack = 200}, kPortal{.genre = 5};
constexpr practice::Goods kOneSword{.width = 1, .height = 3, .parts = 1 << static_cast<int>(EquipPart::Weapon)};

struct TownIntents : IntentRig {
    ItemServer server{*this};
};

// --- Items -----------------------------------------------------------------------------------------------------------

TEST_F(TownIntents, AMedicineHasWorkedWhenItIsGoneOrLifeRises) {
    const KAutoIntent drink{.type = Type::UseMedicine, .item_kind = 1};
    Own(kLifePotion, {pos_partnerroom}, 3);
    EXPECT_EQ(Do(drink), ItemUnavailable);

    own.m_nCurLife = 10;
    server.Give(kPotions, 2, {ItemPlace::Bag});
    items.LockOperation();
    EXPECT_EQ(Do(drink), InventoryBlocked);
    items.UnlockOperation();

    ASSERT_EQ(Do(drink), Succeeded);
    server.Run(200ms);
    own.m_nCurLife = 10;
    EXPECT_EQ(Ended(), Only(Type::UseMedicine, Succeeded));

    ASSERT_EQ(Do(drink), Succeeded);  // the last one stays until the server takes it
    EXPECT_EQ(Ended(), Endings{});
    own.m_nCurLife++;
    EXPECT_EQ(Ended(), Only(Type::UseMedicine, Succeeded));
}

TEST_F(TownIntents, AManaMedicineHasNotWorkedWhenOnlyLifeRises) {
    own.m_nCurLife = own.m_nCurMana = 1;
    Own(kManaPotion, {pos_equiproom});
    EXPECT_EQ(Do({.type = Type::UseMedicine, .item_kind = 3}), ItemUnavailable);
    ASSERT_EQ(Do({.type = Type::UseMedicine, .item_kind = 2}), Succeeded);
    own.m_nCurLife++;
    EXPECT_EQ(Ended(), Endings{});
    own.m_nCurMana++;
    EXPECT_EQ(Ended(), Only(Type::UseMedicine, Succeeded));
}

TEST_F(TownIntents, APortalSucceedsByTheMapChangeThatCancelsAllElse) {
    const KAutoIntent portal{.type = Type::UseMedicine, .item_kind = 4};
    server.Give(kPortal, 1, {ItemPlace::Bag});
    ASSERT_EQ(Do(portal), Succeeded);
    EXPECT_TRUE(player.m_AutoPlay.returnTrip);
    EXPECT_EQ(Ended(12'000), Only(Type::UseMedicine, TimedOut));
    EXPECT_FALSE(player.m_AutoPlay.returnTrip);

    ASSERT_EQ(Do(portal), Succeeded);
    Do({.type = Type::SetPkMode, .desired_state = 1});
    TravelTo(2);
    EXPECT_EQ(Ended(56), Endings({{Type::UseMedicine, Succeeded}, {Type::SetPkMode, Cancelled}}));
    EXPECT_FALSE(player.m_AutoPlay.returnTrip);
    EXPECT_EQ(Do({.type = Type::SetPkMode, .desired_state = 1}, 56), Succeeded);
}

TEST_F(TownIntents, AnItemByItsTokenMustBeWhatTheSettingsAllow) {
    KItem& item = Own(kFirework, {pos_equiproom}, 5);
    const auto use = [&](Type type, uint32_t reason = 0) {
        return Reply({.type = type, .reason_code = reason, .target_token = Look().items.at(0).token});
    };
    settings.RU.Npc = {.Enable = true, .UseNpcItem = true, .NpcItemName = "pháo hoa"};
    EXPECT_EQ(use(Type::UseNpcItem), ItemUnavailable);
    item.m_Name = Tcvn3("Pháo Hoa");
    EXPECT_EQ(use(Type::UseNpcItem), Succeeded);
    Ask("Which?|Red");
    EXPECT_EQ(Ended(), Only(Type::UseNpcItem, Succeeded));

    item.m_ParticularType = 71;
    EXPECT_EQ(use(Type::UseInventoryItem, AutoReason::kExperienceItem), WrongInterfaceState);
    screen.open.clear();
    EXPECT_EQ(use(Type::UseInventoryItem, AutoReason::kExperienceItem), ItemUnavailable);
    settings.Recovery.EnchaseExp = true;
    EXPECT_EQ(use(Type::UseInventoryItem, AutoReason::kExperienceItem), Succeeded);
    item.m_StackCount--;
    EXPECT_EQ(Ended(), Only(Type::UseInventoryItem, Succeeded));
    EXPECT_EQ(use(Type::UseInventoryItem, AutoReason::kExperienceItem), AlreadySatisfied);
    EXPECT_EQ(Sent(Request::UseItem), 2u);
}

TEST_F(TownIntents, NothingIsUsedFromThePartnerBag) {
    Own(kLifePotion, {pos_partnerroom}, 3);
    EXPECT_EQ(Reply({.type = Type::UseInventoryItem, .target_token = Look().items.at(0).token}), CommandRefused);
    EXPECT_TRUE(sent.empty());
}

// --- Talking ---------------------------------------------------------------------------------------------------------

TEST_F(TownIntents, TalkChooseAndClose) {
    settings.Support.LogisticTrain = true;
    Person(20001, "grocer", -200);
    const auto talk = [&] { return Reply({.type = Type::TalkToNpc, .target_token = Look().npcs.at(0).token}); };
    EXPECT_EQ(talk(), OutOfRange);
    PutAt(Beside(-104));
    ASSERT_EQ(talk(), Succeeded);
    Play(3);
    EXPECT_EQ(Sent(Request::DialogNpc), 1u);
    Ask("Well?|Bye|Trade");
    EXPECT_EQ(Ended(), Only(Type::TalkToNpc, Succeeded));
    EXPECT_EQ(snapshot.ui.service_npc_id, 20001u);

    const uint32_t epoch = snapshot.ui.dialog_epoch;
    EXPECT_EQ(Do({.type = Type::SelectDialogOption, .context_epoch = epoch - 1}), WrongInterfaceState);
    EXPECT_EQ(Do({.type = Type::SelectDialogOption, .context_epoch = epoch, .option_index = 2}), WrongInterfaceState);
    EXPECT_EQ(Do({.type = Type::SelectDialogOption, .context_epoch = epoch, .option_index = 1}), Succeeded);
    EXPECT_EQ(Sent(Request::SelectAnswer), 1u);
    OpenShop();
    EXPECT_EQ(Ended(), Only(Type::SelectDialogOption, Succeeded));

    EXPECT_EQ(talk(), WrongInterfaceState);
    EXPECT_EQ(Do({.type = Type::CloseShop}), Succeeded);
    EXPECT_EQ(Ended(), Only(Type::CloseShop, Succeeded));
}

// --- The shop --------------------------------------------------------------------------------------------------------

struct Shopping : TownIntents {
    Shopping() {
        settings.Support = {.SellItem = true, .BuyHP = true, .BuyHPName = "Life Potion"};
        server.SetMoney(1000, 0);
        OpenShop();
    }
    KAutoActionResult InShop(KAutoIntent intent) {
        intent.context_epoch = Look().ui.shop_epoch;
        return Reply(intent);
    }
    KAutoActionResult BuyPotions(int amount, int goods = 0, const std::string& name = "life potion") {
        return InShop({.type = Type::BuyGoods, .item_kind = 1, .goods_id = goods, .amount = amount, .item_name = name});
    }
    void DeliverPotion() { server.Give(kPotions, 1, server.bag.FreeSpot(kPotions).value()); }
};

TEST_F(Shopping, APurchaseIsOverWhenAllPiecesHaveCome) {
    EXPECT_TRUE(Look().ui.buy_hp_price_known && !snapshot.ui.buy_mp_price_known);
    EXPECT_EQ(snapshot.ui.buy_hp_unit_price, 25);
    DeliverPotion();

    ASSERT_EQ(BuyPotions(2, 99), Succeeded);  // no such number, but the name is enough
    DeliverPotion();
    EXPECT_EQ(Ended(7000), Endings{});
    EXPECT_EQ(Ended(7000), Endings{});
    DeliverPotion();
    EXPECT_EQ(Ended(), Only(Type::BuyGoods, Succeeded));
    EXPECT_EQ(Sent(Request::Buy), 2u);
}

TEST_F(Shopping, WithoutMoneyForMedicineTheSessionEnds) {
    folder.OpenPacks({ActingScript(R"(function Auto_OnTick(s)
        return {type = 16, context_epoch = s.ui.shop_epoch, item_kind = 1, item_name = "life potion", amount = 41}
    end)")});
    Backends backends(settings);
    ASSERT_FALSE(backends.Start(AutoBackend::Script));
    const SessionEnd end = backends.Tick(1).value();
    EXPECT_EQ(end.status, "Không đủ tiền mua thuốc");
    EXPECT_TRUE(end.lacksMoney);
}

TEST_F(Shopping, WhatIsNotBought) {
    EXPECT_EQ(BuyPotions(41), NotEnoughMoney);
    EXPECT_EQ(BuyPotions(INT32_MAX), InventoryBlocked);
    EXPECT_EQ(BuyPotions(1, 2, "mana potion"), ItemUnavailable);
    EXPECT_EQ(BuyPotions(1, 0, " "), InvalidRequest);
    EXPECT_EQ(Do({.type = Type::BuyGoods, .context_epoch = 9, .item_kind = 1, .amount = 1, .item_name = "life potion"}),
              WrongInterfaceState);
    EXPECT_EQ(Sent(Request::Buy), 0u);
}

TEST_F(Shopping, HowAPurchaseFailsAndLeavesNothingLocked) {
    const std::pair<std::function<void()>, KAutoActionResult> rows[] = {
        {[&] { now += 8000; }, TimedOut},
        {[&] { screen.open.clear(); }, WrongInterfaceState},
        {[&] { settings.Support.BuyHP = false, executor.CancelDisabledPurchases(now); }, DisabledBySettings},
    };
    for (const auto& [happens, result] : rows) {
        OpenShop();
        ASSERT_EQ(BuyPotions(3), Succeeded);
        happens();
        EXPECT_EQ(Ended(), Only(Type::BuyGoods, result));
        EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
    }
}

TEST_F(Shopping, APurchaseEndsWhenTheBagHasFilledMeanwhile) {
    ASSERT_EQ(BuyPotions(3), Succeeded);
    const KInventory& bag = items.Room(room_equiproom);
    for (int cell = 1; cell < bag.Width() * bag.Height(); cell++)
        Own(kLetter, {pos_equiproom, cell % bag.Width(), cell / bag.Width()});
    DeliverPotion();
    EXPECT_EQ(Ended(0), Only(Type::BuyGoods, InventoryBlocked));
    EXPECT_EQ(Sent(Request::Buy), 1u);
    EXPECT_FALSE(IsClientShopBuyPending() || items.IsLockOperation());
}

TEST_F(Shopping, APurchaseOfThePlayersIsLeftToRun) {
    BuyPotions(1);
    items.UnlockOperation();
    ASSERT_TRUE(SendClientCmdBuy(0, 1, 5));
    EXPECT_EQ(Ended(), Only(Type::BuyGoods, Busy));
    EXPECT_TRUE(IsClientShopBuyPending());
}

TEST_F(Shopping, ANamedItemIsBoughtOneAtATime) {
    settings.RU.Npc = {.Enable = true, .BuyNpcItem = true, .NpcItemName = "Town Portal", .BuyCount = 3};
    ASSERT_EQ(InShop({.type = Type::BuyNamedItem, .amount = 3, .item_name = "town portal"}), Succeeded);
    server.Give(kPortal, 1, {ItemPlace::Bag});
    EXPECT_EQ(Ended(), Only(Type::BuyNamedItem, Succeeded));
}

TEST_F(Shopping, PortalsAreKnownWhateverLevelAndSeriesTheServerGivesThem) {
    settings.Support.BuyPortal = true;
    ASSERT_EQ(InShop({.type = Type::BuyGoods, .item_kind = 4, .amount = 2}), Succeeded);
    for (int piece = 0; piece < 2; piece++) server.Give(kPortal, 1, server.bag.FreeSpot(kPortal).value());
    EXPECT_EQ(Sent(Request::Buy), 2u);
    EXPECT_EQ(Ended(), Only(Type::BuyGoods, Succeeded));
}

TEST_F(Shopping, SellingAndRepairing) {
    EXPECT_EQ(InShop({.type = Type::SellItem}), ItemUnavailable);
    const KItem& junk = Own(kSword, {pos_equiproom});
    ASSERT_EQ(InShop({.type = Type::SellItem}), Succeeded);
    EXPECT_EQ(Ended(), Endings{});
    Receive(Message(Answer::RemoveItem).Put(1, junk.m_ID));
    EXPECT_EQ(Ended(), Only(Type::SellItem, Succeeded));

    KItem& worn = Own(kSword, {pos_equip, static_cast<int>(EquipPart::Weapon)});
    worn.m_Durability = 5;
    EXPECT_EQ(InShop({.type = Type::RepairEquipment}), WrongInterfaceState);
    settings.Recovery.RepairEquipment = true;
    server.SetMoney(0, 0);
    EXPECT_EQ(InShop({.type = Type::RepairEquipment}), NotEnoughMoney);
    server.SetMoney(worn.GetRepairPrice(), 0);
    ASSERT_EQ(InShop({.type = Type::RepairEquipment}), Succeeded);
    EXPECT_EQ(Ended(), Endings{});
    Receive(Message(Answer::Durability).Put(1, worn.m_ID).Put(9, 50));
    EXPECT_EQ(Ended(), Only(Type::RepairEquipment, Succeeded));
}

// --- The storage box -------------------------------------------------------------------------------------------------

struct Storing : TownIntents {
    Storing() { screen.open.insert(ServiceWindow::StoreBox); }
    KAutoActionResult AtBox(KAutoIntent intent) {
        intent.context_epoch = Look().ui.storage_epoch;
        return Reply(intent);
    }
};

TEST_F(Storing, EquipmentGoesInAndMedicineComesOut) {
    const uint32_t potions = server.Give(kPotions, 9, {ItemPlace::Storage});
    const uint32_t sword = server.Give(kOneSword, 50, {ItemPlace::Bag});
    ASSERT_EQ(AtBox({.type = Type::StoreItem}), Succeeded);
    EXPECT_EQ(AtBox({.type = Type::DepositMoney, .amount = 1}), Busy);
    server.Settle();
    EXPECT_EQ(Ended().back(), std::pair(Type::StoreItem, Succeeded));
    EXPECT_EQ(server.bag.Find(sword)->spot.place, ItemPlace::Storage);

    const KAutoIntent take{.type = Type::TakeFromStorage, .item_kind = 1, .item_name = "life potion"};
    EXPECT_EQ(AtBox(take), DisabledBySettings);
    settings.Support = {.BuyHP = true, .BuyHPName = "life potion"};
    ASSERT_EQ(AtBox(take), Succeeded);
    server.Settle();
    EXPECT_EQ(Ended(), Only(Type::TakeFromStorage, Succeeded));
    EXPECT_EQ(server.bag.Find(potions)->spot.place, ItemPlace::Bag);
    EXPECT_EQ(AtBox(take), ItemUnavailable);
}

TEST_F(Storing, MoneyHasMovedWhenTheServerSaysSo) {
    server.SetMoney(50, 300);
    ASSERT_EQ(AtBox({.type = Type::WithdrawMoney, .amount = 1000}), Succeeded);
    EXPECT_EQ(Ended(), Endings{});
    server.Run(200ms);
    EXPECT_EQ(Ended(), Only(Type::WithdrawMoney, Succeeded));
    EXPECT_EQ(server.bag.money.carried, 350);
    EXPECT_EQ(AtBox({.type = Type::WithdrawMoney, .amount = 1}), NotEnoughMoney);

    ASSERT_EQ(AtBox({.type = Type::DepositMoney, .amount = 20}), Succeeded);
    screen.open.clear();
    EXPECT_EQ(Ended(), Only(Type::DepositMoney, WrongInterfaceState));
}

// --- The party -------------------------------------------------------------------------------------------------------

struct PartyIntents : IntentRig {
    PartyIntents() {
        settings.RU.Support = {.AutoParty = true, .InviteNearby = true};
        OtherPlayer(10002, "Bob", 60);
    }
    KAutoActionResult WithBob(Type type, int answer = 0) {
        Look(5000);
        return Reply({.type = type,
                      .context_epoch = snapshot.team.epoch,
                      .target_token = snapshot.players.at(0).token,
                      .desired_state = answer});
    }
};

TEST_F(PartyIntents, FoundAndInvite) {
    EXPECT_EQ(WithBob(Type::InviteToTeam), TargetNotFound);
    ASSERT_EQ(WithBob(Type::CreateTeam), Succeeded);
    player.m_Team.m_bInTeam = true;
    g_Team.CreateTeam(kOwnId, "Ann", 10, 12);
    g_Team.m_bOpen = true;
    EXPECT_EQ(Ended(), Only(Type::CreateTeam, Succeeded));

    settings.RU.Support.PartyNames = {"Cid"};
    EXPECT_EQ(WithBob(Type::InviteToTeam), TargetNotAllowed);
    settings.RU.Support.PartyNames.clear();
    ASSERT_EQ(WithBob(Type::InviteToTeam), Succeeded);
    g_Team.AddMember(10003, 1, "Cid");
    EXPECT_EQ(Ended(), Only(Type::InviteToTeam, Stale));

    ASSERT_EQ(WithBob(Type::InviteToTeam), Succeeded);
    g_Team.AddMember(10002, 1, "Bob");
    EXPECT_EQ(Ended(), Only(Type::InviteToTeam, Succeeded));
    EXPECT_EQ(Sent(Request::Team), 3u);
}

TEST_F(PartyIntents, AnInvitationThatTheBuilderKnowsCanBeRefused) {
    Look();
    ASSERT_TRUE(builder.QueueTeamInvite(41, "Bob", now));
    ASSERT_EQ(WithBob(Type::ReplyTeamInvite, 0), Succeeded);
    EXPECT_EQ(sent.size(), 1u);
    builder.ConsumeTeamInvite(41, 10002);
    EXPECT_EQ(Ended(), Only(Type::ReplyTeamInvite, Succeeded));
}
