#pragma once

#include "game/ports/TradePort.h"
#include "net/BuySellInfo.h"
#include "ui/common/GameWindow.h"

#include <deque>
#include <optional>
#include <string>
#include <vector>

class LegacyBitmapLabel;
class TreasureCards;
namespace engine {
class Button;
}

/// The treasure shop: a tab for each category, its goods as cards, and the player's purses. A purchase goes out only when all
/// is still as its dialog showed it.
class KuiDynamicShopVN : public GameWindow, public TreasureShopWindow {
public:
    /// The record, with the categories of the client's own table, becomes the player's open shop.
    static KuiDynamicShopVN* create(const BuySellInfo&, OnClose);
    bool init(const BuySellInfo&, OnClose);

    void GoodsArrived() override;

    void onEnter() override;
    void update(engine::Seconds) override { layoutPanel(); }
    bool touchBegan(const engine::Touch&) override;
    void touchMoved(const engine::Touch&) override;
    void touchEnded(const engine::Touch&) override;
    void touchCancelled(const engine::Touch& touch) override { touchEnded(touch); }

private:
    /// What the open dialog showed.
    struct Purchase {
        int goodsId;
        std::string key;
    };

    void addDialoaData();
    void AddTabs();
    void layoutPanel();
    void ShowBalances();

    void refreshCategory(int tab, bool request);
    void TellTab();
    void updateTabs();
    void AskForGoods();
    void UpdateData();
    int PageCount() const;
    void SetPage(int page);
    void TurnPage(int by);

    void showItemDescription(int goodsId, const engine::Node& picture);
    void buyCallBackFunc(int goodsId);
    std::string_view Objection(int count) const;
    bool confirmPurchase(int count, std::string& message);
    void PurchaseClosed();

    int Tab() const { return m_record.selectedTab; }
    bool HasItemData() const { return !m_tabs.empty() && m_record.flags[Tab()] != 0; }

    BuySellInfo m_record;
    bool m_serverHasTab = false;  ///< its open shop is the one shown. Most purchases name only a column
    bool m_awaitsRecord = false;  ///< the server has not yet said in which currency each tab sells
    std::vector<int> m_goods;     ///< ids of the tab's rows
    int m_page = 0;
    std::optional<Purchase> m_purchase;  ///< while its dialog is open, nothing else can be done
    bool m_cardsAreOld = false;

    // The goods that the server defines do not say for which tab they are.
    std::deque<int> m_askedTabs;
    bool m_hasServersGoods = false;
    int m_tabOfGoods = 0;  ///< at first those that came before the window. A server may send no others

    std::vector<engine::Button*> m_tabs;
    TreasureCards* m_cards = nullptr;
    engine::Button *m_previous = nullptr, *m_next = nullptr;
    LegacyBitmapLabel *m_pageLabel = nullptr, *m_money = nullptr, *m_coins = nullptr;
    engine::Rect m_area;          ///< that it was laid out for
    std::optional<int> m_finger;  ///< that drags it
};
