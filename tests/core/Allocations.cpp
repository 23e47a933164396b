/*
 * Counts through a hook that is installed once, at the first call, and adds to a counter of the
 * allocating thread; the result is the difference of two readings.
 */
#include "tests/core/Allocations.h"

// Weak, so that the program also links without the sanitizer: the address is then null, and the
// check below skips the call.
extern "C" [[gnu::weak]] int __sanitizer_install_malloc_and_free_hooks(void (*onMalloc)(const volatile void*, size_t),
                                                                       void (*onFree)(const volatile void*));

static thread_local size_t l_allocations = 0;

size_t AllocationsIn(const std::function<void()>& work) {
    [[maybe_unused]] static const bool hooked =
        __sanitizer_install_malloc_and_free_hooks &&
        __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { l_allocations++; },
                                                  [](const volatile void*) {});
    const size_t before = l_allocations;
    work();
    return l_allocations - before;
}
