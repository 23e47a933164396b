/*
 * Drives the core shell through the calls a user interface makes and checks what comes of them:
 * messages collected in rig.sent, commands and targets of the own character, and calls to the
 * ports. The Shell fixture first brings a character into the world; rig.Step then runs the game
 * on, and several requests go out after a step or two. Small port doubles are plugged in where a
 * case must see what the scene or the assistant is told. World, objects, team and player are
 * globals, so the cases set them up directly before they call the shell.
 */
#include "base/file/Path.h"
#include "base/text/DamagedTexts.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/player/PersonInteraction.h"
#include "core/ports/AssistantPort.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "core/shell/SceneMapKind.h"
#include "core/shell/TeamOperationKind.h"
#include "core/shell/TongOperationKind.h"
#include "core/world/KObjSet.h"
#include "core/world/NpcRelation.h"
#include "net/ClientMessageId.h"
#include "tests/core/world/WorldFiles.h"

#include <gtest/gtest.h>

using ServerSays::OtherPlayer;

namespace {

struct Follower : AssistantPort {
    std::vector<MapCell> walk;
    bool tapped = false;
    // The comma operator stores both ends first and then returns true, so the shell sees the walk
    // as accepted. A walk that is still empty shows that nobody asked for one.
    bool WalkPath(MapCell from, MapCell to) override { return walk = {from, to}, true; }
    void MarkWalkAsTapped() override { tapped = true; }
};

/// A map that ends at x = 5600.
struct SmallMap : PlacePort {
    std::string told;
    std::optional<MapCell> checkPos(int x, int y) const override {
        // Cells count from 1 and are 32 wide in both directions: x = 5500 gives 5500 / 32 + 1 =
        // 172 and y = 10800 gives 338. From x = 5600 on there is no cell.
        return x < 5600 ? std::optional(MapCell{x / 32 + 1, y / 32 + 1}) : std::nullopt;
    }
    KSceneNameAndFocus GetSceneNameAndFocus() const override { return {"Hue", 1, 168, 168, "City"}; }

    // Both numbers are written without a separator, and a missing one as 0.
    // SetMapFocusPositionOffset(5, 6) leaves "offset56 ", FollowMapMove(true) leaves "follow10 ".
    void Tell(const char* what, int a = 0, int b = 0) { told += what + std::to_string(a) + std::to_string(b) + " "; }
    void SetMapParam(unsigned, int width, int height) override { Tell("size", width, height); }
    void PaintMap(int x, int y) override { Tell("paint", x, y); }
    void SetMapFocusPositionOffset(int x, int y) override { Tell("offset", x, y); }
    void FollowMapMove(bool follows) override { Tell("follow", follows); }
    void DrawGreenLine(int x, int y) override { Tell("line", x, y); }
    void FindPos(int x, int y) override { Tell("find", x, y); }
    void DelGreenLine() override { Tell("unline"); }
};

struct Shell : testing::Test {
    // The members below are ready before this body runs, so the character has already entered the
    // world when the view is moved to its home.
    Shell() { SubWorld.LookAt(kHome); }

    void Tap(MapPoint point, GotoMode mode = GotoMode::ByRunFlag, bool findPath = false) {
        shell.GotoWhere(TouchAt(point).x, TouchAt(point).y, mode, findPath);
    }
    std::vector<ClientMessageId> Sent() {
        std::vector<ClientMessageId> ids;
        // The first byte of a message is its id. The exchange empties rig.sent, so a call reports
        // what was sent since the one before; look into rig.sent for the other bytes before
        // calling this.
        for (const auto& message : std::exchange(rig.sent, {})) ids.push_back(ClientMessageId{message[0]});
        return ids;
    }

    // The order of these members matters: the rig builds the core and its tables, and EnterWorld,
    // which gives the index for own, needs the rig.
    CoreRig rig{AddObjectTable};
    KNpc& own = Npc[rig.EnterWorld()];
    KCoreShell& shell = *g_pCoreShell;
    KPlayer& player = ClientPlayer();
};

using Ids = std::vector<ClientMessageId>;
using enum ClientMessageId;

}  // namespace

