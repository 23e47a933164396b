#pragma once

#include "core/item/KInventory.h"
#include "core/item/KItem.h"
#include "core/item/ShopGoods.h"

#include <optional>
#include <vector>

struct BuySellInfo;

/// The shops of NPCs: the goods of the tables, each built once, and the dynamic shop, which the server fills. All of it ends
/// with the server, and the tables are read when somebody asks.
class KBuySell {
public:
    static constexpr int kDynamicSlots = 250;
    static constexpr int kPageWidth = 3, kPageHeight = 4;  ///< cells

    KBuySell();
    void Reload() { *this = KBuySell(); }  ///< a table has changed

    // There are none when a table is missing or empty.
    int GetShopCount() const { return static_cast<int>(Current().shops.size()); }
    int GetShopColumns() const { return GetShopCount() ? static_cast<int>(Current().shops[0].size()) : 0; }
    int GetGoodsCount() const { return static_cast<int>(Current().goods.size()); }
    int GetItemIndex(int shop, int column) const;  ///< the goods of that cell; below 0: none
    const KItem* GetItemidx(int goods) const;      ///< null outside the table

    /// The price in the column that a tab's currency selector names; 0: none.
    int GetLinuxGoodsPriceByCurrency(int goods, int selector) const;

    void ClearDynamicShopItems();
    bool SetDynamicShopItem(int slot, const KItem&);                            ///< keeps a copy
    const KItem* GetItemDataByidx(int slot) const;                              ///< null for an empty slot
    int GetDynamicCount() const { return static_cast<int>(m_dynamic.size()); }  ///< one past the highest slot stored

    /// Makes these the player's open shops and tells the windows, unless the first tab names no shop.
    void OpenSale(const BuySellInfo&) const;

    // Where the queries lay the goods out, page by page.
    KInventory m_ShopPageGrid, m_DynamicPageGrid;

private:
    bool IsShop(int shop) const { return shop >= 0 && shop < GetShopCount(); }
    bool IsGoods(int goods) const { return goods >= 0 && goods < GetGoodsCount(); }

    struct Tables {
        std::vector<std::vector<int>> shops;
        std::vector<ShopGoods> goods;
    };
    static Tables Read();
    Tables& Current() const { return m_tables ? *m_tables : m_tables.emplace(Read()); }

    mutable std::optional<Tables> m_tables;
    std::vector<KItem> m_dynamic;

    // Nothing calls these yet.
public:
    void OpenCSale(int shop) const;
    void OpenCMarket(int shop) const;
    void OpenCSuPerShop(int kind, const BuySellInfo&) const;
    void PaintItem(int column, int x, int y);  ///< of the open shop
    void PaintItemPai(int slot, int x, int y, int mode);
};

extern KBuySell BuySell;
