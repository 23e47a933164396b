#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

// The game server numbers and lays out its messages differently from the client. What the client handles passes here on its way
// in; what belongs to a feature goes to the BridgePort. Main thread only.

struct Translated {
    size_t consumed = 0;  ///< length of the server message; 0: the translation cannot go on here
    bool same = false;    ///< the message is its own translation, and nothing was appended
};

/// Translates the first server message of `rest`, which reaches to the end of the payload. Appends the client records it
/// becomes: one, several, or none.
Translated TranslateServerPacket(std::span<const uint8_t> rest, std::vector<uint8_t>& out);

/// Translates a whole payload. Where the translation cannot go on, the rest stays as it is. `spare` lends its memory to the new
/// payload and gets that of the old one. False: nothing is left for the client.
bool TranslateServerPayload(std::vector<uint8_t>& payload, std::vector<uint8_t>& spare);
