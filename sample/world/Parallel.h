#pragma once

#include <cstddef>
#include <functional>

/// Calls `work` with 0 to count - 1, on all processors. The first failure is thrown once all have ended.
void InParallel(size_t count, const std::function<void(size_t)>& work);
