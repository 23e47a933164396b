#include "assistant/native/SimpleLogistics.h"

#include "assistant/ScreenPort.h"
#include "assistant/core/AutoSettings.h"
#include "assistant/native/EquipmentRules.h"
#include "assistant/native/Pickup.h"
#include "assistant/native/TownNeeds.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/item/KItem.h"
#include "core/npc/KNpc.h"
#include "core/player/OwnItems.h"
#include "core/send/Senders.h"
#include "core/shell/KCoreShell.h"

#include <algorithm>

namespace native {

static constexpr auto kRunning = 0.8s, kLongPause = 5.0s;

static bool IsBoxOpen() { return g_pScreen->CheckOpenUI(ServiceWindow::StoreBox); }

static bool IsLedBackFrom(const Session& session, ServicePoint point) {
    const auto place = g_ScenePlaceVN.Graph().PlaceOf(point);
    return place && session.IsLedBackFrom(*place);
}

static bool Repair(Session& session) {
    Pause& pause = session.pauses.logistics;
    if (g_pScreen->IsShopWindowOpen() && RepairOneDamagedEquipment()) return pause.Acted(1s);
    if (!InCity() || IsLedBackFrom(session, ServicePoint::Groceries)) return pause.Idled(kLongPause);
    if (g_ScenePlaceVN.RunningToPos(ServicePoint::Groceries)) return pause.Acted(kRunning);
    if (g_pScreen->CheckOpenUI(ServiceWindow::NpcDialog))
        GiveAnswer(0);
    else
        g_ScenePlaceVN.ClickToNpc(ServicePoint::Groceries);
    return pause.Acted(1s);
}

bool SimpleLogistics::Sell(const AutoSettings& settings) {
    if (!g_pScreen->IsShopWindowOpen()) m_offered = 0;
    if (!InCity() || !settings.Support.SellItem || !g_pScreen->IsShopWindowOpen()) return false;
    const uint32_t junk = Item[NextJunk(settings.Pick, settings.RU.Loot, m_offered)].m_ID;
    if (!junk || (m_offered && junk >= m_offered)) return false;
    if (!OwnItems().IsLockOperation()) SendClientCmdSell(m_offered = junk, 1);
    return true;
}

static bool TendEquipment(Session& session, const AutoSettings& settings) {
    Pause& pause = session.pauses.logistics;
    const RUAutoLootSettings& loot = settings.RU.Loot;
    if (settings.Recovery.RepairEquipment && HasDamagedEquipmentBelow(kAnyWear) && NextRepairPrice() <= CarriedMoney())
        return Repair(session);
    return InCity() && loot.SortStorage && IsBoxOpen() && MoveOneEquipmentToStorage(settings.Pick, loot) &&
           pause.Acted(1s);
}

std::optional<bool> SimpleLogistics::BuySupplies(Session& session, const AutoSettings& settings, Question& question) {
    using enum ServiceCounter::Progress;
    constexpr int kMostFailures = 3;
    const PCAutoSupportSettings& wish = settings.Support;
    if (!InCity() || m_stay.failedPurchases >= kMostFailures) return {};
    const bool needsMedicine = IsShortOfMedicine(wish);
    if (!needsMedicine && !IsShortOf(AutoItemKind::TownPortal, wish)) return {};

    const ServicePoint seller = needsMedicine ? ServicePoint::Pharmacy : ServicePoint::Groceries;
    if (IsLedBackFrom(session, seller)) return {};
    Pause& pause = session.pauses.logistics;
    const auto progress = m_counter.EnsureLogisticServiceContext(seller, LogisticServiceKind::Shop, question, pause);
    if (progress == Waiting) return true;
    if (progress == Open && (needsMedicine ? BuyMissingMedicine(wish) : BuyMissing(AutoItemKind::TownPortal, wish)))
        return pause.Acted(1s);
    m_stay.failedPurchases++;
    m_counter = {};
    return pause.Idled(kLongPause);
}

static bool MoveMoney(Pause& pause, const MoneyLimits& limits) {
    if (limits.Contradict()) return pause.Idled(kLongPause);
    const auto exchange = limits.DueExchange();
    if (!exchange || !IsBoxOpen()) return false;
    g_pCoreShell->OperationRequest(*exchange);
    return pause.Acted(1s);
}

static bool ReturnToOrigin(Session& session, const AutoSettings& settings) {
    if (!settings.Support.ReturnOldPlace || settings.RU.Train.Enable || !session.IsOnOriginMap()) return false;
    if (IsWithin(AliveSelf()->GetMpsPos(), session.origin->point, kNear)) return false;
    // Fights that it does not begin are the player's.
    const bool fights = settings.Fight.FightMode > 0 ? session.pauses.depart.Holds() : AliveSelf()->m_nAttackTarget > 0;
    if (fights || session.company || FindNearestPickupObject(session, settings.Pick, settings.RU.Loot)) return false;
    session.ReturnToOrigin();
    return session.pauses.logistics.Acted(1s);
}

bool SimpleLogistics::GetAnswered(Session& session, Question& question, ServicePoint person, int answer) {
    Pause& pause = session.pauses.logistics;
    if (IsLedBackFrom(session, person)) return false;
    if (g_ScenePlaceVN.RunningToPos(person)) return pause.Acted(kRunning);
    if (!g_pScreen->CheckOpenUI(ServiceWindow::NpcDialog) || !question.IsNew()) {
        g_ScenePlaceVN.ClickToNpc(person);
        return pause.Acted(1s);
    }
    m_stay.isTurnedAway = answer >= std::ssize(question.Take());
    if (!m_stay.isTurnedAway) GiveAnswer(answer);
    m_stay.answers++;
    return pause.Acted(1s);
}

bool SimpleLogistics::RunErrands(Session& session, const PCAutoSupportSettings& wish, Question& question) {
    constexpr int kMostGiven = 3;  // or the ferryman would take it across the same town again and again
    if (wish.GoDriver || wish.GoMap) {
        if (m_stay.answers >= kMostGiven) return false;
        const int number = std::clamp(wish.GoMap ? wish.MapIndex : wish.DriverIndex, 1, kMostAnswers);
        return GetAnswered(session, question, g_ScenePlaceVN.ChooseDriver(wish.DriverIndex), number - 1);
    }
    return wish.DaTauTask && GetAnswered(session, question, ServicePoint::Yesou, 0);
}

bool SimpleLogistics::Process(Session& session, const AutoSettings& settings, Question& question) {
    Pause& pause = session.pauses.logistics;
    if (settings.Recovery.EatBloodWhenFull && IsEquipmentRoomFull()) {
        if (UseInventoryAutoItem(AutoItemKind::Life)) return pause.Acted(2s);
        pause.For(kLongPause);
    }
    const uint32_t reasons = ReasonsForTown(settings);
    m_unmet = InCity() ? reasons : m_unmet & reasons;
    if (!InCity()) m_stay = {};
    if (!InCity() && reasons != m_unmet)
        return UseInventoryAutoItem(AutoItemKind::TownPortal) ? pause.Acted(2s) : pause.Idled(kLongPause);

    if (Sell(settings)) return pause.Acted(0.8s);
    if (TendEquipment(session, settings)) return true;
    if (const auto acted = BuySupplies(session, settings, question)) return *acted;
    m_counter = {};
    if (MoveMoney(pause, MoneyLimits(settings.Support)) || ReturnToOrigin(session, settings)) return true;
    if (settings.RU.Loot.SortInventory || settings.RU.Loot.SortStorage) pause.For(kLongPause);
    const bool recovers = reasons & (LogisticReason::LowLife | LogisticReason::LowMana);
    return InCity() && !recovers && !m_stay.isTurnedAway && RunErrands(session, settings.Support, question);
}

}  // namespace native
