#pragma once

#include "base/text/EncodedText.h"
#include "core/npc/NpcEnums.h"
#include "core/player/MenuState.h"

#include <array>
#include <cstdint>
#include <string>

enum class TongFigure : int;

// What is to be seen of a character, and over it: three of the structs that make up KNpc.

/// Graphic numbers of the state effects that a character shows; 0 is none.
using NpcStateBytes = std::array<uint8_t, 18>;

struct NpcLook {
    std::string m_szResKind;  ///< the kind of figure that draws it
    int m_nHeadImage = 0;
    int m_nStature = 0;   ///< pixels
    int m_nShownDir = 0;  ///< follows m_nDir smoothly

    int m_nHelmType = 1, m_nArmorType = 1, m_nWeaponType = 1;  ///< its own, also under a mask
    int m_nCloakType = 0;                                      ///< the mantle look; 0: none
    int m_nHorseType = -1;                                     ///< below 0: it has no horse
    bool m_bRideHorse = false;
    uint8_t m_nBodyByte = 0;             ///< cleared when the armour is taken off
    std::array<int, 4> m_nAppearance{};  ///< only stored

    int m_nMaskTemplate = 0;  ///< template row whose look a player is to have; 0: its own
    int m_nAppliedMask = 0;   ///< the row whose look it has now

    NpcStateBytes m_StateBytes{};  ///< as the server sent them
    NpcStateGraphic m_nStateGraphic = NpcStateGraphic::None;
};

/// What the server tells of a player character's standing.
struct NpcStanding {
    int m_nRankId = 0;  ///< row of the rank table; 0: none
    uint8_t m_nRankByte = 0;
    int m_nRankPosition = 0;  ///< in the ranking; below 1: none
    int m_nRebirthCount = 0;
    uint8_t m_nHonour = 0;
    int m_nFortune = 0;
    int m_nMissionValue = 0;

    uint8_t m_nPKState = 0;  ///< 0 peace, 1 PK, 2 killer
    int m_nPKValue = 0;      ///< above 9: a murderer

    int m_nTitleId = 0, m_nTitleId2 = 0;  ///< title graphics; the second is shown when it is 1 or more
    int m_nTitleValue = 0;                ///< codes the name of its faction
    int m_nFactionIndex = 0;              ///< 0..12: its faction when the title value names none

    uint32_t m_nTongNameId = 0;    ///< the guild id; 0: no guild
    TongFigure m_nTongFigure{-1};  ///< -1: none
    std::string m_szTongDisplay;   ///< the guild line: name and title, at most 63 bytes

    // Parts of the look message that are only stored.
    int m_nLookValueP = 0, m_nLookValueX = 0;
    bool m_bLookFlag = false;
};

struct NpcHeadTop {
    MenuState m_nMenuState = MenuState::Normal;     ///< read it with GetMenuState
    MenuState m_nMenuOverride = MenuState::Normal;  ///< the icon shown while there is no menu state
    bool m_bSleeping = false;

    EncodedText m_szChatText;   ///< the speech bubble, at most 255 bytes; empty: none
    uint32_t m_dwChatTime = 0;  ///< milliseconds of the frame clock at which it was set

    struct DamageNumber {
        int value = 0;
        uint32_t since = 0;  ///< milliseconds of the frame clock
    };
    std::array<DamageNumber, 5> m_DamageNumbers{};
    bool m_bDamageCleared = false;    ///< the scene was told to remove all its damage labels
    bool m_bOverheadCleared = false;  ///< the scene has removed what stands over it; each drawing resets this

    // Marks that the drawing knows and no message sets.
    bool m_bGameMaster = false, m_bElementIcon = false, m_bActionIcon = false;
    bool m_bIconRaised = false;  ///< the menu icon stands 65 pixels high, not 45
    bool m_bTongLift = false;    ///< texts and menu icon stand 20 pixels higher
};
