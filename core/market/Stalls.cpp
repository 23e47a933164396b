// The own stall and that of another player, on a server with price types.

#include "core/item/KItem.h"
#include "core/market/MarketState.h"
#include "core/market/StallGoods.h"
#include "core/market/ZqStallMarketplace.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace ZqStallMarketplace {

using Price = StallSession::Price;
static StallSession& l_stall = g_state.stall;

static void Tell(std::string_view text) { KItemList::ClientShowMsg(text); }

// Answers false so that a test can end in `|| Refuse(...)` and give its reason on the way out.
static bool Refuse(std::string_view why) {
    Tell(why);
    return false;
}

// True only if the channel is open already. False can also mean that it is being opened, so
// callers look at openPending to tell waiting from failure.
bool PrepareStall() {
    if (!UsesPriceTypes()) return false;
    Tick();
    if (l_stall.open) return true;
    if (!l_stall.openPending && !l_stall.Open(Now())) Tell("Khong the ket noi may chu de dat gia.");
    return false;
}

// --- Prices ----------------------------------------------------------------------------------------------------------

static KItem* OwnItem(uint32_t itemId) {
    const int index = ClientPlayer().m_ItemList.SearchID(itemId);
    return IsItemIndex(index) ? &Item[index] : nullptr;
}

// The item must lie in pos_equiproom and be neither bound nor locked. EditPrice applies this to
// the whole draft, so a row whose item was moved away goes at the next edit.
static bool IsPriceable(uint32_t itemId) {
    const KItemList& list = ClientPlayer().m_ItemList;
    const KItem* const item = OwnItem(itemId);
    return item && item->m_Bound <= 0 && item->m_SoulLockId <= 0 &&
           list.Slot(list.SearchItemsIdx(itemId)).pos.place == pos_equiproom;
}

static void ApplyItemPrices() {
    // The exchange stores the new draft as applied and yields the one before, whose prices are
    // cleared first. If A and B had prices and the draft now holds only A, both go to 0 and A then
    // gets its price again.
    for (const Price& row : std::exchange(g_state.appliedPrices, l_stall.draft))
        if (KItem* const item = OwnItem(row.itemId)) item->m_StallPrice = 0;
    for (const Price& row : l_stall.draft)
        if (IsPriceable(row.itemId)) ShowStallPrice(*OwnItem(row.itemId), row.price, row.priceType);
}

bool SetPrice(uint32_t itemId, int price, StallPriceCurrency currency) {
    using enum StallPriceCurrency;
    if (!UsesPriceTypes()) return Refuse("Che do gia GS chua duoc bat.");
    if (OwnNpc() && OwnNpc()->m_cStallOpen) return Refuse("Hay dung bay ban truoc khi dinh gia.");
    // EditPrice tests much of this again. It is tested here first so that each refusal can name
    // its reason.
    if (itemId == 0 || !IsPriceable(itemId) || price < 0 || price > KStallPriceWire::kHighestPrice ||
        (currency != Money && currency != Coins))
        return Refuse("Gia hoac loai tien khong hop le. Chi ho tro tien va xu vat pham.");
    if (l_stall.AwaitsServer()) return Refuse("Dang cho GS xac nhan bay ban. Chua the sua gia.");
    if (!l_stall.EditPrice(itemId, price, currency == Money ? KStallPriceWire::Money : KStallPriceWire::Coins,
                           IsPriceable))
        return Refuse("Khong luu duoc gia. Moi cua hang toi da 60 vat pham.");

    // The items carry their own copy of the price, so they have to follow each change of the
    // draft.
    ApplyItemPrices();
    Tell(price > 0 ? "Da dat gia. Bam Bay ban khi da dinh gia xong." : "Da xoa gia vat pham.");
    return true;
}

// Points into the draft and is void as soon as that changes.
const Price* DraftPrice(uint32_t itemId) {
    const auto row = std::ranges::find_if(l_stall.draft, [&](Price each) { return each.itemId == itemId; });
    return row != l_stall.draft.end() ? &*row : nullptr;
}

int PricedItemCount() {
    // Counts only rows whose item can still be sold, so it may be less than the draft holds.
    return static_cast<int>(std::ranges::count_if(l_stall.draft, [](Price row) { return IsPriceable(row.itemId); }));
}

// --- Opening ---------------------------------------------------------------------------------------------------------

void SetStallName(std::string_view advert) {
    constexpr size_t kLongest = 63;
    // Ends at the first zero or after 63 bytes. Without a zero, find gives the highest size_t and
    // min picks 63.
    g_state.stallAdvert = advert.substr(0, std::min(advert.find('\0'), kLongest));
}

static bool MayKeepStall() {
    const KNpc* const own = OwnNpc();
    // Without an own character there is nothing to tell the player, so this refusal is silent.
    if (!own) return false;
    if (own->m_bRideHorse || own->m_cFightMode)
        return Refuse("Khong the bay ban khi cuoi ngua hoac dang trong trang thai chien dau.");
    return !own->m_cStallOpen || Refuse("Nhan vat da dang bay ban.");
}

static bool HasAdvert() { return !g_state.stallAdvert.empty() || Refuse("Chua nhap loi rao cua hang."); }
// With five rows and one item moved away, the count is 4 and the start is refused, rather than
// sending a price for an item that cannot be sold.
static bool IsDraftInBag() { return PricedItemCount() == std::ssize(l_stall.draft); }

