// The player's side of a trade. The server runs it; the client asks, shows, and puts things back when it fails.

#include "base/common/Formatter.h"
#include "base/text/CoreStrings.h"
#include "base/text/PlayerName.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/PlayerChanges.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/player/KTeam.h"
#include "core/player/PersonInteraction.h"
#include "core/send/ClientMessage.h"
#include "core/shell/SystemMessage.h"
#include "core/world/KNpcSet.h"

#include <algorithm>

using Id = ClientMessageId;

namespace {
// As the messages number them.
enum class Decision : uint8_t { Cancel = 0, Confirm = 1, Lock = 2, Unlock = 3, Withdraw = 4 };
// Cast straight from a message byte, so other values can occur; s2cTradeChangeState sets no menu
// state for them.
enum class NewState : uint8_t { None = 0, Offered = 1, Trading = 2 };
enum class Outcome : uint8_t { Failure = 0, Success = 1 };
}  // namespace

// --- Requests --------------------------------------------------------------------------------------------------------------

void KPlayer::TradeApplyOpen(std::string_view text) {
    constexpr size_t kLongestOffer = 255;
    if (CheckTrading()) return;
    // The cut text is stored first and the message is built from that copy, so client and server
    // hold the same offer.
    m_MenuState.m_OfferText = text.substr(0, kLongestOffer);
    ClientMessage(Id::TradeOpen).length().bytes(m_MenuState.m_OfferText).Send();
}

void KPlayer::TradeApplyClose() const { ClientMessage(Id::TradeClose).Send(); }

// The target is a client-side index, while the message needs the server's id. A character that is
// no longer there gets no request, and no line is shown.
void KPlayer::TradeApplyStart(int target) const {
    const KNpc* const partner = FindNpc(target);
    if (!partner) return;
    ClientMessage(Id::TradeApplyStart).u32(partner->m_dwServerId).zeros(4).Send();
    ShowSystemMessage(FormatText("%s - %s", strCoreInfo["MSG_TRADE_SEND_APPLY"], PlayerNameInText(partner->m_szName)));
}

// Money already laid in room_trade counts too: with 300 carried and 200 offered the limit is 500.
// The sum is made in 64 bits, so 2,000,000,000 and 1,000,000,000 give INT32_MAX and not a negative
// number.
int KPlayer::TradeFunds() const {
    const int64_t funds = int64_t{m_ItemList.GetEquipmentMoney()} + m_ItemList.Room(room_trade).Money();
    return static_cast<int>(std::min<int64_t>(funds, INT32_MAX));
}

bool KPlayer::TradeMoveMoney(int amount) const {
    // Zero is allowed. The own lock freezes the offer, so the sum can change only after unlocking.
    // True means that the request was sent, not that the server agreed.
    if (!CheckTrading() || m_Trade.m_bOwnLocked || amount < 0 || amount > TradeFunds()) return false;
    ClientMessage(Id::TradeMoveMoney).i32(amount).Send();
    return true;
}

static void Send(Decision decision) {
    ClientMessage(Id::TradeDecision).u8(static_cast<uint8_t>(decision)).u8(0).Send();
}

// Only asks. The lock flags in m_Trade stay as they are here; KTrade::SetTradeState is what sets
// them.
void KPlayer::TradeApplyLock(bool lock) const {
    if (CheckTrading()) Send(lock ? Decision::Lock : Decision::Unlock);
}

void KPlayer::TradeDecision(TradeAnswer answer) const {
    if (!CheckTrading()) return;
    switch (answer) {
        case TradeAnswer::Confirm: return Send(Decision::Confirm);
        case TradeAnswer::Withdraw: return Send(Decision::Withdraw);
        // Any answer other than the two above counts as a cancel.
        default: return Send(Decision::Cancel);
    }
}

// --- What the server says --------------------------------------------------------------------------------------------------

bool KPlayer::s2cTradeApplyStart(PacketReader message) {
    const uint32_t token = message.at(1).u32();  // returns to the server with the answer
    const uint32_t id = message.u32();
    if (!message.ok()) return false;
    // An asker whom the client does not know raises no question, yet the message counts as read.
    // The question carries the token, not the asker's id.
    if (const KNpc* const asker = FindNpc(NpcSet.SearchID(id)))
        AskPlayer(QuestionKind::Trade,
                  FormatText("%s %s", PlayerNameInText(asker->m_szName), strCoreInfo["MSG_TRADE_GET_APPLY"]),
                  asker->m_szName, token);
    return true;
}

