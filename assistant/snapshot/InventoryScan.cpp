/*
 * Sums up what the player owns and lists the carried items for scripts. Update works every 250 ms
 * while some setting needs the inventory, and otherwise forgets everything. Refresh walks the item
 * list once, feeding the totals and, through ListCarried, a cache whose entries are reused by
 * position. A change in the totals pushes an InventoryChanged event. Publish copies totals and
 * items into a snapshot and gives each copied item its token.
 */
#include "assistant/snapshot/InventoryScan.h"

#include "assistant/ItemKinds.h"
#include "assistant/MatchName.h"
#include "assistant/ScreenPort.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/snapshot/EventQueue.h"
#include "assistant/snapshot/GroundScan.h"
#include "assistant/snapshot/ServerReports.h"
#include "assistant/snapshot/Tokens.h"
#include "core/item/KItem.h"
#include "core/player/OwnItems.h"

#include <utility>

bool IsCarried(ITEM_POSITION place) { return IsAtHand(place) || place == pos_partnerroom; }

// A stack with a negative count holds 0 pieces, and Refresh leaves such items out.
int PiecesOf(const KItem& item) { return item.m_Stackable ? std::max(item.m_StackCount, 0) : 1; }

std::string FoldedNameOf(const KItem& item) {
    constexpr size_t kLongest = 127;
    // Cut after folding, so the limit applies to the folded bytes.
    return NormalizeMatchName(item.m_Name).substr(0, kLongest);
}

namespace {

// One setting is enough to keep the inventory maintained. A new feature that reads it must be
// added here, or it finds the totals empty while all the others are off.
bool WantsInventory(const AutoSettings& settings) {
    const PCAutoRecoverySettings& recovery = settings.Recovery;
    const PCAutoSupportSettings& town = settings.Support;
    const RUAutoSettings& ru = settings.RU;
    const bool forRecovery =
        recovery.LifeAuto || recovery.ManaAuto || recovery.PortalLifeLess || recovery.PortalManaLess ||
        recovery.PortalNoLifeMedicine || recovery.PortalNoManaMedicine || recovery.PortalHighMoney ||
        recovery.PortalDamagedEquipment || recovery.PortalInventoryCondition || recovery.AntiPoison ||
        recovery.EnchaseExp || recovery.RepairEquipment || recovery.EatBloodWhenFull;
    const bool forTown = town.BackToTown || town.LogisticTrain || town.SellItem || town.MoveItem || town.BuyHP ||
                         town.BuyMP || town.BuyAntidote || town.BuyPortal || town.UseTravelTalisman ||
                         town.WithdrawMoney || town.KeepMoney || town.GoDriver || town.GoMap;
    return WantsPickups(settings) || forRecovery || forTown || ru.Train.ReturnWrongMap || ru.Train.TownPortalNoMoney ||
           ru.Loot.SortInventory || ru.Loot.SortStorage || ru.Npc.Enable;
}

// Adds in 64 bits and stops at the top: 2147483600 + 100 gives 2147483647 instead of wrapping
// round.
int SaturatedSum(int a, int b) { return static_cast<int>(std::min<int64_t>(int64_t{a} + b, INT32_MAX)); }

/// Counts the life or the mana medicines.
class MedicineCount {
public:
    MedicineCount(AutoItemKind kind, bool isBought, std::string_view name)
        : m_kind(kind), m_isBought(isBought), m_name(isBought ? NormalizeMatchName(name) : "") {}

    // Every medicine of the kind counts as carried, but only the one that the settings want bought
    // counts as configured. The caller passes the folded name from the cache, which spares folding
    // it again.
    void AddCarried(const KItem& item, std::string_view foldedName) {
        if (!IsAutoItemOfKind(item, m_kind)) return;
        carried = SaturatedSum(carried, PiecesOf(item));
        if (IsConfigured(foldedName)) configured = SaturatedSum(configured, PiecesOf(item));
    }
    void AddStored(const KItem& item) {
        // The name is folded last, after the cheaper tests, because stored items have no cached
        // one.
        if (m_isBought && IsAutoItemOfKind(item, m_kind) && IsConfigured(FoldedNameOf(item)))
            stored = SaturatedSum(stored, PiecesOf(item));
    }

