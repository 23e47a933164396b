/*
 * Enters the functions that create the item windows into a shared table, so callers need not
 * include those windows; it has to run before the table is used.
 */
#include "game/ports/ItemPort.h"

#include "ui/WindowPorts.h"
#include "ui/item/KuiItemImmediaBoxVN.h"
#include "ui/item/KuiItemVN.h"
#include "ui/item/KuiItemdescVN.h"
#include "ui/item/unopened/KuiGridBag.h"
#include "ui/item/unopened/KuiItem_New.h"

void FillItemPort() {
    g_ItemWindows.bag = KuiItemVN::create;
    g_ItemWindows.partnerBag = KuiItemVN::createPartnerBag;
    g_ItemWindows.quickUseBar = KuiItemImmediaBoxVN::create;

    // Nothing calls these yet.
    g_ItemWindows.gridBag = KuiGridBag::create;
    g_ItemWindows.listBag = KuiItem_New::create;
    g_ItemWindows.linkTooltip = KuiItemdescVN::createForLink;
}