static void StartTrade(KPlayer& player, int partnerId) {
    KItemList& items = player.m_ItemList;
    player.m_MenuState.SetState(MenuState::Trading);
    if (player.m_Trade.m_bStarted) items.RecoverTrade();  // the last one was never decided
    // KTrade::StartTrade refuses while a trade is marked as started, so the old one is released
    // first. The sums saved next are read after the recovery above, so they do not come from the
    // undecided trade.
    player.m_Trade.Release();
    player.m_Trade.StartTrade(partnerId, items.GetEquipmentMoney(), items.Room(room_repository).Money());
    items.StartTrade();
}

// Starts over within a running trade. Recovery comes before the new backup, which would otherwise
// record the half-made offer. m_Trade is not touched, so the money saved at the start still serves
// a later failure.
static void RestartTrade(KPlayer& player, int partnerId) {
    KItemList& items = player.m_ItemList;
    player.m_MenuState.m_nPartnerId = partnerId;
    items.RecoverTrade();
    items.BackupTrade();
    items.ClearRoom(room_trade);
    items.ClearRoom(room_trade1);
}

static void OpenTradeWindow(const KPlayer& player, int partnerId) {
    ZqClearLocalInteraction(OwnNpcIndex(), "trade");
    const int partner = NpcSet.SearchID(partnerId);
    // SearchID gives 0 for an unknown partner. The name saved when the trade started then stands
    // in.
    const bool named = partner && !Npc[partner].m_szName.empty();
    const std::string& name = named ? Npc[partner].m_szName : player.m_Trade.m_PartnerName;
    CoreDataChanged(CoreDataChangedId::TradeOpen{KUiPlayerItem::Named(name, partnerId, partner)});

    if (KNpc* const own = player.Character()) own->SendSerCommand(NPCCMD::Stand);
}

bool KPlayer::s2cTradeChangeState(PacketReader message) {
    const auto state = static_cast<NewState>(message.at(1).u8());
    const int partnerId = message.i32();
    if (!message.ok()) return false;
    // In a state beyond Trading the message is dropped, but it still counts as handled.
    if (m_MenuState.m_State > MenuState::Trading) return true;
    // Whether the party is open is a flag of g_Team, apart from the menu state, so it has to be
    // lowered separately before the state moves on.
    if (m_MenuState.m_State == MenuState::TeamOpen) g_Team.SetTeamClose();

    // The same message starts a trade or, if one is running, restarts it. The window is opened
    // afresh in both cases.
    if (state == NewState::Trading) {
        (CheckTrading() ? RestartTrade : StartTrade)(*this, partnerId);
        OpenTradeWindow(*this, partnerId);
    } else if (state == NewState::Offered || state == NewState::None) {
        m_MenuState.SetState(state == NewState::Offered ? MenuState::TradeOpen : MenuState::Normal);
        CoreDataChanged(CoreDataChangedId::TradeOperation{});
    }
    return true;
}

bool KPlayer::s2cTradeMoneySync(PacketReader message) {
    const int amount = message.at(1).i32();
    if (!message.ok()) return false;
    // room_trade1 holds the partner's side. The sum travels to the window in the change for a
    // partner's item, marked as Money.
    m_ItemList.SetRoomMoney(room_trade1, amount);
    CoreDataChangedId::TradeTargetItem change;
    change.object.obj = {UiObjKind::Money, amount};
    CoreDataChanged(change);
    return true;
}

bool KPlayer::s2cTradeDecision(PacketReader message) {
    const auto outcome = static_cast<Outcome>(message.at(1).u8());
    if (!message.ok()) return false;

    if (outcome == Outcome::Success) {
        ShowSystemMessage(FormatText(strCoreInfo["MSG_TRADE_SUCCESS"], PlayerNameInText(m_Trade.m_PartnerName)));
    } else if (outcome == Outcome::Failure && HasOpenTrade()) {
        ShowSystemMessage(FormatText(strCoreInfo["MSG_TRADE_FAIL"], PlayerNameInText(m_Trade.m_PartnerName)));
        m_ItemList.RecoverTrade();
        // Only a started trade has saved sums; without this check a failure would overwrite the
        // player's money with values that belong to no trade.
        if (m_Trade.m_bStarted) m_ItemList.SetClient(m_Trade.m_nSavedMoney, m_Trade.m_nSavedStoredMoney, 0);
        m_ItemList.ClearRoom(room_trade);
    } else {
        // A failure without an open trade, or an unknown outcome, has nothing to put back, so the
        // rooms and the menu state are left alone.
        return true;
    }

    m_ItemList.RemoveAllInOneRoom(room_trade1);  // what the player has won arrives as new items
    m_ItemList.ClearRoom(room_tradeback);
    // Released only now, because the messages and the recovery above still read the partner's name
    // and the saved sums.
    m_Trade.Release();
    m_MenuState.SetState(MenuState::Normal);
    CoreDataChanged(CoreDataChangedId::TradeEnd{});
    return true;
}
