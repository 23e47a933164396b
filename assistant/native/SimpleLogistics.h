#pragma once

#include "assistant/native/ServiceCounter.h"

struct AutoSettings;
struct PCAutoSupportSettings;

namespace native {

/// The logistics of a player who has switched town trips off: a portal when something is lacking, and in town whatever
/// service is due, without a plan and without a way back.
class SimpleLogistics {
public:
    bool Process(Session&, const AutoSettings&, Question&);
    void Pass(Seconds step) { m_counter.Pass(step); }
    std::string_view Text() const { return m_counter.Text(); }

private:
    bool Sell(const AutoSettings&);  ///< each piece once: the shop may refuse one without a word
    /// Nothing: there is nothing to buy. Else whether it has acted.
    std::optional<bool> BuySupplies(Session&, const AutoSettings&, Question&);

    bool RunErrands(Session&, const PCAutoSupportSettings&, Question&);
    bool GetAnswered(Session&, Question&, ServicePoint person, int answer);

    ServiceCounter m_counter;
    uint32_t m_offered = 0;  ///< by its id, the last piece that the open shop was asked to buy
    uint32_t m_unmet = 0;    ///< the `LogisticReason`s that the last town has not mended, and that have held since
    struct {
        int failedPurchases = 0, answers = 0;
        bool isTurnedAway = false;  ///< the person does not offer the player's answer
    } m_stay;                       ///< since it came to a town
};

}  // namespace native
