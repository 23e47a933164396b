#pragma once

#include "ui/common/GameWindow.h"
#include "ui/trade/ShopPages.h"

#include <optional>
#include <vector>

/// The shop of a person: its goods as pictures, page by page. A tap on one selects it and opens the tooltip through which it is
/// bought; the window's own buy control takes one piece of what is selected. It shows the goods that there were when it opened.
class KuiShopVN : public GameWindow {
public:
    static KuiShopVN* create(int shop, OnClose);
    bool init(int shop, OnClose);

    void SetPage(int page);  ///< one that there is not stays empty

    bool touchBegan(const engine::Touch&) override;

private:
    struct Row {
        int id;
        ShopPages::Place place;
    };
    struct Shown {
        int id, goodsIndex;
        engine::Node *picture, *cell;
    };

    void AddControls();
    void UpdateData(int shop);
    void AddObject(const Row&);
    void TurnPage(int by);
    void buyCallBackFunc();

    std::vector<Row> m_rows;
    int m_page = 0;
    engine::Node* m_goods = nullptr;
    std::vector<Shown> m_shown;
    std::optional<int> m_selected;  ///< the id of a row that is shown
};
