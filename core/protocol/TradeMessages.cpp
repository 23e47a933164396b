// The own trade, and the signs and stalls of all players.

#include "base/text/CoreStrings.h"
#include "core/player/KPlayer.h"
#include "core/protocol/Characters.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/SystemMessage.h"

namespace KProtocolProcess {

// Compares the new code with the state the character still has, so it must run before
// SetMenuState. Closing is told only if the trade was open before.
static void TellOwnOffer(const KNpc& own, HeadCode code) {
    if (MenuStateOf(code) == MenuState::TradeOpen) ShowSystemMessage(strCoreInfo["MSG_TRADE_STATE_OPEN"]);
    if (code == HeadCode::None && own.GetMenuState() == MenuState::TradeOpen)
        ShowSystemMessage(strCoreInfo["MSG_TRADE_STATE_CLOSE"]);
}

static bool s2cNpcSetMenuState(PacketReader in) {
    constexpr size_t kLongestSign = 255;
    KNpc* const npc = NpcOf(in.at(3).u32());
    const HeadCode code{in.u8()};
    // A truncated message is an error; a character that the client does not know, tested next, is
    // not.
    if (!in.ok()) return false;
    if (!npc) return true;

    if (npc->IsPlayer()) TellOwnOffer(*npc, code);
    if (code == HeadCode::None || code == HeadCode::StallClosed) CloseStall(*npc);
    if (code == HeadCode::StallOpened) {
        OpenStall(*npc);
        // A message may end behind the code. The sign's text is then not overwritten here.
        if (in.left() > 0) npc->m_InfoStrings[NpcInfo::StallText] = in.textUpTo(kLongestSign);
    }
    npc->SetMenuState(MenuStateOf(code));
    return true;
}

static bool s2cTradeChangeState(PacketReader in) { return ClientPlayer().s2cTradeChangeState(in); }
static bool s2cTradeMoneySync(PacketReader in) { return ClientPlayer().s2cTradeMoneySync(in); }

static bool s2cTradeDecision(PacketReader in) {
    // The items are unlocked only once the decision has been taken in; on failure this function
    // leaves them locked.
    if (!ClientPlayer().s2cTradeDecision(in)) return false;
    ClientPlayer().m_ItemList.UnlockOperation();
    return true;
}

static bool s2cTradePressOkSync(PacketReader in) {
    // The four flags are the bytes 9 to 12, read in the order of the declarations; swapping two
    // names would swap the sides or the steps of the trade.
    const bool ownLocked = in.at(9).u8(), partnerLocked = in.u8(), ownConfirmed = in.u8(), partnerConfirmed = in.u8();
    ClientPlayer().m_Trade.SetTradeState(ownLocked, partnerLocked, ownConfirmed, partnerConfirmed);
    return true;
}

Rows TradeRows() {
    using Id = ServerMessageId;
    static constexpr Row kRows[] = {
        {Id::TradeChangeState, s2cTradeChangeState}, {Id::NpcSetMenuState, s2cNpcSetMenuState},
        {Id::TradeMoneySync, s2cTradeMoneySync},     {Id::TradeDecision, s2cTradeDecision},
        {Id::TradePressOkSync, s2cTradePressOkSync},
    };
    return kRows;
}

}  // namespace KProtocolProcess
