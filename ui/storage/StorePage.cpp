/*
 * Reads the contents of a storage page and the state of the storage from the core at each call,
 * keeping no copy.
 */
#include "ui/storage/StorePage.h"

#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"
#include "ui/item/ItemActions.h"

#include <bit>

std::vector<KUiObjAtRegion> StorePage::Items() const {
    using namespace GameDataKind;
    if (!g_pCoreShell) return {};
    switch (Room()) {
        case room_exbox1: return g_pCoreShell->GetGameData(StorageBox2Items{}).items;
        case room_exbox2: return g_pCoreShell->GetGameData(StorageBox3Items{}).items;
        case room_exbox3: return g_pCoreShell->GetGameData(StorageBox4Items{}).items;
        default: return g_pCoreShell->GetGameData(StorageBoxItems{}).items;
    }
}

// Without an own character no expansion counts as owned.
StoreState StoreState::Now() { return {OwnNpc() ? OwnNpc()->m_nStoreBoxMask : 0u, IsStorageLocked()}; }

int StoreState::Money() { return ClientPlayer().m_ItemList.Room(room_repository).Money(); }

// The lowest set bit is the first owned page: a mask of 4 gives page 3. Zero is handled apart, as
// it has no set bit to count to.
StorePage StoreState::FirstExpansion() const { return {expansions ? std::countr_zero(expansions) + 1 : 1}; }
