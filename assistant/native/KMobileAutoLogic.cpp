#include "assistant/native/KMobileAutoLogic.h"

#include "assistant/core/AutoSettings.h"
#include "assistant/native/Fight.h"
#include "assistant/native/NpcClicks.h"
#include "assistant/native/Pickup.h"
#include "assistant/native/Recovery.h"
#include "assistant/native/Route.h"
#include "assistant/native/SimpleLogistics.h"
#include "assistant/native/Support.h"
#include "assistant/native/TownTrip.h"
#include "core/npc/KNpc.h"
#include "core/player/Errand.h"
#include "core/shell/KCoreShell.h"
#include "core/shell/OperationKind.h"

using namespace native;

struct KMobileAutoLogic::Processes {
    Session session;
    Question question;
    TownTrip trip{session, question};
    SimpleLogistics simpleLogistics;
    Party party;
    NpcClicks npcClicks;
    AutoSettings settings;  ///< of the last tick
    Seconds atPeace{};      ///< since it had an enemy whom it could attack

    /// While no trip is under way.
    bool ProcessLogistics(const AutoSettings& settings) {
        if (session.pauses.logistics.Holds()) return false;
        if (!settings.Support.LogisticTrain) return simpleLogistics.Process(session, settings, question);
        return trip.BeginLogisticTrip(settings);
    }
};

KMobileAutoLogic::KMobileAutoLogic() { Reset(); }
KMobileAutoLogic::~KMobileAutoLogic() = default;

// --- A session -------------------------------------------------------------------------------------------------------

void KMobileAutoLogic::Reset() { m_processes = std::make_unique<Processes>(); }

void KMobileAutoLogic::Start() {
    Reset();
    RecaptureOrigin();
}

void KMobileAutoLogic::Stop() {
    CancelLogisticTrip();
    if (g_pCoreShell) {
        m_processes->party.ReleasePartyOwnership(m_processes->session);
        g_pCoreShell->OperationRequest(OperationKind::AutoBuffItems{false});
    }
    EndErrand();
    StopInPlace(false);
    Reset();
}

void KMobileAutoLogic::ResetForWorldLeave() {
    CancelLogisticTrip();
    if (OwnCharacter()) ClearTargets();
    Reset();
}

void KMobileAutoLogic::ResumeAfterManualMovement() {
    ClearCombatTarget();
    m_processes->npcClicks.SpeakAgain();
    m_processes->trip.Resume();
    if (m_processes->trip.IsActive()) return;
    m_processes->session = {.origin = m_processes->session.origin};
    RecaptureOrigin();
}

// --- The tick --------------------------------------------------------------------------------------------------------

bool KMobileAutoLogic::Update(float seconds, const AutoSettings& settings, uint32_t mask) {
    auto& [session, question, trip, simpleLogistics, party, npcClicks, known, atPeace] = *m_processes;
    const Seconds step(seconds);
    if (known != settings) {
        known = settings;
        trip.ForgetTroubles();
        simpleLogistics = {};
        session.routePoints = {};  // a number may mean another point now
    }
    if (!session.origin) session.CaptureOrigin();
    session.Pass(step);
    session.company = FindCompany(session, settings.RU.Support);
    trip.Pass(step);
    simpleLogistics.Pass(step);
    const bool fights = OwnCharacter() && OwnCharacter()->m_nAttackTarget && WhyItCannotAttack(settings.Fight).empty();
    atPeace = fights ? Seconds{} : atPeace + step;
    if (!g_pCoreShell) return false;

    if (mask & kSurvival && ProcessSurvival(session, settings.RU)) return true;
    if (!AliveSelf()) return trip.IsActive();

    // A medicine would look like the effect that the trip waits for.
    const bool mayRecover = mask & kRecovery && !trip.Services().HasPendingAction();
    if (trip.IsActive()) {
        if (!trip.IsWanted(settings) || !mayRecover || !ProcessRecovery(session, settings.Recovery))
            trip.Continue(settings);
        return true;
    }
    return (mayRecover && ProcessRecovery(session, settings.Recovery)) ||
           (mask & kLogistics && m_processes->ProcessLogistics(settings)) ||
           (mask & kSupport && ProcessSupport(session, settings.RU.Support)) ||
           (mask & kParty && party.ProcessParty(session, settings.RU.Support)) ||
           (mask & kFight && ProcessFight(session, settings)) ||
           (mask & kPick && ProcessPick(session, settings.Pick, settings.RU.Loot)) ||
           (mask & kNpcAutomation && npcClicks.ProcessNpcAutomation(session, settings.RU.Npc)) ||
           (mask & kMove && ProcessMove(session, settings));
}

// --- Between ticks ---------------------------------------------------------------------------------------------------

bool KMobileAutoLogic::RecaptureOrigin() { return m_processes->session.CaptureOrigin(); }
void KMobileAutoLogic::ClearCombatTarget() { m_processes->session.ClearCombatTarget(); }
void KMobileAutoLogic::CancelLogisticTrip() { m_processes->trip.CancelLogisticTrip(); }

void KMobileAutoLogic::ObserveSelectDialog(const KUiQuestionAndAnswer& dialog) {
    m_processes->question.Observe(dialog);
}

static std::string_view WhyItDoesNotFight(const Session& session, const AutoSettings& settings) {
    const RUAutoTrainSettings& train = settings.RU.Train;
    if (settings.Fight.FightMode <= 0) return "Chưa bật tự đánh";
    if (InCity())
        return settings.Support.LogisticTrain ? "Trong thành không có quái" : "Chưa bật tự về thành lo hậu cần";
    const bool isOnRoute = train.Enable && !train.Route.empty();
    if (isOnRoute && !IsOnCurrentMap(CurrentRoutePoint(session, train))) return "Lộ trình ở bản đồ khác";
    if (train.Enable && !train.AttackOnRoute) return "Chưa bật đánh quái trên lộ trình";
    const std::string_view why = WhyItCannotAttack(settings.Fight);
    return why.empty() ? "Không thấy quái đánh được" : why;
}

std::string KMobileAutoLogic::GetLogisticsProgressText() const {
    constexpr auto kLull = 3s;
    const Processes& now = *m_processes;
    if (OwnCharacter() && OwnCharacter()->IsDead()) return "Trọng thương";
    std::string_view text = now.simpleLogistics.Text();
    if (text.empty() && now.atPeace >= kLull) text = WhyItDoesNotFight(now.session, now.settings);
    return now.trip.Text(now.settings, text);
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

bool KMobileAutoLogic::IsLogisticTripActive() const { return m_processes->trip.IsActive(); }
