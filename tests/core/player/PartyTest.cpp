/*
 * These tests feed party messages from a pretend server into the client and compare what it then
 * sends, says and reports to the interface. The local player is Ann. Found makes her captain of a
 * new party, while JoinBob puts her into Bob's party as a member, and most cases start from one of
 * the two. Her own standing lives in player.m_Team and the roster in g_Team, so both have to
 * follow the same messages. The rig keeps its records until Forget, so an expected list covers
 * everything since the last one.
 */
#include "base/text/DamagedTexts.h"
#include "core/player/KTeam.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/TeamOperationKind.h"
#include "tests/core/player/PlayerTest.h"

class Party : public PlayerTest {
protected:
    // What the server says of parties, and what it is asked.
    enum Says {
        // The values are the wire's kind byte, and those after kCreated count on from 4, so kState
        // is 6 and kInvitation 12. A new entry in the middle would renumber those below it.
        kWhole = 2,
        kCreated = 4,
        kNotCreated,
        kState,
        kApplication,
        kJoined,
        kLeft,
        kNewCaptain,
        kLevel,
        kInvitation
    };
    enum Asked {
        // These count on from 1 in the same way, which makes kCreate 2 and kReply 11; the order is
        // part of the protocol the tests check.
        kAskWhole = 1,
        kCreate,
        kOpenClose,
        kApply,
        kAccept,
        kLeave,
        kKick,
        kHandOver,
        kDismiss,
        kInvite,
        kReply
    };

    // The size is that of the whole message, header included, and the kind goes into byte 3.
    // Fields a test does not Put stay zero, and some cases rely on that.
    static Message Team(Says kind, size_t size) { return Message(Answer::Team, size).Put<uint8_t>(3, kind); }
    // Requests without an argument still have the full 8 bytes, with zero in the value field.
    static Bytes Ask(Asked kind, uint32_t value = 0) {
        return BytesOf(Message(Request::Team, 8).Put<uint8_t>(3, kind).Put(4, value));
    }
    // A reply is one byte longer than the other requests: the bool takes byte 4 alone, which moves
    // the inviter's id to byte 5.
    static Bytes Reply(bool accept) {
        return BytesOf(Message(Request::Team, 9).Put<uint8_t>(3, kReply).Put(4, accept).Put(5, kBob));
    }
    // Byte 4 is the level, so whoever joins this way is level 12. The name field runs from byte 9
    // to the end, 41 - 9 = 32 bytes.
    static Message Joined(uint32_t id, std::string_view name) {
        return Team(kJoined, 41).Put<uint8_t>(4, 12).Put(5, id).Text(9, name);
    }
    // The new captain comes first and the old one second; swapped, the message no longer fits the
    // party and triggers a request for the whole picture.
    static Message NewCaptain(uint32_t id, uint32_t oldId) { return Team(kNewCaptain, 12).Put(4, id).Put(8, oldId); }

    // Forgetting afterwards drops the creation notice, so that a test counts just its own
    // messages.
    void Found() {
        rig.Receive(Team(kCreated, 8).Put(4, 77));
        rig.Forget();
    }
    // The captain comes first in each array, then the member slots. Ids are 4 bytes apart from
    // byte 5, so the second slot is 5 + 2 * 4 = 13; names are 32 apart from byte 37, which gives
    // 37 + 2 * 32 = 101. The first slot stays empty on purpose, so that a later joiner has a gap
    // to fill.
    void JoinBob() {  // with Ann in the second slot
        Message whole =
            Team(kWhole, 309).Put<uint8_t>(4, 1).Put(5, kBob).Put(13, kAnn).Text(37, "Bob").Text(101, "Ann");
        // Levels are single bytes from 301, captain first: Bob is 40 and Ann, two places on, is
        // 10. The 78 at byte 293 comes back as the team number.
        rig.Receive(whole.Put(293, 78).Put(297, 150).Put<uint8_t>(301, 40).Put<uint8_t>(303, 10));
    }
    // An application carries an id and no name, so the applicant must have been met before for a
    // question to name him.
    void Apply(uint32_t id) { rig.Receive(Team(kApplication, 8).Put(4, id)); }
    int Applicants() const { return player.m_Team.GetInfo()->applicants; }
    // Joining the names in roster order lets one comparison check who is in the party, who leads
    // and which slot each member has. No party gives an empty string.
    static std::string Names() {
        std::string names;
        for (const KUiPlayerItem& row : g_Team.GetMemberInfo()) names += row.name;
        return names;
    }
};

