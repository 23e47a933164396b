#pragma once

#include <array>
#include <string>
#include <string_view>

/// The factions that a player can join.
class KFaction {
public:
    static constexpr int kCount = 11;

    bool Init();  ///< false: the file is missing

    std::string_view GetName(int faction) const;  ///< empty where there is none

private:
    struct Faction {
        int series = 0;
        int camp = 1;
        std::string name;
    };
    static bool Exists(int faction) { return faction >= 0 && faction < kCount; }

    std::array<Faction, kCount> m_factions;

    // Nothing calls these yet.
public:
    // -1 where there is none.
    int GetID(int series, int sex) const;
    int GetID(int series, std::string_view name) const;
    int GetCamp(int faction) const;
    int GetSeries(int faction) const;
};
extern KFaction g_Faction;