// Uses a rig without EnterWorld, so there is no own character. The calls must get by without one,
// with indices below, inside and just past the range of Npc, and must leave rig.sent empty.
TEST(ShellOutsideTheWorld, RefusesWhatNeedsACharacter) {
    CoreRig rig;
    KCoreShell& shell = *g_pCoreShell;
    for (const int index : {-1, 0, 1, kMaxNpc}) {
        EXPECT_FALSE(shell.LockSomeoneAction(index) || shell.LockSomeoneUseSkill(index, 1) ||
                     shell.LockObjectAction(index));
        EXPECT_FALSE(shell.ChatSpecialPlayer({"", 0, index}, EncodedText("hello")) || shell.AutoChangeItem(index));
        shell.Activate_Ai(index);
        shell.__ApplyAddTeam(index);
        shell.TradeApplyStart(index);
        shell.ViewPlayerShopApplyStart(index);
    }
    EXPECT_FALSE(shell.MainAttack(AttackSide::Left) || shell.UseSkill(0, 0, 1, AttackSide::Left) ||
                 shell.AutoUseSkill());
    EXPECT_FALSE(shell.FindSelectNPC(0, 0, NpcRelation::Any, true) || shell.FindSpecialNPC("Ann") ||
                 shell.clientPickItem());
    EXPECT_EQ(shell.GetSkillLiveTime(1), -1);
    shell.GotoWhere(5, 5);
    shell.SetNpcCurPos();
    shell.setNpcDir(5, 5);
    shell.setSand();
    shell.resetPeopledx();
    shell.Guaji(100, 10);
    shell.YaBiao();
    shell.Setpos();
    shell.__opensysui(1, 2);
    shell.Breathe();
    EXPECT_TRUE(rig.sent.empty());

    // Raw data needs no character: it is accepted as long as there is a connection, and the result
    // turns to false once the rig is disconnected.
    const uint8_t revive[] = {111, 0, 0, 0, 0};
    EXPECT_TRUE(shell.SendNewDataToServer(revive));
    rig.connected = false;
    EXPECT_FALSE(shell.SendNewDataToServer(revive));
}

TEST_F(Shell, SceneAndWindowsHearWhatIsMeantForThem) {
    // Static because member functions of a local class cannot use automatic variables of the
    // function around them.
    static std::string told;
    struct View : PlacePort {
        // Assigns where the others append, so the reset has to come before the size or the size
        // would be lost from the text.
        void RepresentShellReset() override { told = "reset"; }
        void SetRepresentAreaSize(int width, int height) override { told += " " + std::to_string(width - height); }
        void Breathe() override { told += " frame" + std::to_string(SubWorld.m_dwFrame); }
    };
    struct Windows : GameWorldPort {
        void setPadCanMove(int move, bool flag) override { told += " pad" + std::to_string(move + flag); }
    };
    rig.Plug<View>(g_pPlace);
    rig.Plug<Windows>(g_pGameWorld);
    SubWorld.m_dwFrame = 1000;
    shell.SetRepresentAreaSize(800, 600);
    shell.Breathe();
    shell.setPadCanMove(2, true);
    // 200 is 800 - 600 and pad3 is 2 + true. The frame reads 1001, not 1000, so the world has
    // counted its frame before the scene is told to breathe.
    EXPECT_EQ(told, "reset 200 frame1001 pad3");
}

// Without loot the button reports false. With coins at the character's feet it reports true, and
// the request itself goes out with the next step, once.
TEST_F(Shell, ThePickupButtonTakesNearLoot) {
    EXPECT_FALSE(shell.clientPickItem());
    ObjSet.ClientAdd({.serverId = 1000, .dataId = kCoins, .point = kHome});
    EXPECT_TRUE(shell.clientPickItem());
    rig.Step();
    EXPECT_EQ(std::ranges::count(Sent(), PickUp), 1);
}

// --- Moving ----------------------------------------------------------------------------------------------------------

