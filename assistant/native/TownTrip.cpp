#include "assistant/native/TownTrip.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/Route.h"
#include "assistant/native/TownNeeds.h"
#include "assistant/native/TravelDialog.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

#include <algorithm>

namespace native {

using TripState = LogisticTripState;
using LogisticReason::BagFull, LogisticReason::WrongMap;

static constexpr int kMostItemUses = 3;
static constexpr auto kPatience = 15s;  // with a portal, a driver and a journey
static constexpr auto kRunning = 0.8s;

bool TownTrip::IsWanted(const AutoSettings& settings) {
    return settings.Support.LogisticTrain && settings.RU.Train.Enable;
}

static void ForgetPortal() { ClientPlayer().m_AutoPlay.returnTrip = 0; }

// --- Beginning and end -----------------------------------------------------------------------------------------------

int TownTrip::TargetMap(const AutoSettings& settings) const {
    const RUAutoTrainSettings& train = settings.RU.Train;
    if (!train.Route.empty()) return PositiveOr(CurrentRoutePoint(m_session, train).Map, CurrentMapId());
    return PositiveOr(train.MapId, PositiveOr(m_session.origin.value_or(MapPlace{}).map, CurrentMapId()));
}

TownTrip::Situation TownTrip::SituationOf(uint32_t reasons, const AutoSettings& settings) const {
    using enum AutoItemKind;
    const PCAutoRecoverySettings& when = settings.Recovery;
    const PCAutoSupportSettings& wish = settings.Support;
    const RUAutoSettings& ru = settings.RU;
    const auto has = [](AutoItemKind kind) { return FindAutoItem(kind).has_value(); };
    // A trip that fails in town leaves the character on the wrong map, which is no new situation.
    const int cause = reasons == WrongMap ? reasons : reasons & ~WrongMap;
    // clang-format off
    return {{cause, TargetMap(settings),
             when.PortalLifeLess, when.PortalLifeValue, when.PortalManaLess, when.PortalManaValue,
             when.PortalNoLifeMedicine, when.PortalNoManaMedicine, when.PortalHighMoney, when.PortalMoneyValue,
             when.PortalDamagedEquipment, int(when.PortalDurabilityPercent), when.PortalInventoryCondition,
             wish.BuyHP, wish.BuyHPCount, wish.BuyMP, wish.BuyMPCount, wish.BuyPortal, wish.BuyPortalCount,
             wish.SellItem, wish.MoveItem, wish.WithdrawMoney, wish.WithdrawMoneyValue, wish.KeepMoney, wish.KeepMoneyValue,
             wish.GoDriver, wish.DriverIndex, wish.GoMap, wish.MapIndex, wish.UseTravelTalisman,
             ru.Loot.SortStorage, ru.Train.ReturnWrongMap, ru.Train.MapId,
             has(Life), has(Mana), has(TownPortal), has(TravelTalisman), StoredMoney() > 0},
            wish.BuyHPName, wish.BuyMPName};
    // clang-format on
}

MapPlace TownTrip::ReturnPlace(uint32_t reasons, const AutoSettings& settings) const {
    const RUAutoTrainSettings& train = settings.RU.Train;
    MapPlace place{AliveSelf()->GetMpsPos(), CurrentMapId()};
    if (!train.Route.empty()) {
        const RUAutoRoutePoint& point = CurrentRoutePoint(m_session, train);
        place = {{point.X, point.Y}, point.Map};
    } else if (m_session.origin && m_session.origin->map >= 1) {
        place = *m_session.origin;
    }
    if (place.map < 1 || reasons & WrongMap) place.map = train.MapId;
    return place;
}

uint32_t TownTrip::Reasons(const AutoSettings& settings) const {
    return ReasonsForTown(settings) & ~(m_staysFull ? BagFull : 0);
}

bool TownTrip::BeginLogisticTrip(const AutoSettings& settings) {
    constexpr int kMostFailures = 3;
    if (IsActive() || !IsWanted(settings)) return false;
    const uint32_t reasons = Reasons(settings);
    if (!reasons) {
        m_failures = 0;
        return false;
    }
    Situation situation = SituationOf(reasons, settings);
    if (situation != m_failedIn) m_failures = 0;
    if (m_failures >= kMostFailures) return Wait().Acted(30s);

    m_trip = {.state = InCity() ? TripState::InTown : TripState::UsePortal,
              .reasons = reasons,
              .situation = std::move(situation),
              .back = ReturnPlace(reasons, settings),
              .routeIndex = m_session.routeIndex};
    m_question.Dismiss();
    m_session.ClearCombatTarget();
    ClientPlayer().ClearSelection();
    ForgetPortal();
    return true;
}

void TownTrip::FinishLogisticTrip(bool success) {
    constexpr int kMostRests = 4;
    ForgetPortal();
    m_session.ClearCombatTarget();
    if (success && m_trip.back.map >= 1) {
        m_session.origin = m_trip.back;
        m_session.routeIndex = m_trip.routeIndex;
    }
    m_failures = success ? 0 : m_failures + 1;
    m_failedIn = std::move(m_trip.situation);
    m_trip = {};
    m_question.Dismiss();
    Wait().For(success ? 1s : 15s * std::min(m_failures, kMostRests));
}

void TownTrip::CancelLogisticTrip() {
    if (IsActive()) return FinishLogisticTrip(false);
    ForgetPortal();
}

// --- The states ------------------------------------------------------------------------------------------------------

void TownTrip::Pass(Seconds step) {
    m_staysFull = m_staysFull && IsEquipmentRoomFull();
    if (!IsActive()) return;
    m_trip.time += step;
    m_trip.timeInState += step;
    m_trip.services.Pass(step);
}

void TownTrip::SetLogisticTripState(TripState state) {
    m_trip.state = state;
    m_trip.timeInState = {};
    m_trip.services = {};
}

void TownTrip::Continue(const AutoSettings& settings) {
    constexpr auto kLongestTrip = 300s;
    if (!IsWanted(settings)) return FinishLogisticTrip(false);
    if (Wait().Holds()) return;
    if (m_trip.time >= kLongestTrip) return FinishLogisticTrip(false);
    switch (m_trip.state) {
        case TripState::UsePortal: return InCity() ? EnterTown() : UsePortal();
        case TripState::AwaitTown: return InCity() ? EnterTown() : AwaitTown();
        case TripState::InTown: return InCity() ? StayInTown(settings) : SetLogisticTripState(TripState::LeaveTown);
        case TripState::LeaveTown: return LeaveTown(settings);
        case TripState::TravelDialog: return TalkAboutTravel();
        case TripState::Travelling: return Travel();
        case TripState::WalkBack: return WalkBack();
        case TripState::None: return;
    }
}

void TownTrip::UsePortal() {
    if (m_trip.itemUses++ >= kMostItemUses) return FinishLogisticTrip(false);
    if (!UseInventoryAutoItem(AutoItemKind::TownPortal)) return Wait().For(5s);
    SetLogisticTripState(TripState::AwaitTown);
    Wait().For(2s);
}

void TownTrip::AwaitTown() {
    if (m_trip.timeInState < kPatience) return;
    ForgetPortal();
    SetLogisticTripState(TripState::UsePortal);
}

void TownTrip::EnterTown() {
    ForgetPortal();
    m_trip.itemUses = 0;
    SetLogisticTripState(TripState::InTown);
}

void TownTrip::StayInTown(const AutoSettings& settings) {
    const auto outcome = m_trip.services.ProcessLogisticTripService(settings, m_trip.reasons, m_question, Wait());
    if (outcome == TownServices::Outcome::Failed) return FinishLogisticTrip(false);
    if (outcome == TownServices::Outcome::Busy) return;
    m_staysFull = IsEquipmentRoomFull();
    SetLogisticTripState(TripState::LeaveTown);
    Wait().For(0.5s);
}

bool TownTrip::HasReturned() {
    if (CurrentMapId() != m_trip.back.map) return false;
    if (m_trip.reasons == WrongMap) {
        FinishLogisticTrip(true);
    } else {
        m_trip.nearest.reset();
        m_trip.refusedWalks = 0;
        SetLogisticTripState(TripState::WalkBack);
    }
    return true;
}

void TownTrip::LeaveTown(const AutoSettings& settings) {
    const PCAutoSupportSettings& wish = settings.Support;
    if (HasReturned()) return;
    if (InCity() && (wish.GoMap || wish.GoDriver) && !m_trip.driverReached) {
        if (g_ScenePlaceVN.RunningToPos(g_ScenePlaceVN.ChooseDriver(wish.DriverIndex))) return Wait().For(kRunning);
        m_trip.driverReached = m_trip.byDriver = true;
        m_question.Dismiss();
        return SetLogisticTripState(TripState::TravelDialog);
    }

    if (!wish.UseTravelTalisman || m_trip.itemUses++ >= kMostItemUses) return FinishLogisticTrip(false);
    m_trip.byDriver = false;
    m_question.Dismiss();
    if (!UseInventoryAutoItem(AutoItemKind::TravelTalisman)) return Wait().For(5s);
    m_trip.dialogSteps = 0;
    SetLogisticTripState(TripState::TravelDialog);
    Wait().For(1s);
}

bool TownTrip::TrySelectLogisticTravelDialog() {
    const auto choose = m_trip.byDriver ? ChooseDriverAnswer : ChooseTalismanAnswer;
    const auto answer = choose(m_question.Take(), m_trip.back.map, m_trip.dialogSteps);
    if (!answer) return false;
    GiveAnswer(answer->index);
    m_trip.dialogSteps += answer->isStep;
    m_trip.timeInState = {};
    if (answer->isFinal) {
        m_trip.byDriver = false;
        m_trip.departureMap = CurrentMapId();
        SetLogisticTripState(TripState::Travelling);
    }
    return Wait().Acted(0.5s);
}

void TownTrip::TalkAboutTravel() {
    constexpr auto kTalismanPatience = 8s;
    if (HasReturned() || TrySelectLogisticTravelDialog()) return;
    if (m_trip.byDriver && m_trip.dialogSteps == 0) {
        Wait().For(kRunning);
        if (g_ScenePlaceVN.RunningToPos(g_ScenePlaceVN.DriverPoint())) return;
        g_ScenePlaceVN.ClickToNpc(g_ScenePlaceVN.DriverPoint());
    }
    if (m_trip.timeInState < (m_trip.byDriver ? kPatience : kTalismanPatience)) return;
    m_trip.byDriver = false;
    SetLogisticTripState(TripState::LeaveTown);
}

void TownTrip::Travel() {
    if (HasReturned() || TrySelectLogisticTravelDialog()) return;
    if (CurrentMapId() != m_trip.departureMap || m_trip.timeInState >= kPatience)
        SetLogisticTripState(TripState::LeaveTown);
}

void TownTrip::WalkBack() {
    constexpr int kLeastProgress = 64 * 64, kMostRefusals = 8;
    constexpr auto kLongestStall = 30s;
    if (CurrentMapId() != m_trip.back.map) return SetLogisticTripState(TripState::LeaveTown);
    const int64_t left = DistanceSquare(AliveSelf()->GetMpsPos(), m_trip.back.point);
    if (left <= kNear * kNear) return FinishLogisticTrip(true);

    if (!m_trip.nearest || left < *m_trip.nearest - kLeastProgress) {
        m_trip.nearest = left;
        m_trip.refusedWalks = 0;
        m_trip.timeInState = {};
    }
    if (m_trip.timeInState >= kLongestStall) return FinishLogisticTrip(false);
    m_trip.refusedWalks = RunByPathTo(m_trip.back.point) ? 0 : m_trip.refusedWalks + 1;
    if (m_trip.refusedWalks >= kMostRefusals) return FinishLogisticTrip(false);
    Wait().For(1s);
}

}  // namespace native
