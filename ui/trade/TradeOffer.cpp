/*
 * Keeps the amount and the lock the player asked for and passes both to the core as requests.
 * Locking and confirming each send the typed money first, so the core hears of the amount before
 * the step that rests on it.
 */
#include "ui/trade/TradeOffer.h"

#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "ui/common/Captions.h"

#include <algorithm>

using namespace GameDataKind;

static bool IsLocked() { return g_pCoreShell->GetGameData(TradeState{TradeFlag::OwnLock}); }

/// A server need not tell of an offer, so 0 proves nothing.
int TradeOffer::Amount() const {
    const int held = ClientPlayer().m_ItemList.Room(room_trade).Money();
    return IsLocked() && held > 0 ? held : m_amount;
}

int TradeOffer::BagMoney() const { return std::max(ClientPlayer().TradeFunds() - Amount(), 0); }

void TradeOffer::OnAdjustedMoney(std::string_view typed) {
    if (IsLocked()) return;
    const bool isNumber = typed.find_first_not_of("0123456789") == typed.npos;
    // Anything but digits counts as 0, and the rest is capped: 500 typed with funds of 300 offers
    // 300.
    m_amount = std::min(isNumber ? TypedNumber(typed) : 0, ClientPlayer().TradeFunds());
    g_pCoreShell->OperationRequest(OperationKind::TradeSetMoney{m_amount});
}

void TradeOffer::ToggleLock(std::string_view typed) {
    // Must come first: once the own lock holds, the amount can no longer change.
    OnAdjustedMoney(typed);
    m_askedToLock = !m_askedToLock;
    g_pCoreShell->OperationRequest(OperationKind::TradeLock{m_askedToLock});
}

void TradeOffer::Confirm(std::string_view typed) {
    OnAdjustedMoney(typed);
    g_pCoreShell->OperationRequest(OperationKind::TradeConfirm{});
}
