// The rules of the sample script that its roads do not pass.

#include "assistant/ItemKinds.h"
#include "engine/io/Files.h"
#include "tests/Folders.h"
#include "tests/assistant/script/ScriptRig.h"

using enum AutoIntentType;
using Skill = AutoSnapshotSkill;

namespace {

struct SampleScript : ScriptRig {
    static constexpr int kAttack = 10, kShield = 11, kAura = 12, kHealing = 93;

    SampleScript() {
        ScriptFiles files;
        for (const auto& file :
             std::filesystem::directory_iterator(SourceFolder() + "/sample/world/texts/game/script/auto"))
            files[file.path().filename()] = engine::asText(engine::readFile(file.path()));
        rig.folder.OpenPacks({ScriptPack(files)});
        rig.EnterWorld();
        runtime.SetTickBudget(8, 4096);  // as in shadow, where it is least

        AutoSnapshotSelf& self = snapshot.self;
        self.life = self.life_max = self.mana = self.mana_max = 100;
        self.fight_mode = true;
        snapshot.inventory_sample_ms = INT32_MAX;
        snapshot.skills = {{kAttack, kAttack, 1, 0, 300, Skill::kUsable},
                           {kShield, kShield, 1, 0, 0, Skill::kUsable | Skill::kSelf},
                           {kAura, kAura, 1, 0, 0, Skill::kUsable | Skill::kAura},
                           {kHealing, kHealing, 1, 0, 0, Skill::kUsable | Skill::kSelf}};
        settings.Fight = {.FightMode = 1, .RightHandSkill0 = kAttack};
    }

    AutoIntentType First() {
        EXPECT_TRUE(Load() && runtime.Configure(1, settings) && runtime.Start() && Tick()) << runtime.Error();
        return intent.type;
    }
    /// The last intent has ended so.
    AutoIntentType Next(KAutoActionResult result = KAutoActionResult::Succeeded) {
        constexpr int kRefusalsThatEndASession = 8;
        if (intent.type != None) m_refusals = result >= KAutoActionResult::InvalidRequest ? m_refusals + 1 : 0;
        EXPECT_LT(m_refusals, kRefusalsThatEndASession);
        snapshot.events = {{.type = AutoEventType::ActionResult,
                            .value1 = static_cast<int>(intent.type),
                            .value2 = static_cast<int>(result),
                            .value3 = static_cast<int>(intent.reason_code),
                            .value4 = static_cast<int>(AutoActionPhase::Completed)}};
        EXPECT_TRUE(Tick()) << runtime.Error();
        return intent.type;
    }
    void AddEnemy(uint32_t id, int dx, uint32_t flags = 0) {
        snapshot.enemies.push_back(
            {.token = id, .stable_id = id, .flags = flags, .x = snapshot.self.x + dx, .y = snapshot.self.y, .life = 9});
    }
    void AddLoot(int dx) {
        settings.Pick = {.PickAll = true, .RunToPick = true};
        snapshot.pickups = {{.flags = AutoSnapshotPickup::kFits, .x = snapshot.self.x + dx, .y = snapshot.self.y}};
    }
    void AddPerson(int dx) {
        settings.RU.Npc = {.Enable = true};
        snapshot.npc_target = {.x = snapshot.self.x + dx, .y = snapshot.self.y, .found = true};
    }
    void AddLeader(int dx) {
        snapshot.follow_target = {.x = snapshot.self.x + dx, .y = snapshot.self.y, .found = true};
    }

private:
    int m_refusals = 0;  ///< in a row
};

/// The client carries everything out, between a field and a village whose people have nothing but medicine.
struct SampleTrip : SampleScript {
    static constexpr int kVillage = 1, kField = 2, kToField = 0;
    static constexpr const char* kPeople[] = {"repository", "groceries", "pharmacy", "driver1"};

    SampleTrip() {
        settings.Support = {.LogisticTrain = true, .GoDriver = true};
        snapshot.movement = {.origin_x = 9, .origin_y = 9, .origin_map_id = kField, .has_origin = true};
        snapshot.self.map_id = kField;
        snapshot.inventory = {.town_portals = 9, .free_cells = 9, .carry_money = 500, .min_durability_percent = 100};
        snapshot.dialog_options = {{kToField, "", "dong co"}, {1, "", "ruong, tap hoa, thuoc"}};
        for (int x = 1000; const char* person : kPeople) {
            snapshot.services.push_back({.x = x, .y = 1000, .valid = true, .role_name = person});
            snapshot.npcs.push_back({.token = static_cast<uint32_t>(x), .x = x, .y = 1000});
            x += 1000;
        }
    }

