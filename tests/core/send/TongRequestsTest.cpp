#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "tests/core/ClientRecords.h"
#include "tests/core/CoreRig.h"

#include <gtest/gtest.h>

using enum TongFigure;

namespace {

/// Ann is the master of guild 0x11, with the member id 0x22.
struct TongRequests : testing::Test {
    using Request = bool (*)(const KPlayerTong&);

    CoreRig rig;
    KNpc& own = Npc[rig.EnterWorld({.level = 60, .money = 500})];
    KPlayerTong& tong = ClientPlayer().m_Tong;

    TongRequests() {
        tong.Join("Foxes", Master, 1, {}, "Ann");
        tong.SetTongNameID(0x11);
        tong.m_dwMemberId = 0x22;
    }

    /// What reaches the server.
    std::string Sends(const std::function<bool(const KPlayerTong&)>& request) {
        rig.Forget();
        const bool sent = request(tong);
        EXPECT_EQ(rig.sent.size(), sent);
        return Words(rig.wire);
    }
};

}  // namespace

#define ASK(call) [](const KPlayerTong& guild) { return guild.call; }

TEST_F(TongRequests, EachLeavesTheTranslationAsTheServerReadsIt) {
    const std::string signature = " 22 00*3 11 00*3 ";
    const std::pair<Request, std::string> rows[] = {
        {ASK(ApplyCreateTong(2, "Snow-Foxes")), "FD 0D 00 01 02 'Snow-Fox' 00"},
        {ASK(ApplyInstate(Member, 0, Director, 6, "Bob")), "FD 29 00 05 11 00*3 03 01 'Bob' 00*29"},
        {ASK(ApplyKick(Director, 4, "Bob")), "FD 29 00 06 11 00*3 01 04 'Bob' 00*29"},
        {ASK(ApplyChangeMaster(Manager, 4, "Bob")), "FD 29 00 07 11 00*3 02 04 'Bob' 00*29"},
        {ASK(ApplyLinuxTongChangeJobCall(9, Manager, "12345678")),
         "FD 30 00 08 02 09 00*3 11 00*3 22 00*3 31..38 00*24"},
        {ASK(ApplyLinuxTongChangeJobCall(9, Manager, "123456789")), ""},
        {ASK(ApplyLinuxTongChangeJobCall(0, Manager, "x")), ""},
        {ASK(ApplyTongBillboard()), "FD 03 00 09"},
        {ASK(SetTongCamp(3)), "A5 38 00 03 00" + signature + "00*40 03 00*3"},
        {ASK(SetTongCamp(4)), ""},
        {ASK(ApplySaveMoney(500)), "A5 38 00 01 10" + signature + "00*40 F4 01 00*2"},
        {ASK(ApplySaveMoney(501)), ""},
        {ASK(ApplySaveMoney(0)), ""},
        {ASK(ApplyLinuxTongDeclareWar(9)), "A5 38 00 07 00" + signature + "00*40 09 00*3"},
        {ASK(ApplyLinuxTongDeclareWar(0x11)), ""},
        {ASK(ApplyChangeAnnounce(std::string(255, 'x'))), "A5 38 01 06 00" + signature + "00*40 00 01 00*2 78*255 00"},
        {ASK(ApplyChangeAnnounce(std::string(256, 'x'))), ""},
        {ASK(ApplyPower(9, {{false, true, false, true, false, false, true}})),
         "A5 1C 00 09 10" + signature + "09 00*3 08 00*3 6D 07 00*2 B9 0B 00*2"},
        {ASK(ApplyPower(0, {})), ""},
        {ASK(ApplyLinuxTongHead(9)), "A5 08 00 01 80 09 00*3"},
        {ASK(ApplyLinuxTongHead(0)), ""},
        {ASK(ApplyLinuxTongAnnouncement(9)), "A5 08 00 03 80 09 00*3"},
        {ASK(ApplyLinuxTongFigureCount(9)), "A5 08 00 12 80 09 00*3"},
        {ASK(ApplyLinuxTongEnterMap(9)), "A5 08 00 15 80 09 00*3"},
        {ASK(ApplyLinuxTongConfigureMap(9)), "A5 08 00 17 80 09 00*3"},
        {ASK(ApplyLinuxTongMemberPage(9, 3, 2, 1)), "A5 0C 00 0D 80 02 01 09 00*3 03 00"},
        {ASK(ApplyLinuxTongMemberRight(9, 8)), "A5 0C 00 0C 80 09 00*3 08 00*3"},
    };
    for (const auto& row : rows) EXPECT_EQ(Sends(row.first), Words(row.second)) << &row - rows;

    rig.Forget();
    tong.AcceptMember(0, 8, true);
    tong.AcceptMember(9, 8, true);
    EXPECT_EQ(Words(rig.wire), Words("FD 0C 00 03 09 00*3 08 00*3 01"));

    tong.m_dwMemberId = 0;
    for (const Request request :
         std::initializer_list<Request>{ASK(SetTongCamp(3)), ASK(ApplySaveMoney(5)), ASK(ApplyChangeAnnounce("x")),
                                        ASK(ApplyPower(9, {})), ASK(ApplyLinuxTongDeclareWar(9))})
        EXPECT_EQ(Sends(request), "");
}

