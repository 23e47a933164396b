/*
 * Carries out the choices in an item's tooltip. Most actions first make sure that the pool index
 * still holds the item that was shown, then test what the client knows by itself, such as the
 * storage code or the trade locks, and last hand a request to the core shell, the player or a
 * window. The bool that comes back decides whether the tooltip closes, so an action that succeeds
 * may still answer false to keep it open. Positions are read from the player's item list at the
 * moment of the action, since the tooltip's own copy may be out of date.
 */
#include "ui/item/ItemActions.h"

#include "base/file/Path.h"
#include "base/text/Literals.h"
#include "base/text/Translate.h"
#include "core/item/ClientItemMove.h"
#include "core/item/ItemNotices.h"
#include "core/item/KItem.h"
#include "core/item/StackMerge.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"
#include "core/ports/MarketPort.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"
#include "game/KgameWorldVN.h"
#include "game/chat/ChatPanel.h"
#include "game/chat/ItemLink.h"
#include "game/ports/StoragePort.h"
#include "game/windows/WindowRegistry.h"
#include "ui/common/Captions.h"
#include "ui/item/BagPage.h"
#include "ui/item/ChatItemLink.h"

#include <algorithm>

// Without a code the storage counts as open, whatever the second flag says.
bool IsStorageLocked() { return ClientPlayer().m_bStorageCodeSet && !ClientPlayer().m_bStorageUnlocked; }

// The flag and the word forbid it only together: the flag with a word of 0 leaves the decision to
// the drop check. The index is used as it is, so the caller must have checked it.
bool MayBeThrownAway(int item) {
    return ZqClientItemCanDropFromBag(item) && !(Item[item].m_WireFlag3 && Item[item].m_WireWord1);
}

// Takes UTF-8 and converts it for the message line. The constant false lets a caller write `return
// Refuse(...)`, or put it behind `||` so that it speaks only after a failure.
static bool Refuse(std::string_view utf8) {
    KItemList::ClientShowMsg(Tcvn3(utf8));
    return false;
}

// True means that the chain of moves has begun, not that the stacks are one already.
bool MergeStacks(const ItemPos& from, const ItemPos& onto) {
    return SendClientCmdMoveItemClickChain(from, onto) || Refuse("Khong the bat dau gop vat pham luc nay!");
}

// The item list and the player's lock are changed first, and the window is then given a record
// built from the slot's present position. A slot of 0 means that the list does not hold the item,
// and then there is nothing to redraw.
void UnlockInBag(int item) {
    OwnItems().setLock(item, 0);
    ClientPlayer().ApplyLockItem(item, 0);
    const int slot = OwnItems().FindSame(item);
    if (slot && g_GameWorld) g_GameWorld->windows().upItemDataUi(ItemRecordAt(item, OwnItems().Slot(slot).pos));
}

static bool RefuseItem() { return RefuseInLine("Item_Error"); }
static bool RefuseWhileLocked() { return RefuseInLine("Chest_NotUnlockYet"); }

/// From here on it is the core that tells of a refusal.
template <class Request>
static bool Send(const Request& request) {
    // The answer is dropped, so the tooltip closes even if the core declines. Actions that must
    // react to a failed start call OperationRequest themselves.
    g_pCoreShell->OperationRequest(request);
    return true;
}

// --- The item --------------------------------------------------------------------------------------------------------

const KItem& ItemActions::item() const { return Item[index()]; }

// The shell and the index are tested before item() reads the pool. The id is compared last because
// an index can be used again: if entry 12 was shown with id 900 and now holds id 901, the shown
// item is gone.
bool ItemActions::IsGone() const {
    return !g_pCoreShell || !IsItemIndex(index()) || item().m_PoolIndex == 0 || item().m_ID != m_tooltip.object.itemId;
}

// FindSame answers 0 when the list does not hold the item, so slot 0 is never looked up.
const ItemListSlot* ItemActions::OwnSlot() const {
    const int slot = OwnItems().FindSame(index());
    return slot ? &OwnItems().Slot(slot) : nullptr;
}

// For the player's own item, place and size come from the list and the pool. For others, such as
// goods in a stall, there is no slot, and what the tooltip was shown with has to do.
KUiObjAtContRegion ItemActions::Located() const {
    const KUiItemdObject& shown = m_tooltip.object;
    const KUiObjRef object{shown.obj.kind, index()};
    if (const ItemListSlot* const slot = OwnSlot())
        return {{object, slot->pos.x, slot->pos.y, item().m_Width, item().m_Height},
                KItemList::ContainerForPlace(slot->pos.place)};
    // An object shown without a container is reported as lying in the bag.
    return {{object, shown.x, shown.y, shown.width, shown.height},
            shown.container > ItemContainerKind::None ? shown.container : ItemContainerKind::Bag};
}

// --- In the bag ------------------------------------------------------------------------------------------------------

bool ItemActions::chuanCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    const KUiObjAtContRegion place = Located();
    return Send(OperationKind::UseItem{place, place.container});
}

