// The own trade, and the signs and stalls of all players.

#include "base/text/CoreStrings.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

namespace KProtocolProcess {

// The codes of a menu message are the menu states, and these two.
static constexpr uint8_t kStallOpened = 5, kStallClosed = 6;

static void TellOwnOffer(const KNpc& own, MenuState code) {
    if (code == MenuState::TradeOpen) ShowSystemMessage(strCoreInfo["MSG_TRADE_STATE_OPEN"]);
    if (code == MenuState::Normal && own.GetMenuState() == MenuState::TradeOpen)
        ShowSystemMessage(strCoreInfo["MSG_TRADE_STATE_CLOSE"]);
}

static void OpenStall(KNpc& keeper, std::optional<std::string_view> sign) {
    constexpr size_t kLongestSign = 255;
    keeper.m_cStallOpen = true;
    if (keeper.m_nActionState != NpcActionState::Sit && !keeper.IsDead()) keeper.ProcNetCommand(NPCCMD::Sit);
    if (sign) keeper.m_InfoStrings[NpcInfo::StallText] = sign->substr(0, kLongestSign);
}

static void CloseStall(KNpc& keeper) {
    keeper.m_cStallOpen = false;
    keeper.m_InfoStrings.erase(NpcInfo::StallText);
}

static bool s2cNpcSetMenuState(PacketReader in) {
    const uint32_t id = in.at(3).u32();
    const uint8_t code = in.u8();
    if (!in.ok()) return false;
    KNpc* const npc = FindNpc(NpcSet.SearchID(id));
    if (!npc) return true;

    const auto state = static_cast<MenuState>(code);
    if (npc->IsPlayer()) TellOwnOffer(*npc, state);
    if (state == MenuState::Normal || code == kStallClosed) CloseStall(*npc);
    if (code == kStallOpened) OpenStall(*npc, in.left() ? std::optional(in.text(in.left())) : std::nullopt);
    npc->SetMenuState(code < kStallOpened ? state : MenuState::Normal);
    return true;
}

static bool s2cTradeChangeState(PacketReader in) { return ClientPlayer().s2cTradeChangeState(in); }
static bool s2cTradeMoneySync(PacketReader in) { return ClientPlayer().s2cTradeMoneySync(in); }

static bool s2cTradeDecision(PacketReader in) {
    if (!ClientPlayer().s2cTradeDecision(in)) return false;
    ClientPlayer().m_ItemList.UnlockOperation();
    return true;
}

static bool s2cTradePressOkSync(PacketReader in) {
    const bool ownLocked = in.at(9).u8(), partnerLocked = in.u8(), ownConfirmed = in.u8(), partnerConfirmed = in.u8();
    if (!in.ok()) return false;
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
