#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"
#include "assistant/snapshot/Scan.h"
#include "core/item/ItemSlots.h"

#include <optional>

class EventQueue;
class KItem;
class Tokens;
struct AutoSettings;
struct PCAutoSupportSettings;

bool IsCarried(ITEM_POSITION);  ///< in the bag, the partner bag or on the quick-use bar
int PiecesOf(const KItem&);
std::string FoldedNameOf(const KItem&);

/// What the player carries, wears and has in the storage box.
class InventoryScan {
public:
    void Update(uint32_t now, const AutoSettings&, EventQueue&);
    void Publish(KAutoSnapshot&, Tokens&) const;
    bool IsMaintained() const { return m_totals.has_value(); }  ///< some setting needs it

private:
    struct Carried : Cached<AutoSnapshotItem> {
        bool isPortal = false;  ///< kept with the folded name, on which it may depend
    };

    AutoSnapshotInventory Refresh(const PCAutoSupportSettings&);
    const Carried& ListCarried(size_t position, const ItemListSlot&);

    std::optional<AutoSnapshotInventory> m_totals;
    std::vector<Carried> m_items;
    int m_storageOpenRefreshes = 0;
    RefreshTime m_time;
};