bool ItemActions::lianCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    // Without a game world there is no chat to write to; the tooltip just closes.
    if (!g_GameWorld) return true;
    const std::string name = translate(item().m_Name);
    g_GameWorld->chat().setInputMsg("<" + name + ">");
    // The chat input holds just the bracketed name; the link itself travels in these two places.
    // The name must be the same translated string in both the input and the link data.
    ClientPlayer().m_nLinkedItem = static_cast<int>(item().m_ID);
    nlinkItemData = {item().m_ID, name, ChatItemLink(item()), ChatLinkColor(item())};
    return true;
}

bool ItemActions::diuCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    if (!MayBeThrownAway(index())) return RefuseInLine("ThrowError1");
    if (IsStorageLocked()) return RefuseWhileLocked();
    // For an item with a gold id the message is shown but its result is ignored: nothing is thrown
    // away, and the tooltip closes as it does after a throw.
    if (item().m_GoldId >= 1)
        RefuseInLine("ThrowError2");
    else
        ClientPlayer().AutoAwayItem(item().m_ID);
    return true;
}

bool ItemActions::chaiCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    if (item().IsEquipment() || !item().m_Stackable || item().m_StackCount <= 1) return RefuseInLine("SplitError");
    // False also when the input did open, so the tooltip stays while the player types a count.
    if (!m_tooltip.askSplitCount()) RefuseInLine("G_TEXT_ERROR");
    return false;
}

bool ItemActions::splitCountCallBackFunc(std::string_view typed) const {
    // Text that is not exactly a number becomes 0 and fails the range check below.
    const int count = ExactNumber(typed).value_or(0);
    // The item is checked again because it may have changed while the input was open. At least one
    // piece must stay behind: a stack of 10 can give off 1 to 9.
    if (IsGone() || !item().m_Stackable || count < 1 || count >= item().m_StackCount)
        return Refuse("<c=red>Số lượng tách vượt quá giới hạn<c>");
    return g_pCoreShell->OperationRequest(OperationKind::SplitItemStack{index(), count}) ||
           Refuse("Khong the bat dau tach vat pham luc nay!");
}

/// The topmost stack that has room for all of this one, else the topmost of the others.
const ItemListSlot* ItemActions::MergeTarget(const ItemListSlot& own) const {
    // Tuples compare from left to right and false sorts before true, so room counts before
    // position. A stack with room at row 1, column 3 ranks (false, 1, 3) and beats one without
    // room at row 0, column 0, which ranks (true, 0, 0).
    const auto rank = [&](const ItemListSlot& slot) {
        const KItem& stack = Item[slot.item];
        // Added in 64 bits so that two large counts cannot overflow. With a maximum of 20, a stack
        // of 15 has room for 5 more but not for 6.
        const bool overflows = stack.GetMaxStack() < int64_t{stack.m_StackCount} + item().m_StackCount;
        return std::tuple(overflows, slot.pos.y, slot.pos.x);
    };
    const ItemListSlot* best = nullptr;
    for (const ItemListSlot& slot : OwnItems().Items()) {
        // Only stacks in the same place count, and the item's own position is left out, or it
        // could be chosen as its own target.
        if (slot.pos.place != own.pos.place || slot.pos == own.pos || !ZqCanMergeItemStacks(slot.item, index()))
            continue;
        if (!best || rank(slot) < rank(*best)) best = &slot;
    }
    return best;
}

// The range rests on the order of the enum: a place inserted between these two would allow merging
// as well.
static bool AllowsMerging(ITEM_POSITION place) {
    return (place >= pos_equiproom && place <= pos_exbox3room) || place == pos_immediacy;
}

bool ItemActions::GopCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    if (!item().m_Stackable || item().m_StackCount < 1) return Refuse("Vat pham khong the gop!");
    if (OwnItems().Hand()) return Refuse("Dang co vat pham tren tay!");
    const ItemListSlot* const own = OwnSlot();
    // Past this line `own` is not null, which MergeTarget and the move below rely on.
    if (!own || !AllowsMerging(own->pos.place)) return RefuseItem();
    const ItemListSlot* const target = MergeTarget(*own);
    if (!target) return Refuse("Khong co vat pham cung loai de gop!");
    return MergeStacks(own->pos, target->pos);
}

bool ItemActions::kuaiCallBackFunc(int slot) const {
    if (IsGone()) return RefuseItem();
    KPlayer& player = ClientPlayer();
    // Shortcuts are compared by an id made from the item's name, so a second item of the same name
    // is refused too. Both refusals are silent.
    if (!KPlayer::CanBindItemRef(index()) || std::ranges::count(player.m_ItemShortcuts, g_FileName2Id(item().m_Name)))
        return false;
    player.ApplyCreateItemRef(index(), slot);
    return true;
}

bool ItemActions::ThaoCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    g_pCoreShell->AutoChangeItem(index());
    return true;
}

// --- Shops and stalls ------------------------------------------------------------------------------------------------

bool ItemActions::maiCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    if (IsStorageLocked()) return RefuseWhileLocked();
    return Send(OperationKind::ShopSell{index()});
}

