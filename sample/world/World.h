#pragma once

#include "sample/world/Contents.h"

#include <string>
#include <vector>

/// Brings the sample world in a folder up to date: "assets/", which is packaged with the client, "update/", which the
/// practice server publishes, and "server/", which that server reads. Any number of programs may ask for the same folder;
/// it holds a whole world at any time. Throws what went wrong.
void MakeWorld(const std::string& folder);

/// The same for other groups, whose sources lie in the checkout `root`.
void MakeWorld(const std::string& folder, const std::vector<Group>& groups, const std::string& root);
