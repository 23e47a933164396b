// Nothing calls these yet.

#pragma once

#include "ui/assistant/unopened/EarlierState.h"

#include <cstdint>
#include <map>
#include <optional>

namespace earlier {

/// Founds, joins, fills and leaves parties, and advertises on the world channel.
class Party {
public:
    explicit Party(State& state) : m_state(state) {}

    void VLParty();
    void CheckPMControl();

private:
    void ReplyInvite() const;
    void KickAbsentMembers();
    void InviteAll();
    void LeaveSmallParty();

    State& m_state;
    std::map<uint32_t, int> m_absence;  ///< ticks, by the member's id
    int m_leaveCountdown = 200;
    size_t m_inviteCursor = 0;
    EveryNth m_looksAtMessage{101}, m_advertises{4, 3};
};

}  // namespace earlier
