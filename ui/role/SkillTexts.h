#pragma once

#include "ui/role/SkillReference.h"

#include <string>
#include <vector>

std::string Word(const char* key);  ///< of the language's dictionary, in UTF-8

struct SkillTextBlock {
    std::string text;  ///< UTF-8 with colour tags; never empty
    engine::Color color;
};

/// The plain form also says whether the skill can miss, and how often it hurts.
enum class SkillTextForm { Edition, Plain };

/// What the description panel says of a skill, from top to bottom. Nothing for one that the tables lack at that level.
std::vector<SkillTextBlock> DescribeSkill(const SkillReference& skill, bool withExperience,
                                          SkillTextForm = SkillTextForm::Edition);
