#pragma once

#include "assistant/snapshot/KAutoSnapshotBuilder.h"
#include "assistant/snapshot/Scan.h"
#include "assistant/snapshot/Watched.h"

class EventQueue;

bool IsFriendlyPlayer(const KNpc&);  ///< a candidate with whom one can be in a party

/// The own party, and the invitation to another that waits for the script's answer.
class TeamWatch {
public:
    TeamWatch(const SnapshotEpochs& epochs, EventQueue& events) : m_epochs(epochs), m_events(events) {}

    void ExpireInvite(uint32_t now);
    void Update(KAutoSnapshot&);  ///< fills `team`
    uint32_t Epoch() const { return m_team.Epoch(); }

    uint32_t Inviter() const { return m_invite ? m_invite->inviter.stableId : 0; }
    /// The id of the invitation, if that player has sent it and it may still be answered.
    std::optional<int> InviteOf(const AutoTokenTarget& player, uint32_t teamEpoch, uint32_t now) const;

private:
    struct Team {
        bool inTeam, captain, autoRefuse;
        int members, number;
        bool operator==(const Team&) const = default;
    };
    struct AutoPendingInvite {
        int id;
        AutoTokenTarget inviter;
        std::string name;
        uint32_t mapEpoch, deadline;
    };

    void DropInvite();

    const SnapshotEpochs& m_epochs;
    EventQueue& m_events;
    Watched<Team> m_team;
    std::optional<AutoPendingInvite> m_invite;
    uint32_t m_inviteEpoch = 0;

    // Nothing calls these yet.
public:
    bool QueueInvite(int inviteId, std::string_view name, uint32_t now);
    bool ConsumeInvite(int inviteId, uint32_t inviter);
};