bool ItemActions::BuyPlayerCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    // Only 0 stands for no seller.
    const bool hasSeller = m_tooltip.openerValue != 0;  // an id above 2^31 is a negative number here
    if (g_pMarket->UsesPriceTypes() || hasSeller) Send(OperationKind::StallBuy{m_tooltip.object});
    // The tooltip stays open whether or not a request went out.
    return false;
}

// --- Into another container, and back --------------------------------------------------------------------------------

bool ItemActions::MoveTo(ItemRoom room) const {
    // The source is where the item lies now, not where the tooltip found it.
    return IsGone() ? RefuseItem() : Send(OperationKind::AutoMoveItem{Located(), room});
}

bool ItemActions::GetCallBackFunc() const { return MoveTo(room_equiproom); }

bool ItemActions::kuoExCallBackFunc() const {
    // Has to come before the window is fetched below, which counts on the box being open.
    if (!g_GameWorld || !g_GameWorld->windows().CheckOpenUI(WorldWindowTag::StoreBox)) return false;
    if (IsStorageLocked()) return RefuseWhileLocked();
    const auto& box = g_GameWorld->windows().Get<StoreBoxWindow>();
    // The target is the page that the box shows at present; if that page is not available, nothing
    // is sent.
    return box.storePageAvailable() && MoveTo(box.GetCurRoom());
}

bool ItemActions::transferToPartnerBagCallback() const {
    KPlayer& player = ClientPlayer();
    if (IsGone()) return RefuseItem();
    if (!g_GameWorld || !g_GameWorld->windows().CheckOpenUI(WorldWindowTag::PartnerBag)) return false;
    if (!OwnNpc() || OwnNpc()->m_cStallOpen || player.CheckTrading() || OwnItems().IsLockOperation()) return false;
    // Tries the first cell with an item of one by one: if even that does not fit, the bag has no
    // cells to offer.
    if (!BagPage::Partner().isPositionValid({0, 0}, 1, 1)) return Refuse("Túi mở rộng chưa kích hoạt hoặc đã hết hạn.");
    const ItemListSlot* const own = OwnSlot();
    // Only an item in the bag proper can go over, and the tooltip closes only if the move was
    // accepted.
    return own && own->pos.place == pos_equiproom && player.ApplyAutoMoveItem(index(), own->pos, room_partner);
}

bool ItemActions::MoveInTrade(ItemRoom room) const {
    using namespace GameDataKind;
    if (IsGone()) return RefuseItem();
    // Either side's lock stops moves in both directions. When both are set, the player is told of
    // their own.
    if (g_pCoreShell->GetGameData(TradeState{TradeFlag::OwnLock})) return RefuseInBox("Trade_Player_Locked");
    if (g_pCoreShell->GetGameData(TradeState{TradeFlag::PartnerLock})) return RefuseInBox("Trade_Other_Player_Locked");
    return MoveTo(room);
}

bool ItemActions::ThemTradeCallBackFunc() const { return MoveInTrade(room_trade); }
bool ItemActions::ThaoTradeCallBackFunc() const { return MoveInTrade(room_equiproom); }

bool ItemActions::ThemDaTauCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    if (IsStorageLocked()) return RefuseWhileLocked();
    // A lock rather than a move: the item keeps its place in the bag while the give box shows it.
    return Send(OperationKind::LockItem{Located(), room_give});
}

/// The item never left the bag, so the server need not hear of it.
bool ItemActions::ThaoDaTauCallBackFunc() const {
    if (IsGone()) return RefuseItem();
    // Located() would answer with the bag, where the item still lies, so the cell in the box is
    // taken from the tooltip's object.
    const KUiItemdObject& inBox = m_tooltip.object;
    UnlockInBag(index());
    OwnItems().PickUpItem(inBox.x, inBox.y, index(), inBox.width, inBox.height, room_give);
    if (g_GameWorld) g_GameWorld->windows().UpdateGiveItem(inBox, false);
    return true;
}

bool ItemActions::FoundryPutInCallBackFunc() const {
    if (IsGone() || !g_GameWorld) return true;
    // The first call only asks, and a negative slot means that the item fits nowhere; the second
    // call repeats the question aloud.
    if (const WindowRegistry& windows = g_GameWorld->windows(); windows.getPadTargetSlot(index(), false) < 0) {
        windows.getPadTargetSlot(index(), true);  // the foundry says why
        return false;
    }
    return g_pCoreShell->OperationRequest(OperationKind::LockItem{Located(), room_tonequip}) ||
           Refuse("Khong the dat vat pham vao khung kham luc nay!");
}

bool ItemActions::FoundryTakeOutCallBackFunc() const {
    // The cast gives null for a missing opener and for one that is not a foundry; then nothing is
    // removed, and the tooltip still closes.
    if (auto* const foundry = dynamic_cast<FoundryWindow*>(m_tooltip.opener)) foundry->removeSelectedFoundryItem();
    return true;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool ItemActions::xiuCallBackFunc() const {
    if (IsGone() || !item().IsEquipment()) return RefuseItem();
    return Send(OperationKind::RepairItem{index()});
}
