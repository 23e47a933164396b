#pragma once

#include "core/npc/NpcEnums.h"
#include "core/npc/NpcRef.h"
#include "core/world/Place.h"

#include <cstdint>
#include <map>
#include <string>

// Who a character is, where it is and what it does: three of the structs that make up KNpc.

/// Names a character that only this client knows.
struct KClientNpcID {
    uint32_t regionId = 0;
    int number = -1;
    bool operator==(const KClientNpcID&) const = default;
};

struct NpcIdentity {
    int m_nPoolIndex = 0;       ///< its index in Npc; 0: the record is free
    uint32_t m_dwServerId = 0;  ///< 0: none
    KClientNpcID m_ClientId;
    int m_nPlayerIndex = 0;  ///< ClientPlayerIndex for the own character, else 0

    std::string m_szName;  ///< TCVN3, at most 63 bytes
    NPCKIND m_cKind = NPCKIND::Fighter;
    uint8_t m_cSeries = 0;  ///< 0..4: metal, wood, water, fire, earth
    uint8_t m_cSex = 0;     ///< 0 male, else female
    NpcCamp m_cCamp = NpcCamp::Free, m_cCurrentCamp = NpcCamp::Free;
    int m_nLevel = 0;
    int m_nExpValue = 0;

    int m_nTemplateRow = 0;      ///< of the character table, or kMalePlayerRow, kFemalePlayerRow
    int m_nCorpseIndex = 0;      ///< the ground object that is its corpse
    int m_nIsRevive = 0;         ///< from the table
    bool m_bClientOnly = false;  ///< holds no cell once it has moved, and has no relations
    bool m_cMapScriptFlag = true, m_cMapCreateFlag = true;  ///< from the map list

    std::map<NpcInfo, std::string> m_InfoStrings;
    uint32_t m_dwScriptId = 0;       ///< of its action script
    uint32_t m_dwRunningScript = 0;  ///< id of the script that is being run for it
};

/// There is one map, so no character names it.
struct NpcPosition {
    Place m_Place;        ///< region slot, cell and offsets. Changed only by PlaceNpc and UnplaceNpc
    int m_nRegionId = 0;  ///< of the region that it is in, or was in last
    int m_nDir = 0;       ///< 0..63; -1 after it was turned to its own position
    int m_nHeight = 0;    ///< pixels above the ground

    int m_nSpawnX = 0, m_nSpawnY = 0;  ///< its origin: where it was added, or where its confusion began
    uint32_t m_nLastSyncFrame = 0;     ///< world frame in which the server last spoke of it
    uint32_t m_dwLastTrap = 0;
};

/// Lengths of the animations in logic frames, at base speed.
struct NpcFrames {
    int m_nStandFrames = 15, m_nStandFrames1 = 15, m_nSitFrames = 15;
    int m_nWalkFrames = 12, m_nRunFrames = 15;
    int m_nAttackFrames = 20, m_nCastFrames = 20;
    int m_nHurtFrames = 10, m_nDeathFrames = 15;
};

struct NpcDoing {
    NpcActionState m_nActionState = NpcActionState::Stand;
    NpcAction m_nAction = NpcAction::FightStand;
    int m_nStateFrames = 0, m_nStateFrame = 0;  ///< length of the doing state, and its current frame from 0
    uint32_t m_nFrameCounter = 0;               ///< how often it was stepped
    bool m_bReady = true;                       ///< the AI flag: it takes commands. Off during a timed action
    bool m_bStateActive = true;                 ///< its timed states run. Off while it is dead

    // One command waits for the next step; a new one replaces it.
    NPCCMD m_nCmdKind = NPCCMD::None;
    int m_nCmdParam1 = 0, m_nCmdParam2 = 0, m_nCmdParam3 = 0;

    bool m_cFightMode = false;  ///< the fight stance; off in towns
    bool m_cStallOpen = false;

    int m_nDestX = 0, m_nDestY = 0;  ///< of a walk, run or jump; a skill keeps its target here too
    NpcRef m_nAttackTarget;          ///< the character that it attacks or follows: its locked target
    int m_nObjectTarget = 0;         ///< the ground object that it walks to
    uint32_t m_dwGivenUpBy = 0;      ///< server id of the one who has given it up as a target; 0: nobody

    int m_nActiveSkillId = 0, m_nActiveSkillSlot = 0;
    int m_nAuraSkill = 0, m_nAuraSkillSlot = 0;
    int m_nAttackRadius = 30;                      ///< of the active skill
    int m_nSkillTargetX = 0, m_nSkillTargetY = 0;  ///< a point, or kAimAtNpc and a character's index
    int m_nComboStep = 0;                          ///< phase of a run or jump attack; hits made of a multiple attack
    int m_nRunAttackMissiles = 0;                  ///< frames that a run attack has run

    int m_nJumpFrameLimit = 40;             ///< the longest jump
    int m_nJumpFrames = 0, m_nJumpDir = 0;  ///< the planned jump
    int m_nJumpRise = 0;                    ///< its upward speed at the start

    int m_nHurtHeight = 0;                   ///< when the knock-back began
    int m_nHurtDestX = 0, m_nHurtDestY = 0;  ///< where it ends
    bool m_bCorpseLaid = false;              ///< this death has come to its end

    int m_nAIMode = 0;
    int m_nAIParam[9] = {};  ///< "AIParam1" to "AIParam9"
};

/// What only the own character has.
struct NpcOwnFields {
    bool m_bAutoPlay = false;  ///< the automatic-play flag: the assistant drives it
    bool m_bHideMissiles = false;
    int m_nForcedSuit = 0;         ///< from 1 up every suit is active
    int m_nSkillAttackRating = 0;  ///< what the skill of the last damage preview adds

    uint8_t m_nStoreBoxCount = 0;  ///< opened storage expansions
    uint8_t m_nStoreBoxMask = 0;   ///< bit n: it owns expansion n + 1
};
