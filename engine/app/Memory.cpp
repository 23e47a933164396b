/*
 * Has glibc return unused heap pages to the system, with no extra reserve kept.
 */
#include "engine/app/Memory.h"

#include <malloc.h>

namespace engine {

void returnFreeMemory() { malloc_trim(0); }

}  // namespace engine
