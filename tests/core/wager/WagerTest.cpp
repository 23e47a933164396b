/*
 * Feeds server messages for a wager game into a rigged client and checks the model, the requests
 * on the wire and the system messages that follow. The fixture enters the world, lets the first
 * poll fall due and answers it, so a test starts from an acknowledged idle state. From there Play
 * opens a table, Send makes a request, and Answer acknowledges the latest one. The model is busy
 * until that acknowledgement, so a test that sends twice has to answer in between.
 */
#include "base/text/Literals.h"
#include "core/npc/KNpc.h"
#include "core/shell/SystemMessage.h"
#include "core/wager/WagerPort.h"
#include "core/wager/ZqOtt.h"
#include "sample/server/GameMessages.h"
#include "tests/base/Damage.h"
#include "tests/core/Allocations.h"
#include "tests/core/CoreRig.h"
#include "tests/core/WagerSays.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;
using namespace ZqOtt;
using enum OttPhase;
using practice::Get;
using WagerSays::kPartner;
using WagerSays::Table;
namespace Says = WagerSays;

namespace {

struct Skins : SkinPort {
    bool ready = true;
    bool Ready() override { return ready; }
    std::string Error() const override { return "keo"; }
};

// The members are built in the order they are declared: skins is plugged into the rig, so the rig
// has to come first. The 2100 ms go beyond the 1900 ms in which, as the polling test shows,
// nothing is sent yet.
struct Wager : testing::Test {
    Wager() {
        rig.Plug<WagerPort>(g_pMarket);
        rig.EnterWorld();
        Run(2100ms);
        Answer({Idle, 0, 0});
    }
    // Ticks before it waits, in steps of 50 ms, so 2100 ms make 42 ticks. A time that is no
    // multiple of 50 is rounded up.
    void Run(std::chrono::milliseconds time) {
        for (auto passed = 0ms; passed < time; passed += 50ms) {
            g_pMarket->TickWager(true);
            rig.Wait(50ms);
        }
    }
    // Overwrites the ack with the model's latest number, so whatever ack the caller put into the
    // table is lost. A state sent through rig.Receive directly keeps its own and stands for an
    // unprompted message.
    void Answer(Table table) {
        table.ack = model.seq;
        rig.Receive(Says::State(table));
    }
    // The invitation goes first with revision 0 and the same session, so a table of revision 1 or
    // more counts as newer and is taken.
    void Play(const Table& table = {}) {
        rig.Receive(Says::State({Invited, table.session, 0}));
        rig.Receive(Says::State(table));
        rig.Forget();
    }
    // Byte 44 of a request holds its action. The whole wire is emptied afterwards, so a second
    // call returns what was sent since the first, and messages of other kinds are gone too.
    std::vector<int> Actions() {
        std::vector<int> actions;
        for (const auto& request : rig.Wire(146)) actions.push_back(request[44]);
        rig.wire.clear();
        return actions;
    }
    // Compares entire messages, after the same conversion the client's texts go through; a message
    // that merely contains the text isn't counted.
    int TimesSaid(std::string_view text) const {
        return int(std::ranges::count(rig.SystemMessages(), SystemText(Tcvn3(text))));
    }

    CoreRig rig;
    Skins& skins = rig.Plug<Skins>(g_pSkins);
    const Model& model = Current();
};

}  // namespace

TEST(WagerMessages, OneThatBreaksARuleIsDropped) {
    using Change = std::pair<size_t, uint8_t>;
    // The unchanged message has to decode, or the refusals below would prove nothing about the
    // changed byte.
    ASSERT_TRUE(DecodeState(Says::State({})));
    for (const auto& [at, byte] : {Change{8, 2},
                                   {11, 1},
                                   {16, 0},
                                   {24, 6},
                                   {28, 12},
                                   {43, 128},
                                   {47, 128},
                                   {52, 4},
                                   {56, 1},
                                   {60, 2},
                                   {68, 5},
                                   {76, 33},
                                   {111, 1},
                                   {116, 1}})
        EXPECT_FALSE(DecodeState(Says::State({}).Put(at, byte))) << at;

    ASSERT_TRUE(DecodeItem(Says::Item({})));
    for (const auto& [at, byte] : {Change{16, 0},
                                   {24, 2},
                                   {32, 8},
                                   {33, 4},
                                   {34, 1},
                                   {36, 1},
                                   {40, 9},
                                   {40, 80},
                                   {45, 5},
                                   {68, 11},
                                   {108, 0},
                                   {108, 9},
                                   {115, 255},
                                   {128, 0},
                                   {435, 0}})
        EXPECT_FALSE(DecodeItem(Says::Item({}).Put(at, byte))) << at;
    EXPECT_FALSE(DecodeItem(Says::Item({}).Text(128, std::string(80, 'a'))));
    // The limit at offset 68 depends on byte 40: an 11 was refused there above, yet 300 passes
    // once byte 40 holds 0x20.
    EXPECT_TRUE(DecodeItem(Says::Item({}).Put<uint8_t>(40, 0x20).Put(68, 300))) << "purple pieces name table rows";
}

