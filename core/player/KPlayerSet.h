#pragma once

#include "core/player/KLevelAdd.h"
#include "core/player/KTeamLeadExp.h"
#include "core/player/PlayerAttribute.h"

#include <array>
#include <cstdint>
#include <string_view>

/// The attributes with which a character of each series begins.
struct KNewPlayerAttribute {
    std::array<PlayerAttributes, 5> m_BySeries{};

    bool Init();  ///< false: the file is missing
};

/// What founding a guild asks for. The level is also the least at which one may join.
struct TongSettings {
    int level = 60, leadLevel = 10, money = 500000, item = -1;
    int campFee = 0;

    void Load();  ///< without the file the values stay
};

/// The tables behind all figures of a player.
class KPlayerSet {
public:
    KLevelAdd m_LevelAdd;
    KTeamLeadExp m_LeadExp;
    KNewPlayerAttribute m_NewPlayerAttribute;
    TongSettings m_TongSettings;

    bool Init();  ///< reads the tables and prepares both player records; false: a table is missing

private:
    int m_nFree = 0;

    // Nothing calls these yet.
public:
    int FindFree() const { return m_nFree; }  ///< the client player's record, once it is prepared

    // Only a server takes player records into use. A client has none to search.
    int FindSame(uint32_t /*nameId*/) const { return 0; }
    int FindNameID(std::string_view /*name*/) const { return 0; }
    int CheckLiXian(std::string_view /*name*/) const { return 0; }
    int FindPlayerID(uint32_t /*id*/) const { return 0; }
    int FindClient(int /*client*/) const { return 0; }
    int GetFirstPlayer() const { return 0; }
    int GetNextPlayer() const { return 0; }
    int FindByTongName(std::string_view /*name*/) const { return 1; }
};

extern KPlayerSet PlayerSet;
