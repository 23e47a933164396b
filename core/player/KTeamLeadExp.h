#pragma once

#include <array>
#include <cstdint>

/// The leadership levels 1..100: the experience that each asks for and the size of party that it may lead.
class KTeamLeadExp {
public:
    static constexpr int kMaxLevel = 100;

    bool Init();  ///< false: the table is missing

    /// With a `hint`, the level so far, the answer is not below it.
    int GetLevel(uint32_t exp, int hint = 0) const;
    int GetLevelExp(int level) const;  ///< needed to leave that level
    int GetMemNumFromLevel(int level) const;

private:
    struct Row {
        uint32_t exp = 0;
        int members = 1;
    };
    std::array<Row, kMaxLevel> m_rows{};

    // Nothing calls these yet.
public:
    int GetMemNumFromExp(uint32_t exp) const { return GetMemNumFromLevel(GetLevel(exp)); }
};
