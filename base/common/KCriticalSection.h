#pragma once

#include <mutex>

using KCriticalSection = std::mutex;  ///< must not be locked twice by one thread
using KAutoCriticalSection = std::lock_guard<KCriticalSection>;
