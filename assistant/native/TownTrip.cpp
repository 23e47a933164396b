#include "assistant/native/TownTrip.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/Route.h"
#include "assistant/native/TownNeeds.h"
#include "assistant/native/TravelDialog.h"
#include "assistant/nav/KScenePlaceCVN.h"
#include "core/npc/KNpc.h"
#include "core/player/KPlayer.h"

namespace native {

using TripState = LogisticTripState;
using namespace LogisticReason;

static constexpr auto kLongestWay = 300s;
static constexpr int kMostItemUses = 3;
static constexpr auto kPatience = 15s;  // with a portal, a driver and a journey
static constexpr auto kRunning = 0.8s;
static constexpr std::string_view kNoWayBack = "không trở lại bãi được";

/// Only the way back after a death is independent of the route.
bool TownTrip::IsWanted(const AutoSettings& settings) const {
    return settings.Support.LogisticTrain && (settings.RU.Train.Enable || !m_trip.reasons);
}

static void ForgetPortal() { ClientPlayer().m_AutoPlay.returnTrip = 0; }

// --- Beginning and end -----------------------------------------------------------------------------------------------

MapPlace TownTrip::ReturnPlace(uint32_t reasons, const AutoSettings& settings) const {
    const RUAutoTrainSettings& train = settings.RU.Train;
    MapPlace place{AliveSelf()->GetMpsPos(), CurrentMapId()};
    if (train.Enable && !train.Route.empty()) {
        const RUAutoRoutePoint& point = CurrentRoutePoint(m_session, train);
        place = {{point.X, point.Y}, PositiveOr(point.Map, PositiveOr(train.MapId, place.map))};
    } else if (m_session.origin && m_session.origin->map >= 1) {
        place = *m_session.origin;
    }
    if (reasons & WrongMap) place.map = train.MapId;
    return place;
}

static std::string_view WhyNoWayBack(const PCAutoSupportSettings& wish) {
    if (wish.GoMap || wish.GoDriver) return "";
    if (!wish.UseTravelTalisman) return "chưa chọn cách trở lại bãi";
    return FindAutoItem(AutoItemKind::TravelTalisman) ? "" : "hết phù dịch chuyển, chưa chọn cách trở lại bãi khác";
}

bool TownTrip::BeginLogisticTrip(const AutoSettings& settings) {
    if (IsActive() || m_rest.Holds()) return false;
    const uint32_t due = m_unmet.Due(settings), reasons = settings.RU.Train.Enable ? due : 0;
    const MapPlace back = ReturnPlace(reasons, settings);
    const bool isAstray = m_astray.Holds() && InCity() && back.map != CurrentMapId();
    if (!reasons && !isAstray) {
        m_failures = {};
        if (due && !InCity()) m_failures.why = "chưa bật đi theo lộ trình";
        return false;
    }
    if (!InCity()) {
        const bool hasPortal = FindAutoItem(AutoItemKind::TownPortal).has_value();
        m_failures.why = hasPortal ? WhyNoWayBack(settings.Support) : "hết phù về thành";
        if (!m_failures.why.empty()) return false;
    }

    m_trip = {.state = InCity() ? TripState::InTown : TripState::UsePortal,
              .reasons = reasons,
              .back = back,
              .routeIndex = m_session.routeIndex};
    m_question.Dismiss();
    m_session.ClearCombatTarget();
    ClientPlayer().ClearSelection();
    ForgetPortal();
    return true;
}

void TownTrip::ForgetTroubles() {
    m_unmet = {};
    m_failures = {};
    m_rest.End();
}

void TownTrip::Resume() {
    if (m_trip.state == TripState::WalkBack && CurrentMapId() != m_trip.back.map) CancelLogisticTrip();
}

void TownTrip::CancelLogisticTrip() {
    ForgetPortal();
    if (!IsActive()) return;
    m_session.ClearCombatTarget();
    m_question.Dismiss();
    m_trip = {};
}

void TownTrip::FinishLogisticTrip() {
    m_session.origin = m_trip.back;
    m_session.routeIndex = m_trip.routeIndex;
    m_failures = {};
    CancelLogisticTrip();
    Wait().For(1s);
}

void TownTrip::Fail(std::string_view why) {
    CancelLogisticTrip();
    m_failures = {m_failures.count + 1, why};
    m_rest.For(15s * m_failures.count);
    if (InCity()) m_astray.For(kPatience);
}

// --- The states ------------------------------------------------------------------------------------------------------

void TownTrip::Pass(Seconds step) {
    m_rest.Pass(step);
    m_unmet.Pass(step);
    if (!InCity()) m_astray.Pass(step);
    if (!InCity() && OwnCharacter() && OwnCharacter()->IsDead()) m_astray.For(kPatience);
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
    if (!IsWanted(settings)) {
        CancelLogisticTrip();
        return Wait().For(kPatience);  // a portal may be at work
    }
    if (Wait().Holds()) return;
    if (m_trip.time >= kLongestWay && m_trip.state != TripState::InTown) return Fail(kNoWayBack);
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
    if (m_trip.itemUses++ >= kMostItemUses) return Fail("không về thành được");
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

static bool Drinks(uint32_t reasons) {
    return (reasons & LowLife && UseInventoryAutoItem(AutoItemKind::Life)) ||
           (reasons & LowMana && UseInventoryAutoItem(AutoItemKind::Mana));
}

void TownTrip::StayInTown(const AutoSettings& settings) {
    constexpr auto kLongestRecovery = 90s;
    const uint32_t low = m_trip.recovery < kLongestRecovery ? m_unmet.Due(settings) & (LowLife | LowMana) : 0;
    const bool drinks = !m_trip.services.HasPendingAction() && Drinks(low);
    if (!drinks && m_trip.services.ProcessLogisticTripService(settings, m_question, Wait())) return;
    if (low) {
        m_trip.recovery += 1s;
        return Wait().For(1s);
    }
    m_unmet.LayAside(settings, m_trip.services);
    m_trip.time = {};
    SetLogisticTripState(TripState::LeaveTown);
    Wait().For(0.5s);
}

bool TownTrip::HasReturned() {
    if (CurrentMapId() != m_trip.back.map) return false;
    m_astray.End();
    if (m_trip.reasons == WrongMap) {
        FinishLogisticTrip();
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
    if (const auto why = WhyNoWayBack(wish); !why.empty()) return Fail(why);
    if (InCity() && (wish.GoMap || wish.GoDriver) && !m_trip.driverReached) {
        if (g_ScenePlaceVN.RunningToPos(g_ScenePlaceVN.ChooseDriver(wish.DriverIndex))) return Wait().For(kRunning);
        m_trip.driverReached = m_trip.byDriver = true;
        m_question.Dismiss();
        return SetLogisticTripState(TripState::TravelDialog);
    }

    if (!wish.UseTravelTalisman || m_trip.itemUses++ >= kMostItemUses) return Fail(kNoWayBack);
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
    if (CurrentMapId() != m_trip.back.map) {
        if (m_astray.Holds())  // it has died, and travels as if for the first time
            m_trip = {.reasons = m_trip.reasons, .back = m_trip.back, .routeIndex = m_trip.routeIndex};
        return SetLogisticTripState(TripState::LeaveTown);
    }
    const int64_t left = DistanceSquare(AliveSelf()->GetMpsPos(), m_trip.back.point);
    if (left <= kNear * kNear) return FinishLogisticTrip();

    if (!m_trip.nearest || left < *m_trip.nearest - kLeastProgress) {
        m_trip.nearest = left;
        m_trip.refusedWalks = 0;
        m_trip.timeInState = {};
    }
    if (m_trip.timeInState >= kLongestStall) return Fail(kNoWayBack);
    m_trip.refusedWalks = RunByPathTo(m_trip.back.point) ? 0 : m_trip.refusedWalks + 1;
    if (m_trip.refusedWalks >= kMostRefusals) return Fail(kNoWayBack);
    Wait().For(1s);
}

// --- What it tells ---------------------------------------------------------------------------------------------------

static std::string Join(std::initializer_list<std::string_view> texts) {
    std::string all;
    for (const std::string_view text : texts) all.append(all.empty() || text.empty() ? "" : "; ").append(text);
    return all;
}

std::string TownTrip::Text(const AutoSettings& settings, std::string_view otherwise) const {
    const std::string undone = m_unmet.Text(settings);
    switch (m_trip.state) {
        case TripState::None: return Join({otherwise, m_failures.why, undone});
        case TripState::UsePortal: return "Về thành";
        case TripState::AwaitTown: return "Chờ chuyển về thành";
        case TripState::InTown: break;
        default: return Join({"Quay lại bãi train", undone});
    }
    if (!m_trip.services.Text().empty()) return std::string(m_trip.services.Text());
    const uint32_t reasons = ReasonsForTown(settings);
    if (reasons & LowLife) return Join({"Chờ sinh lực hồi phục", undone});
    return reasons & LowMana ? Join({"Chờ nội lực hồi phục", undone}) : "Kiểm tra hậu cần";
}

}  // namespace native