TEST_F(Party, WhoInvitesWithoutAPartyFoundsOneFirst) {
    // Ann leads nothing yet, so this direct invitation sends nothing. The queued ones wait for the
    // party, and there is room for one: Bob replaces Cid, and he alone is invited once kCreated
    // arrives.
    player.TeamInviteAdd(kBob);
    QueueClientTeamInvite(kCid);
    QueueClientTeamInvite(kBob);
    EXPECT_TRUE(player.ApplyCreateTeam());
    rig.Receive(Team(kCreated, 8).Put(4, 77));

    EXPECT_EQ(rig.wire, (Messages{Ask(kCreate), Ask(kInvite, kBob)}));
    EXPECT_EQ(rig.SystemMessages(), Lines{Line("MSG_TEAM_CREATE")});
    EXPECT_EQ(rig.Changes<Change::TeamInfo>().back().team,
              (KUiPlayerTeam{.captain = true, .size = 1, .open = true, .teamNumber = 77, .maxSize = 3}));
    // A second founding is refused while she is in a party.
    EXPECT_FALSE(player.ApplyCreateTeam());
}

TEST_F(Party, ARefusedFoundingDropsTheInvitation) {
    QueueClientTeamInvite(kBob);
    rig.Receive(Team(kNotCreated, 5).Put<uint8_t>(4, 1));
    // The creation that follows finds nothing queued, so the wire stays empty. Were the invitation
    // kept, it would go out here.
    rig.Receive(Team(kCreated, 8));
    EXPECT_EQ(rig.wire, Messages{});
}

TEST_F(Party, MembersComeAndGo) {
    // A whole picture with captain id 0 means no party at all.
    rig.Receive(Team(kWhole, 309));  // names no captain
    EXPECT_FALSE(player.m_Team.m_bInTeam);
    JoinBob();
    EXPECT_EQ(rig.Changes<Change::TeamChanged>().back().team,
              (KUiPlayerTeam{.size = 2, .open = true, .teamNumber = 78, .maxSize = 5}));

    // The same arrival is sent twice and must add one row. Cid takes the empty first slot, which
    // places him ahead of Ann.
    for (int twice = 0; twice < 2; twice++) rig.Receive(Joined(kCid, "Cid"));
    EXPECT_EQ(Names(), "BobCidAnn");
    EXPECT_EQ(rig.SystemMessages().back(), Line("MSG_TEAM_ADD_MEMBER", "Cid"));
    // The captain is kept apart from the member slots, so a level change for Bob has to reach
    // m_Captain, while Cid keeps the 12 he joined with.
    rig.Receive(Team(kLevel, 9).Put<uint8_t>(4, 41).Put(5, kBob));
    EXPECT_EQ(std::tuple(g_Team.m_Captain.level, g_Team.Find(kCid)->level), std::tuple(41, 12));

    rig.Receive(Team(kLeft, 8).Put(4, kCid));
    EXPECT_EQ(Names(), "BobAnn");
    own.SetMenuState(MenuState::TeamOpen);
    // When the id that leaves is Ann's own, the whole roster is cleared, her open-party menu state
    // falls back to normal and the interface is told there is no team.
    rig.Receive(Team(kLeft, 8).Put(4, kAnn));
    EXPECT_EQ(Names(), "");
    EXPECT_EQ(own.GetMenuState(), MenuState::Normal);
    EXPECT_EQ(rig.Changes<Change::TeamInfo>().back().team, std::nullopt);
}

TEST_F(Party, ANinthMemberIsIgnored) {
    Found();
    // Beside the captain there are seven member slots. The eighth joiner gets neither a row nor a
    // message, hence seven messages for eight arrivals.
    for (uint32_t id = 1; id <= 8; id++) rig.Receive(Joined(id, std::to_string(id)));
    EXPECT_EQ(Names(), "Ann1234567");
    EXPECT_EQ(rig.SystemMessages().size(), 7u);
}

