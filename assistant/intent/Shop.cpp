// Buying, selling and repairing in the shop that is open.

#include "assistant/MatchName.h"
#include "assistant/intent/IntentRules.h"
#include "assistant/intent/KAutoIntentExecutor.h"
#include "assistant/native/EquipmentRules.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/snapshot/InventoryScan.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"
#include "core/send/ShopBuy.h"

/// By its number if the shop has that, else by a name that only one has; with neither, the first of the kind.
static std::optional<OfferedGoods> FindShopGoods(AutoItemKind kind, int goodsNumber, std::string_view name) {
    // Both names are folded before they are compared, so differences that the folding removes do
    // not matter.
    const std::string folded = NormalizeMatchName(name);
    for (const OfferedGoods& goods : OpenShopGoods(kind)) {
        if (goodsNumber < 1 && folded.empty()) return goods;
        if (goodsNumber < 1 || goods.goodsNumber != goodsNumber) continue;
        // A name given with the number must fit too. If goods number 5 now bears another name, it
        // is passed over and the search by name below decides.
        if (folded.empty() || NormalizeMatchName(goods.item->m_Name) == folded) return goods;
    }
    return FindGoodsByName(name, kind);
}

// Fills in a price only where the shop is open and the medicine is lacking. With a wished count of
// 10, a stock of 9 gets a price and a stock of 10 does not; then the price is marked unknown and
// set to 0. A negative price is raised to 0.
void KAutoIntentExecutor::PopulateMedicinePrices(const PCAutoSupportSettings& town, KAutoSnapshot& snapshot) {
    AutoSnapshotUi& ui = snapshot.ui;
    const auto priceOf = [&](bool isLacking, AutoItemKind kind, int goodsNumber, std::string_view name) {
        const auto goods = ui.shop_open && isLacking ? FindShopGoods(kind, goodsNumber, name) : std::nullopt;
        return std::pair(goods.has_value(), goods ? std::max(goods->item->m_Price, 0) : 0);
    };
    std::tie(ui.buy_hp_price_known, ui.buy_hp_unit_price) =
        priceOf(town.BuyHP && snapshot.inventory.configured_life_items < town.BuyHPCount, AutoItemKind::Life,
                town.BuyHPGoodsId, town.BuyHPName);
    std::tie(ui.buy_mp_price_known, ui.buy_mp_unit_price) =
        priceOf(town.BuyMP && snapshot.inventory.configured_mana_items < town.BuyMPCount, AutoItemKind::Mana,
                town.BuyMPGoodsId, town.BuyMPName);
}

