/*
 * Checks the player's own requests and those of automatic play: what goes to the server, what the
 * player is told and what changes in his state. ExpectSends covers the common case of a request
 * that sends one message or none, and leaves the wire empty for the next. State that the server
 * would set, such as trade menus, locks and the captain's doings, is written straight into the rig
 * between requests. Where the world, the market or the assistant matters, a small port is plugged
 * in that gives fixed answers or records calls.
 */
#include "base/file/KPakFile.h"
#include "core/item/ZqPartnerBag.h"
#include "core/player/KTeam.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/MarketPort.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/OperationKind.h"
#include "tests/core/FriendlyServer.h"
#include "tests/core/shell/ShellRig.h"

using namespace OperationKind;
using namespace TestItems;

// How the one message begins that a request sends; nothing when it sends none.
template <class Kind>
static void ExpectSends(ShellRig& rig, const Kind& kind, const std::string& beginning) {
    // The wire must be empty on entry, since the count is taken over all that lies on it, and the
    // request must return true even where nothing is to be sent.
    EXPECT_TRUE(Request(kind)) << Kind::kNumber;
    const auto expected = MessageBytes(beginning);
    EXPECT_EQ(rig.wire.size(), expected.empty() ? 0u : 1u) << Kind::kNumber;
    for (auto message : rig.wire) {
        message.resize(expected.size());
        EXPECT_EQ(MessageWords(message), MessageWords(expected)) << Kind::kNumber;
    }
    rig.wire.clear();
}

TEST(Requests, ReachTheServer) {
    ShellRig rig;
    const int bob = rig.Meet(ServerSays::OtherPlayer(0x77, "Bob"));
    const PLAYER_GIVEUI give{.items = {{rig.Own(kRing, {pos_equiproom, 4, 5}), 1, 2}}, .parameter = 9};
    rig.player.m_nSkillPoints = 1;
    rig.own.SetFightMode(true);
    rig.Forget();

    ExpectSends(rig, Revive{}, "74");
    ExpectSends(rig, GoOffline{}, "8C");
    ExpectSends(rig, AddSkillPoint{SkillTables::kFireball}, "58 0A 00*3 01");
    ExpectSends(rig, AddAttributePoint{PlayerAttribute::Vitality, 250}, "57 02 FA");
    ExpectSends(rig, SetPkMode{PKState::Murder}, "76 02");
    ExpectSends(rig, DeclareEnmity{bob}, "77 77 00*3");
    ExpectSends(rig, ViewEquipment{bob}, "78 77 00*3");
    ExpectSends(rig, QueryLadder{5}, "79 07 00 01 05");
    ExpectSends(rig, ReplyTradeInvite{0x77, true}, "75 01 77");
    ExpectSends(rig, OpenMarketPage{.category = 3, .shop = 5}, "AC 03");
    ExpectSends(rig, AskNumberReply{6}, "82 07 00 03 06");
    // The length 08 counts what follows the first byte, and 03 is the length of the text with its
    // closing zero.
    ExpectSends(rig, AskStringReply{"hi"}, "82 08 00 02 03 00 'hi' 00");
    ExpectSends(rig, GiveMode0{}, "5F 01");
    // After the length 0F come the parameter 9 and the count 1 as 32-bit words, then five bytes
    // for the item: place 3, column 4, row 5 and the 1 and 2 given with it. The three modes share
    // this form.
    const std::string gift = "89 0F 00 09 00*3 01 00*3 03 04 05 01 02";
    ExpectSends(rig, GiveMode1{give}, gift);
    ExpectSends(rig, GiveMode2{give}, gift);
    ExpectSends(rig, GiveMode3{give}, gift);
    EXPECT_EQ(Ask(GameDataKind::NormalPkState{}), PKState::Practice);  // until the server agrees

    ExpectSends(rig, DeclareEnmity{500}, "");
    ExpectSends(rig, BlacklistAdd{"Bob", "BlackList"}, "");
    ExpectSends(rig, AreaTravel{}, "");
    ExpectSends(rig, ProgressBarFinished{}, "");
    rig.Told();
    // 250 went out above as FA; 0 and 251 lie just outside the range and bring a notice each. The
    // Told() before this keeps older notices out of the count.
    for (const int points : {0, 251}) ExpectSends(rig, AddAttributePoint{PlayerAttribute::Strength, points}, "");
    EXPECT_EQ(rig.Told().size(), 2u);
}

