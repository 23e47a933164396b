/*
 * Answers questions about shops and goods from two tables that are read together on first use. A
 * shop is a row of indexes into the goods, so a lookup goes from shop and column to a goods index,
 * and from there to the item or price. The dynamic shop lies apart and is filled slot by slot. The
 * opening methods first store the shops in the player and then announce the change.
 */
#include "core/item/KBuySell.h"

#include "base/data/KTabFile.h"
#include "core/FreshAtStart.h"
#include "core/bridge/PushedFiles.h"
#include "core/changes/CoreDataChanged.h"
#include "core/changes/ViewChanges.h"
#include "core/player/KPlayer.h"
#include "core/send/ShopBuy.h"

KBuySell BuySell;
static const FreshAtStart l_fresh(EndOf::Server, BuySell);

KBuySell::KBuySell() {
    m_ShopPageGrid.Init(kPageWidth, kPageHeight);
    m_DynamicPageGrid.Init(kPageWidth, kPageHeight);
}

// The pushed text goes before the file, and the spare is the last resort. If that fails too, the
// table stays empty and Read notices by its height.
static KTabFile LoadTable(std::string_view path, std::string_view spare) {
    KTabFile table;
    if (!table.LoadText(PushedTable(path)) && !table.Load(path)) table.Load(spare);
    return table;
}

/// The cells count the goods from 1. A cell of 0 names the first goods too.
static std::vector<int> ReadShop(const KTabFile& table, int row) {
    std::vector<int> goods;
    for (int column = 1; column <= table.GetWidth(); column++) {
        const int cell = table.GetInteger(row, column, -1);
        // A 5 becomes 4 and a 1 becomes 0. Negative cells stay below 0, which IsGoods rejects.
        goods.push_back(cell > 0 ? cell - 1 : cell);
    }
    return goods;
}

KBuySell::Tables KBuySell::Read() {
    const KTabFile shops = LoadTable("\\settings\\buysell.txt", "\\update10\\buysella.txt");
    const KTabFile goods = LoadTable("\\settings\\goods.txt", "\\update10\\goodsa.txt");
    // Shops and goods are of use only together, so if either lacks data rows both stay empty.
    if (shops.GetHeight() < 2 || goods.GetHeight() < 2 || goods.GetWidth() < 2) return {};

    Tables tables{.goods = ReadShopGoods(goods)};
    // Row 2 becomes shop 0. All rows get the table's width, so GetShopColumns may measure the
    // first shop for all.
    for (int row = 2; row <= shops.GetHeight(); row++) tables.shops.push_back(ReadShop(shops, row));
    return tables;
}

int KBuySell::GetItemIndex(int shop, int column) const {
    return IsShop(shop) && column >= 0 && column < GetShopColumns() ? Current().shops[shop][column] : -1;
}

const KItem* KBuySell::GetItemidx(int goods) const { return IsGoods(goods) ? &Current().goods[goods].item : nullptr; }

int KBuySell::GetLinuxGoodsPriceByCurrency(int goods, int selector) const {
    return IsGoods(goods) ? Current().goods[goods].prices.For(selector).value_or(0) : 0;
}

void KBuySell::ClearDynamicShopItems() { m_dynamic.clear(); }

bool KBuySell::SetDynamicShopItem(int slot, const KItem& item) {
    if (slot < 0 || slot >= kDynamicSlots) return false;
    m_dynamic.reserve(kDynamicSlots);  // what GetItemDataByidx has handed out stays where it is
    // Storing slot 5 in an empty list makes six entries, with 0 to 4 left blank.
    if (slot >= GetDynamicCount()) m_dynamic.resize(slot + 1);
    m_dynamic[slot] = item;
    // GetItemDataByidx takes an index above 0 as the sign of a filled slot, so an item without one
    // gets its slot number plus 1.
    if (item.m_PoolIndex <= 0) m_dynamic[slot].SetIndex(slot + 1);
    return true;
}

const KItem* KBuySell::GetItemDataByidx(int slot) const {
    return slot >= 0 && slot < GetDynamicCount() && m_dynamic[slot].m_PoolIndex > 0 ? &m_dynamic[slot] : nullptr;
}

/// What the chosen tab sells, and for what.
static std::array<int, 3> Offer(const BuySellInfo& shops) {
    // The unsigned remainder keeps the tab inside the arrays even for a negative number.
    const size_t tab = static_cast<size_t>(shops.selectedTab) % BuySellInfo::kTabs;
    return {shops.SelectedShop(), shops.flags[tab], shops.currencySelectors[tab]};
}

/// Some servers open their shop anew after each sale. In another one the further pieces of a purchase would be its goods.
static void SetOpenShop(BuySellInfo shops, int current) {
    shops.currentShop = current;
    // Must come before the assignment, while the player still holds the old offer to compare with.
    // The same offer leaves a running purchase alone.
    if (Offer(shops) != Offer(ClientPlayer().m_BuyInfo)) ResetClientShopBuyState();
    ClientPlayer().m_BuyInfo = shops;
}

void KBuySell::OpenSale(const BuySellInfo& info) const {
    if (!IsShop(info.shops[0])) return;
    BuySellInfo shops = info;
    // Set before SetOpenShop, whose comparison depends on the chosen tab.
    shops.selectedTab = 0;
    SetOpenShop(shops, info.shops[0]);
    CoreDataChanged(CoreDataChangedId::NpcShopOpen{});
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void KBuySell::OpenCSale(int shop) const {
    if (!IsShop(shop)) return;
    SetOpenShop({}, shop);
    CoreDataChanged(CoreDataChangedId::NpcShopOpen{shop});
}

// The shop number travels only in the message; the player's current shop becomes 0.
void KBuySell::OpenCMarket(int shop) const {
    if (!IsShop(shop)) return;
    SetOpenShop({}, 0);
    CoreDataChanged(CoreDataChangedId::MarketOpen{shop});
}

void KBuySell::OpenCSuPerShop(int kind, const BuySellInfo& info) const {
    if (kind != 0 && kind != 1) return;
    SetOpenShop(info, 0);
    CoreDataChanged(CoreDataChangedId::SuperShopOpen{info, kind});
}

void KBuySell::PaintItem(int column, int x, int y) {
    const int goods = GetItemIndex(ClientPlayer().m_BuyInfo.currentShop, column);
    if (IsGoods(goods)) Current().goods[goods].item.Paint(x, y, 0);
}

void KBuySell::PaintItemPai(int slot, int x, int y, int mode) {
    if (GetItemDataByidx(slot)) m_dynamic[slot].Paint(x, y, mode);
}
