#pragma once

#include "assistant/native/Question.h"
#include "assistant/native/Session.h"
#include "assistant/nav/CityGraph.h"

namespace native {

enum class LogisticServiceKind { None, Shop, Repair, Storage };

/// The answer of the person at that point which asks for the service; nothing unless one fits better than all others.
std::optional<int> ChooseServiceAnswer(Answers, ServicePoint, LogisticServiceKind);

// With the bag, which has opened beside them.
void CloseShopWindows();
void CloseStoreBox();

/// Gets the window of a service open: runs to the person, speaks to them and answers their question. Counts what goes wrong
/// there, also for its caller.
class ServiceCounter {
public:
    enum class Progress {
        GivenUp,
        Waiting,
        Answered,  ///< still waiting, but the person has spoken
        Open,
    };

    /// One step. It sets the pause of the logistics while it waits.
    Progress EnsureLogisticServiceContext(ServicePoint, LogisticServiceKind, Question&, Pause&);
    void Pass(Seconds step) { m_wish.time += step; }

    ServicePoint Point() const { return m_wish.point; }
    LogisticServiceKind Kind() const { return m_wish.kind; }

    bool CountFailure();  ///< true: that was one too many
    void ForgetFailures() { m_failures = 0; }
    void ForgetWish() { m_wish = {}; }

private:
    struct Wish {
        ServicePoint point = ServicePoint::None;
        LogisticServiceKind kind = LogisticServiceKind::None;
        Seconds time{};  ///< of this attempt
        bool menuAnswered = false;
    };

    bool IsWindowOpen();
    Progress Answer(Answers);

    Wish m_wish;
    int m_failures = 0;
};

}  // namespace native
