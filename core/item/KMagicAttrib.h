#pragma once

#include "core/Wrapping.h"
#include "core/item/MagicAttribId.h"

#include <cstdint>

/// One effect with its values, whose meaning depends on the id. Messages carry it in this layout.
struct KMagicAttrib {
    MagicAttribId attribId = MagicAttribId::Empty;
    int32_t value1 = 0;  ///< of poison: the damage
    int32_t value2 = 0;  ///< of poison: the interval
    int32_t value3 = 0;  ///< of poison: the duration
    int32_t extra = 0;   ///< handed on when the attribute is applied, 0 when it is removed

    bool IsSet() const { return attribId > MagicAttribId::Empty; }

    /// What takes this attribute off a character again.
    KMagicAttrib Negated() const { return {attribId, WrapNeg(value1), WrapNeg(value2), WrapNeg(value3), 0}; }

    bool operator==(const KMagicAttrib&) const = default;
};
static_assert(sizeof(KMagicAttrib) == 20);
