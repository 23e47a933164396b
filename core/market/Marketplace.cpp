// The marketplace's requests, and the text that tells how they stand.

#include "core/item/KItemList.h"
#include "core/market/MarketState.h"
#include "core/market/ZqStallMarketplace.h"

namespace ZqStallMarketplace {

static constexpr char kLoading[] = "Dang tai danh sach...";
static MarketSession& l_market = g_state.market;

const MarketSession& Market() { return l_market; }
const std::string& MarketStatus() { return g_state.marketStatus; }
std::string MarketplaceMapName(int mapId) { return g_state.mapNames.Of(mapId); }
void SetMarketVisible(bool visible) { g_state.marketVisible = visible; }

// The stalls raise the same count, so a new number tells that something changed, but not on which
// side.
static void Report(std::string_view status) {
    g_state.marketStatus = status;
    g_state.generation++;
}

bool OpenMarket(const KMarketplaceWire::Filter& filter) {
    // Gives up a request that is past its time, which would otherwise make the market look busy.
    Tick();
    // Kept even if the market is busy or the request fails: the next refresh queries with this
    // filter.
    l_market.filter = filter;
    if (l_market.IsBusy()) return false;
    const bool sent = l_market.Open(Now());
    // An older wish is void, since the answer to Open raises it anew.
    if (sent) g_state.refreshWanted = false;
    Report(sent ? "Dang xin mo cho..." : "Chua ket noi GS.");
    return sent;
}

bool QueryMarket(const KMarketplaceWire::Filter& filter, uint32_t page, bool fresh) {
    // A refused query leaves the present text as it is.
    if (!l_market.Query(filter, page, Now(), fresh)) return false;
    Report(kLoading);
    return true;
}

bool BuyMarket(uint32_t listingId, uint32_t itemId) {
    if (!l_market.Buy(listingId, itemId, Now())) return false;
    Report("Dang mua, cho GS xac nhan...");
    return true;
}

static const char* PageStatus() {
    if (l_market.page.status != MarketSession::Current) return "Danh sach da thay doi, dang tai lai...";
    return l_market.rows.empty() ? "Chua co vat pham tren cho." : "";
}

static const char* PurchaseStatus() {
    switch (l_market.buy.result) {
        case MarketSession::Done: return "Mua thanh cong.";
        case MarketSession::Gone: return "Vat pham da ban hoac doi gia.";
        default: return "Mua that bai. Kiem tra tien, tui va trang thai.";
    }
}

void ReceiveForMarket(std::span<const uint8_t> frame) {
    using enum MarketSession::News;
    switch (l_market.Receive(frame)) {
        case None: return;
        // Only notes the wish. TickMarket sends the query once the market is visible and the
        // spacing allows it.
        case Opened: g_state.refreshWanted = true; return Report(kLoading);
        // A page that came in outdated is loaded again from its start, at the earliest a second
        // after the query before.
        case Page: g_state.refreshWanted = l_market.page.status != MarketSession::Current; return Report(PageStatus());
        case Bought:
            g_state.refreshWanted = true;
            KItemList::ClientShowMsg(PurchaseStatus());
            return Report(PurchaseStatus());
        case Unavailable:
            g_state.refreshWanted = false;
            return Report("GS khong cho phep mo cho o trang thai/khu vuc hien tai.");
    }
}

void TickMarket() {
    if (l_market.Expire(Now())) {
        // Nothing is repeated by itself after a timeout; the wish has to be raised anew.
        g_state.refreshWanted = false;
        Report("Qua han cho GS. Tai lai danh sach va kiem tra hanh trang neu dang mua.");
    }
    if (g_state.marketVisible && g_state.refreshWanted && l_market.MayAsk(Now())) {
        // Cleared before the query, so one that cannot be sent is not tried again at every tick.
        g_state.refreshWanted = false;
        QueryMarket(l_market.filter, 0, true);
    }
}

}  // namespace ZqStallMarketplace
