// The server's rankings, and a make-believe battle whose report changes for a minute.

#include "base/text/Literals.h"
#include "sample/server/game/Deal.h"
#include "sample/server/game/Realm.h"

#include <algorithm>

namespace practice {

constexpr int kRanked = 10;
static const std::array<std::string, kRanked> kHeroes{
    Tcvn3("Độc Hành"), Tcvn3("Bạch Vân"),  Tcvn3("Hàn Tuyết"), Tcvn3("Lôi Chấn"), Tcvn3("Mộc Lan"),
    Tcvn3("Kiếm Tâm"), Tcvn3("Ngọc Diệp"), Tcvn3("Phi Yến"),   Tcvn3("Sơn Hà"),   Tcvn3("Tiểu Bảo")};

// --- Rankings: the players who are there stand among heroes who never come -----------------------------------------

enum Ladder { kLevels = 1, kMoney = 2 };  // any other is of points

// Values fall from the first place to the last, which has 0. Place 0 has 9 above the last: level
// 81, money 81 * 2500 = 202500, or 1080 points.
static int64_t ValueOfHero(int ladder, int place) {
    const int64_t above = kRanked - 1 - place;  // the last
    return ladder == kLevels ? above * above : ladder == kMoney ? above * above * 2500 : above * 120;
}

static int64_t ValueOf(int ladder, const Player& player) {
    return ladder == kLevels ? player.level : ladder == kMoney ? player.bag.money.carried : player.experience;
}

static bool QueryLadder(Realm& realm, Player& player, Request request) {
    constexpr size_t kFirstRow = 6, kRow = 46;
    const int ladder = Get<int32_t>(request, 4);
    // Sorted from the greatest down, and equal values are all kept in the order of their coming.
    // Players go in before the heroes, so a player stands above a hero of the same value.
    std::multimap<int64_t, std::string, std::greater<>> ranking;
    for (const Player* client : realm.clients) ranking.emplace(ValueOf(ladder, *client), client->name);
    // The ladder's number shifts the names, so that each ladder has another hero at its head. It
    // comes from the client and may be negative; as uint16_t it cannot make a negative index: -1
    // becomes 65535, and place 0 takes hero 5.
    for (int place = 0; place < kRanked; place++)
        ranking.emplace(ValueOfHero(ladder, place), kHeroes[(place + uint16_t(ladder)) % kRanked]);

    Message answer(GameAnswer::LadderResult);
    answer.Put(1, ladder);
    auto row = ranking.begin();
    // Ten heroes went in, so there are ten rows to read even if no player is there. A row holds
    // the name in its first 32 bytes and the value in the next 8.
    for (size_t at = kFirstRow; at < kFirstRow + kRanked * kRow; at += kRow, row++)
        answer.Text(at, row->second).Put(at + 32, row->first);
    player.Send(answer);
    return true;
}

// --- The battle -----------------------------------------------------------------------------------------------------

enum class BattleKind : uint8_t { Row = 1, Values = 2, Reset = 5, Titles = 6, Scores = 10 };
constexpr size_t kBattleHead = 7;
constexpr int kBattleSeconds = 60;

// The head is 7 bytes long: the kind at 3 and the count at 6. Bytes 4 and 5 are left for
// BattleRow, which puts its place there.
static Message Battle(BattleKind kind, size_t body = 0, size_t count = 0) {
    return Message(GameAnswer::BattleRanking, kBattleHead + body).Put(3, kind).Put<uint8_t>(6, count);
}

/// Place 0 is the own row.
static Message BattleRow(int place, const std::string& name, int kills) {
    enum : uint8_t {
        kGrade = 1,
        kPlayerKills = 2,
        kNpcKills = 3,
        kDeaths = 4,
        kFlags = 5,
        kBestStreak = 13,
        kItems = 17
    };
    constexpr size_t kEntry = 5;
    // All values are derived from the kills and the place, so a row needs no memory of the last
    // one. With 20 kills in place 3 they are 1500, 20, 40, 1, 2, 6 and 5.
    const std::pair<uint8_t, int> values[] = {{kGrade, 75 * kills}, {kPlayerKills, kills}, {kNpcKills, 2 * kills},
                                              {kDeaths, place / 2}, {kFlags, kills / 9},   {kBestStreak, kills / 3},
                                              {kItems, kills / 4}};
    Message row = Battle(BattleKind::Row, name.size() + kEntry * std::size(values), std::size(values));
    row.Put<uint8_t>(4, place).Put<uint8_t>(5, 1 + place % 2).Text(kBattleHead, name);
    // The pairs follow the name directly, each with one byte for the number and four for the
    // value. A name of 6 bytes puts the first pair at 13 and makes the message 7 + 6 + 35 = 48
    // bytes long.
    for (size_t at = kBattleHead + name.size(); const auto& [number, value] : values) {
        row.Put(at, number).Put(at + 1, value);
        at += kEntry;
    }
    return row;
}

// Sends one report and puts the next one off by a second, until second 60. It holds the player's
// id and not the player, who may leave meanwhile; then the chain ends by itself.
static void ReportBattle(Realm& realm, uint32_t playerId, int second) {
    const Player* const player = realm.FindPlayer(playerId);
    if (!player) return;
    player->Send(Battle(BattleKind::Scores, 8).Put(kBattleHead, 310 * second).Put(kBattleHead + 4, 280 * second));
    player->Send(BattleRow(0, player->name, second / 4));
    // Heroes gain more slowly the lower they stand. In second 60 the first has 60 kills and the
    // tenth 180 / 12 = 15, as many as the player.
    for (int place = 1; place <= kRanked; place++)
        player->Send(BattleRow(place, kHeroes[place - 1], 3 * second / (place + 2)));
    if (second < kBattleSeconds) realm.After(kSecond, [=, &realm] { ReportBattle(realm, playerId, second + 1); });
}

static void BeginBattle(Realm& realm, Player& player, const std::string&) {
    constexpr uint8_t kSecondsLeft = 59;
    // Four zeros: one ends the title, and each of the others is an empty title by itself.
    const std::string titles = Tcvn3("Tống Kim") + std::string(4, '\0');  // the other three are empty
    player.Send(Battle(BattleKind::Reset));
    player.Send(Battle(BattleKind::Titles, titles.size(), 3).Text(kBattleHead, titles));
    // The types set the layout here: one byte for the seconds and four for the int after it make
    // the body of 5.
    player.Send(
        Battle(BattleKind::Values, 5, 1).Put(kBattleHead, kSecondsLeft).Put(kBattleHead + 1, 2 * kBattleSeconds));
    ReportBattle(realm, player.id, 1);
    TellNotice(player, "Trận đấu đã bắt đầu. Bấm nút biểu đồ bên phải để xem chiến báo.");
}

void AddRankings(Rules& rules) {
    rules.requests.push_back({GameRequest::QueryLadder, QueryLadder});
    rules.acts.insert({"battle", BeginBattle});
}

}  // namespace practice