    KAutoActionResult CarryOut() {
        AutoSnapshotUi& ui = snapshot.ui;
        switch (intent.type) {
            case UseMedicine: Travel(kVillage); break;
            case MoveTo: std::tie(snapshot.self.x, snapshot.self.y) = std::pair(intent.x, intent.y); break;
            case TalkToNpc:
                talks += kPeople[intent.target_token / 1000 - 1][0];
                if (talks.back() == silent) return KAutoActionResult::TimedOut;
                ui = {.dialog_open = true, .dialog_selection_known = true};
                break;
            case SelectDialogOption:
                ui = {.shop_open = true, .storage_open = true, .buy_hp_unit_price = 25};
                if (intent.option_index == kToField) Travel(kField);
                break;
            case BuyGoods:
                if (static_cast<AutoItemKind>(intent.item_kind) == AutoItemKind::TownPortal)
                    snapshot.inventory.town_portals += intent.amount;
                else
                    snapshot.inventory.configured_life_items = snapshot.inventory.life_items += intent.amount;
                break;
            case CloseShop: ui = {}; break;
            case SellItem: return sale;
            case RepairEquipment: return KAutoActionResult::ItemUnavailable;
            case StoreItem: return KAutoActionResult::InventoryBlocked;
            default: break;
        }
        return KAutoActionResult::Succeeded;
    }
    void Travel(int map) {
        snapshot.ui = {};
        snapshot.self.map_id = map;
        snapshot.world.in_city = map == kVillage;
    }

    /// Whether it comes to be there in so many minutes. The status is then the last one before.
    bool ComesTo(int map, int minutes = 2) {
        const uint32_t end = snapshot.now_ms + minutes * 60'000;
        while (snapshot.self.map_id != map && snapshot.now_ms < end) {
            if (!runtime.ProgressText().empty()) status = runtime.ProgressText();
            Next(CarryOut());
        }
        return snapshot.self.map_id == map;
    }

    // People go by the first letter of their service.
    char silent = 0;
    std::string talks, status;
    KAutoActionResult sale = KAutoActionResult::ItemUnavailable;
};

}  // namespace

