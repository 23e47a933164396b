#pragma once

namespace practice {

class Realm;

inline constexpr int kLargestCrowd = 499;  ///< a client has room for no more characters

/// From now on so many players walk and cast round the first client that it knows this number of characters, its own
/// included. They keep up with it from place to place and from map to map. 0: they go.
void SetCrowd(Realm&, int characters);

}  // namespace practice
