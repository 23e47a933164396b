#pragma once

#include <cstdlib>

/// Each strain has a brief form, which ./test runs, and a long one, which "tests/flow/strain/run" does.
inline bool IsLongStrain() { return std::getenv("LONG_STRAIN") != nullptr; }

template <class T>
T BriefOrLong(T brief, T full) {
    return IsLongStrain() ? full : brief;
}
