#pragma once

#include <string>

// Only Folders.cpp is compiled with these paths, so that all other tests come from the compiler's cache in every checkout.

std::string SourceFolder();
std::string BuildFolder();
