#pragma once

#include <cstddef>
#include <functional>

/// How often this thread asks for memory while `work` runs. It listens to the address checker; without one it counts nothing.
size_t AllocationsIn(const std::function<void()>& work);
