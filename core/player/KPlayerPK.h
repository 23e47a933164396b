#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Whom the player is ready to fight.
enum class PKState : int {
    Practice,  ///< nobody
    Fight,     ///< players of hostile camps
    Murder,    ///< every other player
};

/// A duel to the death with one player.
enum class EnmityState : int { None, CountingDown, Open };

/// The player's standing in fights between players. The server sets it; the player is told of each change.
class KPlayerPK {
public:
    EnmityState m_EnmityState = EnmityState::None;
    uint32_t m_dwEnmityTarget = 0;  ///< the opponent's character id
    int m_nEnmityCountDown = 0;     ///< logic frames; it is the server that opens the duel
    std::string m_EnmityName;

    bool m_bExercise = false;  ///< in a practice fight
    uint32_t m_dwExerciseTarget = 0;
    std::string m_ExerciseName;

    void Init();    ///< after entering a map: all but the normal state is forgotten
    void Active();  ///< one logic frame

    void ApplySetNormalPKState(PKState state) const;
    void SetNormalPKState(PKState state, bool show);
    PKState GetNormalPKState() const { return m_NormalState; }

    void ApplyEnmityPK(uint32_t targetId) const;
    void SetEnmityPKState(EnmityState state, uint32_t targetId = 0, std::string_view name = {});
    void SetExercisePKState(bool on, uint32_t targetId, std::string_view name);

    void SetPKValue(int value);
    int GetPKValue() const { return m_nPKValue; }  ///< 0..10

private:
    PKState m_NormalState = PKState::Practice;
    int m_nPKValue = 0;

    // Nothing calls these yet.
public:
    void EnmityPKCountDown() { Active(); }
    void ApplyEnmityPK(std::string_view name) const;
};
