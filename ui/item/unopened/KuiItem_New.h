// Nothing calls these yet.

#pragma once

#include "game/ports/ItemPort.h"
#include "ui/item/ItemCellList.h"
#include "ui/item/unopened/OlderBagControls.h"

/// The older bag as a list of equal cells. It lists the items when it opens and when its arrange button is pressed; in between
/// only colours and counts follow the core.
class KuiItem_New : public GameWindow, public BagWindow {
public:
    static KuiItem_New* create(BagKind, OnClose onClose);
    bool init(OnClose onClose);

    void UpdateItemOrDer(const KUiObjAtRegion&, bool locked) override;
    void clearContextItemAction() override;
    void update(engine::Seconds) override;
    bool touchBegan(const engine::Touch&) override;

private:
    void ListItems();
    void AddPartnerBagButton();
    void touchBtnEvent_zimudai(engine::Node& button);
    void selectedItemEvent(const KUiItemdObject&);

    OlderBagControls m_controls{*this};
    std::optional<ItemCellList> m_list;
    std::vector<int> m_listed;
};
