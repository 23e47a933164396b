/*
 * Feeds guild messages to the client and checks the own membership, the name shown over
 * characters, and the changes that fill the guild window. The membership of the player and the
 * header of the guild being looked at are kept apart, and they may belong to different guilds.
 * Several messages carry a single value or half a page and make sense only after an earlier one,
 * so the order of the messages within a test matters. Lengths are tested closely: many messages
 * are sent a byte short or with a count larger than their contents.
 */
#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/bridge/TongDisplay.h"
#include "tests/core/protocol/InWorld.h"

using namespace CoreDataChangedId;

namespace {

struct Guild : InWorld {
    KPlayerTong& tong = player.m_Tong;
    // The call yields the id made from a guild's name, the same that GetTongNameID returns and
    // that the war messages carry.
    const uint32_t foxes = g_CheckFileExist("Foxes");

    static Message Tong(uint8_t kind, uint8_t family, size_t size) {
        // Byte 4 is not a family in every kind. Some have data there, such as the camp in kind 2
        // or the membership in kind 4, and some tests overwrite it with a 32-bit id.
        return Record(Id::ExtendTong, size).Put(3, kind).Put(4, family);
    }
    /// Ann is a director of the Foxes, with the member id 77.
    static Message OwnState(std::string_view name = "Foxes") {
        // The five bytes at 5 are figure, camp, level, directors and managers. The member id at
        // 386 is there only because the size is 390; the 386-byte form used below ends before it.
        Message state = Tong(4, 1, 390).Text(5, "\x02\x03\x09\x01\x04").Put(10, 30).Text(14, name);
        return state.Text(46, "Elder").Text(78, "Cy").Text(114, "Hunt").Put(370, 5000).Put(378, 1).Put(386, 77);
    }
    static Message Header(std::string_view name) {
        // The credit of 2 to the power of 40 and the level of 300 are too big for the narrower
        // fields of the client on purpose.
        Message header =
            Tong(1, 0x80, 238).Text(5, name).Text(37, "Di").Put<uint8_t>(73, 2).Put<int64_t>(74, 1LL << 40);
        return header.Put(82, 300).Put<uint16_t>(120, 10).Put<uint16_t>(122, 4).Put<uint16_t>(124, 2);
    }

    /// Camp, credit, level, members, managers, directors.
    Numbers Figures() const {
        const KClientTongInfo info = Only<TongInfo>().info;
        return {info.camp, info.credit, info.level, info.memberCount, info.managerCount, info.directorCount};
    }
    /// A line a row: name, title, figure, seat, online, value.
    Lines Rows() const {
        Lines lines;
        for (const KTongMemberItem& row : Only<TongMemberList>().rows)
            lines.push_back(FormatText("%s/%s %d %d %d %d", row.name, row.title, static_cast<int>(row.figure),
                                       row.listIndex, row.online, row.value));
        return lines;
    }
};

}  // namespace

// --- The own membership ---

TEST_F(Guild, IsFoundedOrJoined) {
    Hear(Record(Id::TongCreate).Put<uint8_t>(1, 2).Text(2, "Foxes"));
    EXPECT_EQ(std::tuple(tong.GetTongName(), tong.m_szMasterName, tong.m_nFigure, tong.GetTongNameID()),
              std::tuple("Foxes", "Ann", TongFigure::Master, foxes));
    EXPECT_EQ(own.m_cCurrentCamp, NpcCamp::Side2);
    EXPECT_EQ(rig.SystemMessages(), Lines{Said("MSG_TONG_CREATE_SUCCESS")});

    // He must be out of the guild again, or the refused message below could not be told from an
    // accepted one.
    tong.Clear();
    Hear(Tong(2, 4, 101).Text(5, "Owls"));  // no guild has that camp
    EXPECT_FALSE(tong.m_bInTong);
    Hear(Tong(2, 3, 101).Text(5, std::string(32, 'o')).Text(37, std::string(32, 't')).Text(69, "Cy"));
    EXPECT_EQ(std::tuple(tong.m_szMasterName, tong.m_nFigure, own.m_cCamp),
              std::tuple("Cy", TongFigure::Member, NpcCamp::Side3));
    // The name may fill its 32 bytes without an ending zero. Name, space and title would make 65
    // characters, but the display holds 63, so the title loses two.
    EXPECT_EQ(own.m_szTongDisplay, std::string(32, 'o') + " " + std::string(30, 't'));
    EXPECT_EQ(rig.SystemMessages(), Lines{Said("MSG_TONG_ADD_SUCCESS")});
}

