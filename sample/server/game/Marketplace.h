#pragma once

#include <cstddef>

// The marketplace lists the wares of all stalls, and sells them from afar.

namespace practice {

class Realm;

/// Server-driven players open stalls in the village until there are so many listings. They are called "Lái buôn 1" and so on.
void FillMarketplace(Realm&, size_t listings);

}  // namespace practice