TEST_F(Party, TheLeadChangesHands) {
    JoinBob();
    rig.Receive(NewCaptain(kAnn, kBob));
    EXPECT_TRUE(player.m_Team.IsCaptain());
    // The two swap places, and Bob's level of 40 must move with him into the member slot.
    EXPECT_EQ(Names(), "AnnBob");
    EXPECT_EQ(g_Team.Find(kBob)->level, 40);

    rig.Receive(NewCaptain(kBob, kAnn));
    EXPECT_TRUE(player.m_Team.IsMember());
    EXPECT_EQ(rig.SystemMessages(),
              (Lines{Line("MSG_TEAM_CHANGE_CAPTAIN_SELF", "Bob"), Line("MSG_TEAM_CHANGE_CAPTAIN", "Bob")}));
}

// A message that contradicts the known state is not applied. The client asks for the whole picture
// under its own id, reports no change and leaves the party as it was, which is why the cases can
// run one after another.
TEST_F(Party, WhatDoesNotFitAsksForTheWholePicture) {
    const auto expectAsks = [&](const Message& message) {
        rig.Forget();
        rig.Receive(message);
        // On failure the kind byte is printed, since the cases share this one line.
        EXPECT_EQ(rig.wire, Messages{Ask(kAskWhole, kAnn)}) << int{BytesOf(message)[3]};
        EXPECT_TRUE(rig.changes.empty());
    };
    // None of these makes sense outside a party. The refusal here has 0 in byte 4; the earlier
    // test sends 1 there, and that one is accepted without a question.
    for (const Message& outside : {Team(kNotCreated, 5), Joined(kCid, "Cid"), Team(kLevel, 9), NewCaptain(kAnn, kBob)})
        expectAsks(outside);
    JoinBob();
    // A member is sent neither the open state nor applications. The two handovers fail for
    // different reasons: in the first Cid is not the old captain, in the second he is not in the
    // party.
    for (const Message& asMember :
         {Team(kState, 5), Team(kApplication, 8), NewCaptain(kAnn, kCid), NewCaptain(kCid, kBob)})
        expectAsks(asMember);
    rig.Receive(NewCaptain(kAnn, kBob));
    // Now she is captain and a state message is proper, but 2 is no value it may have.
    expectAsks(Team(kState, 5).Put<uint8_t>(4, 2));
}

TEST_F(Party, OnlyTheCaptainCommands) {
    // The same six calls run in both roles. They change nothing locally until the server answers,
    // so as captain she can still ask to leave after asking to dismiss the party.
    const auto command = [&] {
        rig.Forget();
        player.ApplyTeamOpenClose(true);
        player.TeamInviteAdd(kCid);
        player.TeamKickMember(kBob);
        player.ApplyTeamChangeCaptain(kBob);
        player.ApplyTeamDismiss();
        player.LeaveTeam();
        return rig.wire;
    };
    JoinBob();
    EXPECT_EQ(command(), Messages{Ask(kLeave)});
    rig.Receive(NewCaptain(kAnn, kBob));
    EXPECT_EQ(command(), (Messages{Ask(kOpenClose, 1), Ask(kInvite, kCid), Ask(kKick, kBob), Ask(kHandOver, kBob),
                                   Ask(kDismiss), Ask(kLeave)}));
}

TEST_F(Party, AnInvitationThatIsNotSentSaysWhy) {
    const auto invite = [&] {
        rig.Forget();
        g_pCoreShell->TeamOperation(TeamOperationKind::Invite{{"Cid", kCid}});
        return rig.SystemMessages();
    };
    const Lines sent{Line("MSG_TEAM_SEND_INVITE", "Cid")};
    // Outside a party the player reads that the invitation was sent, though what goes out is the
    // founding request; the invitation itself is queued.
    EXPECT_EQ(invite(), sent);
    EXPECT_EQ(rig.wire, Messages{Ask(kCreate)}) << "it waits for the party";
    JoinBob();
    EXPECT_EQ(invite(), Lines{Line("MSG_TEAM_ERROR03")});
    rig.Receive(NewCaptain(kAnn, kBob));
    EXPECT_EQ(invite(), sent);
    EXPECT_EQ(rig.wire, Messages{Ask(kInvite, kCid)});
    // Byte 4 is left at 0, which closes the party, and even the captain can then invite nobody.
    rig.Receive(Team(kState, 5));
    EXPECT_EQ(invite(), Lines{Line("MSG_TEAM_CLOSE")});
    EXPECT_EQ(rig.wire, Messages{});
}