namespace IntentRules {

using enum KAutoActionResult;

// The purchase deadline is renewed by WatchPurchase as pieces arrive, so 8 seconds is the longest
// wait without a new piece, not for the whole purchase.
constexpr ActionTiming kPurchase{8000, 800}, kService{8000, 1000};

static bool IsShopOf(const KAutoIntent& intent, const AutoSnapshotUi& ui) {
    // The epoch ties an intent to one opening of the shop, so an intent made for an earlier one
    // does nothing in the next.
    return ui.shop_open && intent.context_epoch == ui.shop_epoch;
}

// --- Counting what has been bought -----------------------------------------------------------------------------------

static AutoBuyGoodsRecord RecordOf(const KItem& item) {
    // The name is stored folded, as the snapshot's normalized names are compared with it directly.
    return {static_cast<int>(item.m_Genre),
            item.m_DetailType,
            item.m_ParticularType,
            item.m_Level,
            item.m_Series,
            FoldedNameOf(item)};
}

// Only equipment comes in several series, and a portal has no levels. There the shop shows what the table has, and the bag what
// the server has sent.
static bool Matches(const AutoBuyGoodsRecord& goods, const AutoBuyGoodsRecord& item) {
    // For example, a portal recorded with level 1 matches one of level 0 in the bag, while a
    // medicine of another level does not. An empty name in the record fits any item.
    const auto genre = static_cast<ItemGenre>(goods.genre);
    return goods.genre == item.genre && goods.detail == item.detail && goods.particular == item.particular &&
           (goods.level == item.level || genre == ItemGenre::TownPortal) &&
           (goods.series == item.series || genre != ItemGenre::Equipment) &&
           (goods.name.empty() || goods.name == item.name);
}

// Counts in the live bag, by pieces and not by slots: stacks of 5 and 3 give 8. Items that are not
// carried are left out.
static int64_t CountBagGoods(const AutoBuyGoodsRecord& goods) {
    int64_t pieces = 0;
    for (const ItemListSlot& slot : OwnItems().Items())
        if (IsCarried(slot.pos.place) && Matches(goods, RecordOf(Item[slot.item]))) pieces += PiecesOf(Item[slot.item]);
    return pieces;
}

// The same count from the snapshot, which may be older than the live bag. WatchPurchase takes the
// larger of the two once the purchase has stopped for lack of space.
static int64_t CountSnapshotGoods(const KAutoSnapshot& snapshot, const AutoBuyGoodsRecord& goods) {
    int64_t pieces = 0;
    for (const AutoSnapshotItem& item : snapshot.items)
        if (Matches(goods, {item.genre, item.detail, item.particular, item.level, item.series, item.normalized_name}))
            pieces += item.stack;
    return pieces;
}

// --- Buying ----------------------------------------------------------------------------------------------------------

bool IsMedicineConfigured(const PCAutoSupportSettings& town, int itemKind) {
    // Life and mana also need a name in the settings, antidotes and portals only a switch and a
    // count. Any other kind is not configured.
    switch (static_cast<AutoItemKind>(itemKind)) {
        case AutoItemKind::Life: return town.BuyHP && town.BuyHPCount > 0 && !town.BuyHPName.empty();
        case AutoItemKind::Mana: return town.BuyMP && town.BuyMPCount > 0 && !town.BuyMPName.empty();
        case AutoItemKind::Antidote: return town.BuyAntidote && town.BuyAntidoteCount > 0;
        case AutoItemKind::TownPortal: return town.BuyPortal && town.BuyPortalCount > 0;
        default: return false;
    }
}

static KAutoActionResult SendPurchase(const OfferedGoods& goods, int amount) {
    // A size of 0 is treated as one cell, so that the search for a place has a real size to work
    // with.
    const int width = std::max(goods.item->m_Width, 1), height = std::max(goods.item->m_Height, 1);
    // Several pieces at once are possible only for goods of a single cell; 3 pieces of goods that
    // are 1 by 2 are refused here.
    if (amount > 1 && (width > 1 || height > 1)) return ItemUnavailable;
    const auto cell = OwnItems().SearchPosition(width, height);
    // A first cell is needed as the target, and it has to lie in the bag. There must also be as
    // many free places as pieces, since possible stacking is not counted on.
    if (!cell || cell->place != pos_equiproom ||
        OwnItems().GetFreePositionCount(width, height, room_equiproom) < amount)
        return InventoryBlocked;
    // Multiplied in 64 bits: 1000 pieces at 3,000,000 make 3,000,000,000, which would overflow 32
    // bits and could pass for an affordable sum.
    if (int64_t{goods.item->m_Price} * amount > OwnItems().GetEquipmentMoney()) return NotEnoughMoney;

    const ShopBuyTarget target{pos_equiproom, static_cast<uint8_t>(cell->x), static_cast<uint8_t>(cell->y), width,
                               height};
    return SendClientCmdBuyAtChecked(OpenShopId(), goods.column, amount, target) ? Succeeded : CommandRefused;
}

static Verdict Buy(const Dispatch& job, AutoItemKind kind, int amount) {
    const KAutoIntent& intent = job.intent;
    const AutoSnapshotUi& ui = job.snapshot.ui;
    if (!IsShopOf(intent, ui) || ui.trade_open || ui.shop_id < 0) return Refuse(WrongInterfaceState);
    if (OwnItems().IsLockOperation()) return Refuse(InventoryBlocked);
    // A name that folds to nothing would look to FindShopGoods like no name at all, and without a
    // number the first goods of the kind would be bought.
    if (!intent.item_name.empty() && NormalizeMatchName(intent.item_name).empty()) return Refuse(InvalidRequest);

    const auto goods = FindShopGoods(kind, intent.goods_id, intent.item_name);
    if (!goods) return Refuse(ItemUnavailable);
    // The snapshot may be older than the shop that is open now, and SendPurchase buys from the
    // open one.
    if (OpenShopId() != ui.shop_id) return Refuse(WrongInterfaceState);
    const AutoBuyGoodsRecord record = RecordOf(*goods->item);
    // Has to be counted before sending, so that pieces of this purchase do not slip into the
    // baseline.
    const int64_t before = CountBagGoods(record);
    if (const auto result = SendPurchase(*goods, amount); result != Succeeded) return Refuse(result);

    // The target is not in a pool, hence the index of -1.
    PendingAction& action = job.Begin(kPurchase, goods->item->m_ID, -1);
    action.intent.item_kind = static_cast<int>(kind);
    // The amount as it was sent, perhaps less than was asked; WatchPurchase waits for exactly this
    // many.
    action.intent.amount = amount;
    // The sequence number is read after sending, so it belongs to this purchase. The best count
    // starts at the baseline.
    action.purchase = {GetClientShopBuySequence(), record, before, before};
    return Started(action);
}

Verdict BuyGoods(const Dispatch& job) {
    using enum AutoItemKind;
    const KAutoIntent& intent = job.intent;
    const auto kind = static_cast<AutoItemKind>(intent.item_kind);
    const bool lacksName = (kind == Life || kind == Mana) && intent.item_name.empty();
    // The range relies on the order of AutoItemKind, from Life to TownPortal. Life and mana need a
    // name even if a goods number is given.
    if (kind < Life || kind > TownPortal || intent.amount < 1 || intent.goods_id < 0 || lacksName)
        return Refuse(InvalidRequest);
    if (!IsMedicineConfigured(job.settings.Support, intent.item_kind)) return Refuse(DisabledBySettings);
    return Buy(job, kind, std::min(intent.amount, kMostPiecesAtOnce));
}

Verdict BuyNamedItem(const Dispatch& job) {
    const KAutoIntent& intent = job.intent;
    const RUAutoNpcSettings& npc = job.settings.RU.Npc;
    // The script can buy only the item that the settings name; both names are folded, so their
    // spelling may differ as far as the folding allows.
    const bool isWanted = npc.Enable && npc.BuyNpcItem && npc.BuyCount > 0 && !npc.NpcItemName.empty() &&
                          NormalizeMatchName(npc.NpcItemName) == NormalizeMatchName(intent.item_name);
    if (!isWanted || intent.item_name.empty() || intent.amount < 1 || intent.goods_id < 0)
        return Refuse(InvalidRequest);
    // A single piece per intent, whatever amount was asked. Buy records this 1, so the action ends
    // with the first piece.
    return Buy(job, AutoItemKind::None, 1);
}

Ending WatchPurchase(const Watch& watch) {
    PendingAction::Purchase& purchase = watch.action.purchase;
    // A different number means that another purchase has begun since, and its pieces must not be
    // counted for this one.
    if (!purchase.buySequence || purchase.buySequence != GetClientShopBuySequence()) return Busy;

    // The snapshot's items may be too old to show the last piece before the bag was full.
    const bool hasStopped = DidClientShopBuyStopForNoSpace(purchase.buySequence);
    const int64_t have =
        std::max(CountSnapshotGoods(watch.snapshot, purchase.goods), hasStopped ? CountBagGoods(purchase.goods) : 0);
    // Tested before the stop for lack of space, so a purchase whose last piece filled the bag
    // still succeeds. With a baseline of 4 and an amount of 3, it ends at 7.
    if (have >= purchase.buyBaseline + watch.action.intent.amount) return Succeeded;
    // Only a new best renews the deadline. Going from 4 to 5 gives another 8 seconds; staying at
    // 5, or losing a piece and getting it back, gives none.
    if (have > purchase.buyBestCount) {
        purchase.buyBestCount = have;
        watch.action.deadlineMs = watch.snapshot.now_ms + kPurchase.deadlineMs;
    }
    return hasStopped ? Ending(InventoryBlocked) : std::nullopt;
}

Ending WatchGoods(const Watch& watch) {
    // The purchase is judged first, so a shop that closes just as the last piece arrives does not
    // spoil the success.
    if (const Ending ending = WatchPurchase(watch)) return ending;
    return IsShopOf(watch.action.intent, watch.snapshot.ui) ? std::nullopt : Ending(WrongInterfaceState);
}

// --- Selling and repairing -------------------------------------------------------------------------------------------

static bool CanBeServed(const Dispatch& job) {
    // Selling and repairing need the shop for which the intent was made, still open under the same
    // id, of the NPC kind and not dynamic. A trade or a locked bag rules them out.
    const AutoSnapshotUi& ui = job.snapshot.ui;
    return IsShopOf(job.intent, ui) && !ui.trade_open && ui.shop_kind == AutoSnapshotUi::kNpcShop &&
           OpenShopId() == ui.shop_id && !IsOpenShopDynamic() && !OwnItems().IsLockOperation();
}

// Called after the request has gone out, with the item that was chosen. Its id serves WatchSale,
// and its index and durability serve WatchRepair.
static Verdict AwaitService(const Dispatch& job, int item) {
    PendingAction& action = job.Begin(kService, Item[item].m_ID, item);
    action.start.durability = Item[item].m_Durability;
    return Started(action);
}

Verdict SellItem(const Dispatch& job) {
    if (!CanBeServed(job) || !job.settings.Support.SellItem) return Refuse(WrongInterfaceState);
    // SellOneBlueItem chooses by the pickup and loot settings and writes its choice here. One
    // intent sells one item, so a full bag takes several.
    int item = 0;
    return SellOneBlueItem(job.settings.Pick, job.settings.RU.Loot, &item) ? AwaitService(job, item)
                                                                           : Refuse(ItemUnavailable);
}

// Searched by id, as the item may no longer be under its old index. The sale is over as soon as
// the item is not in the bag.
Ending WatchSale(const Watch& watch) { return EndsIf(PlaceOfItem(watch.action.stableId) != pos_equiproom); }

Verdict RepairEquipment(const Dispatch& job) {
    if (!CanBeServed(job) || !job.settings.Recovery.RepairEquipment) return Refuse(WrongInterfaceState);
    int item = 0;
    if (RepairOneDamagedEquipment(&item)) return AwaitService(job, item);
    // The index tells why nothing was repaired: if an item was found, the money was lacking; if it
    // is still 0, there was nothing to repair.
    return Refuse(IsItemIndex(item) ? NotEnoughMoney : ItemUnavailable);
}

Ending WatchRepair(const Watch& watch) {
    const KItem& item = Item[watch.action.index];
    // The id guards against another item that has taken the same index. A rise from 12 to 40 ends
    // the action; it need not reach the maximum.
    return EndsIf(item.m_ID == watch.action.stableId && item.m_Durability > watch.action.start.durability);
}

}  // namespace IntentRules