TEST_F(Guild, TheOwnStateFillsPlayerCharacterAndWindow) {
    // In a party his current camp stays as it was, and only the camp of his own changes to that of
    // the guild.
    player.m_Team.m_bInTeam = true;
    Hear(OwnState());
    EXPECT_EQ(rig.ChangeNumbers(), (Numbers{2, 56, 54, 2}));
    EXPECT_EQ(Figures(), (Numbers{3, 5000, 9, 30, 4, 1}));
    EXPECT_EQ(Only<TongInfo>().info.announcement, "Hunt");
    EXPECT_TRUE(Only<TongInfo>().info.recruiting);
    EXPECT_EQ(std::tuple(tong.m_dwMemberId, tong.m_nMoney, tong.m_nLevel, tong.m_nMemberCount),
              std::tuple(77u, 5000, 9, 30));
    EXPECT_EQ(std::tuple(own.m_szTongDisplay, own.m_nTongFigure, own.m_nTongNameId),
              std::tuple("Foxes Elder", TongFigure::Director, foxes));
    EXPECT_EQ(std::pair(own.m_cCamp, own.m_cCurrentCamp), std::pair(NpcCamp::Side3, NpcCamp::Novice));
    EXPECT_EQ(ZqResolveLinuxPlayerTongDisplay(kOwn, foxes, {}), "Foxes Elder");

    // Wars belong to the guild: they survive a change of rank in the Foxes and are dropped when
    // the name becomes Owls.
    tong.m_Wars.outgoing = {5};
    Hear(OwnState().Put<uint8_t>(5, 1));
    EXPECT_EQ(rig.SystemMessages(), Lines{Said("MSG_TONG_CHANGE_LEVEL")});
    EXPECT_TRUE(tong.IsClaimWarEnemy(5));
    Hear(OwnState("Owls"));
    EXPECT_FALSE(tong.IsClaimWarEnemy(5));

    Hear(Tong(4, 0, 386));
    EXPECT_EQ(rig.SystemMessages(), Lines{Said("MSG_TONG_NOT_JOIN")});
    EXPECT_EQ(Only<TongRefresh>().notice.valueA, 2);
    EXPECT_EQ(std::tuple(tong.m_bInTong, tong.m_dwMemberId, own.m_szTongDisplay, own.m_nTongFigure, own.m_cCamp),
              std::tuple(false, 0u, "", TongFigure::None, NpcCamp::Free));
    // Hearing once more that he has no guild brings no second notice; number 56 is missing here.
    Hear(Tong(4, 0, 386));
    EXPECT_EQ(rig.ChangeNumbers(), (Numbers{2, 54, 2}));
}

TEST_F(Guild, RecruitmentIsUnknownUntilItIsTold) {
    // This message reaches beyond byte 378, where recruitment stands, so even a zero is an answer.
    // The 115-byte message below has no room for it, and the window has to show that it is not
    // known.
    Hear(Tong(4, 1, 386).Text(14, "Foxes"));  // of level 0
    EXPECT_TRUE(Only<TongInfo>().info.recruitingKnown);
    rig.Forget();
    rig.Receive(Message(ServerSays::Answer::Tong, 115).Put<uint8_t>(3, 4).Put<uint8_t>(4, 1).Text(19, "Foxes"));
    EXPECT_FALSE(Only<TongInfo>().info.recruitingKnown);
}

