#pragma once

#include "assistant/native/Session.h"

class KObj;
struct PCAutoPickSettings;
struct RUAutoLootSettings;

namespace native {

bool ProcessPick(Session&, const PCAutoPickSettings&, const RUAutoLootSettings&);

/// Of those that the character may take and can get at, the settings allow and the bag has room for; 0: none.
int FindNearestPickupObject(const Pursuit&, const PCAutoPickSettings&, const RUAutoLootSettings&);
bool IsObjectAllowedByPickSettings(const KObj&, const PCAutoPickSettings&, const RUAutoLootSettings&);

}  // namespace native
