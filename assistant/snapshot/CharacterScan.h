#pragma once

#include "assistant/snapshot/EnemyScan.h"

class Tokens;
struct RUAutoSettings;

inline constexpr int64_t kNearbySq = Squared(2048);  ///< players and people further away are not listed

/// Who is around, as far as the settings care: enemies, players to invite, the one to follow, and people to talk to. Each list
/// has its own period, and one pass over the pool serves all that are due.
class CharacterScan {
public:
    /// `inviter`: the stable id of who waits for an answer to an invitation, or 0.
    void Update(uint32_t now, const AutoSettings&, const KNpc& own, uint32_t inviter);
    void Publish(KAutoSnapshot&, Tokens&) const;
    void Clear();

    void SetHint(const KAutoRouteSamplingHint& hint) { m_enemies.SetHint(hint); }

private:
    struct Due {
        bool enemies = false, players = false, named = false, people = false;
    };

    void Scan(Due, uint32_t now, const AutoSettings&, const KNpc& own, uint32_t inviter);
    void ConsiderPlayer(const KNpc&, int64_t distanceSq, const RUAutoSettings&, uint32_t inviter);
    void ConsiderFollowTarget(const KNpc&, int64_t distanceSq, const RUAutoSettings&);
    void ConsiderNpcTarget(const KNpc&, int64_t distanceSq, const RUAutoSettings&);
    void ConsiderPerson(const KNpc&, int64_t distanceSq);

    struct Named {
        Cached<AutoSnapshotFollowTarget> follow;
        Cached<AutoSnapshotNpcTarget> npc;
        bool npcIsAmbiguous = false;
    };

    EnemyScan m_enemies;
    std::vector<Cached<AutoSnapshotPlayer>> m_players;
    Named m_named;
    std::vector<Cached<AutoSnapshotNpc>> m_people;
    RefreshTime m_playersTime, m_namedTime, m_peopleTime;

    // Nothing calls these yet.
public:
    void MakePlayersDue() { m_playersTime = {}; }
};