TEST_F(Guild, TwoMessagesCarryTheRecordOfTheOwnGuild) {
    // The record is the same in both, but the second message has three more bytes in front of it,
    // so every offset moves by 3.
    for (const auto& [message, at] :
         {std::pair{Tong(16, 0, 429), 0}, {Record(Id::Extend, 432).Text(3, "\x06\x10"), 3}}) {
        // The literal is split before "Foxes" because F is a hexadecimal digit and would be taken
        // into the \x01 escape.
        Message record = Message(message)
                             .Text(at + 6, "\x01\x02\x01")
                             .Put(at + 10, 30)
                             .Text(at + 14,
                                   "\x04\x01"
                                   "Foxes");
        Hear(record.Text(at + 48, "Scout").Text(at + 80, "Cy").Put(at + 408, 5000).Put<uint8_t>(at + 412, 9));
        EXPECT_EQ(rig.ChangeNumbers(), (Numbers{54, 2}));
        EXPECT_EQ(Figures(), (Numbers{2, 5000, 9, 30, 4, 1}));
        EXPECT_EQ(std::tuple(own.m_szTongDisplay, tong.m_nFigure, tong.m_szMasterName, own.m_cCurrentCamp),
                  std::tuple("Foxes Scout", TongFigure::Manager, "Cy", NpcCamp::Side2));

        // A zero at this byte ends the membership, yet the window still gets the record with the
        // name of the guild.
        Hear(record.Put<uint8_t>(at + 6, 0));
        EXPECT_EQ(std::tuple(tong.m_bInTong, own.m_szTongDisplay, Only<TongInfo>().info.name),
                  std::tuple(false, "", "Foxes"));
    }
}

// --- Heads ---

TEST_F(Guild, AHeaderIsKeptForTheMessagesThatChangeOneValue) {
    Hear(OwnState());
    Hear(Header("Foxes"));
    // The credit is capped at the largest int and the level at 255 where it is kept in a byte.
    EXPECT_EQ(Figures(), (Numbers{2, INT32_MAX, 300, 10, 4, 2}));
    EXPECT_EQ(Only<TongInfo>().info.levelByte, 255);
    // The header counts plain members, so the total is 10 + 4 managers + 2 directors + the master
    // = 17.
    EXPECT_EQ(std::tuple(tong.m_nMemberCount, tong.m_szMasterName, tong.m_nCamp), std::tuple(17, "Di", 2));

    // Neither this message nor the next names a guild. They change the header kept from before,
    // and the figures they do not carry must stay.
    Hear(Tong(15, 0x80, 26).Put<uint16_t>(12, 3).Put<uint16_t>(16, 5).Put<uint16_t>(20, 11));
    EXPECT_EQ(Figures(), (Numbers{2, INT32_MAX, 300, 11, 5, 3}));
    Hear(Tong(3, 0, 54).Put<uint8_t>(53, 1));
    EXPECT_EQ(Figures(), (Numbers{1, INT32_MAX, 300, 11, 5, 3}));
    EXPECT_EQ(rig.ChangeNumbers(), (Numbers{54, 56, 2}));
    EXPECT_EQ(std::pair(Only<TongRefresh>().notice.kind, own.m_cCurrentCamp), std::pair(10, NpcCamp::Side1));

    // Ignored are a camp that does not exist, a message one byte too long and a header one byte
    // too short.
    for (const Message& ignored :
         {Tong(3, 0, 54).Put<uint8_t>(53, 4), Tong(3, 0, 55).Put<uint8_t>(53, 2), Tong(1, 0x80, 237)}) {
        Hear(ignored);
        EXPECT_TRUE(rig.changes.empty());
    }
}

TEST_F(Guild, TheOwnCreditNeverGoesIntoTheHeaderOfAnotherGuild) {
    Hear(OwnState());
    // The window now looks at another guild, while the player still belongs to the Foxes.
    Hear(Header("Owls"));
    Message credit = Tong(102, 0, 54).Put(10, 100).Put<int64_t>(14, 5100).Text(22, "Bob");
    // Byte 5 is still 0, which marks the failure: a notice is raised, but the 5100 must not be
    // stored.
    Hear(credit);  // it has failed
    EXPECT_EQ(rig.ChangeNumbers(), Numbers{56});
    EXPECT_FALSE(Only<TongRefresh>().refresh);
    EXPECT_EQ(tong.m_nMoney, 5000);

    Hear(credit.Put<uint8_t>(5, 1));
    EXPECT_EQ(Only<TongInfo>().info.name, "Foxes");
    // The header of the Owls is of no use here, so the figures come from the own membership. It
    // knows only the total, and 30 without the master gives 29 members, with no managers or
    // directors.
    EXPECT_EQ(Figures(), (Numbers{3, 5100, 9, 29, 0, 0}));
    EXPECT_EQ(tong.m_nMoney, 5100);
}

// --- News ---

