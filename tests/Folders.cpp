/*
 * Hands two paths, fixed by macros at compile time, to the tests.
 */
#include "tests/Folders.h"

std::string SourceFolder() { return SOURCE_FOLDER; }
std::string BuildFolder() { return BUILD_FOLDER; }
