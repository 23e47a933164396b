#pragma once

#include "sample/server/game/Bag.h"

#include <vector>

// The smith's foundry. Whatever a request names is used up, and each type of request has one product.

namespace practice {

class Realm;

std::vector<Goods> MaterialsFor(const Realm&, int type);  ///< what the smith hands out, in the order of the slots
Goods ProductOf(const Realm&, int type);

/// For tests: the next request is answered with this code. With any but 0 nothing is used up or made.
void SetNextFoundryCode(Realm&, int code);

}  // namespace practice
