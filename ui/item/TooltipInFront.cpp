#include "ui/item/TooltipInFront.h"

#include "game/windows/WindowKinds.h"
#include "ui/common/GameWindow.h"
#include "ui/item/KuiItemdescVN.h"

void KeepTooltipInFront(GameWindow& window) {
    const bool isBoxShown = window.parent() && window.parent()->child(int(WorldWindowTag::MessageBox));
    if (window.IsDialogOpen(kItemTooltipTag) && !isBoxShown)
        window.setZ(kWindowZ + 1);
    else if (window.z() > kWindowZ)
        window.setZ(kWindowZ - 1);
}
