#pragma once

#include "engine/node/Node.h"

#include <string>
#include <string_view>
#include <vector>

struct KStateNode;
struct SkillStateEntry;

/// Logic frames as "07", "1:07", "1:00:07" and, from 100 minutes on, as hours and minutes. "N/A" for a state without an end.
std::string formatStateTimeLeft(int frames);
int SecondsLeft(int frames);  ///< rounded up; 0 for such a state

/// A description in UTF-8 without its tags, in lines of at most 38 bytes.
std::vector<std::string> StateDescriptionLines(std::string_view text);

/// The dark box that tells of a state. Its position is a point of the screen: under the icon, as far as the edges let it.
engine::Node* CreateStateDescription(const KStateNode& state, const SkillStateEntry& entry, engine::Vec2 icon);
