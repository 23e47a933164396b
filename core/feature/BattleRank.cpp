/*
 * Turns the server's battle messages into the ladder that the player object holds.
 * ReceiveBattleRankPacket tells the session the own name, feeds it the message and, if that was
 * taken, stores a new projection. Receive checks the frame, Take chooses a reader by sub-kind, and
 * the readers parse into locals and write to the session after their last check. Rows, values,
 * titles and scores come in separate messages, so one static session gathers them between calls.
 */
#include "core/feature/BattleRank.h"

#include "base/common/KStrBase.h"
#include "core/FreshAtStart.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "engine/app/Clock.h"
#include "net/PacketReader.h"

#include <algorithm>

namespace ZqLinuxBattleProtocol {

// A message: its id, 16 bits of length, the sub-kind, a place, a side, a count, and the body.
static constexpr uint8_t kBattleMessage = 176;
enum SubKind : uint8_t { kColumns = 0, kRow = 1, kValueList = 2, kReset = 5, kTitles = 6, kRefresh = 7, kScores = 10 };
static constexpr size_t kEntrySize = 5;  // the number of a value, and the value
static constexpr size_t kLongestName = 63;

// Numbers of values: those of a row, then those of the session.
static constexpr int kGrade = 1, kPlayerKills = 2, kNpcKills = 3, kDeaths = 4, kFlags = 5, kBestStreak = 13,
                     kStreaks = 14, kItems = 17, kSide = 43;
static constexpr int kFirstSideScore = 56, kSecondSideScore = 57, kSecondsLeft = 59;

static Session l_session;
static const FreshAtStart l_fresh(EndOf::Server, l_session);

Session& Current() { return l_session; }

static bool IsSide(int side) { return side == 1 || side == 2; }

// The name is cut to the same limit as the names in rows, so that the two compare equal. The own
// row may have come before the name was known; it is then copied from the ranking.
void Session::SetLocalName(std::string_view name) {
    name = UpToZero(name).substr(0, kLongestName);
    if (name == m_localName) return;
    m_localName = name;
    // An empty name stops here: it would match an unused row of the ranking and wipe the own one.
    if (name.empty() || name == m_own.name) return;
    const auto listed = std::ranges::find(m_ranking, name, &Row::name);
    if (listed != m_ranking.end()) m_own = *listed;
}

Result Session::Receive(std::span<const uint8_t> message, Time now) {
    PacketReader in(message);
    const uint8_t id = in.u8();
    const size_t length = in.u16();
    // The length counts everything after the id, its own two bytes included: a bare refresh has 7
    // bytes and length 6.
    if (id != kBattleMessage || length + 1 != message.size()) return Result::Refused;
    const Result result = Take(in, now);
    if (result != Result::Refused && result != Result::Ignored) m_changed = true;
    return result;
}

Result Session::Take(PacketReader& in, Time now) {
    const uint8_t subKind = in.u8(), place = in.u8(), side = in.u8(), count = in.u8();
    if (!in.ok()) return Result::Refused;
    switch (subKind) {
        case kColumns: return TakeColumns(count, in);
        case kRow: return TakeRow(place, side, count, in);
        case kValueList: return TakeValues(count, in, now);
        case kTitles: return TakeTitles(count, in);
        case kScores: return TakeScores(in);
        case kRefresh: return in.left() == 0 ? Result::Refresh : Result::Refused;
        case kReset:
            if (in.left() != 0) return Result::Refused;
            Reset();
            return Result::Reset;
        default: return Result::Ignored;
    }
}

Result Session::TakeColumns(size_t count, PacketReader& in) {
    if (count > kRowValues || in.left() != count) return Result::Refused;
    std::bitset<kRowValues> columns;
    for (const uint8_t number : in.bytes(count)) {
        if (number >= kRowValues) return Result::Refused;
        columns.set(number);
    }
    m_columns = columns;
    return Result::Columns;
}

// Place 0 is the own row alone; any other is in the ranking, where its score puts it.
Result Session::TakeRow(uint8_t place, uint8_t side, size_t count, PacketReader& in) {
    // The name has no length of its own; it is what the entries leave over: with 20 bytes left and
    // 3 entries of 5, it has 5. The test for too few bytes must come first, or the unsigned
    // subtraction below would wrap.
    if (place > m_ranking.size() || count > kRowValues || in.left() < count * kEntrySize) return Result::Refused;
    const size_t nameLength = in.left() - count * kEntrySize;
    if (nameLength > kLongestName) return Result::Refused;

    Row row{.name = std::string(in.text(nameLength)), .side = side};
    while (in.left() > 0) {
        const uint8_t number = in.u8();
        if (number >= kRowValues) return Result::Refused;
        row.values[number] = in.i32();
    }
    // The side in the head counts if it is 1 or 2; otherwise value 43 may supply it.
    if (!IsSide(side) && IsSide(row.values[kSide])) row.side = row.values[kSide];

    if (place != 0) MergeRank(row);
    // MergeRank copies the row, so the move must come after it. A row with the own name becomes
    // the own row even if its score is too low for the ranking.
    if (place == 0 || (!m_localName.empty() && row.name == m_localName)) m_own = std::move(row);
    return Result::Row;
}

Result Session::TakeValues(size_t count, PacketReader& in, Time now) {
    if (count > kValues || in.left() != count * kEntrySize) return Result::Refused;
    // Copies, because a bad number may turn up after good ones; the session then keeps what it
    // had.
    auto values = m_values;
    auto countdown = m_countdown;
    while (in.left() > 0) {
        const int number = in.u8();
        const int32_t value = in.i32();
        if (number < kFirstValue || number >= kFirstValue + kValues) return Result::Refused;
        values[number - kFirstValue] = value;
        // The same number of seconds told again does not restart the countdown: 600 now and 600
        // five seconds later leave 595. Another number starts it anew.
        if (number == kSecondsLeft && (!countdown || countdown->seconds != value)) countdown = Countdown{value, now};
    }
    m_values = values;
    m_countdown = countdown;
    return Result::Values;
}

Result Session::TakeTitles(size_t count, PacketReader& in) {
    const auto bytes = in.bytes(in.left());
    // Four texts, each ended by a zero, with nothing after the last, so the loop below stays
    // inside the message. The zeros are counted first, so back() is not reached on an empty span.
    // The count byte gives the last index, 3.
    const bool whole = std::ranges::count(bytes, 0) == std::ssize(m_titles) && bytes.back() == 0;
    if (count != m_titles.size() - 1 || !whole) return Result::Refused;
    const char* next = reinterpret_cast<const char*>(bytes.data());
    for (std::string& title : m_titles) {
        const std::string_view text = next;
        title = text.substr(0, kLongestName);
        next += text.size() + 1;
    }
    return Result::Titles;
}

Result Session::TakeScores(PacketReader& in) {
    const std::array scores{in.i32(), in.i32()};
    if (!in.ok() || in.left() != 0 || scores[0] < 0 || scores[1] < 0) return Result::Refused;
    m_scores = scores;
    return Result::Values;
}

void Session::MergeRank(const Row& row) {
    if (row.name.empty() || row.Score() < m_ranking.back().Score()) return;
    // The row that gives way, of the same name or else the last, goes to the end; the new one moves up from there.
    const auto last = m_ranking.end() - 1;
    const auto leaving = std::ranges::find(m_ranking.begin(), last, row.name, &Row::name);
    std::rotate(leaving, leaving + 1, m_ranking.end());
    *last = row;
    // Equal scores give way to the newcomer: with 30, 20, 10 in three rows, a new name with 20
    // replaces the 10 and gives 30, new 20, old 20.
    const auto notBetter = [&](const Row& other) { return other.Score() <= row.Score(); };
    std::rotate(std::find_if(m_ranking.begin(), last, notBetter), last, m_ranking.end());
}

int32_t Session::FramesLeft(Time now) const {
    if (!m_countdown) return 0;
    const auto passed = std::chrono::duration_cast<std::chrono::seconds>(now - m_countdown->since).count();
    // A time before the start counts as none passed. The product below is 64 bits wide, so large
    // values are clamped and do not wrap.
    const int64_t seconds = m_countdown->seconds - std::max<int64_t>(passed, 0);
    return std::clamp<int64_t>(seconds * kFramesPerSecond, 0, INT32_MAX);
}

static BattleResults ResultsOf(const Row& row) {
    const auto& value = row.values;
    return {.grade = value[kGrade],
            .deaths = value[kDeaths],
            .bestStreak = value[kBestStreak],
            .playerKills = {value[kPlayerKills]},
            .npcKills = {value[kNpcKills]},
            .streaks = {value[kStreaks]},
            .items = {value[kItems]},
            .flags = {value[kFlags]}};
}

BattleLadder Session::Project(Time now) const {
    constexpr size_t kLongestListedName = 31;
    const auto scores = m_scores.value_or(
        std::array{m_values[kFirstSideScore - kFirstValue], m_values[kSecondSideScore - kFirstValue]});
    BattleLadder ladder{.self = {.battleName = m_titles[0].empty() ? m_titles[2] : m_titles[0],
                                 .side = m_own.side,
                                 .sideScores = {scores[0], scores[1]},
                                 .framesLeft = FramesLeft(now),
                                 .inUse = !m_own.name.empty(),
                                 .results = ResultsOf(m_own)}};
    std::ranges::transform(m_ranking, ladder.rows, [](const Row& row) {
        return TMissionLadderInfo{.side = row.side,
                                  .name = std::string_view(row.name).substr(0, kLongestListedName),
                                  .inUse = !row.name.empty(),
                                  .results = ResultsOf(row)};
    });
    return ladder;
}

}  // namespace ZqLinuxBattleProtocol

void ReceiveBattleRankPacket(std::span<const uint8_t> message) {
    using namespace ZqLinuxBattleProtocol;
    // Comes before Receive, so that a row in this very message can be known as the own one.
    if (const KNpc* const own = OwnNpc()) Current().SetLocalName(own->m_szName);
    // One time for both calls: a countdown that starts with this message is projected at its full
    // length.
    const auto now = engine::clock().steady();
    const Result result = Current().Receive(message, now);
    if (result != Result::Refused && result != Result::Ignored) ClientPlayer().m_BattleLadder = Current().Project(now);
}
