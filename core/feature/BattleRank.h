#pragma once

#include "core/records/BattleRecords.h"

#include <array>
#include <bitset>
#include <chrono>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

class PacketReader;

/// The live ranking that the server streams during a battle.
namespace ZqLinuxBattleProtocol {

inline constexpr int kRowValues = 50;

struct Row {
    std::string name;  ///< empty: the row is not in use
    uint8_t side = 0;
    std::array<int32_t, kRowValues> values{};

    int32_t Score() const { return values[1]; }
};

enum class Result { Refused, Ignored, Columns, Row, Values, Reset, Titles, Refresh };

class Session {
public:
    using Time = std::chrono::steady_clock::time_point;

    void Reset() { *this = {}; }
    void SetLocalName(std::string_view name);  ///< the row of that name is the own one

    /// One whole message of the server. Unless it is taken, nothing changes.
    Result Receive(std::span<const uint8_t> message, Time now);
    void MergeRank(const Row& row);

    bool Changed() const { return m_changed; }  ///< a message was taken since the last Reset from outside
    bool ShowsColumn(int value) const { return value >= 0 && value < kRowValues && m_columns[value]; }
    BattleLadder Project(Time now) const;

private:
    static constexpr int kFirstValue = 51, kValues = 15;
    struct Countdown {
        int32_t seconds;
        Time since;
    };

    Result Take(PacketReader& in, Time now);
    Result TakeColumns(size_t count, PacketReader& in);
    Result TakeRow(uint8_t place, uint8_t side, size_t count, PacketReader& in);
    Result TakeValues(size_t count, PacketReader& in, Time now);
    Result TakeTitles(size_t count, PacketReader& in);
    Result TakeScores(PacketReader& in);
    int32_t FramesLeft(Time now) const;

    Row m_own;
    std::array<Row, TMissionLadderInfo::kRows> m_ranking;  ///< best first
    std::array<int32_t, kValues> m_values{};               ///< of the session, numbered from kFirstValue
    std::bitset<kRowValues> m_columns;
    std::array<std::string, 4> m_titles;
    std::string m_localName;
    std::optional<std::array<int32_t, 2>> m_scores;  ///< of the two sides; they hold over those among the values
    std::optional<Countdown> m_countdown;
    bool m_changed = false;
};

Session& Current();

}  // namespace ZqLinuxBattleProtocol

/// Feeds one whole battle message to the session and brings the player's battle ladder up to date.
void ReceiveBattleRankPacket(std::span<const uint8_t> message);
