#pragma once

#include "assistant/native/Session.h"

struct PCAutoRecoverySettings;
struct RUAutoSettings;

// Staying alive. Like all processes, these answer whether they have acted.
namespace native {

bool ProcessSurvival(Session&, const RUAutoSettings&);          ///< has every tick of a dead character
bool ProcessRecovery(Session&, const PCAutoRecoverySettings&);  ///< medicine, healing, and the experience item

}  // namespace native
