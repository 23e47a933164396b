// Small messages to the player: windows that the server opens, items that it touches, fights between players.

#include "base/text/CoreStrings.h"
#include "core/Wrapping.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/NoticeChanges.h"
#include "core/changes/ScriptChanges.h"
#include "core/item/KItem.h"
#include "core/item/KItemSet.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/player/KPlayer.h"
#include "core/player/KSellItem.h"
#include "core/player/KViewItem.h"
#include "core/protocol/KProtocolProcess.h"
#include "core/shell/SystemMessage.h"

#include <bit>

namespace KProtocolProcess {
namespace {

// --- Windows ---------------------------------------------------------------------------------------------------------------

bool OpenStoreBox(PacketReader in) {
    // The low three bits are a mask of expansions; the others are single switches.
    constexpr uint32_t kExpansions = 0x7, kHasCode = 0x100, kLocked = 0x200, kStaysClosed = 0x8000'0000;
    const uint32_t flags = in.at(5).u32();
    KNpc* const own = OwnNpc();
    if (own) {
        own->m_nStoreBoxMask = flags & kExpansions;
        // Counts up to the highest set bit, not the number of set bits: mask 0b011 gives 2, and
        // 0b100 gives 3.
        own->m_nStoreBoxCount = std::bit_width(flags & kExpansions);
    }
    ClientPlayer().m_bStorageCodeSet = flags & kHasCode;
    // Unlocked needs a code that is set and a lock bit that is clear: 0x100 is unlocked, while
    // 0x300 and 0 are not.
    ClientPlayer().m_bStorageUnlocked = (flags & (kHasCode | kLocked)) == kHasCode;
    // With the top bit the message only refreshes the figures above; the character keeps walking
    // and no window opens.
    if (flags & kStaysClosed) return true;

    EndErrand();
    StopInPlace(false);
    CoreDataChanged(CoreDataChangedId::StoreBoxOpen{});
    return true;
}

// Ignored during a trade. Otherwise the give room is emptied before the window is announced, so
// that nothing from an earlier giving is left in it.
bool SyncGive(PacketReader in) {
    if (ClientPlayer().CheckTrading()) return true;
    ClientPlayer().m_ItemList.ClearRoom(room_give);
    CoreDataChangedId::GiveOpen open;
    open.give.title = in.text(63);
    // The prompt has its own fixed offset, 81, and does not depend on where the title's reading
    // ended.
    open.give.prompt = in.at(81).text(255);
    CoreDataChanged(std::move(open));
    return true;
}

bool s2cTradeApplyStart(PacketReader in) { return ClientPlayer().s2cTradeApplyStart(in); }

// --- Items -----------------------------------------------------------------------------------------------------------------

bool ItemChangeDurability(PacketReader in) {
    constexpr int kNearlyBroken = 3;
    const int item = ItemSet.SearchID(in.u32());
    // An item that the client does not hold is passed over, and the message still counts as
    // handled.
    if (!IsItemIndex(item)) return true;
    int& durability = Item[item].m_Durability;
    // The message carries a difference, not the new durability. With 5 left and a change of -2 the
    // result is 3, which brings the warning below.
    durability = WrapAdd(durability, in.i32());
    // A negative durability lies outside the warning range, so it brings no message.
    if (durability >= 0 && durability <= kNearlyBroken)
        KItemList::ClientShowMsg(strCoreInfo["MSG_ITEM_NEARLY_DAMAGED"]);
    return true;
}

bool SyncMaskLock(PacketReader in) {
    ClientPlayer().m_ItemList.SetMaskLock(in.i32());
    return true;
}

// --- Fights between players ------------------------------------------------------------------------------------------------

constexpr size_t kLongestOpponent = 63;

bool s2cPKSyncNormalFlag(PacketReader in) {
    ClientPlayer().m_PK.SetNormalPKState(PKState{in.u8()}, true);
    return true;
}

// The state is at 3, the opponent's id directly behind it and the name at 16. A message too short
// for the id returns false before the PK state is touched.
bool s2cPKSyncEnmityState(PacketReader in) {
    const EnmityState state{in.at(3).u8()};
    const uint32_t opponent = in.u32();
    if (!in.ok()) return false;
    ClientPlayer().m_PK.SetEnmityPKState(state, opponent, in.at(16).textUpTo(kLongestOpponent));
    return true;
}

// Laid out like the enmity message except that the name follows the id at once, with no gap to
// skip.
bool s2cPKSyncExerciseState(PacketReader in) {
    const bool on = in.at(3).u8() != 0;
    const uint32_t opponent = in.u32();
    if (!in.ok()) return false;
    ClientPlayer().m_PK.SetExercisePKState(on, opponent, in.textUpTo(kLongestOpponent));
    return true;
}

bool s2cPKValueSync(PacketReader in) {
    ClientPlayer().m_PK.SetPKValue(in.i32());
    return true;
}

// --- Looking at another player's equipment or stall ------------------------------------------------------------------------

bool s2cViewEquip(PacketReader in) { return g_cViewItem.GetData(in); }

// The second word decides first: anything but 0 shows the seller's stall. With 0, a seller's id
// resets the items viewed from that seller, and an id of 0 cancels the trade altogether.
bool SendTradeAction(PacketReader in) {
    const uint32_t seller = in.u32();
    if (in.i32() != 0)
        g_cSellItem.ViewTrade(seller);
    else if (seller != 0)
        g_cSellItem.ResetViewItems(seller);
    else
        g_cSellItem.CancelTrade();
    return true;
}

bool SendTradeItem(PacketReader in) { return g_cSellItem.GetData(in); }

bool SendTradeCount(PacketReader in) {
    const uint32_t seller = in.u32();
    g_cSellItem.Update(false, seller, in.i32());
    return true;
}

// The message carries nothing that is used here, hence the unnamed reader and the fixed text.
bool SendTradeFail(PacketReader) {
    ShowSystemMessage("Giao dich that bai");
    return true;
}

}  // namespace

// Pairs each message id with its handler. Ids paired with Ignore are listed on purpose, so that
// they have a row although nothing in this group acts on them. The table is static and outlives
// the call that returns it.
Rows PlayerNoticeRows() {
    static constexpr Row kRows[] = {
        {ServerMessageId::OpenStoreBox, OpenStoreBox},
        {ServerMessageId::TradeApplyStart, s2cTradeApplyStart},
        {ServerMessageId::ChangeWeather, Ignore},
        {ServerMessageId::PKSyncNormalFlag, s2cPKSyncNormalFlag},
        {ServerMessageId::PKSyncEnmityState, s2cPKSyncEnmityState},
        {ServerMessageId::PKSyncExerciseState, s2cPKSyncExerciseState},
        {ServerMessageId::PKValueSync, s2cPKValueSync},
        {ServerMessageId::ViewEquip, s2cViewEquip},
        {ServerMessageId::ItemChangeDurability, ItemChangeDurability},
        {ServerMessageId::SendTradeAction, SendTradeAction},
        {ServerMessageId::SendTradeItem, SendTradeItem},
        {ServerMessageId::SendTradeCount, SendTradeCount},
        {ServerMessageId::SendTradeFail, SendTradeFail},
        {ServerMessageId::SyncGive, SyncGive},
        {ServerMessageId::SyncMaskLock, SyncMaskLock},
        {ServerMessageId::SyncSuperShop, Ignore},
        {ServerMessageId::ItemBindState, Ignore},
    };
    return kRows;
}

}  // namespace KProtocolProcess
