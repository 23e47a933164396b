#pragma once

#include "core/item/KMagicAttrib.h"

#include <span>
#include <vector>

class KNpc;

/// What the attributes of some ids do to a character. The rules stand in three tables, by what they change.
struct AttribRule {
    std::vector<MagicAttribId> ids;
    void (*apply)(KNpc&, KMagicAttrib&);
};

std::span<const AttribRule> FigureRules();
std::span<const AttribRule> TotalRules();
std::span<const AttribRule> StateAndSkillRules();