TEST_F(SampleScript, EachSwitchLeadsToItsIntent) {
    const AutoSettings usualSettings = settings;
    const KAutoSnapshot usualSnapshot = snapshot;
    AutoSnapshotSelf& self = snapshot.self;
    RUAutoSettings& ru = settings.RU;
    const std::pair<std::function<void()>, AutoIntentType> rows[] = {
        {[&] {}, None},
        {[&] { self.alive = false; }, StopSession},
        {[&] { self.alive = ru.Combat.StopWhenDead = false; }, None},
        {[&] { settings.Recovery.ManaAuto = true, self.mana = 80, snapshot.inventory.mana_items = 1; }, UseMedicine},
        {[&] { settings.Recovery.ManaAuto = true, self.mana = 81, snapshot.inventory.mana_items = 1; }, None},
        {[&] {
             settings.Recovery = {.LifeAuto = true, .LifeAmount = 0, .LifePercent = 100},
             snapshot.inventory.life_items = 1;
         },
         None},
        {[&] {
             settings.Recovery.ManaAuto = true, self.mana = 80, snapshot.inventory.mana_items = 1;
             snapshot.items = {{.genre = 1, .detail = 1, .place = pos_partnerroom, .stack = 1}};
         },
         None},
        {[&] { settings.Recovery.AntiPoison = true, self.poison_time = snapshot.inventory.antidotes = 1; },
         UseMedicine},
        {[&] {
             settings.Recovery.EnchaseExp = true,
             snapshot.items = {{.genre = 6, .detail = 1, .particular = 71, .place = 3}};
         },
         UseInventoryItem},
        {[&] { settings.Recovery = {.EmeiBuffer = true, .EmeiLifePercent = 50}, self.life = 49; }, CastSelfSkill},
        {[&] { ru.Support = {.AutoParty = true, .CreateParty = true}; }, CreateTeam},
        {[&] {
             ru.Support = {.AutoParty = true, .InviteNearby = true}, snapshot.team = {.in_team = true, .captain = true},
             snapshot.players = {{.party_name_allowed = true}};
         },
         InviteToTeam},
        {[&] { AddLeader(101); }, MoveTo},
        {[&] {
             AddLeader(0), AddEnemy(1, 400), AddLoot(400), AddPerson(400);
             ru.Train = {.Enable = true, .Route = {{9, 9}}};
         },
         None},
        {[&] { AddLeader(0), settings.Fight.FightVicinity = true, snapshot.movement = {9, 9, 1, 0, 0, true}; }, None},
        {[&] { AddLeader(-90), AddEnemy(1, 50); }, AttackTarget},  // these are in reach from where it stands
        {[&] { AddLeader(-90), AddLoot(50); }, PickUp},
        {[&] { AddLeader(-90), AddPerson(50); }, TalkToNpc},
        {[&] { AddLeader(-90), AddEnemy(1, -50), ru.Combat.KiteWhileFighting = true; }, AttackTarget},
        {[&] {
             ru.Train = {.Enable = true, .Route = {{9, 9}}}, self.has_horse = true;
         },
         SetRide},
        {[&] { settings.Fight.FightVicinity = true, snapshot.movement = {9, 9, 1, 0, 0, true}, AddEnemy(1, 50); },
         MoveTo},
        {[&] { AddEnemy(1, 50); }, AttackTarget},
        {[&] { AddEnemy(1, 50, AutoSnapshotEnemy::kBoss), ru.Combat.AvoidBoss = true; }, None},
        {[&] { AddEnemy(1, 50), ru.Combat.ChangePkMode = true; }, SetPkMode},
        {[&] { AddEnemy(1, 50), ru.Combat.KiteWhileFighting = true; }, MoveTo},
        {[&] { AddEnemy(1, 400), ru.Combat.ApproachEnabled = false; }, None},
        {[&] { AddPerson(0); }, TalkToNpc},
        {[&] { AddPerson(400); }, MoveTo},
        {[&] {
             ru.Npc = {.Enable = true, .UseNpcItem = true, .NpcItemName = "Thư"},
             snapshot.items = {{.genre = 6, .place = 3, .normalized_name = "thu"}};
         },
         UseNpcItem},
        {[&] {
             ru.Npc = {.Enable = true, .BuyNpcItem = true, .NpcItemName = "Thư", .BuyCount = 1},
             snapshot.ui.shop_open = true;
         },
         BuyNamedItem},
        {[&] {
             settings.Recovery.PortalInventoryCondition = true, snapshot.inventory = {.town_portals = 1, .full = true};
         },
         UseMedicine},
        {[&] {
             settings.Recovery.PortalInventoryCondition = true, snapshot.inventory = {.town_portals = 1, .full = true};
             snapshot.items = {{.genre = 5, .place = pos_partnerroom, .stack = 1}};
         },
         None},
        {[&] {
             settings.Recovery.PortalNoLifeMedicine = true, snapshot.inventory = {.life_items = 1, .town_portals = 1};
             snapshot.items = {{.genre = 1, .place = pos_partnerroom, .stack = 1}};
         },
         UseMedicine},
        {[&] {
             settings.Recovery.PortalDamagedEquipment = true,
             snapshot.inventory = {.town_portals = 1, .min_durability_percent = 3};
             snapshot.items = {{.place = pos_equiproom, .durability = 1, .max_durability = 25}};
         },
         UseMedicine},
        {[&] {
             settings.Recovery.PortalDamagedEquipment = true,
             snapshot.inventory = {.town_portals = 1, .min_durability_percent = 3};
             snapshot.items = {{.place = pos_equiproom, .durability = 1, .max_durability = 30}};  // it is the worst
         },
         None},
        {[&] {
             settings.Recovery = {
                 .PortalLifeLess = true, .PortalManaLess = true, .PortalLifeValue = 100, .PortalManaValue = 100};
             snapshot.inventory.town_portals = 1;
         },
         None},
    };
    for (const auto& row : rows) {
        settings = usualSettings;
        snapshot = usualSnapshot;
        row.first();
        EXPECT_EQ(First(), row.second) << &row - rows;
    }
}

TEST_F(SampleScript, BuffsAreCastInTurnAndOnlyOneAura) {
    settings.RU.Support = {.AutoBuff = true, .BuffSkills = {kAura, kAttack, kShield, kHealing}};
    snapshot.skills.back().flags = Skill::kUsable | Skill::kAura;
    ASSERT_EQ(First(), CastSelfSkill);
    EXPECT_EQ(intent.skill_id, kAura);
    ASSERT_EQ(Next(), CastSelfSkill);
    EXPECT_EQ(intent.skill_id, kShield);
    EXPECT_EQ(Next(), None);
}