TEST_F(Party, ARecordThatIsGivenAnIndexStartsEmpty) {
    Found();
    g_Team.SetIndex(3);
    EXPECT_EQ(std::pair(g_Team.m_nIndex, g_Team.GetMemberInfo().size()), std::pair(3, size_t{0}));
}

TEST_F(Party, AFullPartyClosesButDoesNotOpen) {
    Found();
    // A new party reports a maxSize of 3, and three joiners fill it. Opening is then refused
    // locally with no request, whereas closing still goes to the server.
    for (uint32_t id = 1; id <= 3; id++) rig.Receive(Joined(id, "x"));
    EXPECT_FALSE(player.ApplyTeamOpenClose(true));
    EXPECT_TRUE(player.ApplyTeamOpenClose(false));
    rig.Receive(Team(kState, 5));
    EXPECT_EQ(rig.SystemMessages().back(), Line("MSG_TEAM_CLOSE"));
    player.TeamInviteAdd(kBob);
    EXPECT_EQ(rig.wire, Messages{Ask(kOpenClose, 0)});
}

TEST_F(Party, TheCaptainIsAskedOnceForEachOfSevenApplicants) {
    Found();
    for (uint32_t id = 1; id <= 8; id++) MeetPlayer(id, "p" + std::to_string(id));
    // Ten applications yield seven questions: the repeated 1 is asked once, 99 was never met, and
    // 8 comes when seven are already listed.
    for (const uint32_t id : {1, 1, 99, 2, 3, 4, 5, 6, 7, 8}) Apply(id);
    const auto asked = rig.Changes<Change::Question>();
    ASSERT_EQ(asked.size(), 7u);
    EXPECT_EQ(asked[0].text.bytes(), Line("MSG_TEAM_APPLY_ADD", "p1"));
    // The value holds the applicant's id, which an answer needs to find him again.
    EXPECT_EQ(std::tuple(asked[0].kind, asked[0].asker, asked[0].value),
              std::tuple(QuestionKind::TeamApplication, "p1", 1u));

    // Three different ways off the list: accepted, turned down, or joined already. From seven that
    // leaves four, and of the three just the acceptance sends anything.
    player.AcceptTeamMember(2);
    player.TeamDropApplyOne(3);
    rig.Receive(Joined(4, "p4"));
    EXPECT_EQ(Applicants(), 4);

    // With both flags on, the applicant is accepted at once.
    player.m_AutoPlay.autoParty = player.m_AutoPlay.acceptApplicants = true;
    Apply(8);
    EXPECT_EQ(rig.wire, (Messages{Ask(kAccept, 2), Ask(kAccept, 8)}));
}

TEST_F(Party, ApplicantsLapseWithTimeOrOutOfSight) {
    Found();
    MeetPlayer(kBob, "Bob");
    MeetPlayer(kCid, "Cid");
    Apply(kBob);
    Apply(kCid);
    rig.Receive(ServerSays::Gone(kCid));
    // One frame is enough to drop Cid, who is out of sight. Bob stays through 1 + 499 = 500 frames
    // and lapses on the next one.
    Play(1);
    EXPECT_EQ(Applicants(), 1);
    Play(499);
    EXPECT_EQ(Applicants(), 1);
    Play(1);
    EXPECT_EQ(rig.Changes<Change::TeamInfo>().back().team->applicants, 0);
}