TEST(Requests, OfFriendshipLeaveOnlyForServersThatTakeThem) {
    ShellRig rig;
    const auto request = [&](const std::vector<std::string>& messages) {
        ExpectSends(rig, FriendAdd{"Bob"}, messages[0]);
        ExpectSends(rig, FriendReply{"Bob", true}, messages[1]);
        ExpectSends(rig, FriendDelete{"Bob"}, messages[2]);
        return rig.Told().size();
    };
    EXPECT_EQ(request({"", "", ""}), 3u);
    const FriendlyServer server(rig.folder);
    // 0x25 and 0x26 are the 37 and 38 bytes after the first. Six bytes of head and a name field of
    // 32 make 38 in all; the reply has one byte more for its answer, which is 00 for true.
    EXPECT_EQ(request({"FC 25 00 07 00 FF 'Bob' 00", "FC 26 00 07 01 FF 'Bob' 00*30", "FC 25 00 07 03 FF 'Bob' 00"}),
              0u);
}

TEST(Requests, SittingAndRiding) {
    ShellRig rig;
    Request(MotionState{Motion::ToggleRun});
    EXPECT_FALSE(Ask(GameDataKind::PlayerStatus{}).runs);
    for (const bool sits : {true, false, true}) {
        ExpectSends(rig, MotionState{Motion::ToggleSit}, sits ? "71 01" : "71 00");
        // The new posture shows after a step, and the next toggle starts from it. The last round
        // leaves the character sitting, so the ride below first sends 71 00 to stand up.
        rig.Step();
        EXPECT_EQ(Ask(GameDataKind::PlayerStatus{}).sits, sits);
    }

    Request(MotionState{Motion::ToggleRide});
    EXPECT_EQ(rig.Sent(), Messages({"71 00", "7B 00*15"}));
    rig.own.m_bRideHorse = true;
    ExpectSends(rig, MotionState{Motion::ToggleSit}, "");
    EXPECT_EQ(rig.Told().size(), 1u);

    Request(ClearGauge{});
    EXPECT_EQ(Ask(GameDataKind::PlayerStatus{}).maxGauge, 0);
}

TEST(Requests, TellWhatIsNotOpen) {
    ShellRig rig([](GameFolder& files) {
        files.AddLoose("settings/partner/partner_bag.ini", "[Level]\nLevel1=1,1\nLevel2=0,4\nLevel3=2,1\n");
    });
    const std::pair<Motion, std::string> rows[] = {
        // A mark for each count, 0 to 3, that is complained of.
        {Motion::CheckExpansion1, "x..."},
        {Motion::CheckExpansion2, ".x.."},
        {Motion::CheckExpansion3, ".xx."},
        {Motion::CheckPartnerBag, "x.x."},
    };
    for (const auto& [motion, expected] : rows) {
        std::string complaints;
        for (int count = 0; count <= 3; count++) {
            // The box count and the saved bag level run together, so one loop serves the four
            // checks. For the partner bag, level 0 has no entry in the settings and level 2 is 0
            // by 4, which makes no cell; those are its two complaints.
            rig.own.m_nStoreBoxCount = count;
            ClientPlayer().m_Task.SetSaveVal(ZqPartnerBag::kLevelTask, count);
            Request(MotionState{motion});
            complaints += rig.Told().empty() ? '.' : 'x';
        }
        EXPECT_EQ(complaints, expected);
    }
    rig.own.m_nStoreBoxCount = 2;
    EXPECT_EQ(std::pair(Request(OpenExpansionCount{}), Request(PartnerBagGrid{})), std::pair(2, 3));

    EXPECT_TRUE(Request(MotionState{Motion::CheckItemMall}));
    rig.own.SetFightMode(true);
    EXPECT_FALSE(Request(MotionState{Motion::CheckItemMall}));
    EXPECT_EQ(rig.Told().size(), 1u);
}

