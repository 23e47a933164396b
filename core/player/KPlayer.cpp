#include "core/player/KPlayer.h"

#include "core/FreshAtStart.h"
#include "core/Wrapping.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/PersonInteraction.h"
#include "core/player/Pickup.h"

std::array<KPlayer, kMaxPlayer> Player;
static const FreshAtStart l_fresh(Player);

// The server tells of these only what a character has.
static KPlayer& l_own = Player[ClientPlayerIndex];
static const FreshAtStart l_ofCharacter(EndOf::Character, l_own.m_Task, l_own.m_Repute, l_own.m_FuYuan, l_own.m_Tong,
                                        l_own.m_PK);
static const FreshAtStart l_ofServer(EndOf::Server, l_own.m_Tong.m_Wars, l_own.m_BuyInfo);

void KPlayer::Release() {
    static_cast<PlayerIdentity&>(*this) = {};
    static_cast<PlayerControls&>(*this) = {};
    static_cast<PlayerProgress&>(*this) = {};
    static_cast<PlayerLedger&>(*this) = {};
    m_AutoPlay = {};
    m_MenuState.Release();
    m_Trade.Release();
    m_ReBorn.Clear();
}

void KPlayer::Active() {
    m_Team.Active();
    m_nFramesSinceMove = WrapAdd(m_nFramesSinceMove, 1);
    if (m_nPlayerIndex == ClientPlayerIndex) {
        ZqTickManualPickup();
        ZqTickPersonInteraction();
        StepOrders();
    }
    m_PK.Active();
}

KNpc* KPlayer::Character() const { return HasCharacter() ? &Npc[m_nNpcIndex] : nullptr; }
