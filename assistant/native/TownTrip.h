#pragma once

#include "assistant/native/TownServices.h"

struct AutoSettings;

namespace native {

enum class LogisticTripState {
    None,
    UsePortal,
    AwaitTown,
    InTown,
    LeaveTown,     ///< to a driver, or with a talisman
    TravelDialog,  ///< answers their questions
    Travelling,
    WalkBack,
};

/// Takes the character to town when something is lacking, has it served there, and brings it back to where it trained. Every
/// state has a time limit; a trip that fails is tried again later, but not for ever.
class TownTrip {
public:
    TownTrip(Session& session, Question& question) : m_session(session), m_question(question) {}

    static bool IsWanted(const AutoSettings&);  ///< the player has switched both trips and the route on
    /// True: one has begun, or is held back because the last three have failed in the same situation.
    bool BeginLogisticTrip(const AutoSettings&);
    void Continue(const AutoSettings&);  ///< one step, of a living character
    void Pass(Seconds step);
    void CancelLogisticTrip();  ///< it counts as failed

    LogisticTripState State() const { return m_trip.state; }
    bool IsActive() const { return m_trip.state != LogisticTripState::None; }
    const TownServices& Services() const { return m_trip.services; }

private:
    /// The reasons for a trip, and all of the settings and the bag that decides how it goes.
    struct Situation {
        std::vector<int> figures;
        std::string lifeMedicine, manaMedicine;

        bool operator==(const Situation&) const = default;
    };
    struct Trip {
        LogisticTripState state = LogisticTripState::None;
        Seconds time{}, timeInState{};
        uint32_t reasons = 0;
        Situation situation;
        MapPlace back;  ///< where it ends
        int routeIndex = 0;

        int itemUses = 0;  ///< of portals, and after the stay of talismans
        TownServices services;

        bool driverReached = false, byDriver = false;
        int dialogSteps = 0;
        int departureMap = 0;

        std::optional<int64_t> nearest;  ///< the square of the least distance on the walk back
        int refusedWalks = 0;
    };

    uint32_t Reasons(const AutoSettings&) const;
    Situation SituationOf(uint32_t reasons, const AutoSettings&) const;
    int TargetMap(const AutoSettings&) const;
    MapPlace ReturnPlace(uint32_t reasons, const AutoSettings&) const;

    void SetLogisticTripState(LogisticTripState);
    void FinishLogisticTrip(bool success);

    void UsePortal();
    void AwaitTown();
    void StayInTown(const AutoSettings&);
    void LeaveTown(const AutoSettings&);
    void TalkAboutTravel();
    void Travel();
    void WalkBack();

    void EnterTown();
    bool HasReturned();
    bool TrySelectLogisticTravelDialog();
    Pause& Wait() const { return m_session.pauses.logistics; }

    Session& m_session;
    Question& m_question;
    Trip m_trip{};
    Situation m_failedIn;
    int m_failures = 0;        ///< in a row, in that situation
    bool m_staysFull = false;  ///< the last stay in town has not emptied the bag, and no cell has become free since
};

}  // namespace native
