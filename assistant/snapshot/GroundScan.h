#pragma once

#include "assistant/snapshot/KAutoSnapshot.h"
#include "assistant/snapshot/Scan.h"

class KObj;
class Tokens;
struct AutoSettings;
struct PCAutoPickSettings;
struct RUAutoLootSettings;

bool HasBlueLootRules(const AutoSettings&);  ///< there are some, they are on, and the way of picking up heeds them
bool HasPickSwitchOn(const PCAutoPickSettings&, const RUAutoLootSettings&);
bool WantsPickups(const AutoSettings&);  ///< by either of these

bool MayTake(const KNpc& own, const KObj& loot);  ///< it is not kept for somebody else
bool FitsIntoBag(const KObj& loot);               ///< money always does

/// The nearest loot that the character may take.
class GroundScan {
public:
    void Update(uint32_t now, const AutoSettings&, const KNpc& own);
    void Publish(KAutoSnapshot&, Tokens&) const;

private:
    std::vector<Cached<AutoSnapshotPickup>> m_loot;
    RefreshTime m_time;
};
