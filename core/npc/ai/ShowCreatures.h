#pragma once

class KNpc;

/// For a character fresh from its template: the number of a flying mode is also the height of the flight.
void SetFlyingHeight(KNpc&);

/// One frame of a bird or another decorative creature, which roams by the AI mode and parameters of its template. Nothing
/// happens to any other character.
void StepShowCreature(KNpc&);
