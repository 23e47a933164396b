#pragma once

#include "core/records/ObjRecords.h"

#include <vector>

/// One room of the storage: the box itself is page 0, its expansions follow.
struct StorePage {
    static constexpr int kCount = 4;

    int index = 0;

    ItemContainerKind Container() const { return ItemContainerKind{int(ItemContainerKind::Storage) + index}; }
    ItemRoom Room() const { return ItemRoom{room_repository + index}; }
    std::vector<KUiObjAtRegion> Items() const;  ///< in the core's order

    bool operator==(const StorePage&) const = default;
};

/// What the server last said of the storage.
struct StoreState {
    unsigned expansions = 0;  ///< bit n: page n + 1 is owned
    bool locked = false;

    static StoreState Now();
    static int Money();

    bool Offers(StorePage page) const { return !locked && (page.index == 0 || expansions >> (page.index - 1) & 1); }
    StorePage FirstExpansion() const;  ///< that is owned, else the very first

    bool operator==(const StoreState&) const = default;
};