TEST_F(Shell, ATapMovesAtOnceAndTellsTheServerNowAndThen) {
    player.m_bRun = true;
    // Five frames since the last move are enough for the next tap to be sent at once; with fewer
    // the goal has to wait.
    player.m_nFramesSinceMove = 5;
    Tap({5500, 10800});
    ASSERT_EQ(rig.sent.size(), 1u);
    EXPECT_EQ(practice::Get<MapPoint>(rig.sent[0], 1), (MapPoint{5500, 10800}));
    EXPECT_EQ(Sent(), Ids{ClientMessageId::Run});

    // Two taps inside the waiting time: the character obeys the latest at once, while the server
    // hears of neither for four steps. The fifth step sends the newest goal, so 5400 is dropped
    // and 5300 goes out as a Walk.
    Tap({5400, 10700});
    Tap({5300, 10700}, GotoMode::Walk);
    EXPECT_TRUE(own.m_nCmdKind == NPCCMD::Walk && own.m_nCmdParam1 == 5300 && own.m_nCmdParam2 == 10700);
    rig.Step(4);
    EXPECT_EQ(Sent(), Ids{});
    rig.Step();
    ASSERT_EQ(rig.sent.size(), 1u);
    EXPECT_EQ(practice::Get<MapPoint>(rig.sent[0], 1), (MapPoint{5300, 10700}));
    EXPECT_EQ(Sent(), Ids{Walk});
    // With the run flag off, the default mode ByRunFlag sends Walk. The five steps let the waiting
    // time pass, so this tap is sent without delay.
    player.m_bRun = false;
    rig.Step(5);
    Tap({5300, 10700});
    EXPECT_EQ(Sent(), Ids{Walk});

    shell.setSand();
    rig.Step();
    EXPECT_EQ(own.m_nActionState, NpcActionState::Stand);
    shell.SetNpcCurPos();
    EXPECT_EQ(practice::Get<MapPoint>(rig.sent.at(0), 1), own.GetMpsPos());
    // A point at the same height and further along x gives direction 48.
    shell.setNpcDir(own.GetMpsPos().x + 100, own.GetMpsPos().y);
    EXPECT_EQ(own.m_nDir, 48);
}

// The first tap of a round is sent at once and the second has to wait. Each event then stops or
// moves the character, which must cancel the waiting goal; otherwise the server would be told to
// move somebody who has stopped. The rounds share one character, so each starts from the state the
// last one left.
TEST_F(Shell, AGoalThatWaitsIsNotToldToWhoHasStopped) {
    using namespace ServerSays;
    const std::function<void()> events[] = {
        [&] { shell.SetNpcCurPos(); },
        [&] { shell.OperationRequest(OperationKind::MotionState{OperationKind::Motion::ToggleSit}); },
        [&] { own.SendSerCommand(NPCCMD::Skill, 1, 5400, 10700); },
        [&] { rig.Receive(Message(Answer::SetNpcPosition).Put(1, own.m_dwServerId).Put(5, 5400).Put(9, 10700)); },
        [&] { rig.Receive(Death(own.m_dwServerId)); },
    };
    for (const auto& happens : events) {
        rig.Step(5);
        Tap({5500, 10800});
        Tap({5300, 10700});
        happens();
        // Throws away what the first tap and the event itself have sent. The six steps after it
        // are longer than the waiting time of five, so a goal that survived would show up.
        Sent();
        rig.Step(6);
        // The pointer difference is the index of the event, which names the failing round.
        for (const auto id : Sent()) EXPECT_TRUE(id != ClientMessageId::Run && id != Walk) << &happens - events;
    }
}

// Three taps that must not lead to 5500: one with mode 3, which still ends the pending interaction
// with the far NPC, one under RandomMove, and one with an open stall.
TEST_F(Shell, TapsThatMoveNobody) {
    ASSERT_TRUE(shell.LockSomeoneAction(rig.Meet({.x = 5900, .row = 1, .kind = 3})));
    own.SendSerCommand(NPCCMD::None);
    Tap({5500, 10800}, GotoMode{3});
    EXPECT_FALSE(ZqPersonInteractionPending());
    own.State(NormalState::RandomMove).time = 1;
    Tap({5500, 10800});
    EXPECT_NE(own.m_nCmdParam1, 5500);

    // With the stall open the character sits down. Sit is the one message that leaves: neither the
    // tap nor SetNpcCurPos adds a position of its own.
    own.ClearNormalState();
    own.m_cStallOpen = true;
    Sent();
    Tap({5500, 10800});
    rig.Step();
    shell.SetNpcCurPos();
    EXPECT_EQ(own.m_nActionState, NpcActionState::Sit);
    EXPECT_EQ(Sent(), Ids{Sit});
}

