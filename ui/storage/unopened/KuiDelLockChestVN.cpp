// Nothing calls these yet.

#include "ui/storage/unopened/KuiDelLockChestVN.h"

// Builds a small dialog on its frame picture, with the usual confirm and cancel answers side by
// side.
bool KuiDelLockChestVN::init(OnClose onClose) {
    if (!SmallDialog::init("\\ui\\chestlock\\dellockchest.spr", std::move(onClose))) return false;
    AddAnswers({-34, 17}, {34, 17}, {kUsualAnswers.confirm, kUsualAnswers.cancel, true});
    return true;
}
