#pragma once

/// The client player's weapon as a skill's weapon limit names it: the kind of a melee weapon, 100 + the kind of a ranged
/// one, kBareHand for none and for knuckles.
int OwnWeaponKey();