TEST_F(Guild, RefusalsAreShownByTheirCodes) {
    const std::string failed = translate("Thanh lap bang hoi that bai");
    // Kind 0 has its reason in byte 4, kinds 9 and 11 in byte 8. An unlisted reason of kind 0
    // gives the general line alone, and reason 0 of kind 11 says nothing. The last row is one byte
    // too short to be heard.
    const std::pair<Message, Lines> rows[] = {
        {Tong(0, 7, 5), {failed, Said("MSG_TONG_CREATE_ERROR08", 500000)}},
        {Tong(0, 14, 5), {failed, Said("MSG_TONG_CREATE_ERROR10")}},
        {Tong(0, 1, 5), {failed}},
        {Tong(9, 0, 41).Put<uint8_t>(8, 2), {translate("Khong the chuyen bang chu")}},
        {Tong(10, 0, 41), {translate("Khong du quyen doi chuc danh")}},
        {Tong(11, 0, 41).Put<uint8_t>(8, 7), {translate("Khong du tien de doi phe bang hoi")}},
        {Tong(11, 0, 41), {}},
        {Tong(10, 0, 40), {}},
    };
    for (const auto& row : rows) {
        Hear(row.first);
        EXPECT_EQ(rig.SystemMessages(), row.second) << &row - rows;
    }
}

TEST_F(Guild, AnApplicantIsNamedAsTheServerKnowsHim) {
    const std::string name = Tcvn3("Hùng");
    // The name may come as UTF-8 or in the old TCVN3 bytes. Both must end as the TCVN3 form, since
    // that is what the server would recognize in an answer.
    for (const std::string& sent : {std::string("Hùng"), name}) {
        // The 32-bit 9 at byte 4 covers the family byte and comes back as the value of the
        // question.
        Hear(Tong(1, 0, 40).Put(4, 9).Text(8, sent));
        const auto [kind, text, asker, value] = Only<Question>();
        EXPECT_EQ(std::tuple(kind, text.bytes(), asker, value),
                  std::tuple(QuestionKind::TongApplication, Said("MSG_TONG_TRANSFER_ADD_APPLY", name), name, 9u));
    }
}

TEST_F(Guild, NewsRefreshTheWindow) {
    Hear(OwnState());
    const std::pair<Message, const char*> rows[] = {
        {Tong(1, 0x10, 57).Put(53, 900), "/ 0 900 0 1"},
        {Tong(7, 1, 77).Text(8, "\x01\x02\x03\x04").Text(13, "Scout").Text(45, "Bob"), "Bob/Scout 1 4 2 1"},
        {Tong(8, 0, 43).Text(9,
                             "\x01\x02"
                             "Bob"),
         "Bob/ 0 1 2 0"},
        {Tong(101, 0, 45).Put<uint8_t>(8, 1).Put(9, 78).Text(13, "Cook"), "/Cook 7 1 78 1"},
        {Tong(101, 0, 45).Put<uint8_t>(8, 2).Put(9, 77).Text(13, "Sage"), "/Sage 7 2 77 1"},
    };
    // The display is checked before each message, so it proves that the rows above did not touch
    // it. Member 78 is somebody else, while 77 in the last row is the player, whose new title
    // shows after the loop.
    for (const auto& [message, expected] : rows) {
        EXPECT_EQ(own.m_szTongDisplay, "Foxes Elder");
        Hear(message);
        const auto [notice, refresh] = Only<TongRefresh>();
        EXPECT_EQ(FormatText("%s/%s %d %d %d %d", notice.name, notice.secondName, notice.kind, notice.valueA,
                             notice.valueB, refresh),
                  expected);
    }
    EXPECT_EQ(own.m_szTongDisplay, "Foxes Sage");
    // The display of another character arrives ready made and is not put together from name and
    // title.
    Hear(Tong(100, 0, 72).Put(4, kBob).Text(8, "Owls Cook"));
    EXPECT_EQ(bob.m_szTongDisplay, "Owls Cook");
}

TEST_F(Guild, AnnouncementsEndWithTheirField) {
    // The text fills the message to its end, and 255 of its 300 characters are kept.
    Hear(Tong(3, 0x80, 309).Text(9, std::string(300, 'x')));
    EXPECT_EQ(Only<TongAnnounce>().text, std::string(255, 'x'));
    // The length at 53 decides, so the fifth letter is left out. A length of 6 exceeds the 5 bytes
    // that follow and voids the message.
    Hear(Tong(6, 0, 62).Put(53, 4).Text(57, "Hunts"));
    EXPECT_EQ(Only<TongAnnounce>().text, "Hunt");
    Hear(Tong(6, 0, 62).Put(53, 6));
    EXPECT_TRUE(rig.changes.empty());
}

