#include "assistant/native/TownServices.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/EquipmentRules.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/native/TownNeeds.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"

#include <utility>

namespace native {

static constexpr std::string_view kTooDear = "không đủ tiền";
static constexpr Trouble kNobodyThere{"không tìm thấy NPC trong thành"}, kNotOffered{"NPC không có dịch vụ cần tìm"},
    kNotSold{"không có bán"}, kNotStored{"không cất được"}, kNoAnswer{.why = "NPC không trả lời", .passes = true},
    kTooLate{.why = "không kịp", .passes = true};

// --- The errands -----------------------------------------------------------------------------------------------------

struct TownErrand {
    uint32_t mends;  ///< the reasons for the trip that it removes
    ServicePoint person;
    LogisticServiceKind window;
    bool (*isDue)(const AutoSettings&);
    bool (*ask)(const AutoSettings&);             ///< true: a request was sent
    int (*price)(const AutoSettings&) = nullptr;  ///< of one piece, as the open shop tells
};

namespace {

using namespace LogisticReason;
using enum AutoItemKind;

bool HasToStore(const AutoSettings& settings) {
    return (settings.RU.Loot.SortStorage || settings.Support.MoveItem) &&
           HasEquipmentToStore(settings.Pick, settings.RU.Loot);
}
bool Store(const AutoSettings& settings) { return MoveOneEquipmentToStorage(settings.Pick, settings.RU.Loot); }

bool HasToExchange(const AutoSettings& settings) { return MoneyLimits(settings.Support).DueExchange().has_value(); }
bool Exchange(const AutoSettings& settings) {
    g_pCoreShell->OperationRequest(*MoneyLimits(settings.Support).DueExchange());
    return true;
}

bool HasToSell(const AutoSettings& settings) {
    return settings.Support.SellItem && HasEquipmentToSell(settings.Pick, settings.RU.Loot);
}
bool Sell(const AutoSettings& settings) { return SellOneBlueItem(settings.Pick, settings.RU.Loot); }

bool HasToRepair(const AutoSettings& settings) {
    return ReasonsForTown(settings) & DamagedEquipment ||
           (settings.Recovery.RepairEquipment && HasDamagedEquipmentBelow(kAnyWear));
}
bool Repair(const AutoSettings&) { return RepairOneDamagedEquipment(); }
int PriceOfRepair(const AutoSettings&) { return NextRepairPrice(); }

/// Medicine that is still to be bought keeps the last cell.
template <AutoItemKind goods>
bool HasToBuy(const AutoSettings& settings) {
    const int kept = goods == TownPortal && IsShortOfMedicine(settings.Support) ? 1 : 0;
    return IsShortOf(goods, settings.Support) &&
           ClientPlayer().m_ItemList.GetFreePositionCount(1, 1, room_equiproom) > kept;
}
template <AutoItemKind goods>
bool Buy(const AutoSettings& settings) {
    return BuyMissing(goods, settings.Support);
}
bool BuyOnePortal(const AutoSettings&) {
    return BuyMissingAutoItemFromCurrentShop(TownPortal, CountInventoryAutoItem(TownPortal) + 1);
}
template <AutoItemKind goods>
int PriceOf(const AutoSettings& settings) {
    return PriceOfMissing(goods, settings.Support);
}

constexpr auto kKeeper = ServicePoint::Repository, kGrocer = ServicePoint::Groceries,
               kPharmacist = ServicePoint::Pharmacy;
using Window = LogisticServiceKind;

constexpr TownErrand kErrands[] = {
    {BagFull, kKeeper, Window::Storage, HasToStore, Store},
    {NoMoney | HighMoney, kKeeper, Window::Storage, HasToExchange, Exchange},
    {BagFull, kGrocer, Window::Shop, HasToSell, Sell},
    {DamagedEquipment, kGrocer, Window::Repair, HasToRepair, Repair, PriceOfRepair},
    {0, kGrocer, Window::Shop, HasToBuy<TownPortal>, BuyOnePortal, PriceOf<TownPortal>},
    {NoLifeMedicine, kPharmacist, Window::Shop, HasToBuy<Life>, Buy<Life>, PriceOf<Life>},
    {NoManaMedicine, kPharmacist, Window::Shop, HasToBuy<Mana>, Buy<Mana>, PriceOf<Mana>},
    {0, kPharmacist, Window::Shop, HasToBuy<Antidote>, Buy<Antidote>, PriceOf<Antidote>},
};

}  // namespace

// --- Actions and their effect ----------------------------------------------------------------------------------------

TownServices::Belongings TownServices::TakeStock() {
    Belongings stock{CarriedMoney(), StoredMoney()};
    for (const ItemListSlot& slot : ClientPlayer().m_ItemList.Items()) {
        const KItem& item = Item[slot.item];
        stock.insert(stock.end(), {slot.pos.place, slot.pos.x, slot.pos.y, slot.item, int(item.m_ID), item.m_StackCount,
                                   item.m_Durability, item.GetMaxDurability()});
    }
    return stock;
}

void TownServices::Pass(Seconds step) {
    m_counter.Pass(step);
    m_time += step;
    if (m_pending) m_pending->waited += step;
}

bool TownServices::AwaitsEffect() {
    constexpr auto kPatience = 5s;
    if (!m_pending) return false;
    // The pieces of a purchase come one by one, and the shop takes no other request meanwhile.
    if (IsClientShopBuyPending()) return true;
    if (TakeStock() != m_pending->before) {
        m_records[m_pending->errand].failures = 0;
    } else {
        if (m_pending->waited < kPatience) return true;
        CountFailure(*m_pending->errand, kNoAnswer);
    }
    m_pending.reset();
    return false;
}

void TownServices::CountFailure(const TownErrand& errand, const Trouble& trouble) {
    constexpr int kMostFailures = 3;
    Record& record = m_records[&errand];
    if (++record.failures >= kMostFailures) record.trouble = trouble;
}

Trouble TownServices::TroubleWith(uint32_t reason) const {
    Trouble trouble;
    for (const auto& [errand, record] : m_records)
        if (errand->mends & reason && (trouble.why.empty() || record.trouble.passes)) trouble = record.trouble;
    return trouble;
}

// --- The stay --------------------------------------------------------------------------------------------------------

/// False: the errand is over.
bool TownServices::Run(const TownErrand& errand, const AutoSettings& settings, Question& question, Pause& pause) {
    using enum ServiceCounter::Progress;
    constexpr auto kLongestStay = 300s;
    const auto giveUp = [&](const Trouble& trouble) {
        m_records[&errand].trouble = trouble;
        return false;
    };
    if (!g_ScenePlaceVN.Graph().PlaceOf(errand.person)) return giveUp(kNobodyThere);
    if (m_time >= kLongestStay) return giveUp(kTooLate);
    const auto progress = m_counter.EnsureLogisticServiceContext(errand.person, errand.window, question, pause);
    if (progress == Waiting) return true;
    if (progress != Open) {
        for (const TownErrand& other : kErrands)
            if (other.person == errand.person && other.window == errand.window)
                m_records[&other].trouble = progress == NotOffered ? kNotOffered : kNoAnswer;
        return false;
    }

    const int price = errand.price ? errand.price(settings) : 0;
    if (price > CarriedMoney()) return giveUp({kTooDear, price});
    Belongings before = TakeStock();
    if (errand.ask(settings)) {
        m_pending = {&errand, std::move(before)};
        return pause.Acted(1s);
    }
    if (errand.window == Window::Storage) return giveUp(kNotStored);  // it is full, and stays so
    CountFailure(errand, kNotSold);
    CloseShopWindows();
    m_counter = {};
    return pause.Acted(1s);
}

bool TownServices::ProcessLogisticTripService(const AutoSettings& settings, Question& question, Pause& pause) {
    if (AwaitsEffect()) return true;
    for (const TownErrand& errand : kErrands)
        if (m_records[&errand].trouble.why.empty() && errand.isDue(settings) && Run(errand, settings, question, pause))
            return true;
    if (m_counter.IsWanted()) {  // else what is open is the player's
        CloseShopWindows();
        CloseStoreBox();
    }
    m_counter = {};
    m_time = {};
    return false;
}

}  // namespace native
