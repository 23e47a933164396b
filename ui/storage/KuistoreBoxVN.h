#pragma once

#include "game/ports/StoragePort.h"
#include "ui/common/GameWindow.h"
#include "ui/storage/StoreItemList.h"

class CaptionLabel;

/// The storage: four pages of items, the stored money, and the buttons of its code. It sends nothing itself: items move by
/// their tooltips, money by the money input, and it follows what the core then has.
class KuistoreBoxVN : public GameWindow, public StoreBoxWindow {
public:
    static KuistoreBoxVN* create(OnClose);
    bool init(OnClose);

    // --- From the core. However many notices come in a frame, the page is filled once ---
    void UpdateItem(const KUiObjAtRegion*, bool added) override;
    void UpdateExItem(const KUiObjAtRegion&, bool added, ItemContainerKind expansion) override;
    void update(engine::Seconds) override;

    // --- For the tooltip of an item in the bag ---
    ItemRoom GetCurRoom() const override { return m_page.Room(); }
    bool storePageAvailable() const override { return StoreState::Now().Offers(m_page); }

    // --- A finger taps an item, or drags the window by the rest of its frame ---
    bool touchBegan(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;

private:
    void AddButtons();
    void ShowPage(StorePage);
    void rebuildStoreTabs();
    void updateCurrentPageItem(const KUiObjAtRegion*, bool added);

    void sendMoneyCallBackFunc();
    void getmoneyCallBackFunc();
    void Lock_Unlock_CallBackFunc();
    void ChangeLockCallBackFunc();

    StorePage m_page;
    StoreState m_state;  ///< as the page and the tabs show it
    bool m_needsFill = false;
    std::optional<StoreItemList> m_items;
    CaptionLabel* m_money = nullptr;
};
