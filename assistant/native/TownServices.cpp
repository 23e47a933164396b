#include "assistant/native/TownServices.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/EquipmentRules.h"
#include "assistant/native/ShopGoods.h"
#include "assistant/native/TownNeeds.h"
#include "core/item/KItem.h"
#include "core/player/KPlayer.h"
#include "core/send/ShopBuy.h"
#include "core/shell/KCoreShell.h"

namespace native {

using namespace LogisticReason;
using Outcome = TownServices::Outcome;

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
    m_idle += step;
    if (m_pending) m_pending->waited += step;
}

Outcome TownServices::Await(Belongings before, Pause& pause, Seconds time) {
    m_pending = {std::move(before)};
    pause.For(time);
    return Outcome::Busy;
}

std::optional<Outcome> TownServices::WatchPendingAction() {
    constexpr auto kPatience = 5s;
    if (!m_pending) return {};
    // The pieces of a purchase come one by one, and the shop takes no other request meanwhile.
    if (IsClientShopBuyPending()) return Outcome::Busy;
    if (TakeStock() != m_pending->before) {
        m_pending.reset();
        m_counter.ForgetFailures();
        m_idle = {};
        return {};
    }
    if (m_pending->waited < kPatience) return Outcome::Busy;
    m_pending.reset();
    return m_counter.CountFailure() ? Outcome::Failed : Outcome::Busy;
}

// --- What there is room for ---

static bool WantsMedicine(const PCAutoSupportSettings& wish) {
    return IsShortOfMedicine(wish) && !IsEquipmentRoomFull();
}

/// Medicine that is still to be bought keeps the last cell.
static bool WantsPortal(const PCAutoSupportSettings& wish) {
    const int kept = IsShortOfMedicine(wish) ? 1 : 0;
    return IsShortOf(AutoItemKind::TownPortal, wish) &&
           ClientPlayer().m_ItemList.GetFreePositionCount(1, 1, room_equiproom) > kept;
}

static bool BuyPortal() {
    constexpr auto kPortal = AutoItemKind::TownPortal;
    return BuyMissingAutoItemFromCurrentShop(kPortal, CountInventoryAutoItem(kPortal) + 1);
}

// --- The three people ------------------------------------------------------------------------------------------------

std::optional<Outcome> TownServices::Approach(ServicePoint point, LogisticServiceKind kind, const Step& step) {
    using enum ServiceCounter::Progress;
    const auto progress = m_counter.EnsureLogisticServiceContext(point, kind, step.question, step.pause);
    if (progress == Answered || progress == Open) m_idle = {};
    if (progress == Open) return {};
    return progress == GivenUp ? Outcome::Failed : Outcome::Busy;
}

Outcome TownServices::FailAtShop(Pause& pause) {
    CloseShopWindows();
    m_counter.ForgetWish();
    pause.For(1s);
    return m_counter.CountFailure() ? Outcome::Failed : Outcome::Busy;
}

std::optional<Outcome> TownServices::VisitKeeper(const Step& step) {
    const AutoSettings& settings = step.settings;
    const bool stores = (settings.RU.Loot.SortStorage || settings.Support.MoveItem) && !m_cannotStore &&
                        HasEquipmentToStore(settings.Pick, settings.RU.Loot);
    const auto exchange = MoneyLimits(settings.Support).DueExchange();
    if (!stores && !exchange) return {};
    if (const auto busy = Approach(ServicePoint::Repository, LogisticServiceKind::Storage, step)) return busy;

    Belongings before = TakeStock();
    if (stores && MoveOneEquipmentToStorage(settings.Pick, settings.RU.Loot))
        return Await(std::move(before), step.pause);
    m_cannotStore |= stores;
    if (!exchange) return {};
    g_pCoreShell->OperationRequest(*exchange);
    return Await(std::move(before), step.pause);
}

