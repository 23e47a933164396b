#pragma once

#include "core/world/Place.h"

class KNpc;

/// What a search of the cells looks for; all but the last take any living character.
enum class NpcSearch {
    Relation = 0,  ///< the value is a mask of NpcRelation
    Template = 1,
    ServerId = 2,
    VisibleNonPlayer = 3,  ///< by relation too, without show creatures
};

/// What the farming step is walking to. Nothing calls that step yet.
enum class PickupKind { None, Supplies, Money, Special };

/// The little that the client decides by itself: how the own character closes in on its targets and finds new ones, and how
/// show creatures roam. All others are moved by the server. It acts only through commands and messages.
class KNpcAI {
public:
    void Activate(int npc);  ///< a character's step, before its command is carried out

    // --- The own character ---
    /// The attack button: keeps or finds an enemy, which the next frames pursue; outside the fight stance, sits down.
    /// True: an enemy is locked.
    bool mainSkillattack(int npc, bool rightHand);
    void FollowPeople(int target);
    void FollowObject(int object);
    void Setscpos(int npc);                                    ///< where it stands becomes its origin point
    void ResetState() { m_pendingPickup = PickupKind::None; }  ///< the farming step forgets what it walks to

    /// The first match in the cells that `searcher` can see, column by column from its own outwards: not always the nearest.
    /// `maxDistance` below 1: no further limit. 0: nobody.
    static int GetNearestCharacter(int value, int searcher, NpcSearch, int maxDistance);

private:
    void ProcessPlayer();

    int m_nIndex = 0;  ///< the character being stepped

    // Nothing calls these yet.
public:
    // Farming and routes: one step a call
    void Activate_New(int npc);
    /// Fights and picks up within `radius` map pixels of its origin point or its route. `timeLimit`: seconds for one enemy.
    void FollowCharacter(int npc, int radius, int timeLimit);
    void MoveYaBiao(int npc);         ///< along the escort route
    static void GotoWhere(MapPoint);  ///< sets the own character going, unless it was only just told to

private:
    bool GoForLoot(KNpc& own, int radius);  ///< false: there is none to go for
    PickupKind m_pendingPickup = PickupKind::None;
};
extern KNpcAI NpcAI;