TEST_F(SampleScript, AnEnemyThatTakesNoDamageIsLeftForTheNext) {
    for (uint32_t id = 1; id <= KAutoSnapshot::kMaxEnemies; id++) AddEnemy(id, 50);
    ASSERT_EQ(First(), AttackTarget);
    while (snapshot.now_ms < 9000 && (Next() == None || intent.target_token == 1)) {
    }
    EXPECT_EQ(intent.target_token, 2u);
    EXPECT_NEAR(snapshot.now_ms, 6300, 200);
}

TEST_F(SampleScript, MonstersBehindARockAreLaidAsideForMinutesButNotWithinReach) {
    for (uint32_t id = 1; id <= 6; id++) AddEnemy(id, 400);
    First();
    std::multiset<uint32_t> walks;
    while (snapshot.now_ms < 110'000) {
        if (intent.type == MoveTo) walks.insert(intent.x);
        Next(intent.type == MoveTo ? KAutoActionResult::OutOfRange : KAutoActionResult::Succeeded);
    }
    EXPECT_EQ(walks.size(), 6u);
    EXPECT_EQ(runtime.ProgressText(), "Không thấy quái đánh được");
    snapshot.enemies[3].x = snapshot.self.x + 200;
    ASSERT_EQ(Next(), AttackTarget);
    EXPECT_EQ(intent.target_token, 4u);
}

TEST_F(SampleScript, AnEnemyWhoseWayLeadsTooFarFromWhomItFollowsIsLaidAside) {
    settings.RU.Support.FollowRadius = 500;
    AutoSnapshotSelf& self = snapshot.self;
    const AutoSnapshotSelf usual = self;
    snapshot.movement.moving = true;
    AddEnemy(1, 400);
    for (const bool heMoves : {false, true}) {
        AddLeader(0);
        ASSERT_EQ(First(), MoveTo);
        const KAutoIntent walk = intent;
        (heMoves ? snapshot.follow_target.y : self.y) += 501;
        for (int tick = 0; tick < 5; tick++) {  // it is told to stop, and does not yet
            snapshot.events.clear();
            ASSERT_TRUE(Tick());
        }
        self = usual;
        AddLeader(0);
        intent = walk;
        EXPECT_EQ(Next(KAutoActionResult::Superseded), heMoves ? MoveTo : None);
        snapshot.now_ms += 30'000;
        EXPECT_EQ(Next(), MoveTo);
    }
}

TEST_F(SampleScript, ASkillThatIsRefusedOnHorsebackIsUsedOnFootAndElseGivesWay) {
    constexpr int kOther = 13;
    snapshot.skills.push_back({kOther, kOther, 1, 0, 300, Skill::kUsable});
    settings.Fight.RightHandSkill1 = kOther;
    snapshot.self.riding = true;
    AddEnemy(1, 50);
    ASSERT_EQ(First(), AttackTarget);
    Next(KAutoActionResult::CommandRefused);
    while (intent.type == None && snapshot.now_ms < 5000) Next();
    ASSERT_EQ(intent.type, SetRide);
    snapshot.self.riding = false;
    const auto strike = [&] {
        do Next();
        while (intent.type == None && snapshot.now_ms < 5000);
        return std::pair(intent.type, intent.skill_id);
    };
    EXPECT_EQ(strike(), std::pair(AttackTarget, +kAttack));
    Next(KAutoActionResult::CommandRefused);
    EXPECT_EQ(strike(), std::pair(AttackTarget, +kOther));
}