TEST_F(Shell, ATapWithPathSearchIsLeftToTheFollowerAndMayBeRecorded) {
    rig.Plug<SmallMap>(g_pPlace);
    const auto& follower = rig.Plug<Follower>(g_pAssistant);
    const auto& scene = rig.Plug<RecordingGameWorld>(g_pGameWorld);
    player.m_AutoPlay.route.recording = true;
    // x = 5600 is the first point without a cell, so a box says that the goal was not found and
    // the follower gets no walk.
    Tap({5600, 10800}, GotoMode::Run, true);
    EXPECT_EQ(scene.boxes, std::vector<std::string>{"not find dest pos"});
    EXPECT_TRUE(follower.walk.empty());

    Tap({5500, 10800}, GotoMode::Run, true);
    // The second cell is the goal, worked out by checkPos from (5500, 10800). The walk belongs to
    // the follower, so the shell gives no Run command and sends nothing itself.
    EXPECT_EQ(follower.walk, (std::vector<MapCell>{{169, 337}, {172, 338}}));
    EXPECT_TRUE(follower.tapped && own.m_nCmdKind != NPCCMD::Run && rig.sent.empty());
    // A plain tap is recorded as well. The route then has two rows, with x in column 2 and y in
    // column 3; the tap at 5600 that found no cell has left no row.
    Tap({5400, 10600});
    const KTabFileCtrl& route = player.m_RouteTable;
    EXPECT_EQ((std::array{route.GetHeight(), route.GetInteger(1, 1), route.GetInteger(1, 2), route.GetInteger(2, 3)}),
              (std::array{2, 1, 5500, 10600}));
    EXPECT_EQ(rig.SystemMessages().size(), 2u);
}

// --- Targets ---------------------------------------------------------------------------------------------------------

TEST_F(Shell, FindsWhatIsTouchedOrNamed) {
    const int bo = rig.Meet(OtherPlayer(7, "Bo", 5300, 10700));
    const int chest = ObjSet.ClientAdd({.dataId = kChest, .point = {5300, 10700}});
    // The touch is 10 beside and 20 above the point where both stand, so finding them needs some
    // tolerance.
    const ViewPoint touch = TouchAt({5310, 10680});
    // The last argument decides whether the find also becomes the selection: with true both
    // indices are stored, with false both end as 0. The answer is the same either way.
    for (const bool keep : {true, false}) {
        const auto npc = shell.FindSelectNPC(touch.x, touch.y, NpcRelation::Any, keep);
        const auto object = shell.FindSelectObject(touch.x, touch.y, keep);
        ASSERT_TRUE(npc && object);
        EXPECT_TRUE(npc->player == (KUiPlayerItem{"Bo", 7, bo}) && npc->kind == NPCKIND::Player);
        EXPECT_TRUE(object->index == chest && object->kind == ObjKind::Box);
        EXPECT_EQ(player.m_nSelectedNpc + player.m_nSelectedObject, keep ? bo + chest : 0);
    }
    EXPECT_FALSE(shell.FindSelectNPC(0, 0, NpcRelation::Any, true) || shell.FindSelectObject(0, 0, true));
    rig.Meet();
    EXPECT_FALSE(shell.FindSpecialNPC("goblin"));
    EXPECT_EQ(shell.FindSpecialNPC("Bo")->player.id, 7u);

    // The slot is right but the id is 8 where the character there has 7, so the text is refused.
    // The check keeps a chat line from landing on somebody who has taken over a slot.
    EXPECT_FALSE(shell.ChatSpecialPlayer({"Bo", 8, bo}, EncodedText("stale")));
    EXPECT_EQ(Npc[bo].m_szChatText.bytes(), "");
    EXPECT_TRUE(shell.ChatSpecialPlayer({"Bo", 7, bo}, EncodedText("hello")));
    EXPECT_EQ(Npc[bo].m_szChatText.bytes(), "hello");
}

// What a tap means depends on who is tapped: the NPC of kind 3 gets a dialog request, the player
// with an open stall a stall query, and the one of camp 0 becomes the attack target. The own
// character is refused.
TEST_F(Shell, ATapOnSomebodyNear) {
    const int elder = rig.Meet({.id = 1, .x = 5400, .row = 1, .kind = 3}),
              seller = rig.Meet(OtherPlayer(2, "Bo", 5350));
    const int pet = rig.Meet({.id = 3, .camp = 0});
    Npc[seller].m_cStallOpen = true;
    for (const auto& [index, request] : {std::pair{elder, DialogNpc}, {seller, StallQuery}}) {
        EXPECT_TRUE(shell.LockSomeoneAction(index));
        rig.Step(2);
        EXPECT_EQ(std::ranges::count(Sent(), request), 1) << index;
    }

    EXPECT_FALSE(shell.LockSomeoneAction(OwnNpcIndex()));
    EXPECT_TRUE(shell.LockSomeoneAction(pet));
    EXPECT_EQ(own.m_nAttackTarget, pet);
    // resetPeopledx lets go of a target that can be fought and keeps the elder and the seller.
    for (const int target : {elder, seller, pet}) {
        own.m_nAttackTarget = target;
        shell.resetPeopledx();
        EXPECT_EQ(own.m_nAttackTarget, target == pet ? 0 : target);
    }
    // Inside the world index 0 is accepted and means nobody, so it clears the target; outside the
    // world the same call is refused.
    own.m_nAttackTarget = pet;
    EXPECT_TRUE(shell.LockSomeoneAction(0) && shell.LockObjectAction(5));
    EXPECT_TRUE(own.m_nAttackTarget == 0 && own.m_nObjectTarget == 5);

    player.m_MenuState.m_State = MenuState::Trading;
    EXPECT_FALSE(shell.LockSomeoneAction(elder) || shell.LockObjectAction(6));
}

