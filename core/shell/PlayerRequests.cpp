// Requests about the own character, other players and trade.

#include "core/item/ZqPartnerBag.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/KViewItem.h"
#include "core/ports/AssistantPort.h"
#include "core/ports/MarketPort.h"
#include "core/send/Senders.h"
#include "core/shell/Movement.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Refusal.h"
#include "core/world/KSubWorldSet.h"
#include "net/ServerProfile.h"

#include <algorithm>

namespace OperationKind {

// --- The own character ---

bool Perform(MotionState request) {
    KNpc* const own = OwnNpc();
    if (!own) return true;
    const bool sits = own->m_nActionState == NpcActionState::Sit;
    const int expansions = own->m_nStoreBoxCount;
    switch (request.motion) {
        case Motion::ToggleRun: ClientPlayer().m_bRun = !ClientPlayer().m_bRun; break;
        case Motion::ToggleSit:
            if (own->m_bRideHorse) {
                ShowNotice(Texts::kNoSittingOnHorse);
                break;
            }
            if (!sits) EndErrand();
            SitOrStand(!sits);
            break;
        case Motion::ToggleRide:
            if (sits) SitOrStand(false);
            SendClientCmdRide();
            break;
        case Motion::CheckExpansion1:
            if (expansions == 0) ShowNotice(Texts::kExpansionsClosed);
            break;
        case Motion::CheckExpansion2:
            if (expansions == 1) ShowNotice(Texts::kExpansion2Closed);
            break;
        case Motion::CheckExpansion3:
            if (expansions == 1 || expansions == 2) ShowNotice(Texts::kExpansion3Closed);
            break;
        case Motion::CheckPartnerBag:
            if (ZqPartnerBag::OwnLevel() == 0) ShowNotice(Texts::kPartnerBagClosed);
            break;
        case Motion::CheckItemMall:
            if (own->m_cFightMode) ShowNotice(Texts::kMallOnlyInSafeArea);
            return !own->m_cFightMode;
    }
    return true;
}

int Perform(PartnerBagGrid) { return ZqPartnerBag::OwnLevel(); }

bool Perform(Revive) {
    SendClientCmdRevive();
    return true;
}

bool Perform(AddSkillPoint request) {
    ClientPlayer().ApplyAddSkillLevel(request.skill, 1);
    return true;
}

bool Perform(AddAttributePoint request) {
    constexpr int kMostAtOnce = 250;
    if (request.points < 1 || request.points > kMostAtOnce)
        ShowNotice(Texts::kPointsOutOfRange);
    else if (request.attribute >= PlayerAttribute::Strength && request.attribute <= PlayerAttribute::Energy)
        ClientPlayer().ApplyAddBaseAttribute(request.attribute, request.points);
    return true;
}

static int CellToPixels(int cell) { return std::clamp(cell, -1, INT32_MAX / kCellSize) * kCellSize; }

bool Perform(GotoMapPosition request) {
    if (OwnNpc() && g_SubWorldSet.SearchWorld(request.mapId) == 0 && g_pAssistant->HasPathGrid())
        WalkToMapPoint({CellToPixels(request.x), CellToPixels(request.y)});
    return true;
}

bool Perform(GoOffline) {
    SendClientOffline();
    return true;
}

// --- Other players ---

/// A server that does not know these requests may end the connection.
static bool TakesFriendRequests() {
    const bool takes = ServerProfile::takesFriendRequests();
    if (!takes) ShowNotice(Texts::kNoFriendRequests);
    return takes;
}

bool Perform(const FriendAdd& request) {
    if (TakesFriendRequests()) ClientPlayer().ChatAddFriendNew(request.name);
    return true;
}

bool Perform(const FriendReply& request) {
    if (TakesFriendRequests()) ClientPlayer().ChatRepFriendNew(request.name, request.accept);
    return true;
}

bool Perform(const FriendDelete& request) {
    if (TakesFriendRequests()) ClientPlayer().ChatEraseFriendNew(request.name);
    return true;
}

bool Perform(const BlacklistAdd& request) {
    ClientPlayer().ChatAddBlackList(request.name);
    return true;
}

bool Perform(SetPkMode request) {
    ClientPlayer().m_PK.ApplySetNormalPKState(request.mode);
    return true;
}

bool Perform(DeclareEnmity request) {
    if (const KNpc* const enemy = FindNpc(request.npcIndex)) ClientPlayer().m_PK.ApplyEnmityPK(enemy->m_dwServerId);
    return true;
}

bool Perform(ViewEquipment request) {
    g_cViewItem.ApplyViewEquip(request.npcIndex);
    return true;
}

bool Perform(QueryLadder request) {
    SendClientCmdQueryLadder(request.ladder);
    return true;
}

// --- Trade ---

bool Perform(const TradeToggleOpen& request) {
    if (ClientPlayer().CheckTrading() && !g_pMarket->HasNativeOwnership())
        ClientPlayer().TradeDecision(TradeAnswer::Cancel);  // its window has closed, but the server has not taken that
    else if (OwnNpc() && OwnNpc()->GetMenuState() == MenuState::TradeOpen)
        ClientPlayer().TradeApplyClose();
    else
        ClientPlayer().TradeApplyOpen(request.text);
    return true;
}

bool Perform(ReplyTradeInvite request) {
    ClientPlayer().m_Trade.ReplyInvite(request.askerId, request.accept);
    return true;
}

bool Perform(TradeSetMoney request) {
    ClientPlayer().TradeMoveMoney(request.amount);
    return true;
}

bool Perform(TradeLock request) {
    if (ClientPlayer().CheckTrading()) ClientPlayer().TradeApplyLock(request.lock);
    return true;
}

bool Perform(TradeConfirm) {
    const KPlayer& player = ClientPlayer();
    const KTrade& trade = player.m_Trade;
    if (player.CheckTrading() && trade.m_bOwnLocked && trade.m_bPartnerLocked)
        player.TradeDecision(trade.m_bOwnConfirmed ? TradeAnswer::Withdraw : TradeAnswer::Confirm);
    return true;
}

bool Perform(TradeCancel) {
    if (ClientPlayer().CheckTrading()) ClientPlayer().TradeDecision(TradeAnswer::Cancel);
    return true;
}

}  // namespace OperationKind
