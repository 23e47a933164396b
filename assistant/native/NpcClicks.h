#pragma once

#include "assistant/core/AutoSettings.h"
#include "assistant/native/Session.h"

namespace native {

/// Speaks to a named character a number of times, and each time gives the same answers. It begins anew when its settings change.
class NpcClicks {
public:
    bool ProcessNpcAutomation(Session&, const RUAutoNpcSettings&);

private:
    bool AnswerOrClick(int npc);

    RUAutoNpcSettings m_wish;
    int m_clicks = 0;
    int m_menuStep = 0;  ///< the next level to answer
};

}  // namespace native
