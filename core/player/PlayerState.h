#pragma once

#include "base/data/KTabFileCtrl.h"
#include "core/npc/NpcEnums.h"
#include "core/npc/NpcRef.h"
#include "core/player/PlayerAttribute.h"
#include "core/records/BattleRecords.h"
#include "core/records/DialogRecords.h"
#include "core/world/Place.h"

#include <array>
#include <cstdint>
#include <optional>

// The plain fields of KPlayer, one struct a subject. Their defaults are those of a player whom the server has not described.

/// Who the player is in the world.
struct PlayerIdentity {
    int m_nNpcIndex = 0;        ///< the own character in `Npc`; 0 until the server has named it
    uint32_t m_dwPlayerId = 0;  ///< the id of the character's name
};

/// What the player has chosen, and how the character is steered.
struct PlayerControls {
    static constexpr int kMovePause = 5;  ///< logic frames between two requests to move

    int m_nLeftSkill = 0, m_nLeftSkillSlot = 0;  ///< of the attack button: the id, and its slot in the skill list
    int m_nRightSkill = 0, m_nRightSkillSlot = 0;

    NpcRef m_nSelectedNpc;
    int m_nSelectedObject = 0;
    NpcRef m_nLastSelectedNpc;  ///< stays when the selection ends: the partner of a dialog or a shop
    int m_nLinkedItem = 0;      ///< of the next chat message; only stored

    bool m_bRun = false;
    bool m_bFindPath = false;             ///< the path follower drives the character
    int m_nFramesSinceMove = kMovePause;  ///< since the last request to move; who sends one sets it to 0
    struct Order {
        NPCCMD command{};  ///< to walk, run, sit or stand
        MapPoint goal;
        bool isCommanded = false;  ///< the character has set about it, or waits for the server to move it
    };
    std::optional<Order> m_WaitingOrder;
    int m_nBusyFrames = 0;  ///< until it takes the next order
    NpcRef m_TappedInBlow;  ///< an enemy; the main skill is chosen for it when the blow is done
    int m_nRestFrames = 0;  ///< for which it has stood or sat
    std::array<bool, 2> m_bButtonDown{};

    bool MayMove() const { return m_nFramesSinceMove >= kMovePause; }
};

/// Attributes, points and experience.
struct PlayerProgress {
    PlayerAttributes m_BaseAttributes;               ///< as the server knows them
    PlayerAttributes m_CurAttributes;                ///< with what equipment and states add
    int m_nAttributePoints = 0, m_nSkillPoints = 0;  ///< unspent

    int m_nExp = 0;  ///< within the level
    int m_nNextLevelExp = 48;
    int m_nExpBonus = 0;  ///< percent, from equipment and states

    int m_nLeadExp = 0, m_nLeadLevel = 1, m_nNextLeadExp = 0;  ///< leadership

    // What the reset of a player character adds to its base values. No server sets them.
    int m_nResistMaxBonus = 0;
    int m_nMaxPercentBonus = 0;  ///< to the maxima of life and mana
};

/// What the server or a window leaves with the player for windows to read.
struct PlayerLedger {
    uint32_t m_dwExtPoint = 0;
    uint32_t m_dwExtGameTime = 0;
    int m_nRankNumber = 0;    ///< the ranking value of the full sync; 0: unranked
    int m_nRankPosition = 0;  ///< in the downloaded ranking list; 0: not in it
    uint8_t m_cHonour = 0;

    bool m_bStorageCodeSet = false;  ///< the storage box has a lock code
    bool m_bStorageUnlocked = false;

    std::array<int, 4> m_nActivityValues{};
    std::array<KUiTaskWindowRow, KUiTaskWindowRow::kRows> m_TaskWindowRows;  ///< filled by the quest log's script
    BattleLadder m_BattleLadder;
};

/// Tables of the built-in automatic play. A route has a row for each point: map id, x and y in map pixels.
struct PlayerTables {
    KTabFileCtrl m_RouteTable;
    // No file fills these.
    KTabFileCtrl m_EscortRouteTable, m_BuffItemTable, m_AutoSkillTable;
};
