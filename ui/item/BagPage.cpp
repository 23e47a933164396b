/*
 * Sizes the partner's page by the partner's level, and fetches a page's items from the core on
 * each call.
 */
#include "ui/item/BagPage.h"

#include "core/item/ZqPartnerBag.h"
#include "core/shell/GameDataKind.h"
#include "core/shell/KCoreShell.h"

BagPage BagPage::Partner() {
    const auto usable = ZqPartnerBag::UsableGrid(ZqPartnerBag::OwnLevel());
    return {pos_partnerroom, usable.width, usable.height};
}

std::vector<KUiObjAtRegion> BagPage::Items() const {
    // Without a core the page reads as an empty one.
    if (!g_pCoreShell) return {};
    return place == pos_partnerroom ? g_pCoreShell->GetGameData(GameDataKind::ExtraBagItems{}).items
                                    : g_pCoreShell->GetGameData(GameDataKind::InventoryItems{});
}
