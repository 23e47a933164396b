#pragma once

#include "assistant/intent/PendingActions.h"

class KObj;

/// Picks blue equipment up to read its attributes, and throws it away again unless a loot rule holds for it. Whenever there is
/// any doubt which item has come, or whether the player still wants that, the item is kept.
namespace AttributePickup {

/// Not what was thrown away lately; for an inspection only what the server has marked and no name filter wants anyway.
bool Allows(const KObj& loot, bool inspects, const AutoSettings&, uint32_t now);

/// Before the request goes out. False: not yet, the last pickup may still be answered.
bool Follow(const KObj& loot, const AutoSettings&, PendingAction::Pickup&);
bool IsFollowing();  ///< and all reports have fitted so far

/// While it is following. True: the item has been kept or thrown away; false: more must be heard first.
bool Settle(const AutoSettings&, const PendingAction::Pickup&, uint32_t now);

}  // namespace AttributePickup
