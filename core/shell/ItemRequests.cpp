// Requests about the player's items and money, the foundry and the forge.

#include "base/data/KTabFile.h"
#include "core/item/ClientItemMove.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"
#include "core/ports/GameWorldPort.h"
#include "core/shell/OperationKind.h"
#include "core/shell/Refusal.h"

#include <algorithm>

namespace OperationKind {

// Maps the window an item was dragged or tapped in to the place the model knows it by. Only
// UseItem reads allowsUse; AutoMoveItem accepts each container listed here. A container that is
// not listed makes FindSource return null, and both requests then do nothing.
static constexpr struct Source {
    ItemContainerKind container;
    ITEM_POSITION place;
    bool allowsUse;
} kSources[] = {
    {ItemContainerKind::QuickUse, pos_immediacy, true},     {ItemContainerKind::Bag, pos_equiproom, true},
    {ItemContainerKind::PartnerBag, pos_partnerroom, true}, {ItemContainerKind::Storage, pos_repositoryroom, true},
    {ItemContainerKind::Expansion1, pos_exbox1room, true},  {ItemContainerKind::Expansion2, pos_exbox2room, true},
    {ItemContainerKind::Expansion3, pos_exbox3room, true},  {ItemContainerKind::OwnOffer, pos_traderoom, false},
    {ItemContainerKind::Equipment, pos_equip, false},       {ItemContainerKind::GiveBox, pos_giveroom, false},
    {ItemContainerKind::ExtraSlots, pos_tonequip, false},   {ItemContainerKind::Materials, pos_cailiaoroom, false},
};

static const Source* FindSource(ItemContainerKind container) {
    const auto found = std::ranges::find(kSources, container, &Source::container);
    return found == std::end(kSources) ? nullptr : found;
}

bool Perform(ExchangeMoney request) {
    // A negative amount is dropped quietly and still counts as handled.
    if (request.amount < 0) return true;
    if (request.toStorage && OwnNpc() && OwnNpc()->m_bAutoPlay) ShowNotice(Texts::kAssistantStoredMoney);
    const ItemRoom from = request.toStorage ? room_equiproom : room_repository;
    const ItemRoom to = request.toStorage ? room_repository : room_equiproom;
    // The amount is capped at what the paying side holds: a request for 500 with 300 in the bag
    // moves 300.
    OwnItems().ExchangeMoney(from, to, std::min(request.amount, OwnItems().Room(from).Money()));
    return true;
}

bool Perform(const UseItem& request) {
    const KUiObjAtRegion& item = request.item;
    // The source is tested for null before allowsUse is read. A request that fails a test sends
    // nothing, yet still returns true.
    const Source* const source = FindSource(request.container);
    if (item.obj.kind == UiObjKind::Item && IsItemIndex(item.obj.id) && source && source->allowsUse)
        ClientPlayer().ApplyUseItem(item.obj.id, {source->place, item.x, item.y});
    return true;
}

static bool RefuseSplit(std::string_view why) {
    ccMessageBox_new(why, "Thong bao:");
    return false;
}

// The tests run from cheap to specific and the first failure ends the request. An invalid item or
// one that does not stack fails without a message; the later failures each show one through
// RefuseSplit.
bool Perform(SplitItemStack request) {
    if (!IsItemIndex(request.item) || !Item[request.item].m_Stackable) return false;
    const KItem& stack = Item[request.item];
    const KItemList& list = OwnItems();
    if (list.Hand()) return RefuseSplit("Dang co vat pham tren tay, hay dat xuong truoc khi tach!");
    // At least one piece must stay behind: a stack of 10 can give away 1 to 9.
    if (request.amount < 1 || request.amount >= stack.m_StackCount) return RefuseSplit("Khong du vat pham tach!");
    // The list is searched by the item's m_ID, not by its index in Item. Slots count from 1, so
    // anything lower means it was not found.
    const int slot = list.SearchItemsIdx(stack.m_ID);
    if (slot < 1) return RefuseSplit("Khong tim thay vi tri vat pham!");
    if (list.Slot(slot).pos.place != pos_equiproom) return RefuseSplit("Chi co the tach vat pham trong hanh trang!");
    // The split-off part is as large as the stack itself, so the free spot is searched with the
    // stack's width and height. That spot goes along with the command.
    const auto room = list.SearchItemPosition(stack.m_Width, stack.m_Height, room_equiproom);
    if (!room) return RefuseSplit("Hanh trang khong du o trong de tach vat pham!");
    return SendClientCmdSplitToInventory(request.item, request.amount, *room) ||
           RefuseSplit("Khong the bat dau tach vat pham luc nay!");
}

// Windows may name one room more than there are. It has no space.
static bool CanMove(const KUiObjAtRegion& item, ItemRoom room) {
    return room >= 0 && room <= kItemRooms && IsItemIndex(item.obj.id) && g_pGameWorld->Exists();
}

// Gives the reason for a refusal, or nothing when the item may go on the bar. An item already
// there is reported first, whatever its other properties.
static std::optional<std::string> WhyNotOnQuickUseBar(const KItem& item) {
    constexpr ItemGenre kGenre3{3};
    if (g_pGameWorld->CheckImmediacyBox(item.m_Genre, item.m_DetailType, item.m_ParticularType))
        return Tcvn3(Texts::kAlreadyOnQuickUseBar);
    if (item.m_QuickUse < 1) return "Vat pham khong the them vao phim tat";
    if (item.IsEquipment() || item.m_Genre == kGenre3 || item.m_Genre == ItemGenre::Fusion)
        return "Vat pham khong the them vao phim tat!";
    return {};
}

bool Perform(const AutoMoveItem& request) {
    if (!CanMove(request.item, request.room)) return true;
    const int index = request.item.obj.id;
    const KItem& item = Item[index];
    // The bar's own rules are asked only when the bar is the target. Then the room must have a
    // free spot of the item's size, and only then is the move requested. A container missing from
    // kSources ends the chain without a message.
    if (const auto refusal = request.room == room_immediacy ? WhyNotOnQuickUseBar(item) : std::nullopt)
        ShowWarningBox(*refusal);
    else if (!OwnItems().SearchItemPosition(item.m_Width, item.m_Height, request.room))
        ShowWarningBox("Khong tim thay vi tri phu hop!");
    else if (const Source* const source = FindSource(request.item.container))
        ClientPlayer().ApplyAutoMoveItem(index, {source->place, request.item.x, request.item.y}, request.room);
    return true;
}

// The lock word is the place that shows the item; pos_none for rooms that lock nothing.
static ITEM_POSITION LockFor(ItemRoom room) {
    if (room == room_give) return pos_giveroom;
    // Both ranges rest on the order of the ItemRoom values. Adding or moving a room in that enum
    // can change which rooms lock.
    const bool locks = room <= room_exbox3 || (room >= room_partner && room <= room_immediacy) || room == room_tonequip;
    return locks ? pos_tonequip : pos_none;
}

bool Perform(const LockItem& request) {
    if (!CanMove(request.item, request.room)) return true;
    const int index = request.item.obj.id;
    const KItem& item = Item[index];
    // For room_tonequip and room_cailiao the item is shown where the request says. For the other
    // rooms this is replaced by the free spot found, with the item's own size.
    KUiObjAtRegion shownAt = request.item;
    if (request.room != room_tonequip && request.room != room_cailiao) {
        const auto room = OwnItems().SearchItemPosition(item.m_Width, item.m_Height, request.room);
        if (!room) {
            ShowNoticeBox(Texts::kNotEnoughSpace);
            return true;
        }
        shownAt = {request.item.obj, room->x, room->y, item.m_Width, item.m_Height};
    }

    const ITEM_POSITION lock = LockFor(request.room);
    // This comes before setLock, so a room that locks nothing leaves the item and the window
    // untouched.
    if (lock == pos_none) return true;
    OwnItems().setLock(index, lock);
    // The give room does more than set the lock word: the lock is also applied through the player,
    // and the item is put into the room's grid at the spot found above.
    if (lock == pos_giveroom) {
        ClientPlayer().ApplyLockItem(index, lock);
        OwnItems().PlaceItem(shownAt.x, shownAt.y, index, shownAt.width, shownAt.height, room_give);
    }
    // The window gets the old and the new spot, so this must follow the choice of shownAt.
    g_pGameWorld->upItemDataUi(request.item, shownAt, lock);
    return true;
}

// --- Foundry and forge ---

bool Perform(const CompoundMode1to3& request) {
    return request.mode < 1 || request.mode > 3 || SendClientCmdComp(request.items, request.mode, 0);
}

// Only tests whether the piece qualifies; nothing is dismantled here. A blue piece of level 3
// passes, while one of level 2 gets the notice and false.
bool Perform(DismantleItem request) {
    constexpr int kLowestLevel = 3;
    if (!IsItemIndex(request.item)) return true;
    const KItem& item = Item[request.item];
    if (item.IsEquipment() && item.m_Level >= kLowestLevel && item.IsBlue()) return true;
    ShowNotice(Texts::kCannotBeDismantled);
    return false;
}

// Adds up the stacks in the bag and leaves out those in other places: stacks of 20 and 15 in the
// bag and 40 in storage give 35.
static int64_t FragmentsInBag() {
    constexpr int kFragment = 425;  // the detail type of a quest item
    int64_t count = 0;
    for (const ItemListSlot& slot : OwnItems().Items()) {
        const KItem& item = Item[slot.item];
        if (slot.pos.place == pos_equiproom && item.m_Genre == ItemGenre::Quest && item.m_DetailType == kFragment)
            count += item.m_StackCount;
    }
    return count;
}

static bool RefuseForging(std::string_view why, const std::string& amount = {}) {
    ShowNotice(std::string(why) + amount);
    return false;
}

// Tests space, price table, money and fragments in that order and shows a notice for the first
// that fails. Nothing is taken from the player here.
bool Perform(ForgeItem request) {
    constexpr int kFreeColumns = 3, kFreeRows = 4;
    if (!OwnItems().SearchPosition(kFreeColumns, kFreeRows)) return RefuseForging("Need at least 12 empty slots");
    KTabFile costs;  // a row for each kind, from column 5 on one for each level: "fragments|money"
    if (!costs.Load("\\Settings\\duanzhao.txt")) return RefuseForging("Load duanzhao config failed");
    std::array<int, 2> cost{};
    // Kind 0 is in row 2 and level 1 in column 5. The sums are made in 64 bits so that a very
    // large kind or level cannot overflow.
    costs.GetInt2(int64_t{request.kind} + 2, int64_t{request.level} + 4, cost);
    const auto [fragments, money] = cost;
    // The exact price is enough in both tests: for "30|5000", 5000 money and 30 fragments pass.
    if (OwnItems().GetEquipmentMoney() < money) return RefuseForging(Texts::kForgingCostsMoney, std::to_string(money));
    return FragmentsInBag() >= fragments || RefuseForging(Texts::kForgingCostsFragments, std::to_string(fragments));
}

}  // namespace OperationKind
