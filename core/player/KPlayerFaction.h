#pragma once

#include <string>
#include <string_view>

/// The school that the player belongs to. Numbers are those of `g_Faction`.
class KPlayerFaction {
public:
    static constexpr int kNone = -1;

    int m_nCurFaction = kNone;
    int m_nFirstFaction = kNone;  ///< the one that was joined first
    int m_nJoinCount = 0;

    void LeaveFaction() { m_nCurFaction = kNone; }

    int GetCurFactionNo() const { return m_nCurFaction; }
    std::string GetCurFactionName() const;  ///< who has left a faction has a title for that

    // Nothing calls these yet.
    bool AddFaction(int series, int faction);
    bool AddFaction(int series, std::string_view name);
    int GetGurFactionCamp() const;
    void Release() { *this = {}; }

    // Series and skills are the server's business.
    void SetSeries(int /*series*/) {}
    bool OpenCurSkillLevel(int /*level*/) { return true; }
};
