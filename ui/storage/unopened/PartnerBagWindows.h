// Nothing calls these yet.

#pragma once

#include "game/ports/ItemPort.h"
#include "ui/storage/unopened/OlderStore.h"

/// The older partner bag, as a list.
class KuiItemEx : public OlderStore, public PartnerBagWindow {
public:
    static KuiItemEx* create(OnClose);
    bool init(Form, OnClose);

    void UpdateExtensionItem(const KUiObjAtRegion& item, bool added) override { ShowChange(&item, added); }

private:
    bool IsUsable() const override;
};

/// The same as a grid.
class KuiItemEx_old : public KuiItemEx {
public:
    static KuiItemEx_old* create(OnClose);
};
