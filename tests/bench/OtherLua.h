#pragma once

#include <functional>
#include <string>

/// Debian's interpreter. It lives behind this header because the names of its C interface are also those of ours.
/// Runs a chunk that defines the function `work`; the result calls that function.
std::function<void()> otherLuaWork(const std::string& chunk);

/// Opens a state with its libraries and closes it.
void openOtherLua();
