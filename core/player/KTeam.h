#pragma once

#include "core/records/PlayerRecords.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The own party as the server last described it: a captain and up to seven others.
class KTeam {
public:
    static constexpr int kSlots = 7;  ///< the captain has none
    static constexpr int kNobody = -1;

    struct Member {
        int id = kNobody;  ///< the server's id of the character
        int level = 0;
        std::string name;

        bool IsTaken() const { return id >= 0; }
        bool Is(uint32_t who) const { return id > 0 && static_cast<uint32_t>(id) == who; }
    };

    Member m_Captain;
    std::array<Member, kSlots> m_Members;
    int m_nTeamNumber = -1;  ///< the server's
    bool m_bOpen = false;    ///< takes applications
    int m_nIndex = 0;

    void CreateTeam(uint32_t captainId, std::string_view name, int level, int teamNumber);
    void Release();

    // Both tell the windows.
    void SetTeamOpen();
    void SetTeamClose();

    bool AddMember(uint32_t id, int level, std::string_view name);  ///< false: all slots are taken
    void DeleteMember(uint32_t id);                                 ///< without its captain the party is gone

    int FindFree() const;                              ///< a slot, or -1
    int FindMemberID(uint32_t id) const;               ///< a slot, or -1, which it is for the captain too
    Member* Find(uint32_t id);                         ///< captain or member; null: not in the party
    int MemberCount() const;                           ///< without the captain
    std::vector<KUiPlayerItem> GetMemberInfo() const;  ///< the captain first; empty without a party
    int CalcCaptainPower() const;                      ///< the size that the player's leadership level allows

    // Nothing calls these yet.
    void SetIndex(int index);  ///< releases the party
};

extern KTeam g_Team;
