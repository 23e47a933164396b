#include "game/ports/ItemPort.h"

#include "ui/WindowPorts.h"
#include "ui/item/KuiGridBag.h"
#include "ui/item/KuiItemImmediaBoxVN.h"
#include "ui/item/KuiItemVN.h"
#include "ui/item/KuiItem_New.h"
#include "ui/item/KuiItemdescVN.h"

void FillItemPort() {
    g_ItemWindows.bag = KuiItemVN::create;
    g_ItemWindows.gridBag = KuiGridBag::create;
    g_ItemWindows.listBag = KuiItem_New::create;
    g_ItemWindows.partnerBag = KuiItemVN::createPartnerBag;
    g_ItemWindows.quickUseBar = KuiItemImmediaBoxVN::create;
    g_ItemWindows.linkTooltip = KuiItemdescVN::createForLink;
}
