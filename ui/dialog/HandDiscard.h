#pragma once

#include "core/records/ObjRecords.h"

#include <cstdint>
#include <optional>

/// The question whether to destroy the item in the hand, for which the bag has no room. The item stays in the hand meanwhile;
/// the give room only shows it. Tell the core the outcome once: by a `Confirm` that succeeds, or by `Cancel`.
class HandDiscard {
public:
    HandDiscard();  ///< of what is held now

    std::optional<KUiObjAtRegion> Stage() const;  ///< where it lies in the give room; nothing when it cannot
    bool Confirm() const;                         ///< false: the hand holds something else, or the core refuses
    void Cancel() const;

private:
    bool IsStillHeld() const;

    int m_item = 0;
    uint32_t m_itemId = 0;
};
