#include "core/feature/BattleRank.h"
#include "core/shell/GameDataKind.h"
#include "net/BridgePort.h"
#include "tests/base/Damage.h"
#include "tests/core/shell/ShellRig.h"

using namespace ZqLinuxBattleProtocol;
using namespace std::chrono_literals;

// From the sub-kind on.
static std::vector<uint8_t> Battle(const std::string& words) {
    auto message = MessageBytes("B0 00 00 " + words);
    message[1] = message.size() - 1;
    return message;
}

static std::string Ranking() {
    std::string names;
    for (int row = 0; row < 10; row++) names += Ask(GameDataKind::BattleLadderRow{row}).name.view();
    return names;
}

TEST(BattleRank, OnlyWellFormedMessagesChangeTheSession) {
    const std::pair<const char*, Result> rows[] = {
        {"00 00 00 02 01 0D", Result::Columns},
        {"00 00 00 03 01 0D 3C", Result::Refused},
        {"00 00 00 02 01", Result::Refused},
        {"01 0A 01 01 'Bob' 31 00*4", Result::Row},
        {"01 0B 01 00 'Bob'", Result::Refused},
        {"01 01 01 01 'Bob' 32 00*4", Result::Refused},
        {"01 01 01 02 01 00*4", Result::Refused},
        {"01 01 01 00 61*64", Result::Refused},
        {"02 00 00 02 33 00*4 41 00*4", Result::Values},
        {"02 00 00 02 38 01 00*3 42 00*4", Result::Refused},
        {"05 00 00 00", Result::Reset},
        {"05 00 00 00 00", Result::Refused},
        {"06 00 00 03 'a' 00*4", Result::Titles},
        {"06 00 00 03 'a' 00*4 'b'", Result::Refused},
        {"06 00 00 03", Result::Refused},
        {"07 00 00 00", Result::Refresh},
        {"07 00 00", Result::Refused},
        {"0A 00 00 00 00*8", Result::Values},
        {"0A 00 00 00 01 00*3 FF*4", Result::Refused},
        {"09 00 00 00", Result::Ignored},
    };
    for (const auto& [words, result] : rows) {
        Session session;
        EXPECT_EQ(session.Receive(Battle(words), {}), result) << words;
        EXPECT_EQ(session.Changed(), result > Result::Ignored) << words;
        EXPECT_EQ(session.ShowsColumn(13), result == Result::Columns) << words;
        EXPECT_EQ(session.Project({}).self.sideScores[0], 0) << words;

        const auto good = Battle(words);
        WithDamagedCopies({reinterpret_cast<const char*>(good.data()), good.size()}, [&](const std::string& bytes) {
            session.Receive(std::vector<uint8_t>(bytes.begin(), bytes.end()), {});
            session.Project({});
        });
    }
}

TEST(BattleRank, TheRankingKeepsTheTenBest) {
    ShellRig rig;
    const auto scores = [&](char name, const std::string& score) {
        rig.Receive(Battle("01 01 01 01 '" + std::string(1, name) + "' 01 " + score + " 00*3"));
        return Ranking();
    };
    for (char name = 'a'; name <= 'j'; name++) scores(name, std::to_string(20 + name - 'a'));
    EXPECT_EQ(Ranking(), "jihgfedcba");
    EXPECT_EQ(scores('k', "1F"), "jihgfedcba");
    EXPECT_EQ(scores('k', "20"), "jihgfedcbk");
    EXPECT_EQ(scores('i', "22"), "jhgfedicbk");
    EXPECT_EQ(scores('k', "50"), "kjhgfedicb");
    EXPECT_EQ(scores('l', "28"), "kjlhgfedic");
    EXPECT_FALSE(Ask(GameDataKind::BattleLadderRow{10}).inUse);
}

TEST(BattleRank, TheReportShowsTheOwnRowAndCountsDown) {
    ShellRig rig;
    const auto self = [] { return Ask(GameDataKind::BattleLadder{}); };
    rig.Receive(Battle("06 00 00 03 00 'b' 00 'Field' 00 00"));
    rig.Receive(Battle("01 01 00 04 'Ann' 01 09 00*3 04 02 00*3 05 03 00*3 2B 02 00*3"));
    EXPECT_EQ(self().battleName.view(), "Field");
    EXPECT_EQ(
        std::tuple(self().side, self().inUse, self().results.grade, self().results.deaths, self().results.flags.count),
        std::tuple(2, 1, 9, 2, 3));
    rig.Receive(Battle("01 00 01 01 'Me' 01 63 00*3"));
    EXPECT_EQ(std::pair(self().results.grade, Ranking()), std::pair(99, std::string("Ann")));

    const auto values = Battle("02 00 00 03 38 05 00*3 39 06 00*3 3B 0A 00*3");
    rig.Receive(values);
    rig.Wait(3500ms);
    rig.Receive(values);
    EXPECT_EQ(std::tuple(self().sideScores[0], self().sideScores[1], self().framesLeft), std::tuple(5, 6, 7 * 18));
    rig.Receive(Battle("0A 00 00 00 07 00*3 08 00*3"));
    rig.Wait(20s);
    EXPECT_EQ(std::tuple(self().sideScores[0], self().sideScores[1], self().framesLeft), std::tuple(7, 8, 0));

    rig.Receive(Battle("05 00 00 00"));
    EXPECT_EQ(Ranking(), "");

    // Without a battle the report shows what the server has left with the player.
    g_pBridge->SessionReset();
    rig.player.m_BattleLadder.self.results.grade = 4;
    EXPECT_EQ(self().results.grade, 4);
}

TEST(BattleRank, TheOwnRowIsFoundOnceTheNameIsKnown) {
    Session session;
    session.Receive(Battle("01 01 01 01 'Ann' 01 09 00*3"), {});
    EXPECT_FALSE(session.Project({}).self.inUse);
    session.SetLocalName("Ann");
    EXPECT_EQ(session.Project({}).self.results.grade, 9);
}
