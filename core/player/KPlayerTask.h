#pragma once

#include <unordered_map>

/// Task values that mean something to the client itself.
namespace TaskId {
inline constexpr int Repute = 100;
inline constexpr int AutoSkillSet = 130;  ///< which row of the auto-skill table the player has chosen
inline constexpr int Fortune = 151;
inline constexpr int ShopPoints = 192;
inline constexpr int Meridians = 3500;  ///< plus the meridian, 1..8: its level in byte 1, its lit points in byte 2
}  // namespace TaskId

/// The numbers in which the server and the scripts keep the player's progress, by task id. An id that was never set, or
/// that lies outside 0..9999, reads as 0.
class KPlayerTask {
public:
    int GetSaveVal(int id) const;
    void SetSaveVal(int id, int value);  ///< the quest tracker hears of it

private:
    std::unordered_map<int, int> m_saved, m_temporary;

    // Nothing calls these yet.
public:
    // Values that are never saved.
    int GetClearVal(int id) const;
    void SetClearVal(int id, int value);
    void ClearTempVar() { m_temporary.clear(); }

    void Release() { *this = {}; }
};
