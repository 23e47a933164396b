#pragma once

#include "net/PacketReader.h"

#include <array>
#include <cstdint>

// Small figures of the player's standing in the world, which the character sheet shows.

class KPlayerRepute {
public:
    void SetReputeValue(int64_t value);  ///< kept within 0..2,000,000,000
    int GetReputeValue() const { return m_nValue; }

private:
    int m_nValue = 0;

    // Nothing calls these yet.
public:
    void AddReputeValue(int change) { SetReputeValue(int64_t{m_nValue} + change); }
};

/// Fortune.
class KPlayerFuYuan {
public:
    void SetFuYuanValue(int64_t value);  ///< kept within 0..1,000,000,000
    int GetFuYuanValue() const { return m_nValue; }

private:
    int m_nValue = 0;

    // Nothing calls these yet.
public:
    void AddFuYuanValue(int change) { SetFuYuanValue(int64_t{m_nValue} + change); }
};

/// A grade and what comes with it; the server describes rebirth and VIP standing alike.
struct PlayerGrade {
    int m_nValue = 0;  ///< never negative; at 0 the rest is empty
    std::array<uint8_t, 16> m_Details{};
    std::array<int, 4> m_nFigures{};
    int m_nShownValue = 0;  ///< the one on the character sheet

    void Clear() { *this = {}; }

    // Nothing calls these yet.
protected:
    void Read(PacketReader message);
    void Add(int change);
};

struct KPlayerReBorn : PlayerGrade {
    int RoleFigure() const { return m_nFigures[2]; }  ///< the one that goes with a character's base data

    // Nothing calls these yet.
    void SetReBornValue(PacketReader message) { Read(message); }
    void AddReBornValue(int change) { Add(change); }
};

struct KPlayerVip : PlayerGrade {
    // Nothing calls these yet.
    void SetRoleVipValue(PacketReader message);  ///< nothing while the value stays the same
    void AddRoleVipValue(int change) { Add(change); }
};
