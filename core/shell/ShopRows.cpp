// The goods of a shop, laid out in pages. Asking for a shop makes it the player's current one.

#include "core/item/KBuySell.h"
#include "core/player/KPlayer.h"
#include "core/records/ItemListRecords.h"
#include "core/shell/KCoreShell.h"
#include "net/ServerProfile.h"

#include <algorithm>

using ShopRows = std::vector<KUiShopRow>;

// Asks goodsAt for each id from 0 up to count - 1 and skips those that give null. The id kept in a
// row is the one asked with, not the row's place in the result: if id 1 of three is null, the rows
// carry ids 0 and 2.
template <class GoodsAt>
static ShopRows PresentGoods(int count, GoodsAt goodsAt) {
    ShopRows rows;
    for (int id = 0; id < count; id++)
        if (const KItem* const goods = goodsAt(id))
            rows.push_back({{.obj = {UiObjKind::ShopGoods, id}, .width = goods->m_Width, .height = goods->m_Height}});
    return rows;
}

static ShopRows TableGoods(int shop) {
    return PresentGoods(BuySell.GetShopColumns(),
                        [shop](int column) { return BuySell.GetItemidx(BuySell.GetItemIndex(shop, column)); });
}

static ShopRows ServersGoods() {
    return PresentGoods(BuySell.GetDynamicCount(), [](int slot) { return BuySell.GetItemDataByidx(slot); });
}

static KUiShopPages LayOut(ShopRows rows, KInventory& grid) {
    // The grid is only working space for finding room. It is emptied here and again at each new
    // page, so after the call it holds the goods of the last page alone.
    grid.Clear();
    int page = 0;
    for (KUiShopRow& row : rows) {
        // Goods that are larger than a page take one whole.
        const bool tooLarge = row.width > grid.Width() || row.height > grid.Height();
        // Only the place taken in the grid is trimmed. The row keeps the goods' own width and
        // height, and a size of zero still takes one cell.
        const int width = tooLarge ? grid.Width() : std::max(row.width, 1);
        const int height = tooLarge ? grid.Height() : std::max(row.height, 1);
        const auto room = grid.FindRoom(width, height);
        // Goods that find no room open the next page at the default cell. Earlier pages are not
        // tried again, so a small item that comes later does not fill a gap left there.
        if (!room) {
            grid.Clear();
            page++;
        }
        const GridCell cell = room.value_or(GridCell{});
        // Shifted by one, so that the first goods, with id 0, do not go into the grid as 0.
        grid.PlaceItem(cell.x, cell.y, row.obj.id + 1, width, height);
        row.x = cell.x;
        row.y = cell.y;
        row.page = page;
    }
    // The second value is the index of the last page, not a count: 0 stands for one page and for a
    // shop without goods.
    return {std::move(rows), page};
}

// The treasure shop gives all goods one cell.
static KUiShopPages LayOutAsTiles(ShopRows rows) {
    constexpr int kInColumn = 3, kOnPage = 12;
    int n = 0, page = 0;
    for (KUiShopRow& row : rows) {
        // Columns fill from top to bottom, then to the right. For n = 7 that is column 7 % 12 / 3
        // = 2, row 7 % 3 = 1, page 0; n = 12 starts page 1 at column 0, row 0.
        row.x = n % kOnPage / kInColumn;
        row.y = n % kInColumn;
        row.width = row.height = 1;
        row.page = page = n++ / kOnPage;
    }
    return {std::move(rows), page};
}

static bool IsTableShop(int shop) { return shop >= 0 && shop < BuySell.GetShopCount(); }

static bool IsFilledByServer(int shop) {
    const BuySellInfo& open = ClientPlayer().m_BuyInfo;
    // tabCount is capped at kTabs, whatever it holds. A tab counts only when its flag is set.
    for (int tab = 0; tab < std::min<int>(open.tabCount, BuySellInfo::kTabs); tab++)
        if (shop >= 0 && open.shops[tab] == shop && open.flags[tab]) return true;
    return false;
}

KUiShopPages KCoreShell::GetDataDynamicShop(int shopRow) {
    const bool filledByServer = IsFilledByServer(shopRow);
    // An unknown shop returns no pages and leaves currentShop as it was.
    if (!filledByServer && !IsTableShop(shopRow)) return {};
    ClientPlayer().m_BuyInfo.currentShop = shopRow;
    // The server's goods win over the table when a shop number fits both. They are one list, read
    // without the shop number.
    if (filledByServer) return LayOut(ServersGoods(), BuySell.m_DynamicPageGrid);
    if (shopRow == ServerProfile::getZarvShopId()) return LayOutAsTiles(TableGoods(shopRow));
    return LayOut(TableGoods(shopRow), BuySell.m_DynamicPageGrid);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

KUiShopPages KCoreShell::GetDataNpcShop(int shopRow) {
    if (!IsTableShop(shopRow)) return {};
    ClientPlayer().m_BuyInfo.currentShop = shopRow;
    return LayOut(TableGoods(shopRow), BuySell.m_ShopPageGrid);
}