TEST_F(TongRequests, OnlyThoseBelowOneselfAreAppointed) {
    const struct {
        TongFigure own, from, to;
        int seat;
        bool sent;
    } rows[] = {
        {Master, Member, Manager, 55, true},    {Master, Member, Manager, 56, false},
        {Master, Manager, Director, 7, false},  {Master, Director, Member, 99, true},
        {Master, Member, Master, 0, false},     {Master, Member, Member, 0, false},
        {Master, Member, Manager, -1, false},   {Director, Manager, Member, 0, true},
        {Director, Member, Director, 0, false}, {Director, Director, Member, 0, false},
        {Manager, Member, Manager, 0, false},   {Master, None, Member, 0, false},
    };
    for (const auto& row : rows) {
        tong.m_nFigure = row.own;
        EXPECT_EQ(tong.ApplyInstate(row.from, 0, row.to, row.seat, "Bob"), row.sent) << &row - rows;
    }
}

TEST_F(TongRequests, KickingAndLeavingDependOnTheOwnFigure) {
    const struct {
        TongFigure own;
        Request request;
        bool sent;
        Lines said;
    } rows[] = {
        {Manager, ASK(ApplyKick(Member, 0, "Bob")), false, {Said("MSG_TONG_ERROR_KICK")}},
        {Director, ASK(ApplyKick(Director, 0, "Bob")), false, {Said("MSG_TONG_ERROR_MANAGER")}},
        {Director, ASK(ApplyKick(Manager, 0, "Bob")), true, {Said("MSG_TONG_KICKED", "Bob")}},
        {Master, ASK(ApplyKick(Master, 0, "Bob")), false, {Said("MSG_TONG_ERROR_MANAGER")}},
        {Master, ASK(ApplyKick(Member, 0, std::string(32, 'x'))), false, {}},
        {Director, ASK(ApplyChangeMaster(Member, 0, "Bob")), false, {}},
        {Manager, ASK(SetTongCamp(1)), false, {}},
        {Master, ASK(ApplyLeave()), false, {Said("MSG_TONG_CANNOT_LEAVE1")}},
        {Director, ASK(ApplyLeave()), false, {Said("MSG_TONG_CANNOT_LEAVE2")}},
        {Manager, ASK(ApplyLeave()), true, {}},
    };
    for (const auto& row : rows) {
        tong.m_nFigure = row.own;
        EXPECT_EQ(Sends(row.request) != "", row.sent) << &row - rows;
        EXPECT_EQ(rig.SystemMessages(), row.said) << &row - rows;
    }
    EXPECT_EQ(Words(rig.wire), Words("FD 29 00 06 11 00*3 02 00 'Ann' 00*29"));
}

TEST_F(TongRequests, AnApplicationIsRefusedForTheFirstReasonThatHolds) {
    KPlayer& player = ClientPlayer();
    player.m_MenuState.m_State = MenuState::Trading;
    player.m_Team.m_bInTeam = true;
    own.m_nLevel = 59;
    const std::pair<const char*, std::function<void()>> reasons[] = {
        {"MSG_TONG_APPLY_ADD_ERROR1", [&] { tong.Init(ClientPlayerIndex); }},
        {"MSG_TONG_APPLY_ADD_ERROR2", [&] { own.SetCurrentCamp(NpcCamp::Free); }},
        {nullptr, [&] { player.m_MenuState.Release(); }},
        {"MSG_TONG_APPLY_ADD_ERROR3", [&] { player.m_Team.Release(); }},
        {"MSG_TONG_APPLY_ADD_NOT_ENOUGHT_LEVEL", [&] { own.m_nLevel++; }},
    };
    for (const auto& [key, mend] : reasons) {
        Lines said{Said("MSG_TONG_APPLY_ADD")};
        if (key) said.push_back(Said(key));
        EXPECT_EQ(Sends(ASK(ApplyAddTong(9))), "");
        EXPECT_EQ(rig.SystemMessages(), said);
        mend();
    }
    EXPECT_EQ(Sends(ASK(ApplyAddTong(9))), Words("FD 07 00 02 09 00*3"));
}

TEST_F(TongRequests, TwoNeverPassTheTranslation) {
    tong.m_nMoney = 100;
    EXPECT_FALSE(tong.ApplySndMoney(101));
    EXPECT_FALSE(tong.ApplyInfo(7));
    EXPECT_TRUE(tong.ApplySndMoney(100));
    EXPECT_TRUE(tong.ApplyInfo(6));
    EXPECT_EQ(Words(rig.sent), Words("FD 0B 00 0C 11 00*3 64 00*3") + ", " + Words("FD 04 00 07 06"));
    EXPECT_TRUE(rig.wire.empty());
}

TEST_F(TongRequests, TheCitiesOfTheWarOutlastTheMembership) {
    tong.SetAttAckInfo({.map = 3, .text = "Foxes"});
    tong.SetAttAckCityInfo(1, {.name = "Owls"});
    EXPECT_TRUE(tong.CanGetManagerInfo(0x11) && !tong.CanGetMemberInfo(0x12));
    tong.Clear();
    EXPECT_EQ(tong.m_WarInfo.map, 0);
    EXPECT_EQ(tong.m_WarCities.size(), 1u);
    EXPECT_FALSE(tong.CanGetManagerInfo(0x11));
}
