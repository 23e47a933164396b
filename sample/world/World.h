#pragma once

#include <string>

/// Writes the sample world's files into a folder, unless they are there already and up to date: "assets/", which is
/// packaged with the client, and "update/", which the practice server publishes. Any number of programs may ask for the same
/// folder; it holds a whole world at any time. Throws what went wrong.
void MakeWorld(const std::string& folder);
