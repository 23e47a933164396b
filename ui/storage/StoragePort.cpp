/*
 * Enters the `create` functions of the storage windows in `g_StorageWindows`, so that a caller
 * needs only the port and not the windows' headers; `FillStoragePort` must run before an entry is
 * used.
 */
#include "game/ports/StoragePort.h"

#include "ui/WindowPorts.h"
#include "ui/storage/KuiCompoundItem.h"
#include "ui/storage/KuistoreBoxVN.h"
#include "ui/storage/unopened/KuiWenGamgItem.h"
#include "ui/storage/unopened/Kuiduan.h"
#include "ui/storage/unopened/PartnerBagWindows.h"

void FillStoragePort() {
    g_StorageWindows.storeBox = KuistoreBoxVN::create;
    g_StorageWindows.foundry = KuiCompoundItem::create;

    // Nothing calls these yet.
    g_StorageWindows.gridPartnerBag = KuiItemEx_old::create;
    g_StorageWindows.listPartnerBag = KuiItemEx::create;
    g_StorageWindows.crafting = KuiWenGamgItem::create;
    g_StorageWindows.forging = Kuiduan::create;
}
