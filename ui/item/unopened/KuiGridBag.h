// Nothing calls these yet.

#pragma once

#include "ui/item/KuiItem.h"
#include "ui/item/unopened/OlderBagControls.h"

/// The older bag with a grid. A tap chooses an item for the buttons beside it, and shows its plain tooltip next to that of the
/// piece which it would replace.
class KuiGridBag : public KuiItem {
public:
    static KuiGridBag* create(BagKind, OnClose onClose);
    bool init(OnClose onClose);

    void UpdateData() override;
    void UpdateItem(const KUiObjAtRegion&, bool added) override;
    void clearContextItemAction() override;
    void update(engine::Seconds) override;
    void touchEnded(const engine::Touch&) override;

private:
    void onTouchItem(const KUiItemdObject&) override;
    void autoArrangeCallBackFunc(engine::Node& button);

    OlderBagControls m_controls{*this};
};