// Both requests depend on the state of the other player. While trade and stall are closed the
// answer is a system message; once they are open, a request follows within two steps, exactly
// once.
TEST_F(Shell, TradesAndStallsMustBeOpen) {
    const int bo = rig.Meet(OtherPlayer(2, "Bo", 5350));
    shell.TradeApplyStart(bo);
    shell.ViewPlayerShopApplyStart(bo);
    EXPECT_EQ(rig.SystemMessages(),
              (std::vector<std::string>{"Loi chua bat giao dich!", "Loi nhan vat khong ban vat pham nua!"}));

    Npc[bo].SetMenuState(MenuState::TradeOpen);
    shell.TradeApplyStart(bo);
    rig.Step(2);
    EXPECT_EQ(std::ranges::count(Sent(), TradeApplyStart), 1);
    Npc[bo].m_cStallOpen = true;
    shell.ViewPlayerShopApplyStart(bo);
    rig.Step(2);
    EXPECT_EQ(std::ranges::count(Sent(), StallQuery), 1);
}

// --- Map, party and guild --------------------------------------------------------------------------------------------

TEST_F(Shell, TheMapWindows) {
    using namespace SceneMapKind;
    const auto& map = rig.Plug<SmallMap>(g_pPlace);
    const KUiAttackInfo nobody{std::string(DamagedTexts::kNobody), std::string(DamagedTexts::kNobody)},
        held{"Tigers", "tax", 5};
    // City 2 has nothing to do with the scene name "Hue", so the summary still names nobody.
    player.m_Tong.SetAttAckCityInfo(2, {"Hanoi", "Cranes", "", 1});
    EXPECT_EQ(shell.SceneMapOperation(Summary{}).attack, nobody);
    EXPECT_EQ(shell.SceneMapOperation(NoAttackInfo{}), nobody);

    // The entry "Old Hue" is found for the scene "Hue", so the two names need not be equal.
    player.m_Tong.SetAttAckCityInfo(4, {"Old Hue", "Tigers", "tax", 5});
    player.m_Task.SetSaveVal(130, 77);
    // A minute lasts 100 frames: 153000 frames are 1530 minutes, which is one day of 1440 and 90
    // more.
    SubWorld.m_dwFrame = (1440 + 90) * 100;
    const KUiMapSummary summary = shell.SceneMapOperation(Summary{});
    EXPECT_TRUE(summary.name == "Hue" && summary.minuteOfDay == 90 && summary.ownName == "Ann" &&
                summary.taskValue == 77);
    EXPECT_EQ(summary.attack, held);
    EXPECT_EQ(shell.SceneMapOperation(CityAttackInfo{4}), held);
    // An entry that was not filled in comes back empty, unlike the text for nobody given when no
    // city matches.
    EXPECT_EQ(shell.SceneMapOperation(CityAttackInfo{5}), KUiAttackInfo{});

    EXPECT_FALSE(shell.SceneMapOperation(MapInfo{}));
    // Each operation must reach its port function with the numbers in their order. The first
    // number of SetMapParam, 7, is not written down by the double.
    shell.SceneMapOperation(SetMapParam{7, 1, 2});
    shell.SceneMapOperation(PaintMap{3, 4});
    shell.SceneMapOperation(SetFocusOffset{5, 6});
    shell.SceneMapOperation(FollowMapMove{true});
    shell.SceneMapOperation(DrawGreenLine{7, 8});
    shell.SceneMapOperation(FindPos{9, 1});
    shell.SceneMapOperation(DelGreenLine{});
    EXPECT_EQ(map.told, "size12 paint34 offset56 follow10 line78 find91 unline00 ");
}