TEST_F(Wager, DamagedMessagesDoNoHarm) {
    for (const practice::Message& good : {Says::State({.partnersItems = 1}), Says::Item({})})
        WithDamagedCopies(engine::asText(good), [&](const std::string& bytes) {
            // Starting over for each copy keeps the effect of one damaged message from leaking
            // into the next.
            Reset();
            Play({.partnersItems = 1});
            rig.Receive({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
            // Compared with the model's own count and not with 1, because a damaged state may be
            // accepted and change that count.
            EXPECT_LE(model.partnerItems.size(), model.state.partner.itemCount);
            EXPECT_FALSE(StatusText().empty());
        });
}

TEST_F(Wager, PollsUntilTheServerAnswersAndThenCostsNothing) {
    // Throws away the poll that the constructor's run caused.
    Actions();
    // 20 s are 400 ticks, so one stray allocation or poll in any of them would show.
    EXPECT_EQ(AllocationsIn([&] { Run(20s); }), 0u);
    EXPECT_EQ(Actions(), std::vector<int>{});

    const uint64_t epoch = model.epoch;
    // One tick with false makes the client start over: the epoch grows and polling resumes after a
    // pause.
    g_pMarket->TickWager(false);
    Run(1900ms);
    EXPECT_GT(model.epoch, epoch);
    EXPECT_EQ(Actions(), std::vector<int>{});
    Run(5200ms);
    EXPECT_EQ(Actions(), (std::vector<int>{Poll, Poll}));
    // The answer acknowledges the poll, but its status 2 keeps the model from counting as synced.
    Answer({.phase = Idle, .session = 0, .status = 2});
    EXPECT_FALSE(model.synced);
    EXPECT_EQ(TimesSaid("OTT chưa được bật."), 1);
}

TEST_F(Wager, OnlyAFreePlayerIsInvited) {
    const int bob = rig.Meet(ServerSays::OtherPlayer(kPartner, "Bob"));
    // In turn: index 0, the player himself, a creature that is no player, and the end of the index
    // range.
    for (const int other : {0, OwnNpcIndex(), rig.Meet(), kMaxNpc}) EXPECT_FALSE(CanInvite(other)) << other;
    Npc[bob].m_cStallOpen = true;
    EXPECT_FALSE(CanInvite(bob));
    Npc[bob].m_cStallOpen = false;

    ASSERT_TRUE(InviteNpc(bob));
    // Offset 72 carries the request's argument, here the partner's id and not his index in Npc.
    EXPECT_EQ(Get<uint32_t>(rig.Wire(146).back(), 72), kPartner);
    EXPECT_FALSE(CanInvite(bob));
    Answer({Inviting});
    // The same state arrives a second time, and the text must still be said once.
    rig.Receive(Says::State({Inviting}));
    EXPECT_EQ(TimesSaid("Đã gửi lời mời OTT."), 1);
    EXPECT_EQ(g_pMarket->CurrentInvitation().phase, WagerInvitation::Phase::Inviting);
    ASSERT_TRUE(g_pMarket->AnswerInvitation(WagerInvitation::Answer::Withdraw));
    Answer({Cancelled});
    EXPECT_EQ(TimesSaid("Phiên OTT đã hủy."), 1);

    ASSERT_TRUE(InviteNpc(bob));
    // Its ack matches the new invitation, but it ends the old session, so the request stays
    // pending until session 8 answers.
    Answer({.phase = Cancelled, .status = 10});  // of the last game
    EXPECT_TRUE(model.pending);
    EXPECT_EQ(TimesSaid("Lời mời đã hết hạn."), 0);
    Answer({Inviting, 8});
    EXPECT_EQ(model.state.session, 8u);
}

TEST_F(Wager, WithoutSkinsOneCanOnlyDeclineOrLeave) {
    skins.ready = false;
    EXPECT_FALSE(CanInvite(rig.Meet(ServerSays::OtherPlayer(kPartner, "Bob"))));
    rig.Receive(Says::State({Invited}));
    EXPECT_FALSE(Send(Accept));
    EXPECT_EQ(TimesSaid("Thiếu dữ liệu OTT: keo"), 1);
    EXPECT_TRUE(Send(Decline));
    // Frees the model from the pending Decline and puts a table in place, so the refusal of Choose
    // comes from the missing skins.
    Answer({});
    EXPECT_FALSE(Send(Choose, 1));
    EXPECT_TRUE(Send(Leave));
}

TEST_F(Wager, ARequestNeedsItsMoment) {
    const struct {
        Table table;
        uint32_t action, arg;
        bool isSent;
    } rows[] = {
        {{}, Choose, 3, true},
        {{}, Choose, 4, false},
        {{.ownLock = 1}, Choose, 1, false},
        {{.partnersItems = 1}, Choose, 1, false},
        {{}, Lock, 0, false},
        {{.ownChoice = 1}, Lock, 0, true},
        {{}, SetMoney, 0, true},
        {{}, SetMoney, 0x80000000, false},
        {{.flags = 0}, SetMoney, 5, false},
        {{}, AddItem, 900, false},
        {{}, RemoveItem, 900, false},
        {{}, Accept, 0, false},
        {{}, Invite, 10003, false},
        {{}, 6, 0, false},
    };
    // Every row plays in a session of its own, so revisions of the row before don't matter. Among
    // the limits, Choose takes 3 but not 4, and SetMoney takes 0 but not 0x80000000, which is one
    // above INT32_MAX.
    for (uint32_t session = 1; auto row : rows) {
        row.table.session = session++;
        Play(row.table);
        // Without this, the Lock rows could be refused because the table wasn't shown, whatever
        // the choice was.
        SetPresentationValid(true);
        EXPECT_EQ(Send(row.action, row.arg), row.isSent) << row.table.session;
        EXPECT_EQ(Actions().size(), size_t(row.isSent));
        rig.Receive(Says::State({Cancelled, row.table.session}));
    }

    // A copy, because model is a const reference to the live one. Starting at INT32_MAX - 1 leaves
    // one number to use; pending is cleared by hand so that the second refusal can't come from the
    // open request.
    Model spent = model;
    spent.seq = INT32_MAX - 1;
    EXPECT_TRUE(spent.Build(Poll, 0, Now()));
    spent.pending = false;
    EXPECT_FALSE(spent.Build(Poll, 0, Now()));
}

TEST_F(Wager, NobodyLocksATableThatHasChangedUnseen) {
    Play({.ownChoice = 1});
    SetPresentationValid(true);
    // Revision 2 makes the presentation stale again although the choice is the same.
    rig.Receive(Says::State({.revision = 2, .ownChoice = 1}));
    EXPECT_FALSE(Send(Lock));
    EXPECT_EQ(StatusText(), Tcvn3("Đang đồng bộ vật phẩm..."));
    SetPresentationValid(true);
    ASSERT_TRUE(Send(Lock));
    // Offset 96 names the revision that is being locked, which must be the one last shown.
    EXPECT_EQ(Get<uint32_t>(rig.Wire(146).back(), 96), 2u);
}

TEST_F(Wager, OlderAndForeignStatesOnlyEndTheRequest) {
    Play({.revision = 5});
    // Revision 4 is older than 5 and session 8 is another game, so the money of 9 must not get in.
    // The status of the foreign one is still reported.
    for (const Table& table : {Table{.revision = 4, .ownMoney = 9}, Table{.session = 8, .status = 3, .ownMoney = 9}}) {
        ASSERT_TRUE(Send(Choose, 1));
        Answer(table);
        EXPECT_FALSE(model.IsBusy());
        EXPECT_EQ(model.state.own.stake, 0);
    }
    EXPECT_EQ(StatusText(), Tcvn3("Người chơi đang bận."));
    EXPECT_EQ(TimesSaid("Người chơi đang bận."), 1);
}

TEST_F(Wager, StakesThatContradictEachOtherAreAConflict) {
    // Each row is added to a default stake and contradicts it in its own way: another amount, the
    // other side, a second id without a place of its own, and three stakes where the state counts
    // two.
    const std::vector<Says::Stake> rows[] = {
        {{.amount = 6}}, {{.side = 0}}, {{.id = 901}}, {{.id = 901, .x = 1}, {.id = 902, .x = 2}}};
    Play();
    for (uint32_t revision = 2; const auto& more : rows) {
        rig.Receive(Says::State({.revision = revision, .ownItems = 1, .partnersItems = 2}));
        rig.Receive(Says::Item({.revision = revision}));
        const uint64_t changes = model.changes;
        // A repeated stake is accepted without a change, one of an older revision is refused.
        EXPECT_TRUE(Receive(Says::Item({.revision = revision})));
        EXPECT_FALSE(Receive(Says::Item({.id = 903, .revision = revision - 1})));
        EXPECT_EQ(model.changes, changes);
        for (Says::Stake stake : more) {
            // Checked before each stake, so in the last row the second stake still fits and the
            // third tips it. It also shows that a new revision has cleared the previous row's
            // conflict.
            EXPECT_FALSE(model.conflict);
            stake.revision = revision;
            rig.Receive(Says::Item(stake));
        }
        EXPECT_TRUE(model.conflict) << revision;
        revision++;
    }
}

TEST_F(Wager, MissingStakesAreAskedForThreeTimes) {
    Play({.partnersItems = 1});
    Run(200ms);
    EXPECT_EQ(Actions(), std::vector<int>{});
    for (int i = 0; i < 60; i++) {
        Run(100ms);
        // The answers still bring no item, so the client has reason to ask again throughout these
        // 6 s, and stops after three times.
        if (model.pending) Answer({.partnersItems = 1});
    }
    EXPECT_EQ(Actions(), std::vector<int>(3, Resync));
    rig.Receive(Says::Item({}));
    EXPECT_TRUE(model.Editable());
}

TEST_F(Wager, AnUnansweredRequestIsFollowedByAResync) {
    Play();
    ASSERT_TRUE(Send(Choose, 2));
    EXPECT_EQ(StatusText(), Tcvn3("Đang gửi yêu cầu..."));
    Run(5100ms);
    EXPECT_EQ(StatusText(), Tcvn3("Đang chờ xác nhận từ máy chủ..."));
    // Even leaving has to wait while a request is open. The list below confirms that nothing was
    // written for it.
    EXPECT_FALSE(Send(Leave));
    Run(300ms);
    EXPECT_EQ(Actions(), (std::vector<int>{Choose, Resync}));
    Answer({});
    EXPECT_TRUE(model.Editable());
}

TEST_F(Wager, ATradeThatPassedForItsOwnIsCalledOffWhenNoGameFollows) {
    for (uint32_t session = 10; const bool isPlayed : {true, false}) {
        rig.Receive(Says::State({Invited, ++session, 1}));
        rig.Receive(practice::Message(practice::GameAnswer::TradeChangeState).Put<uint8_t>(1, 2).Put(2, kPartner));
        ASSERT_TRUE(OwnsNativeTrade(kPartner));
        Run(200ms);
        if (isPlayed) rig.Receive(Says::State({Playing, session, 2}));
        // With a game or without one, the trade is left alone as long as the session lasts; the
        // request to end it may follow after the cancellation.
        EXPECT_TRUE(rig.Wire(109).empty());
        rig.Receive(Says::State({Cancelled, session, 3}));
        Run(200ms);
        EXPECT_EQ(rig.Wire(109).size(), isPlayed ? 0u : 1u);
    }
}

TEST_F(Wager, ItOwnsTheTradeWithItsPartnerAndShowsEachResultOnce) {
    EXPECT_FALSE(OwnsNativeTrade(kPartner));
    Play();
    EXPECT_FALSE(OwnsNativeTrade(10003));
    EXPECT_TRUE(OwnsNativeTrade(kPartner));
    // The end of the native trade gives up ownership, but the model goes on waiting for the
    // result.
    NativeTradeEnded();
    EXPECT_FALSE(HasNativeOwnership());
    EXPECT_TRUE(model.awaiting);

    rig.Receive(Says::State({.phase = Finished, .result = 3}));
    EXPECT_FALSE(model.awaiting);
    EXPECT_EQ(StatusText(), Tcvn3("Hòa"));
    EXPECT_TRUE(Visible());
    DismissResult();
    EXPECT_FALSE(Visible());
    // The dismissed result belonged to another session, so the one of session 8 is shown again.
    Play({Finished, 8});
    EXPECT_TRUE(Visible());
}
