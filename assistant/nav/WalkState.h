#pragma once

inline constexpr int kFarAway = 0x7FFFFF;  ///< map pixels: the distance of what cannot be reached
inline constexpr int kNoNode = -1;

/// What the walk through a town and the automation of the earlier pages remember, for as long as the map stays.
struct WalkState {
    int m_nStatus = 0;
    int m_nLastSceneId = 0;
    int g_RunningTimer = 0;
    int m_nOrgX = 0, m_nOrgY = 0;

    int m_nLastdZ = kFarAway;  ///< the distance at the last test for being stuck
    int m_nLagCount = 0;       ///< such tests without progress since the last kick
    int m_nTotalLagCount = 0;  ///< kicks
    int m_nCurNode = kNoNode, m_nPreNode = kNoNode, m_nCurNodeStep = kNoNode;

    bool m_bDoingBuff = false, m_bDoingBuffNM = false;
    int m_nNMBuffCount = 30;
    int m_nCurSkillBuff = 0, m_nCurSkillBuffCount = 0;
    int m_nCurSkillAura = 0, m_nCurSkillAuraCount = 0;
    int m_nDefenceRange = 400;
    int m_nEnemyIdx = 0;
};

inline WalkState g_WalkState;

inline void ResetAuto() { g_WalkState = {}; }
