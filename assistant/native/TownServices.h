#pragma once

#include "assistant/native/ServiceCounter.h"

struct AutoSettings;

namespace native {

/// A trip's stay in town: the storage keeper, the grocer and the pharmacist, in this order. It does one thing at a time, and
/// waits until the player's items or money show that the server has done it too.
class TownServices {
public:
    enum class Outcome { Busy, Done, Failed };

    /// One step, for a trip with these `LogisticReason`s.
    Outcome ProcessLogisticTripService(const AutoSettings&, uint32_t reasons, Question&, Pause&);
    void Pass(Seconds step);

    bool HasPendingAction() const { return m_pending.has_value(); }
    ServicePoint Point() const { return m_counter.Point(); }

private:
    /// Money, and where each item lies with its count and wear.
    using Belongings = std::vector<int>;
    static Belongings TakeStock();

    struct PendingAction {
        Belongings before;
        Seconds waited{};
    };
    struct Step {
        const AutoSettings& settings;
        uint32_t reasons;
        Question& question;
        Pause& pause;
    };

    // Each of these answers nothing when it leaves the step to the next.
    std::optional<Outcome> WatchPendingAction();
    std::optional<Outcome> VisitKeeper(const Step&);
    std::optional<Outcome> VisitGrocer(const Step&);
    std::optional<Outcome> VisitPharmacist(const Step&);
    std::optional<Outcome> Approach(ServicePoint, LogisticServiceKind, const Step&);

    Outcome Await(Belongings before, Pause&, Seconds pause = 1s);
    Outcome FailAtShop(Pause&);

    ServiceCounter m_counter;
    std::optional<PendingAction> m_pending;
    Seconds m_idle{};            ///< since anything has come of it
    bool m_cannotStore = false;  ///< the open box has taken nothing: going there again would never end
};

}  // namespace native