    int carried = 0, configured = 0, stored = 0;

private:
    bool IsConfigured(std::string_view foldedName) const {
        // Without a configured name any medicine of the kind will do; if buying is off, none
        // counts.
        return m_isBought && (m_name.empty() || m_name == foldedName);
    }

    AutoItemKind m_kind;
    bool m_isBought;
    std::string m_name;
};

int DurabilityPercent(const KItem& item) {
    // What cannot wear out counts as 100, so it never lowers the minimum.
    if (!item.IsEquipment() || item.GetMaxDurability() < 1 || item.m_Durability < 0) return 100;
    // Rounds down: 7 of 30 gives 700 / 30 = 23. The product needs 64 bits, and the result stops at
    // 100.
    return static_cast<int>(std::min<int64_t>(int64_t{item.m_Durability} * 100 / item.GetMaxDurability(), 100));
}

// A statement of the same money is no change.
bool Differs(AutoSnapshotInventory a, const AutoSnapshotInventory& b) {
    // Changes only the copy, so that the comparison covers every field but this one.
    a.money_sync_revision = b.money_sync_revision;
    return a != b;
}

}  // namespace

void InventoryScan::Update(uint32_t now, const AutoSettings& settings, EventQueue& events) {
    constexpr uint32_t kPeriodMs = 250;
    // Resetting the whole object also drops the old totals, so the first refresh after a pause has
    // nothing to compare with and pushes no event.
    if (!WantsInventory(settings)) {
        *this = {};
        return;
    }
    if (!m_time.TakeTurn(now, kPeriodMs)) return;

    // Refresh runs before the exchange, and `before` is empty on the first pass.
    const auto before = std::exchange(m_totals, Refresh(settings.Support));
    if (before && Differs(*before, *m_totals))
        events.Push({.timestamp_ms = now,
                     .type = AutoEventType::InventoryChanged,
                     .value1 = m_totals->free_cells,
                     .value2 = m_totals->carry_money,
                     .value3 = m_totals->min_durability_percent,
                     .value4 = SaturatedSum(m_totals->life_items, m_totals->mana_items)});
}

AutoSnapshotInventory InventoryScan::Refresh(const PCAutoSupportSettings& town) {
    constexpr int kRefreshesUntilStorageIsKnown = 3;
    const bool isStorageOpen = g_pScreen->CheckOpenUI(ServiceWindow::StoreBox);
    // Counts refreshes in a row with the box open. At 250 ms each, a box first seen open at 0 ms
    // counts as known at 500 ms; closing it starts the count again.
    m_storageOpenRefreshes = isStorageOpen ? std::min(m_storageOpenRefreshes + 1, kRefreshesUntilStorageIsKnown) : 0;

    const KItemList& items = ClientPlayer().m_ItemList;
    MedicineCount life(AutoItemKind::Life, town.BuyHP, town.BuyHPName);
    MedicineCount mana(AutoItemKind::Mana, town.BuyMP, town.BuyMPName);
    int antidotes = 0, portals = 0, durability = 100;
    size_t listed = 0;
    for (const ItemListSlot& slot : items.Items()) {
        const KItem& item = Item[slot.item];
        // Worn equipment is not listed among the carried items, so its wear is taken into account
        // here.
        if (slot.pos.place == pos_equip) durability = std::min(durability, DurabilityPercent(item));
        // Stored medicines are counted only while the box is open; otherwise their totals are 0.
        if (slot.pos.place == pos_repositoryroom && isStorageOpen) {
            life.AddStored(item);
            mana.AddStored(item);
        }
        if (!IsCarried(slot.pos.place) || PiecesOf(item) < 1) continue;

        // The reference holds only until the next call, which may grow the vector and move its
        // entries.
        const Carried& carried = ListCarried(listed++, slot);
        life.AddCarried(item, carried.record.normalized_name);
        mana.AddCarried(item, carried.record.normalized_name);
        if (IsAutoItemOfKind(item, AutoItemKind::Antidote)) antidotes = SaturatedSum(antidotes, PiecesOf(item));
        if (carried.isPortal) portals = SaturatedSum(portals, PiecesOf(item));
        durability = std::min(durability, DurabilityPercent(item));
    }
    // Drops the entries left over from a longer list.
    m_items.resize(listed);

    const int freeCells = items.GetFreePositionCount(1, 1, room_equiproom);
    return {.money_sync_revision = ZqAutoMoneySyncRevision,
            .life_items = life.carried,
            .mana_items = mana.carried,
            .antidotes = antidotes,
            .town_portals = portals,
            .free_cells = freeCells,
            .carry_money = items.GetEquipmentMoney(),
            .storage_money = items.Room(room_repository).Money(),
            .configured_life_items = life.configured,
            .configured_mana_items = mana.configured,
            .configured_storage_life_items = life.stored,
            .configured_storage_mana_items = mana.stored,
            .min_durability_percent = durability,
            .full = freeCells < 1,
            .storage_items_known = m_storageOpenRefreshes == kRefreshesUntilStorageIsKnown};
}

