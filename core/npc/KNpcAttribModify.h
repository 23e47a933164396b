#pragma once

#include "core/item/KMagicAttrib.h"

class KNpc;

/// Turns a magic attribute into its change of a character. The same attribute with its values negated takes the change
/// off again, exactly unless a limit or a floor acted.
class KNpcAttribModify {
public:
    /// An id without a rule does nothing. A rule may correct the attribute; what is to be undone later is the corrected one.
    void ModifyAttrib(KNpc& npc, KMagicAttrib& attrib) const;
};

inline constexpr KNpcAttribModify g_NpcAttribModify;
