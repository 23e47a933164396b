#pragma once

#include "core/player/KPlayer.h"
#include "core/world/Place.h"

class KNpc;

// What following, the attack button, farming and roaming have in common.

inline constexpr int kReachMargin = 20;  ///< map pixels: a character closes in so much further than its skill needs

MapPoint OriginOf(const KNpc&);

/// Whether a leash of `radius` map pixels pulls it back to the peg. Once taut it pulls until the character is within `slack`.
bool LeashPulls(KNpc&, MapPoint peg, int radius, int slack);

void ForgetTargets(KNpc&);
void RestartAttackTimer();

/// Mounts or dismounts as the active skill needs. Outside the fight stance the character sits down instead: false.
bool GetReadyToFight(KNpc&);
void SitDown(KNpc&);  ///< on the ground: a rider dismounts

/// Makes a button's skill the active one. In place of a plain attack that is not learned the button gets the weapon's.
bool ActivateButtonSkill(KNpc&, AttackButton);

/// The first enemy of the search within `firstDistance` map pixels, or else the first of all; 0: none in sight.
int FindEnemy(int searcher, int firstDistance);