TEST_F(SampleScript, WhileItsSkillCoolsDownItStrikesWhatTheWeaponReaches) {
    constexpr int kWeapon = 1;
    snapshot.skills.push_back({kWeapon, kWeapon, 1, 0, 60, Skill::kUsable | Skill::kPlain | Skill::kWeapon});
    for (const auto& [distance, skill] : {std::pair(50, +kWeapon), {70, +kAttack}}) {
        snapshot.enemies.clear();
        AddEnemy(1, distance);
        First();
        EXPECT_EQ(intent.skill_id, kAttack);
        do Next(KAutoActionResult::RetryLater);
        while (intent.type == None && snapshot.now_ms < 60'000);
        EXPECT_EQ(intent.skill_id, skill) << distance;
    }
}

TEST_F(SampleScript, RefusalsDoNotEndTheSession) {
    settings.Pick = {.PickAll = true, .PickAllType = PCAutoPickSettings::kEverything};
    for (uint32_t id = 1; id <= 12; id++) {
        snapshot.pickups.push_back({.token = id,
                                    .stable_id = id,
                                    .flags = AutoSnapshotPickup::kFits,
                                    .x = snapshot.self.x,
                                    .y = snapshot.self.y});
        AddEnemy(id, 50);
    }
    for (First(); snapshot.now_ms < 60'000;)
        Next(intent.type == TeamFlag ? KAutoActionResult::AlreadySatisfied : KAutoActionResult::TargetNotAllowed);
}

TEST_F(SampleScript, TheRouteIsShownAndAPointOutOfReachIsPassedOver) {
    settings.RU.Train = {.Enable = true, .MapId = 1, .Route = {{100, 100}, {900, 900}}};
    ASSERT_EQ(First(), MoveTo);
    EXPECT_EQ(runtime.ProgressText(), "Đi tới điểm 1/2");
    EXPECT_EQ(runtime.RoutePreview().value().points, (std::vector<MapPoint>{{100, 100}, {900, 900}}));
    Next(KAutoActionResult::OutOfRange);
    while (snapshot.now_ms < 9000 && Next() == None) {
    }
    EXPECT_EQ(intent.x, 900);
}

TEST_F(SampleScript, APersonIsAddressedAsOftenAsAskedAndNoQuestionStaysOpen) {
    settings.RU.Npc = {.Enable = true, .ClickRepeat = 2, .ClickMenu = true, .Menus = {1, 0}, .MenuCount = 2};
    snapshot.npc_target = {.x = snapshot.self.x, .y = snapshot.self.y, .found = true};
    snapshot.dialog_options.resize(2);
    std::string deeds;
    for (First(); snapshot.now_ms < 20'000; Next()) {
        if (intent.type == TalkToNpc) deeds += '*';
        if (intent.type == SelectDialogOption) deeds += std::to_string(intent.option_index);
        if (intent.type == CloseShop) deeds += 'x';
        if (intent.type == TalkToNpc) snapshot.ui = {.dialog_open = true, .dialog_selection_known = true};
        if (intent.type == CloseShop) snapshot.ui = {};
    }
    EXPECT_EQ(deeds, "*10x*10x");
}

TEST_F(SampleScript, AtAPersonAsManyArriveAsWereAskedForOnceForTheseSettings) {
    settings.RU.Npc = {.Enable = true, .ClickRepeat = 9, .BuyNpcItem = true, .NpcItemName = "Thư", .BuyCount = 10};
    snapshot.npc_target = {.x = snapshot.self.x, .y = snapshot.self.y, .found = true};
    int bought = 0;
    const auto boughtAfterAMinute = [&] {
        for (const uint32_t end = snapshot.now_ms + 60'000; snapshot.now_ms < end;) {
            const bool buys = intent.type == BuyNamedItem, isTooSoon = buys && snapshot.now_ms % 1000 >= 200;
            if (intent.type == TalkToNpc || intent.type == CloseShop)
                snapshot.ui = {.shop_open = intent.type == TalkToNpc};
            bought += buys && !isTooSoon;
            Next(isTooSoon ? KAutoActionResult::RetryLater : KAutoActionResult::Succeeded);
        }
        return bought;
    };
    First();
    EXPECT_EQ(boughtAfterAMinute(), 10);

    settings.Fight.FightMode = 0;
    ASSERT_TRUE(runtime.Configure(2, settings));
    EXPECT_EQ(boughtAfterAMinute(), 10) << "another setting";
    runtime.Stop("manual-move");
    ASSERT_TRUE(runtime.Configure(2, settings) && runtime.Start());
    EXPECT_EQ(boughtAfterAMinute(), 10) << "the player has steered";
    settings.RU.Npc.BuyCount = 2;
    ASSERT_TRUE(runtime.Configure(3, settings));
    EXPECT_EQ(boughtAfterAMinute(), 12);
}

TEST_F(SampleTrip, WhatNobodyInTownMendsCallsForOneTripUntilItHasBeenMet) {
    const AutoSettings usualSettings = settings;
    const KAutoSnapshot usualSnapshot = snapshot;
    PCAutoRecoverySettings& recovery = settings.Recovery;
    AutoSnapshotInventory& bag = snapshot.inventory;
    const struct {
        std::function<void(bool isMet)> set;
        std::string undone;
    } rows[] = {
        {[&](bool isMet) { recovery.PortalNoLifeMedicine = true, bag.life_items = isMet; },
         "hết thuốc sinh lực: chưa đặt mua thuốc"},
        {[&](bool isMet) {
             recovery.PortalNoManaMedicine = true, bag.mana_items = isMet;
             settings.Support.BuyHP = settings.Support.BuyMP = true, bag.configured_life_items = 10;
         },
         "hết thuốc nội lực: chưa chọn tên thuốc cần mua"},
        {[&](bool isMet) {
             recovery.PortalNoLifeMedicine = settings.Support.BuyHP = true, bag.life_items = isMet;
             settings.Support.BuyHPName = "potion", snapshot.dialog_options[1].normalized_text = "tap hoa";
         },
         "hết thuốc sinh lực: NPC không có dịch vụ cần tìm"},
        {[&](bool isMet) {
             recovery.PortalNoLifeMedicine = settings.Support.BuyHP = true, bag.life_items = isMet;
             settings.Support.BuyHPName = "potion", snapshot.services[2].valid = false;
         },
         "hết thuốc sinh lực: không tìm thấy NPC trong thành"},
        {[&](bool isMet) { recovery.PortalInventoryCondition = true, bag.full = !isMet; },
         "túi đầy: chưa bật bán hay cất trang bị"},
        {[&](bool isMet) {
             recovery.PortalInventoryCondition = settings.Support.SellItem = settings.Support.MoveItem = true;
             bag.full = !isMet, snapshot.items = {{.place = pos_equiproom}};
         },
         "túi đầy: rương đã đầy hay đồ không cất được"},
        {[&](bool isMet) { recovery.PortalDamagedEquipment = true, bag.min_durability_percent = isMet ? 100 : 5; },
         "trang bị sắp hỏng: chưa bật sửa trang bị"},
        {[&](bool isMet) {
             recovery.PortalHighMoney = true, recovery.PortalMoneyValue = 400, bag.carry_money = isMet ? 300 : 500;
         },
         "mang nhiều tiền: chưa đặt cất tiền"},
        {[&](bool isMet) { settings.RU.Train.TownPortalNoMoney = true, bag.carry_money = isMet; },
         "hết tiền: chưa đặt rút tiền"},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.undone);
        settings = usualSettings;
        snapshot = usualSnapshot;
        row.set(false);
        First();
        ASSERT_TRUE(ComesTo(kVillage) && ComesTo(kField));
        EXPECT_EQ(status, "Quay lại bãi train; " + row.undone);
        EXPECT_FALSE(ComesTo(kVillage, 11));
        row.set(true);
        Next();
        row.set(false);
        EXPECT_TRUE(ComesTo(kVillage));
    }
}

TEST_F(SampleTrip, WhatNobodyAnsweredIsDueAgainAfterTenMinutes) {
    const AutoSettings usualSettings = settings;
    const KAutoSnapshot usualSnapshot = snapshot;
    const std::function<void()> rows[] = {
        [&] {
            settings.Recovery.PortalNoLifeMedicine = settings.Support.BuyHP = true;
            settings.Support.BuyHPName = "potion", silent = 'p';
        },
        [&] {  // there is no room in the storage either
            settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
            settings.Support.SellItem = settings.Support.MoveItem = true, silent = 'g';
            snapshot.items = {{.place = pos_equiproom}};
        },
    };
    for (const auto& befalls : rows) {
        settings = usualSettings;
        snapshot = usualSnapshot;
        befalls();
        First();
        for (int trip = 1; trip <= 2; trip++) {
            ASSERT_TRUE(ComesTo(kVillage) && ComesTo(kField)) << &befalls - rows << ' ' << trip;
            EXPECT_FALSE(ComesTo(kVillage, 9)) << &befalls - rows << ' ' << trip;
        }
    }
}

TEST_F(SampleTrip, WithoutErrandsOnePortalIsUsedForWhatNobodyMends) {
    settings.Support = {};
    settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
    First();
    ASSERT_TRUE(ComesTo(kVillage));
    EXPECT_FALSE(ComesTo(kField));
    EXPECT_EQ(status, "Chưa bật tự về thành lo hậu cần");
    Travel(kField);
    EXPECT_FALSE(ComesTo(kVillage));
}

TEST_F(SampleTrip, ItWaitsInTownForLifeToRecover) {
    settings.Recovery = {.PortalLifeLess = true, .PortalLifeValue = 50};
    snapshot.self.life = 50;
    First();
    ASSERT_TRUE(ComesTo(kVillage));
    EXPECT_FALSE(ComesTo(kField, 3));
    EXPECT_EQ(status, "Chờ sinh lực hồi phục");
    snapshot.ui.shop_open = true;
    EXPECT_FALSE(ComesTo(kField, 1));
    EXPECT_TRUE(snapshot.ui.shop_open) << "the player buys something";
    snapshot.self.life = 51;
    EXPECT_TRUE(ComesTo(kField));
}

TEST_F(SampleTrip, WhoWantsBackToTheOldPlaceIsTakenThere) {
    settings.Support = {.LogisticTrain = true, .ReturnOldPlace = true};
    settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
    First();
    EXPECT_TRUE(ComesTo(kVillage) && ComesTo(kField)) << status;
}

TEST_F(SampleTrip, OnTheWayToTheOldPlaceItFightsOnlyWhoComesNear) {
    settings.Fight.FightVicinity = settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
    First();
    ASSERT_TRUE(ComesTo(kVillage) && ComesTo(kField));
    while (intent.type != MoveTo && snapshot.now_ms < 300'000) Next(CarryOut());
    ASSERT_EQ(std::pair(intent.x, intent.y), std::pair(9, 9));
    AddEnemy(3, 250);
    EXPECT_EQ(Next(), MoveTo);
    AddEnemy(1, 50);
    EXPECT_EQ(Next(), AttackTarget);
    std::tie(snapshot.self.x, snapshot.self.y) = std::pair(9 + settings.Fight.EffectiveRadius(), 9);
    snapshot.enemies.clear();
    AddEnemy(2, 50);
    for (int tick = 0; tick < 9; tick++) EXPECT_NE(Next(), AttackTarget) << "it is back in its circle";
}

TEST_F(SampleTrip, BackFromTownItStaysAndFightsBesideWhomItFollows) {
    settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
    First();
    ASSERT_TRUE(ComesTo(kVillage) && ComesTo(kField));
    snapshot.follow_target = {.x = snapshot.self.x, .y = snapshot.self.y, .found = true};
    AddEnemy(1, 250);
    for (int tick = 0; tick < 20 && intent.type != AttackTarget; tick++) Next(CarryOut());
    EXPECT_EQ(intent.type, AttackTarget);
}

TEST_F(SampleTrip, BegunInTownItGoesBackToWhereItFell) {
    settings.RU.Combat.StopWhenDead = snapshot.movement.has_origin = false;
    Travel(kVillage);
    First();
    Travel(kField);
    for (const int x : {700, 1500}) {  // it dies on the way back too
        std::tie(snapshot.self.x, snapshot.self.y) = std::pair(x, 800);
        snapshot.self.alive = false;
        Next();
        snapshot.self.alive = true;
        Next();  // a server may move it only then
        Travel(kVillage);
        ASSERT_TRUE(ComesTo(kField));
        while (intent.type != MoveTo && snapshot.now_ms < 300'000) Next(CarryOut());
        EXPECT_EQ(std::pair(intent.x, intent.y), std::pair(700, 800)) << x;
    }
}

TEST_F(SampleTrip, TheStickOnlyHoldsItUp) {
    const auto steer = [&] {
        runtime.Stop("manual-move");
        snapshot.movement.has_origin = !snapshot.world.in_city;
        ASSERT_TRUE(runtime.Configure(1, settings) && runtime.Start());
    };
    settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
    First();
    ASSERT_TRUE(ComesTo(kVillage));
    steer();
    EXPECT_TRUE(ComesTo(kField));
    Travel(kVillage);
    EXPECT_TRUE(ComesTo(kField)) << "it has died";

    settings.RU.Train = {.Enable = true, .MapId = kField, .Route = {{9, 9}}};
    snapshot.inventory.full = false;
    First();
    Travel(kVillage);
    steer();
    Next();
    snapshot.inventory.full = true;
    EXPECT_FALSE(ComesTo(kField)) << "the player has gone there himself";
}

TEST_F(SampleTrip, WhoSetsOutInTownLeavesNoWindowOpen) {
    settings.Recovery = {.PortalDamagedEquipment = true, .RepairEquipment = true};
    snapshot.inventory.min_durability_percent = 5;
    snapshot.movement = {};
    Travel(kVillage);
    First();
    EXPECT_FALSE(ComesTo(kField));
    EXPECT_EQ(talks, "g");
    EXPECT_FALSE(snapshot.ui.shop_open);
}

TEST_F(SampleTrip, WhoDoesNotAnswerIsAskedThreeTimesAndTheOthersAreStillVisited) {
    settings.Recovery = {.PortalDamagedEquipment = true, .RepairEquipment = true};
    settings.Support.BuyHP = true;
    settings.Support.BuyHPName = "potion";
    snapshot.inventory.min_durability_percent = 5;
    snapshot.inventory.life_items = snapshot.inventory.configured_life_items = 7;  // the partner's
    snapshot.items = {{.genre = 1, .place = pos_partnerroom, .stack = 7, .normalized_name = "potion"}};
    silent = 'g';
    First();
    ASSERT_TRUE(ComesTo(kVillage) && ComesTo(kField));
    EXPECT_EQ(talks, "gggpd");
    EXPECT_EQ(status, "Quay lại bãi train; trang bị sắp hỏng: NPC không trả lời");
    EXPECT_EQ(snapshot.inventory.life_items, 17);
}

TEST_F(SampleTrip, WhatTheShopRefusesWithoutAWordKeepsItFromNoOtherErrandThere) {
    settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = true;
    settings.Support.SellItem = settings.Support.BuyPortal = true;
    settings.Support.BuyPortalCount = 12;
    snapshot.items = {{.place = pos_equiproom}};
    sale = KAutoActionResult::TimedOut;
    First();
    ASSERT_TRUE(ComesTo(kVillage) && ComesTo(kField));
    EXPECT_EQ(talks, "ggggd");
    EXPECT_EQ(snapshot.inventory.town_portals, 12);
}

TEST_F(SampleScript, ABagThatNobodyEmptiesDoesNotKeepItInTown) {
    const AutoSnapshotSelf& self = snapshot.self;
    settings.Recovery.PortalInventoryCondition = snapshot.inventory.full = snapshot.world.in_city = true;
    settings.Support = {.LogisticTrain = true, .GoDriver = true};
    snapshot.movement = {9, 9, 2, 0, 0, true};
    snapshot.services = {{1, self.x, self.y, 1, true, "driver1"}};
    snapshot.npcs = {{.x = self.x, .y = self.y}};
    First();
    for (int tick = 0; tick < 9 && intent.type == None; tick++) Next();
    EXPECT_EQ(intent.type, TalkToNpc);
}

TEST_F(SampleScript, InTownItMovesMoneyAndBuysWhatItCanAfford) {
    const AutoSnapshotSelf& self = snapshot.self;
    const PCAutoSupportSettings buying{.LogisticTrain = true, .BuyHP = true, .BuyHPName = "potion"};
    PCAutoSupportSettings buyingPortals = buying;
    buyingPortals.BuyPortal = true;
    const struct {
        PCAutoSupportSettings errands;
        int money;
        AutoIntentType type;
        int amount = 0;
        std::string goods{};
        int cells = 9;
    } rows[] = {
        {{.LogisticTrain = true, .WithdrawMoney = true, .WithdrawMoneyValue = 1}, 70, WithdrawMoney, 9930},
        {{.LogisticTrain = true, .KeepMoney = true, .KeepMoneyValue = 1}, 10070, DepositMoney, 70},
        {{.LogisticTrain = true,
          .WithdrawMoney = true,
          .KeepMoney = true,
          .WithdrawMoneyValue = 2,
          .KeepMoneyValue = 1},
         15000,
         None},
        {buying, 70, BuyGoods, 2, "potion"},
        {buying, 24, StopSession},
        {buyingPortals, 70, BuyGoods, 1},
        {buyingPortals, 70, BuyGoods, 1, "potion", 1},  // the last cell
    };
    settings.Recovery.PortalNoLifeMedicine = snapshot.world.in_city = true;
    snapshot.services = {{0, self.x, self.y, 1, true, "repository"},
                         {5, self.x, self.y, 1, true, "groceries"},
                         {6, self.x, self.y, 1, true, "pharmacy"}};
    snapshot.npcs = {{.x = self.x, .y = self.y}};
    for (const auto& row : rows) {
        settings.Support = row.errands;
        snapshot.inventory = {.free_cells = row.cells, .carry_money = row.money, .storage_money = 50000};
        snapshot.ui = {};
        First();
        for (int tick = 0; tick < 9 && (intent.type == None || intent.type == TalkToNpc); tick++) {
            if (intent.type == TalkToNpc)
                snapshot.ui = {.shop_open = true, .storage_open = true, .buy_hp_unit_price = 25};
            Next();
        }
        EXPECT_EQ(std::tuple(intent.type, intent.amount, intent.item_name), std::tuple(row.type, row.amount, row.goods))
            << &row - rows;
    }
}
