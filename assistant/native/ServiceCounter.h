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

/// Gets the window of a service open: runs to the person, speaks to them and answers their question.
class ServiceCounter {
public:
    enum class Progress { GivenUp, NotOffered, Waiting, Open };

    /// One step. It sets the pause of the logistics while it waits.
    Progress EnsureLogisticServiceContext(ServicePoint, LogisticServiceKind, Question&, Pause&);
    void Pass(Seconds step) { (m_wish.isOnTheWay ? m_wish.way : m_wish.time) += step; }

    bool IsWanted() const { return m_wish.kind != LogisticServiceKind::None; }
    std::string_view Text() const;  ///< tells in UTF-8 what it is there for

private:
    struct Wish {
        ServicePoint point = ServicePoint::None;
        LogisticServiceKind kind = LogisticServiceKind::None;
        Seconds way{}, time{};  ///< of this attempt, until it was there and since
        bool isOnTheWay = false;
        bool menuAnswered = false;
    };

    bool IsWindowOpen();
    Progress Answer(Answers);
    Progress CountFailure();

    Wish m_wish;
    int m_failures = 0;  ///< with that wish
};

}  // namespace native
