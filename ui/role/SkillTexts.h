#pragma once

#include "ui/role/SkillReference.h"

#include <string>
#include <vector>

struct SkillTextBlock {
    std::string text;  ///< UTF-8 with colour tags; never empty
    engine::Color color;
};

/// What the description panel says of a skill, from top to bottom. Nothing for one that the tables lack at that level.
std::vector<SkillTextBlock> DescribeSkill(const SkillReference& skill, bool withExperience);
