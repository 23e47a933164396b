#pragma once

#include "sample/world/Contents.h"

#include <filesystem>
#include <string>
#include <vector>

/// For each group a text that changes with all that it is made from: its sources in the checkout `root`, the headers
/// that they include from "sample/" and "base/", and the code of these.
std::vector<std::string> Origins(const std::vector<Group>& groups, const std::filesystem::path& root);