TEST_F(Party, OneAppliesOnlyToAnOpenPartyThatOneMayJoin) {
    const int bob = MeetPlayer(kBob, "Bob");
    // The target is given by pool index, while the request further down carries his id.
    player.ApplyAddTeam(bob);
    EXPECT_EQ(rig.SystemMessages(), Lines{Encoded(DamagedTexts::kTeamIsClosed)});

    Npc[bob].SetMenuState(MenuState::TeamOpen);
    own.SetCamp(NpcCamp::Side1);  // no novice leads who has a side
    player.ApplyAddTeam(bob);
    EXPECT_EQ(rig.wire, Messages{});

    // Two different sides do not prevent it; what stopped the last attempt was a captain without a
    // side.
    Npc[bob].SetCamp(NpcCamp::Side2);
    player.ApplyAddTeam(bob);
    EXPECT_EQ(rig.wire, Messages{Ask(kApply, kBob)});
    EXPECT_EQ(rig.SystemMessages().back(), Line("MSG_TEAM_APPLY_ADD_SELF_MSG", "Bob"));
    // The application is remembered for 500 frames and forgotten on the next.
    Play(500);
    EXPECT_EQ(player.m_Team.m_dwAppliedCaptain, kBob);
    Play(1);
    EXPECT_EQ(player.m_Team.m_dwAppliedCaptain, 0u);
}

TEST_F(Party, AnInvitationIsAnsweredByStandingOrdersOrElseByThePlayer) {
    // Asking and staying silent both leave the wire empty, so the count of questions is what tells
    // them apart.
    enum Outcome { kAsks, kAccepts, kRefuses, kSilent };
    const struct {
        bool script, running;
        // The rows fix the precedence of these flags. With the first unset the rest do not count.
        // The second beats the third: both set refuses, the third alone accepts. If the fourth is
        // set too, the third accepts with the fifth and asks without it.
        AssistantPartyOrders orders;
        // These count when the assistant is not running, and acceptance then beats refusal. While
        // it runs, the fifth row shows acceptance ignored, but the last row still refuses where
        // the orders leave the matter open.
        bool playerAccepts, playerRefuses;
        Outcome outcome;
    } rows[] = {
        {false, false, {}, false, false, kAsks},
        {true, true, {true, true}, false, false, kSilent},
        {false, false, {}, false, true, kRefuses},
        {false, false, {true, true}, true, true, kAccepts},
        {false, true, {false, true, true}, true, false, kAsks},
        {false, true, {true, true, true}, false, false, kRefuses},
        {false, true, {true, false, true}, false, true, kAccepts},
        {false, true, {true, false, true, true, true}, false, false, kAccepts},
        {false, true, {true, false, true, true, false}, false, false, kAsks},
        {false, true, {true, false, true, true}, false, true, kRefuses},
    };
    // Every setting is written anew for each row, so nothing carries over from the one before.
    for (const auto& row : rows) {
        assistant.scriptAnswers = row.script;
        assistant.running = row.running;
        assistant.orders = row.orders;
        player.m_AutoPlay.autoParty = player.m_AutoPlay.acceptInvitations = row.playerAccepts;
        player.m_Team.SetAutoRefuseInvite(row.playerRefuses);
        ASSERT_EQ(player.m_Team.GetAutoRefuseState(), row.playerRefuses);
        rig.Forget();
        // The name fills the message to its end: 8 + 3 = 11 bytes, with no terminator.
        rig.Receive(Team(kInvitation, 11).Put(4, kBob).Text(8, "Bob"));

        const bool answers = row.outcome == kAccepts || row.outcome == kRefuses;
        EXPECT_EQ(rig.wire, answers ? Messages{Reply(row.outcome == kAccepts)} : Messages{}) << &row - rows;
        EXPECT_EQ(rig.Changes<Change::Question>().size(), row.outcome == kAsks) << &row - rows;
    }
}

TEST_F(Party, AnInvitationCarriesWhatTheAnswerNeeds) {
    // Here the id is at byte 3 and the name at byte 7, so 7 + 40 gives the 47 bytes. The name is
    // cut to 31 characters.
    rig.ReceiveRecords(Message({122}, 47).Put(3, kBob).Text(7, std::string(40, 'b')));
    const Change::Question asked = rig.Changes<Change::Question>().at(0);
    EXPECT_EQ(std::pair(asked.kind, asked.asker), std::pair(QuestionKind::TeamInvitation, std::string(31, 'b')));
    EXPECT_EQ(asked.text.bytes(), Line("MSG_TEAM_GET_INVITE", asked.asker));
    // An index that matches no invitation sends nothing. The question's value does match one, and
    // the reply goes to Bob although it names just that value.
    player.m_Team.ReplyInvite(-1, true);
    player.m_Team.ReplyInvite(int(asked.value), true);
    EXPECT_EQ(rig.wire, Messages{Reply(true)});
}
