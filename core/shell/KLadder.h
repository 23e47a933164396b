// Nothing calls these yet.

#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

/// A snapshot of the game's top-ten lists, kept as the server lays it out. Factions count from -1, for those without one, to 9.
class KLadder {
public:
    static constexpr size_t kSize = 10168;
    static constexpr size_t kListSize = 250;  ///< ten rows of 25 bytes
    using List = std::span<const uint8_t>;    ///< empty where there is no such list

    bool Init(std::span<const uint8_t> snapshot);  ///< false: it has another size

    List TopTenRich() const { return ListAt(0); }
    List TopTenMasterHand() const { return ListAt(250); }
    List TopTenKiller() const { return ListAt(500); }
    List TopTenFacRich(int faction) const { return FactionList(3000, faction); }
    List TopTenFacMasterHand(int faction) const { return FactionList(6500, faction); }
    List GetTopTen(unsigned number) const;  ///< by the number of the ranking window's list

    // 0 for no such faction.
    int GetFacMemberCount(int faction) const { return FactionFigure(10000, faction); }
    int GetFacMoneyPercent(int faction) const { return FactionFigure(10056, faction); }
    int GetFacMasterHandPercent(int faction) const { return FactionFigure(10112, faction); }

private:
    List ListAt(size_t offset) const { return List(m_bytes).subspan(offset, kListSize); }
    List FactionList(size_t offset, int faction) const;
    int FactionFigure(size_t offset, int faction) const;

    std::array<uint8_t, kSize> m_bytes{};
};
extern KLadder Ladder;