bool CanStartStall() {
    if (!MayKeepStall()) return false;
    // This includes a start that still waits for the channel, so a second click is refused and not
    // queued.
    if (l_stall.AwaitsServer()) return Refuse("Dang cho GS xac nhan yeu cau bay ban truoc.");
    if (l_stall.draft.empty()) return Refuse("Chua dinh gia vat pham.");
    if (!HasAdvert()) return false;
    return IsDraftInBag() || Refuse("Vat pham bay ban da thay doi. Hay dat lai gia truoc khi mo shop.");
}

/// Much may have changed while the request waited for the channel.
static bool SendStart() {
    // Runs at every tick, so it stays silent while there is nothing to send or the channel is not
    // open yet.
    if (!l_stall.startRequested || !l_stall.open || l_stall.markPending || l_stall.markStale) return false;
    // Cleared before the tests, so a start that fails is reported once and not at every tick. The
    // player has to ask again.
    l_stall.startRequested = false;
    if (!UsesPriceTypes() || !MayKeepStall() || !HasAdvert()) return false;
    if (!IsDraftInBag()) return Refuse("Vat pham bay ban da thay doi. Hay kiem tra lai gia truoc khi mo shop.");
    if (!l_stall.Start(g_state.stallAdvert, Now()))
        return Refuse("Khong gui duoc yeu cau bay ban. Gia nhap van duoc giu lai.");
    Tell("Da gui yeu cau bay ban, dang cho GS xac nhan.");
    return true;
}

bool StartStall() {
    if (!UsesPriceTypes() || !CanStartStall()) return false;
    // With the channel closed, PrepareStall sends the Open and still answers false. Only if no
    // Open is out after that has the start failed.
    if (!l_stall.open && !PrepareStall() && !l_stall.openPending) return false;
    // Set only after PrepareStall, because TickStalls drops a start that finds the channel neither
    // open nor being opened.
    l_stall.startRequested = true;
    if (l_stall.open) return SendStart();
    Tell("Dang ket noi GS de bay ban. Gia nhap van duoc giu lai.");
    return true;
}

// Stops only a start that still waits for the channel. Prices already sent are not called back.
void CancelPendingStart() { l_stall.startRequested = false; }

// --- Another's stall -------------------------------------------------------------------------------------------------

bool RequestNearby(uint32_t sellerId) {
    if (!UsesPriceTypes() || sellerId == 0) return false;
    // Ends requests that ran out, so a lost answer does not refuse this one.
    Tick();
    if (l_stall.AwaitsGoods()) return false;
    g_state.nearbyViewOpen = true;
    if (!l_stall.open) {
        // The question cannot go out yet; TickStalls sends it when the channel is open. A later
        // call replaces the seller.
        g_state.pendingNearbySeller = sellerId;
        PrepareStall();
        // True means that the question is on its way, though so far only the Open was sent.
        return static_cast<bool>(l_stall.openPending);
    }
    return l_stall.Ask(sellerId, Now());
}

std::span<const KStallPriceWire::ViewRow> NearbyItems() { return l_stall.nearbyRows; }

const KStallPriceWire::ViewRow* NearbyQuote(uint32_t itemId) {
    return UsesPriceTypes() ? l_stall.FindRow(itemId) : nullptr;
}

bool BuyNearby(uint32_t sellerId, uint32_t itemId) {
    if (!UsesPriceTypes() || !g_state.nearbyViewOpen) return false;
    // Rows of a purchase that ran out are cleared by this, so they cannot be bought from again.
    Tick();
    return l_stall.Buy(sellerId, itemId, Now()) ||
           Refuse("Bao gia khong con hieu luc hoac dang cho GS. Hay tai lai shop.");
}

void CloseNearby() {
    g_state.pendingNearbySeller = 0;
    g_state.nearbyViewOpen = false;
    if (!l_stall.buyPending) l_stall.ForgetNearby();  // else its answer must still be recognised
}

// --- The session -----------------------------------------------------------------------------------------------------

bool ReceiveForStalls(std::span<const uint8_t> frame) {
    using enum StallSession::News;
    const StallSession::News news = l_stall.Receive(frame);
    // Goods for a closed view have still reached the session, where they ended the purchase; only
    // the news of them is held back.
    if (news == None || (news == Goods && !g_state.nearbyViewOpen)) return false;
    if (news == PricesConfirmed) {
        ApplyItemPrices();
        Tell("Da xac nhan gia bay ban.");
    }
    g_state.generation++;
    // True for goods alone. Confirmed prices are dealt with here and answer false, as an unknown
    // frame does.
    return news == Goods;
}

void TickStalls() {
    // Comes first, so that the steps below see which requests are really still out.
    if (l_stall.Expire(Now())) {
        // Any request that ran out also drops the waiting seller, so the stall has to be asked for
        // again.
        g_state.pendingNearbySeller = 0;
        g_state.generation++;
        Tell("Qua han cho GS. Hay kiem tra trang thai bay ban. Gia nhap van duoc giu lai.");
    }
    // Nothing would send this start any more, and while it stood AwaitsServer would refuse every
    // change of price.
    if (l_stall.startRequested && !l_stall.open && !l_stall.openPending) {
        l_stall.startRequested = false;
        Tell("GS khong xac nhan kenh bay ban; vui long thu lai.");
    }
    SendStart();
    // The exchange empties the field before Ask runs, so a question that cannot be sent is not
    // repeated at each tick.
    if (g_state.pendingNearbySeller && l_stall.open && !l_stall.AwaitsGoods())
        l_stall.Ask(std::exchange(g_state.pendingNearbySeller, 0), Now());
}

}  // namespace ZqStallMarketplace