TEST(Requests, ATradeIsConfirmedOnlyWhenBothHaveLocked) {
    using GameDataKind::TradeFlag, GameDataKind::TradeState;
    ShellRig rig;
    ExpectSends(rig, TradeToggleOpen{"ore"}, "69 05 00 'ore'");
    rig.own.SetMenuState(MenuState::TradeOpen);
    rig.player.m_MenuState.SetState(MenuState::TradeOpen);
    EXPECT_TRUE(Ask(TradeState{TradeFlag::Offering}));
    ExpectSends(rig, TradeToggleOpen{}, "6A");
    ExpectSends(rig, TradeLock{true}, "");
    ExpectSends(rig, TradeCancel{}, "");

    // The player's menu state moves on to Trading while that of rig.own stays at TradeOpen, and
    // this is enough for money and lock to go out.
    rig.player.m_MenuState.SetState(MenuState::Trading);
    ExpectSends(rig, TradeSetMoney{9}, "6C 09");
    ExpectSends(rig, TradeLock{true}, "6D");
    rig.player.m_Trade.SetTradeState(true, false, false, false);
    EXPECT_EQ(std::pair(Ask(TradeState{TradeFlag::OwnLock}), Ask(TradeState{TradeFlag::PartnerLock})),
              std::pair(true, false));
    ExpectSends(rig, TradeConfirm{}, "");
    for (const bool confirmed : {false, true}) {
        // The first three arguments are read back in this test as own lock, partner's lock and own
        // decision. With both locks on, TradeConfirm sends 01, or 04 when the decision has been
        // made already; with the partner's lock missing it sent nothing.
        rig.player.m_Trade.SetTradeState(true, true, confirmed, false);
        EXPECT_EQ(Ask(TradeState{TradeFlag::OwnDecision}), confirmed);
        ExpectSends(rig, TradeConfirm{}, confirmed ? "6D 04" : "6D 01");
    }
    ExpectSends(rig, TradeCancel{}, "6D 00");
    ExpectSends(rig, TradeToggleOpen{}, "6D 00");  // the server has not taken it
    struct Wager : MarketPort {
        bool HasNativeOwnership() const override { return true; }
    };
    rig.Plug<Wager>(g_pMarket);
    ExpectSends(rig, TradeToggleOpen{}, "6A");  // the trade of a wager is not the player's to end
}

TEST(Requests, WalksOnlyOnThePresentMap) {
    struct Follower : AssistantPort {
        std::vector<MapCell> targets;
        bool HasPathGrid() const override { return true; }
        bool WalkPath(MapCell, MapCell to) override { return targets.push_back(to), true; }
    };
    struct Land : PlacePort {
        std::optional<MapCell> checkPos(int x, int y) const override {
            return x < 10000 ? std::optional(MapCell{x, y}) : std::nullopt;
        }
    };
    ShellRig rig;
    rig.Plug<Land>(g_pPlace);
    const auto& follower = rig.Plug<Follower>(g_pAssistant);
    // The fields are map, x and y, and a cell is 32 units wide: 2, 3 becomes 64, 96. The third x
    // times 32 is 2 to the power of 32, which would wrap to 0 in 32 bits and pass as ground on
    // Land; it has to end in the notice instead.
    for (const auto& request : {GotoMapPosition{1, 2, 3}, {2, 4, 5}, {1, 1 << 27, 0}}) Request(request);
    EXPECT_EQ(follower.targets, (std::vector<MapCell>{{64, 96}}));
    EXPECT_EQ(rig.Told(), Lines{"not find dest pos"});
}

