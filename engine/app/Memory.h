#pragma once

namespace engine {

/// Gives the system the pages that the allocator holds unused. It takes some milliseconds, so it is for moments such as
/// a change of map.
void returnFreeMemory();

}  // namespace engine