std::optional<Outcome> TownServices::VisitGrocer(const Step& step) {
    const AutoSettings& settings = step.settings;
    CloseStoreBox();
    if (m_counter.Kind() == LogisticServiceKind::Storage) m_counter = {};

    const bool sells = settings.Support.SellItem && HasEquipmentToSell(settings.Pick, settings.RU.Loot);
    const bool repairs = step.reasons & DamagedEquipment
                             ? HasDamagedEquipmentBelow(DurabilityPercent(settings))
                             : settings.Recovery.RepairEquipment && HasDamagedEquipmentBelow(kAnyWear);
    const bool buys = WantsPortal(settings.Support);
    if (!sells && !repairs && !buys) return {};
    const auto kind = repairs && !sells ? LogisticServiceKind::Repair : LogisticServiceKind::Shop;
    if (const auto busy = Approach(ServicePoint::Groceries, kind, step)) return busy;

    Belongings before = TakeStock();
    if (sells && SellOneBlueItem(settings.Pick, settings.RU.Loot)) return Await(std::move(before), step.pause, 0.8s);
    if ((repairs && RepairOneDamagedEquipment()) || (buys && BuyPortal())) return Await(std::move(before), step.pause);
    return FailAtShop(step.pause);
}

std::optional<Outcome> TownServices::VisitPharmacist(const Step& step) {
    if (m_counter.Point() == ServicePoint::Groceries) {
        CloseShopWindows();
        m_counter = {};
    }
    if (!WantsMedicine(step.settings.Support)) return {};
    if (const auto busy = Approach(ServicePoint::Pharmacy, LogisticServiceKind::Shop, step)) return busy;

    Belongings before = TakeStock();
    return BuyMissingMedicine(step.settings.Support) ? Await(std::move(before), step.pause) : FailAtShop(step.pause);
}

// --- The stay --------------------------------------------------------------------------------------------------------

/// Of the reasons for the trip, one is such that the settings let nothing be done about it.
static bool IsHopeless(const AutoSettings& settings, uint32_t reasons, uint32_t stillHolding) {
    const PCAutoSupportSettings& wish = settings.Support;
    const auto staysWithout = [&](AutoItemKind medicine, uint32_t none, uint32_t low) {
        return (reasons & none || (stillHolding & low && !FindAutoItem(medicine))) && WantedCount(medicine, wish) < 1;
    };
    const MoneyLimits money(wish);
    return staysWithout(AutoItemKind::Life, NoLifeMedicine, LowLife) ||
           staysWithout(AutoItemKind::Mana, NoManaMedicine, LowMana) ||
           (stillHolding & NoMoney && (StoredMoney() < 1 || money.withdrawUpTo < 1)) ||
           (reasons & HighMoney && (money.keepAtMost < 1 || money.keepAtMost >= settings.Recovery.PortalMoneyValue));
}

Outcome TownServices::ProcessLogisticTripService(const AutoSettings& settings, uint32_t reasons, Question& question,
                                                 Pause& pause) {
    constexpr auto kLongestIdle = 90s;
    if (m_idle >= kLongestIdle) return Outcome::Failed;
    if (const auto outcome = WatchPendingAction()) return *outcome;

    const uint32_t stillHolding = reasons & ReasonsForTown(settings) & ~WrongMap;
    if (IsHopeless(settings, reasons, stillHolding)) return Outcome::Failed;
    if ((stillHolding & LowLife && UseInventoryAutoItem(AutoItemKind::Life)) ||
        (stillHolding & LowMana && UseInventoryAutoItem(AutoItemKind::Mana))) {
        pause.For(1s);
        return Outcome::Busy;
    }

    const Step step{settings, reasons, question, pause};
    for (const auto visit : {&TownServices::VisitKeeper, &TownServices::VisitGrocer, &TownServices::VisitPharmacist})
        if (const auto outcome = (this->*visit)(step)) return *outcome;
    CloseShopWindows();
    return stillHolding & ~BagFull ? Outcome::Failed : Outcome::Done;
}

}  // namespace native
