#pragma once

#include <cstdint>

class KgameWorldVN;

/// Keeps the invitation to a wager game among the pending requests for as long as it stands, and no longer.
class WagerNotice {
public:
    explicit WagerNotice(KgameWorldVN& scene) : m_scene(scene) {}

    void syncOttInvitationNotify();  ///< in each frame

private:
    KgameWorldVN& m_scene;
    uint64_t m_session = 0;
    uint32_t m_announced = 0;  ///< the id of an invitation of that session
};
