#pragma once

class KNpc;

/// One frame of a bird or another decorative creature, which roams by the AI mode and parameters of its template. Nothing
/// happens to any other character.
void StepShowCreature(KNpc&);
