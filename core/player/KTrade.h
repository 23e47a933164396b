#pragma once

#include "core/player/MenuState.h"

#include <string>

/// The player's own menu state. The sign above the character is the character's and comes with a message of its own.
struct KPlayerMenuState {
    MenuState m_State = MenuState::Normal;
    int m_nPartnerId = -1;    ///< of a trade that was started anew while it ran
    std::string m_OfferText;  ///< what the player last called out to find a trade

    void SetState(MenuState state) {
        if (state >= MenuState::Normal && state <= MenuState::Idle) m_State = state;
    }
    void Release() { *this = {}; }
};

/// A trade with another player, from its start to the server's decision. The goods lie in rooms of the item list.
class KTrade {
public:
    bool m_bStarted = false;
    int m_nPartnerId = -1;
    std::string m_PartnerName;  ///< empty when the partner was not in view

    // Each side first locks its offer, then confirms.
    bool m_bOwnLocked = false, m_bPartnerLocked = false;
    bool m_bOwnConfirmed = false, m_bPartnerConfirmed = false;

    int m_nSavedMoney = 0, m_nSavedStoredMoney = 0;  ///< what the two purses hold again when the trade fails

    void ReplyInvite(int askerId, bool accept) const;
    bool StartTrade(int partnerId, int money, int storedMoney);  ///< false: one is running, or there is no partner
    void SetTradeState(bool ownLocked, bool partnerLocked, bool ownConfirmed, bool partnerConfirmed);
    void Release() { *this = {}; }

    // Nothing calls these yet.
    void Lock(bool lock);  ///< unlocking unlocks both sides
};
