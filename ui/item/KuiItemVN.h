#pragma once

#include "ui/item/BagArranger.h"
#include "ui/item/KuiItem.h"

class CaptionLabel;

/// The bag: six by ten cells, the money, and buttons that arrange it and open the partner bag, which is a second such window.
class KuiItemVN : public KuiItem, public PartnerBagWindow, public MovableWindow {
public:
    static KuiItemVN* create(BagKind, OnClose);
    static KuiItemVN* createPartnerBag(OnClose);
    bool init(BagKind, const BagPage&, OnClose);

    void PlaceBesideInventory(engine::Node* bag) override;
    void UpdateExtensionItem(const KUiObjAtRegion& item, bool added) override { UpdateItem(item, added); }
    void setCanMove(bool canMove) override { SetDraggable(canMove); }
    void update(engine::Seconds) override;

private:
    bool IsPartnerBag() const { return page().place == pos_partnerroom; }
    void AddButtons();
    void CoverClosedCells();
    void ShowMoney();

    void onTouchItem(const KUiItemdObject&) override;
    void expansionCallback();
    void autoArrangeCallBackFunc();
    void dispatchNextArrangeMove();

    BagKind m_kind = BagKind::Plain;
    CaptionLabel *m_money = nullptr, *m_coins = nullptr;
    engine::MenuItem* m_arrange = nullptr;
    BagArranger m_arranger;
};