// The column of the item that a request has used; -1: none.
static int Used(ShellRig& rig) {
    // Reads the first message alone, then empties the wire through Sent(), so the next call sees
    // what its own request has sent.
    const int column = rig.wire.empty() ? -1 : rig.wire.at(0).at(1);
    rig.Sent();
    return column;
}

TEST(AutoPlay, UsesPotionsAndPortalsThatAreAtHand) {
    ShellRig rig;
    rig.Own(kLifePotion, {pos_repositoryroom, 1}, 5);
    rig.Own(kManaPotion, {pos_immediacy, 2}, 5);
    rig.Own(kTownPortal, {pos_equiproom, 3});
    Request(AutoUseConsumable{Potion::Life});
    EXPECT_EQ(Used(rig), -1);
    Request(AutoUseConsumable{Potion::Mana});
    EXPECT_EQ(Used(rig), 2);
    rig.Own(kElixir, {pos_equiproom, 4});
    Request(AutoUseConsumable{Potion::Life});
    EXPECT_EQ(Used(rig), 4);

    // The order of the rows matters: the second sets returnTrip to 7, and the third has to bring
    // it back to 0.
    for (const auto& [fights, use] : {std::pair{false, true}, {true, true}, {true, false}}) {
        rig.own.SetFightMode(fights);
        Request(AutoTownReturn{7, use});
        EXPECT_EQ(std::pair(Used(rig), rig.player.m_AutoPlay.returnTrip),
                  fights && use ? std::pair(3, 7) : std::pair(-1, 0));
    }
}

TEST(AutoPlay, UsesAListedBuffItemWhenItsStateHasRunOut) {
    ShellRig rig([](GameFolder& folder) { folder.AddLoose("settings/forbititmap.txt", "IsUseStack\n4|96|0\n"); });
    Item[rig.Own(kToken, {pos_equiproom, 2}, 5)].m_DetailType = 96;
    Request(AutoBuffItems{true});
    EXPECT_EQ(Used(rig), -1);
    // The token carries 96, the number in the table's row, but is not used until this mark is set.
    rig.player.m_BuffItemTable.WriteString(16, 1, "oke");
    Request(AutoBuffItems{false});
    EXPECT_EQ(Used(rig), -1);
    Request(AutoBuffItems{true});
    EXPECT_EQ(Used(rig), 2);

    const KMagicAttrib effect[] = {{MagicAttribId::lifemax_v, 1}};
    // The -1 below tells something because the same request has just used the item; what has
    // changed is state 441, which now runs.
    rig.own.SetStateSkillEffect(441, 1, effect, 100, 0);
    Request(AutoBuffItems{true});
    EXPECT_EQ(Used(rig), -1);
}

TEST(AutoPlay, OptionsReachThePlayer) {
    ShellRig rig;
    const AutoPlayState& state = rig.player.m_AutoPlay;
    Request(SetAutoOption{AutoOption::Party, 1});
    Request(SetAutoOption{AutoOption::AcceptInvitations, 1});
    // Word4 and Word5 both end in potionGrade, and values outside its range are pulled in: 9
    // becomes 6 here, and -1 becomes 0 below.
    Request(SetAutoOption{AutoOption::Word4, 50, 9});
    Request(SetAutoOption{AutoOption{32}, 1});
    EXPECT_EQ(std::tie(state.autoParty, state.acceptApplicants, state.acceptInvitations, state.potionGrade),
              std::tuple(true, false, true, 6));
    Request(SetAutoOption{AutoOption::AcceptApplicants, 1});
    Request(SetAutoOption{AutoOption::Word5, 50, -1});
    EXPECT_EQ(std::tie(state.acceptApplicants, state.potionGrade), std::tuple(true, 0));

    rig.player.m_AutoSkillTable.LoadText("skill_0\tskill_3\r\n1\t2\r\n3\t4\r\n");
    rig.player.m_Task.SetSaveVal(TaskId::AutoSkillSet, 2);
    // Set 2 is the second data row, 3 and 4. Slots count from 1, so slot 4 is buffs[3] and takes
    // the 4 under skill_3; slot 0 does not reach buffs[0].
    for (const int slot : {0, 4, 5}) Request(SetAutoSkill{slot, true});
    EXPECT_EQ(std::tie(state.buffs[0].enabled, state.buffs[3].enabled, state.buffs[3].skill),
              std::tuple(false, true, 4));
}

