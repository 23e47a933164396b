// Nothing calls these yet.

#pragma once

#include "assistant/nav/CityGraph.h"
#include "ui/assistant/unopened/EarlierState.h"

#include <deque>

namespace earlier {

/// The errands in a town, planned once on each new map and done in a fixed order; the last is the ride back.
class TownTrip {
public:
    explicit TownTrip(State& state) : m_state(state) {}

    void VLMap();

private:
    /// A step at the place answers true when the errand is done.
    struct Errand {
        ServicePoint place;
        bool (TownTrip::*step)();
    };

    void Plan();
    bool Answers(int option);

    bool SellItems();
    bool GetSaveItems();
    bool GetGroceries();
    bool GetPharmacy();
    bool GetReputation();
    bool GetSaveMoney();
    bool FindDriver();
    bool GetDriver();

    State& m_state;
    std::deque<Errand> m_errands;
    int m_stage = 0;  ///< 0 on the way, 1 at the place, then the steps of its dialog and shop
};

}  // namespace earlier
