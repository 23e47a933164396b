#pragma once

#include <string>

/// Writes the sample world's files into a folder, unless the same program already did so from the same texts: "assets/", which is
/// packaged with the client, and "update/", which the practice server publishes. Throws what went wrong.
void MakeWorld(const std::string& folder);
