#pragma once

#include "assistant/native/Session.h"

class KObj;
struct PCAutoPickSettings;
struct RUAutoLootSettings;

namespace native {

bool ProcessPick(Session&, const PCAutoPickSettings&, const RUAutoLootSettings&);

/// That it would fetch now, or goes for already; 0: none.
int FindNearestPickupObject(const Session&, const PCAutoPickSettings&, const RUAutoLootSettings&);
bool IsObjectAllowedByPickSettings(const KObj&, const PCAutoPickSettings&, const RUAutoLootSettings&);

}  // namespace native
