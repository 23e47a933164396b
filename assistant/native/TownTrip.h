#pragma once

#include "assistant/native/UnmetNeeds.h"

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

/// Takes the character to town when something is lacking, has it served there, and brings it back to where it trained, also
/// after a death. What the town could not mend does not hold it there. Every state has a time limit; a trip that fails is tried
/// again, each time later.
class TownTrip {
public:
    TownTrip(Session& session, Question& question) : m_session(session), m_question(question) {}

    bool IsWanted(const AutoSettings&) const;  ///< the player has what it needs switched on
    bool BeginLogisticTrip(const AutoSettings&);
    void Continue(const AutoSettings&);  ///< one step, of a living character
    void Pass(Seconds step);
    void Resume();  ///< the player has steered: whom he has led away from the field stays there
    void CancelLogisticTrip();
    void ForgetTroubles();  ///< with other settings all may go well

    bool IsActive() const { return m_trip.state != LogisticTripState::None; }
    const TownServices& Services() const { return m_trip.services; }
    /// What it does, or else what somebody else tells, and then what it could not do; in UTF-8.
    std::string Text(const AutoSettings&, std::string_view otherwise) const;

private:
    struct Trip {
        LogisticTripState state = LogisticTripState::None;
        Seconds time{}, timeInState{};
        uint32_t reasons = 0;
        MapPlace back;  ///< where it ends
        int routeIndex = 0;

        int itemUses = 0;    ///< of portals, and after the stay of talismans
        Seconds recovery{};  ///< so long it has waited or drunk for life and mana
        TownServices services;

        bool driverReached = false, byDriver = false;
        int dialogSteps = 0;
        int departureMap = 0;

        std::optional<int64_t> nearest;  ///< the square of the least distance on the walk back
        int refusedWalks = 0;
    };

    MapPlace ReturnPlace(uint32_t reasons, const AutoSettings&) const;

    void SetLogisticTripState(LogisticTripState);
    void FinishLogisticTrip();
    void Fail(std::string_view why);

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
    UnmetNeeds m_unmet;
    struct {
        int count = 0;           ///< in a row
        std::string_view why{};  ///< the last one, in UTF-8
    } m_failures;
    Pause m_rest;    ///< after one
    Pause m_astray;  ///< since a death or a failure in town, until it is back or has been outside the towns for a while
};

}  // namespace native
