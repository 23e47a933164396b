#pragma once

#include "core/send/Foundry.h"
#include "ui/storage/FoundryPages.h"

/// Into which slot an item goes, or why into none.
struct SlotVerdict {
    int slot = -1;
    std::string_view refusal{};  ///< a key of `strCoreInfo`; some refusals have none

    bool operator==(const SlotVerdict&) const = default;
};

/// By the item's `MaterialClass`es and the slots that are filled. `isRepeated`: its like lies among the ordinary materials.
SlotVerdict resolvePadTargetSlotByRule(FoundryRequestType, unsigned classes, const FoundrySlots&, bool isRepeated);

inline constexpr int kOrdinaryMaterialSlots = 6;  ///< the first ones of the atlas
