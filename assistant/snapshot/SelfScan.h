#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"

// What is read anew for every snapshot.

void ReadSelfAndWorld(KAutoSnapshot&);  ///< `world`, `self`, `feedback` and `state_skills`
void ReadMotion(KAutoSnapshot&);        ///< of `movement`, whether and where the character goes
void ReadServices(KAutoSnapshot&);
