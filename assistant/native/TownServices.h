#pragma once

#include "assistant/native/ServiceCounter.h"

#include <map>

struct AutoSettings;

namespace native {

struct TownErrand;

/// Why an errand was given up.
struct Trouble {
    std::string_view why{};  ///< UTF-8; empty: it was not
    int price = 0;           ///< that the money did not reach
    bool passes = false;     ///< by itself, in time: nobody has answered
};

/// A trip's errands in town: to the storage keeper, the grocer and the pharmacist, in this order. It does one thing at a time,
/// and waits until the player's items or money show that the server has done it too. What has failed three times is given up,
/// and what costs too much at once; the rest is still done.
class TownServices {
public:
    /// One step. False: nothing is left to do.
    bool ProcessLogisticTripService(const AutoSettings&, Question&, Pause&);
    void Pass(Seconds step);

    bool HasPendingAction() const { return m_pending.has_value(); }
    std::string_view Text() const { return m_counter.Text(); }
    /// With what would remove this `LogisticReason`; of several, rather one that passes.
    Trouble TroubleWith(uint32_t reason) const;

private:
    /// Money, and where each item lies with its count and wear.
    using Belongings = std::vector<int>;
    static Belongings TakeStock();

    struct Record {
        int failures = 0;  ///< in a row
        Trouble trouble;
    };
    struct PendingAction {
        const TownErrand* errand;
        Belongings before;
        Seconds waited{};
    };

    bool AwaitsEffect();
    bool Run(const TownErrand&, const AutoSettings&, Question&, Pause&);
    void CountFailure(const TownErrand&, const Trouble&);

    ServiceCounter m_counter;
    std::map<const TownErrand*, Record> m_records;
    std::optional<PendingAction> m_pending;
    Seconds m_time{};  ///< since there was nothing to do
};

}  // namespace native
