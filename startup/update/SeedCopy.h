#pragma once

#include <string>

struct UpdateWorkerState;

/// Copies a file that is packaged with the program into the data folder, where the update keeps it current from then on: only
/// when it is missing there, but "package.ini" whenever it differs. Counts one finished step in any case.
void copyData(UpdateWorkerState& state, const std::string& name);