TEST_F(Guild, WarsOfTheOwnGuildAreRemembered) {
    Hear(OwnState());
    const auto declared = [](uint32_t by, uint32_t on) { return Tong(7, 0, 57).Put(9, by).Put(53, on); };
    const auto ended = [](uint32_t by, uint32_t on) { return Tong(23, 0x45, 13).Put(5, by).Put(9, on); };
    // Both sets build up over the rows. Wars between strangers, of the guild with itself or with
    // the id 0 change nothing. The end of a war counts by its direction: 5 never declared on the
    // Foxes, so only the end declared the other way round removes it.
    const struct {
        Message message;
        std::set<uint32_t> outgoing, incoming;
    } rows[] = {
        {declared(foxes, 5), {5}, {}},
        {declared(6, foxes), {5}, {6}},
        {declared(7, 8), {5}, {6}},
        {declared(foxes, foxes), {5}, {6}},
        {ended(5, foxes), {5}, {6}},
        {ended(foxes, 5), {}, {6}},
        {Tong(21, 0, 8).Put(4, 7), {7}, {6}},
        {Tong(21, 0, 8), {7}, {6}},
        {Tong(20, 0, 8).Put(4, 8), {7}, {6, 8}},
        {Record(Id::ExtendTong, 4).Put<uint8_t>(3, 19), {}, {}},
    };
    // The last row wipes both sets with a message of only 4 bytes, which is why it is not built by
    // Tong, which also writes byte 4.
    for (const auto& row : rows) {
        Hear(row.message);
        EXPECT_EQ(tong.m_Wars.outgoing, row.outgoing) << &row - rows;
        EXPECT_EQ(tong.m_Wars.incoming, row.incoming) << &row - rows;
    }
}

// --- Lists ---

TEST_F(Guild, ListsByFigureHaveSevenRowsAtMost) {
    Message other = Tong(3, 0, 4988)
                        .Put(4, kBob)
                        .Put(8, 900)
                        .Text(16, "\x02\x05")
                        .Text(34, "\x02\x03")
                        .Put(36, 20)
                        .Text(300, "Owls");
    // Rows are 582 bytes long, with the title 32 bytes before the name. Empty rows after the last
    // name are not listed, so two remain.
    Hear(other.Text(948, "Cy").Text(916, "Sage").Put(1236, 1).Text(948 + 582, "Di").Put(1244 + 582, 8));
    EXPECT_EQ(Figures(), (Numbers{2, 900, 5, 20, 3, 2}));
    EXPECT_EQ(Only<TongInfo>().player.value().name, "Bob");
    EXPECT_EQ(Rows(), (Lines{"Cy/Sage 2 0 1 0", "Di/ 2 0 0 8"}));
    // The message is dropped as a whole if its subject is not a character the client knows.
    Hear(other.Put(4, kNobody));
    EXPECT_TRUE(rig.changes.empty());

    // The name stands in the seventh and last row, so the six empty rows before it are listed too.
    Hear(Tong(5, 0, 4128).Text(20, "\x0E\xFFOwls").Text(88 + 6 * 582, "Ed"));
    ASSERT_EQ(Rows().size(), 7u);
    EXPECT_EQ(Rows()[6], "Ed/ 1 0 0 0");
    EXPECT_EQ(std::pair(Only<TongMemberList>().head.tongName, Only<TongMemberList>().head.start),
              std::pair(std::string("Owls"), 14));

    // These rows are 45 bytes long. The byte 40 after the name picks one of the two titles sent
    // ahead: 0 for Cy gives Fellow, 1 for Di gives Sister.
    Message members = Tong(6, 1, 465).Put<uint8_t>(21, 2).Text(22, "Fellow").Text(118, "Sister");
    Hear(members.Text(150, "Cy").Put(186, 1).Text(195, "Di").Put<uint8_t>(235, 1).Put(236, 8));
    EXPECT_EQ(Rows(), (Lines{"Cy/Fellow 0 0 1 0", "Di/Sister 0 0 0 8"}));
}

