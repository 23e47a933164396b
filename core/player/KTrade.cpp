/*
 * Holds the state of one trade: the partner, the money saved for a failure, and the locks and
 * confirmations of both sides. StartTrade fills it once, and it must be released before the next
 * start; SetTradeState then follows each change.
 */
#include "core/player/KTrade.h"

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/KNpc.h"
#include "core/send/ClientMessage.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

void KTrade::ReplyInvite(int askerId, bool accept) const {
    if (askerId >= 0) ClientMessage(ClientMessageId::TradeInviteReply).u8(accept).i32(askerId).zeros(4).Send();
}

bool KTrade::StartTrade(int partnerId, int money, int storedMoney) {
    if (partnerId < 0 || m_bStarted) return false;
    // A partner out of view leaves the name empty. The assignment below also resets every flag it
    // does not name.
    const KNpc* const partner = FindNpc(NpcSet.SearchID(partnerId));
    *this = {.m_bStarted = true,
             .m_nPartnerId = partnerId,
             .m_PartnerName = partner ? partner->m_szName : std::string(),
             .m_nSavedMoney = money,
             .m_nSavedStoredMoney = storedMoney};
    return true;
}

void KTrade::SetTradeState(bool ownLocked, bool partnerLocked, bool ownConfirmed, bool partnerConfirmed) {
    // The old flags are compared before they are overwritten, so only a lock that really changed
    // gets a line; confirmations get none.
    if (ownLocked != m_bOwnLocked)
        ShowSystemMessage(strCoreInfo[ownLocked ? "MSG_TRADE_SELF_LOCK" : "MSG_TRADE_SELF_UNLOCK"]);
    if (partnerLocked != m_bPartnerLocked)
        ShowSystemMessage(FormatText(strCoreInfo[partnerLocked ? "MSG_TRADE_DEST_LOCK" : "MSG_TRADE_DEST_UNLOCK"],
                                     PlayerNameInText(m_PartnerName)));

    m_bOwnLocked = ownLocked;
    m_bPartnerLocked = partnerLocked;
    m_bOwnConfirmed = ownConfirmed;
    m_bPartnerConfirmed = partnerConfirmed;
    // Sent after all four flags are stored, and also when none of them changed.
    CoreDataChanged(CoreDataChangedId::TradeOperation{});
}
