#pragma once

#include <string>
#include <unordered_map>

/// How the buff strip shows a state skill. What is empty comes from the skill itself.
struct SkillStateEntry {
    std::string name, image, desc;
};

/// By skill id. States that it does not list are not shown.
using SkillStateTable = std::unordered_map<int, SkillStateEntry>;

/// "SkillState.ini" of the game's data, and what the packaged one has beyond that.
SkillStateTable LoadSkillStateTable();