TEST_F(Guild, TheListOfGuildsEndsWithItsLastWholeName) {
    // The lengths from 55 on are 33, 0, 4 and 3. The first name is cut to 31, the empty one is
    // skipped, and the last would need 3 bytes where 2 are left, so the list ends there whatever
    // the count of 200 says.
    Hear(Tong(12, 0, 65 + 33 + 4 + 2)
             .Put<uint8_t>(44, 200)
             .Put(55, 0x03'04'00'21)
             .Text(65, std::string(33, 'x') + "OwlsFo"));
    Lines names;
    for (const auto& row : Only<TongListMembers>().rows) names.push_back(row.name);
    EXPECT_EQ(names, (Lines{std::string(31, 'x'), "Owls"}));
}

TEST_F(Guild, APageOfMembersComesAsStatesAndThenNames) {
    Message names = Tong(14, 0x80, 10 + 2 * 36)
                        .Put(5, 5)
                        .Put<uint8_t>(9, 2)
                        .Put(10, 0x22)
                        .Text(14, "Ann")
                        .Put(46, 0x21)
                        .Text(50, "Bob");
    // Names without their states still give a list, with the seat counted from 0 and everybody
    // online. The player finds his own member id by his name.
    Hear(names);
    EXPECT_EQ(Rows(), (Lines{"Ann/ 0 0 1 0", "Bob/ 0 1 1 0"}));
    EXPECT_EQ(tong.m_dwMemberId, 0x22u);

    Message states = Tong(13, 0x80, 20 + 2 * 9).Put(5, 5).Put<uint16_t>(13, 2).Put<uint8_t>(19, 2);
    Hear(states.Put(20, 0x21).Put(24, 60).Put<uint8_t>(28, 0x12).Put(29, 0x22).Put<uint8_t>(37, 0x05));
    // The client answers the states by asking for the names: the page key 5, the count 2 and both
    // ids in the order in which they came.
    EXPECT_EQ(Words(rig.wire), Words("A5 11 00 0E 80 05 00*3 02 21 00*3 22 00*3"));
    // If this were kept, the seats below would start from page 3 instead of 2.
    Hear(states.Put<uint16_t>(13, 3).Put<uint8_t>(19, 3));  // more rows than it holds
    EXPECT_TRUE(rig.sent.empty());
    Hear(names);
    // States and names are joined by id, not by place: Bob is first in one message and second in
    // the other. The seats start at 2 * 25 = 50.
    EXPECT_EQ(Rows(), (Lines{"Ann/ 0 50 0 0", "Bob/ 1 51 1 60"}));
    // With another key the stored states do not apply, so figure, online and value fall back,
    // although the seats still count from 50.
    Hear(names.Put(5, 6));
    EXPECT_EQ(Rows(), (Lines{"Ann/ 0 50 1 0", "Bob/ 0 51 1 0"}));

    // Of 26 rows only 25 are asked for: 10 bytes ahead and 4 for each id.
    Hear(Tong(13, 0x80, 20 + 26 * 9).Put(5, 5).Put<uint8_t>(19, 26));
    EXPECT_EQ(rig.wire.at(0).size(), 10u + 25 * 4);
}

TEST_F(Guild, RightsNameTheirMember) {
    Hear(OwnState());
    TongRightFlags expected;
    expected[TongRight::SwitchSide] = expected[TongRight::AppointDismiss] = true;
    // The message announces 15 but has room for four codes. Just two flags come out of them, and
    // the others must set nothing.
    Hear(Tong(12, 0x80, 13 + 16).Put(5, 78).Put(9, 15).Put(13, 1003).Put(17, 9).Put(21, 1002).Put(25, 1903));
    EXPECT_EQ(rig.ChangeNumbers(), Numbers{83});
    EXPECT_EQ(Only<TongMemberPower>().memberId, 78u);
    EXPECT_EQ(Only<TongMemberPower>().rights, expected);

    // Id 77 is the player himself, so his own rights are reported in addition to those of the
    // member.
    Hear(Tong(9, 0x10, 21).Put(13, 77));
    EXPECT_EQ(rig.ChangeNumbers(), (Numbers{83, 84, 56}));
    EXPECT_EQ(Only<TongPlayerPower>().rights, TongRightFlags{});
    // Four rights are announced where the message already ends, so nothing is taken from it.
    Hear(Tong(9, 0x10, 21).Put(13, 77).Put(17, 4));
    EXPECT_TRUE(rig.changes.empty());
}