const InventoryScan::Carried& InventoryScan::ListCarried(size_t position, const ItemListSlot& slot) {
    // `listed` grows by one for each call, so the position is at most one past the last entry.
    if (position == m_items.size()) m_items.emplace_back();
    Carried& carried = m_items[position];
    const KItem& item = Item[slot.item];
    AutoSnapshotItem& record = carried.record;

    // Folding takes long, and most items are where they were.
    if (carried.index != slot.item || record.uid != item.m_ID || record.name != item.m_Name) {
        // Runs only for another slot, id or name; otherwise the folded name and the portal flag
        // from the last refresh still hold.
        carried.index = slot.item;
        carried.isPortal = IsAutoItemOfKind(item, AutoItemKind::TownPortal);
        record.name = item.m_Name;
        record.normalized_name = FoldedNameOf(item);
    }
    // The right side is complete before it is assigned, so both names move out of the record and
    // back without being copied. The remaining fields are fresh each time, and the token returns
    // to 0.
    record = {.uid = item.m_ID,
              .genre = static_cast<int>(item.m_Genre),
              .detail = item.m_DetailType,
              .particular = item.m_ParticularType,
              .level = item.m_Level,
              .series = item.m_Series,
              .place = slot.pos.place,
              .x = slot.pos.x,
              .y = slot.pos.y,
              .width = item.m_Width,
              .height = item.m_Height,
              .stack = PiecesOf(item),
              .durability = item.m_Durability,
              .max_durability = item.GetMaxDurability(),
              .name = std::move(record.name),
              .normalized_name = std::move(record.normalized_name)};
    return carried;
}

void InventoryScan::Publish(KAutoSnapshot& snapshot, Tokens& tokens) const {
    snapshot.inventory = m_totals.value_or(AutoSnapshotInventory{});
    snapshot.inventory_sample_ms = m_time.last;
    // The list ends at kMaxItems, whereas the totals count every carried item.
    snapshot.items.resize(std::min(m_items.size(), KAutoSnapshot::kMaxItems));
    for (size_t at = 0; at < snapshot.items.size(); at++) {
        // `item` refers to the snapshot's copy, so the token set below does not reach the cached
        // record.
        AutoSnapshotItem& item = snapshot.items[at] = m_items[at].record;
        item.token =
            tokens.RegisterToken(AutoTokenKind::InventoryItem, at,
                                 {m_items[at].index, item.uid, static_cast<ITEM_POSITION>(item.place), item.x, item.y});
    }
}