TEST_F(Shell, ThePartyWindows) {
    using namespace TeamOperationKind;
    EXPECT_FALSE(shell.TeamOperation(GetTeamInfo{}));
    const int bo = rig.Meet(OtherPlayer(7, "Bo"));
    Npc[bo].SetMenuState(MenuState::TeamOpen);
    shell.__ApplyAddTeam(bo);
    // An answer to id 0 sends nothing, which is why three messages are expected from four calls.
    shell.TeamOperation(AnswerInvite{0, true});
    shell.TeamOperation(AnswerInvite{7, false});
    shell.TeamOperation(Create{});
    EXPECT_EQ(Sent(), (Ids{TeamApplyJoin, TeamInviteReply, TeamCreate}));

    player.m_Team.m_bInTeam = true;
    player.m_Team.m_Applicants = {{{8}, {9}}};
    g_Team.CreateTeam(own.m_dwServerId, "Ann", 10, 3);
    g_Team.m_bOpen = true;
    rig.Forget();
    shell.TeamOperation(Invite{{"Bo", 7}});
    EXPECT_NE(rig.SystemMessages().at(0).find("Bo"), std::string::npos);
    // Again id 0 sends nothing. Refusing applicant 8 takes the entry off the local list without a
    // message, so one applicant is left; accepting 9 does send.
    shell.TeamOperation(AnswerApplicant{0, true});
    shell.TeamOperation(AnswerApplicant{8, false});
    EXPECT_EQ(shell.TeamOperation(GetTeamInfo{})->applicants, 1);
    shell.TeamOperation(AnswerApplicant{9, true});
    shell.TeamOperation(Kick{9});
    shell.TeamOperation(ChangeCaptain{7});
    EXPECT_EQ(practice::Get<uint32_t>(rig.sent.back(), 1), 7u);
    EXPECT_TRUE(shell.TeamOperation(OpenClose{false}));
    shell.TeamOperation(Leave{});
    EXPECT_EQ(Sent(), (Ids{TeamInvite, TeamAcceptMember, TeamKick, TeamChangeCaptain, TeamOpenClose, TeamLeave}));
    // Leave sends a request and does not take the team apart by itself, so Ann still heads the
    // list.
    EXPECT_EQ(shell.TeamOperation(GetMemberInfo{}).at(0).name, "Ann");
}

TEST_F(Shell, TheGuildWindows) {
    using namespace TongOperationKind;
    using enum TongMemberActionKind;
    // The kind of a guild operation stands in byte 3 of its message. As with Sent, reading the
    // kinds empties the list.
    const auto kindsSent = [&] {
        std::vector<int> kinds;
        for (const auto& message : std::exchange(rig.sent, {})) kinds.push_back(message.at(3));
        return kinds;
    };
    rig.Meet(OtherPlayer(7, "Bo"));
    own.m_nLevel = 60;
    own.SetCurrentCamp(NpcCamp::Free);
    EXPECT_FALSE(shell.TongOperation(Create{1, ""}));
    EXPECT_TRUE(shell.TongOperation(Create{1, "Tigers"}));
    // Nobody of this name is around, so there is no id to apply to. Of the six requests made
    // without a guild two messages come out, and the last carries Bo's id 7 from byte 4 on.
    shell.TongOperation(MemberAction{ApplyAdd, "Nobody"});
    shell.TongOperation(MemberAction{Invite, "Bo"});
    shell.TongOperation(AcceptInvite{7, "Bo", true});
    shell.TongOperation(MemberAction{ApplyAdd, "Bo"});
    EXPECT_EQ(practice::Get<uint32_t>(rig.sent.back(), 4), 7u);
    EXPECT_EQ(kindsSent(), (std::vector{1, 3}));

    player.m_Tong.Create(1, "Tigers");
    rig.Forget();
    EXPECT_EQ(shell.TongOperation(GetTongName{}), "Tigers");
    shell.TongOperation(AcceptMember{7, "Bo", true});
    // Here the member is named by the hash of his name, not by his id.
    EXPECT_EQ(practice::Get<uint32_t>(rig.sent.back(), 8), g_FileName2Id("Bo"));
    shell.TongOperation(MemberAction{Instate, "Bo", TongFigure::Member, 0, TongFigure::Manager, 1});
    shell.TongOperation(MemberAction{Kick, "Bo", TongFigure::Manager, 1});
    shell.TongOperation(MemberAction{ChangeMaster, "Cy", TongFigure::Director, 0});
    player.m_Tong.m_nFigure = TongFigure::Member;
    shell.TongOperation(MemberAction{Leave});
    EXPECT_EQ(kindsSent(), (std::vector{5, 5, 9, 11, 10}));
}
