// Nothing calls these yet.

#pragma once

#include "ui/common/SmallDialog.h"

/// Asks whether to remove the code. There is no request for that, and no button opens it.
class KuiDelLockChestVN : public SmallDialog {
public:
    static KuiDelLockChestVN* create(OnClose onClose = {}) {
        return engine::make<KuiDelLockChestVN>(std::move(onClose));
    }
    bool init(OnClose);
};
