#pragma once

#include <string>
#include <vector>

// The names of the living characters near the own one, as the game has them: the nearest first, each name once. A name that is
// too long for its setting is left out.

std::vector<std::string> NearbyPlayerNames();
std::vector<std::string> NearbyNpcNames();  ///< of those that one can talk to
