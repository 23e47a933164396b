/*
 * Declares a KuiItem grid window that serves both as the main bag and as the partner bag; the page
 * given to init() decides which, and the kind decides whether it has buttons.
 */
#pragma once

#include "ui/item/BagArranger.h"
#include "ui/item/KuiItem.h"
#include "ui/item/StallControls.h"

class CaptionLabel;

/// The bag: six by ten cells, the money, and buttons that arrange it, keep a stall and open the partner bag, which is a second such window.
class KuiItemVN : public KuiItem, public PartnerBagWindow, public MovableWindow {
public:
    static KuiItemVN* create(BagKind, OnClose);
    static KuiItemVN* createPartnerBag(OnClose);
    bool init(BagKind, const BagPage&, OnClose);

    void PlaceBesideInventory(engine::Node* bag) override;
    void UpdateExtensionItem(const KUiObjAtRegion& item, bool added) override { UpdateItem(item, added); }
    void setCanMove(bool canMove) override { SetDraggable(canMove); }
    void update(engine::Seconds) override;

    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;

private:
    bool IsPartnerBag() const { return page().place == pos_partnerroom; }
    // Also false where there are no stall controls, so m_stall may be used without a further test
    // once this is true.
    bool IsPricing() const { return m_stall && m_stall->IsPricing(); }
    void AddButtons();
    void CoverClosedCells();
    void ShowMoney();

    void onTouchItem(const KUiItemdObject&) override;
    void expansionCallback();
    void autoArrangeCallBackFunc();
    void dispatchNextArrangeMove();

    BagKind m_kind = BagKind::Plain;
    CaptionLabel *m_money = nullptr, *m_coins = nullptr;
    // Null until AddButtons() runs, and for good beside the foundry.
    engine::MenuItem* m_arrange = nullptr;
    BagArranger m_arranger;
    // Optional because it can be built only after the grid exists, and is left empty in the
    // partner bag and beside the foundry.
    std::optional<StallControls> m_stall;
};