TEST(AutoPlay, ARecordedRouteIsSavedWhenTheRecordingEnds) {
    ShellRig rig;
    const auto saved = [] { return KPakFile::ReadText("du50di/" + std::to_string(g_FileName2Id("Ann")) + "_Pos.txt"); };
    Request(AutoRecordRoute{true});
    g_pCoreShell->GotoWhere(100, 100);
    Request(AutoRecordRoute{false});
    // Ending twice must not replace the saved route with the table that the first end has emptied.
    Request(AutoRecordRoute{false});
    EXPECT_TRUE(saved().value().starts_with("1\t"));
    EXPECT_EQ(rig.player.m_RouteTable.GetHeight(), 0);

    Request(AutoRecordRoute{true});
    EXPECT_EQ(saved().value_or(""), "");
    Request(SetAutoOption{AutoOption::Pair7, 1});
    EXPECT_FALSE(rig.player.m_AutoPlay.route.recording);
}

TEST(AutoPlay, RestoresTheSavedLeftSkill) {
    const struct {
        std::optional<int> saved;
        bool result;
        size_t notices;
        int left;
    } rows[] = {{{}, true, 1, 53}, {0, false, 1, 53}, {12, true, 0, 53}, {10, true, 0, 10}, {10, false, 0, 10}};
    ShellRig rig;
    rig.own.SetFightMode(true);
    rig.player.SetLeftSkill(53);
    for (const auto& r : rows) {
        // A file once added stays for the later rows, so the row without one comes first. The last
        // two rows save the same skill: the first of them sets it and returns true, the second
        // finds it set and returns false.
        if (r.saved)
            rig.folder.AddLoose("du50di/autoset/" + std::to_string(g_FileName2Id("Ann")) + "_set.ini",
                                "[AAAA]\nLeftSkill_0=" + std::to_string(*r.saved));
        EXPECT_EQ(Request(AutoRestoreLeftSkill{}), r.result);
        EXPECT_EQ(std::pair(rig.Told().size(), rig.player.m_nLeftSkill), std::pair(r.notices, r.left));
    }
}

TEST(AutoPlay, AMemberDoesAsTheCaptainDoes) {
    ShellRig rig;
    const int captain = rig.Meet(ServerSays::OtherPlayer(7, "Bob")), goblin = rig.Meet();
    g_Team.CreateTeam(7, "Bob", 1, 1);
    rig.player.m_Team.m_bInTeam = true;
    rig.player.m_Team.m_Figure = TeamFigure::Member;
    rig.player.SetLeftSkill(SkillTables::kFireball);
    rig.own.m_nActiveSkillId = 0;
    rig.Forget();

    Request(AutoFollowCaptain{1, false});
    EXPECT_EQ(rig.own.m_nAttackTarget, 0);
    Npc[captain].m_nActionState = NpcActionState::Sit;
    ExpectSends(rig, AutoFollowCaptain{1, true}, "71 01");
    // With no attack to join, the captain himself is the target; once he attacks the goblin, the
    // member takes over that target and makes his left skill the active one.
    EXPECT_EQ(rig.own.m_nAttackTarget, captain);
    Npc[captain].m_nAttackTarget = goblin;
    Request(AutoFollowCaptain{1, true});
    EXPECT_EQ(std::pair(rig.own.m_nAttackTarget.Index(), rig.own.m_nActiveSkillId),
              std::pair(goblin, SkillTables::kFireball));
}
