#pragma once

#include "assistant/core/AutoSettings.h"
#include "assistant/native/Session.h"

namespace native {

/// Speaks to a named character a number of times, and each time gives the same answers. Of the goods that the player has named it
/// buys as many as he wants, once. All begins anew when its settings change.
class NpcClicks {
public:
    bool ProcessNpcAutomation(Session&, const RUAutoNpcSettings&);
    void SpeakAgain() { m_clicks = m_menuStep = 0; }  ///< but it has bought what it has bought

private:
    bool Buys();  ///< or waits for what it has bought
    bool AnswerOrClick(Pause& talk, int npc);

    RUAutoNpcSettings m_wish;
    int m_clicks = 0;
    int m_menuStep = 0;  ///< the next level to answer
    int m_toBuy = 0;
    std::optional<int> m_heldBefore;  ///< the last purchase
};

}  // namespace native
