#pragma once

#include <cstdint>
#include <span>
#include <vector>

/// Takes a whole extension frame of the server. Frames of the marketplace go to its port; what any frame says of a stall
/// becomes the client's trade records.
void RouteFeaturePacket(std::span<const uint8_t> frame, std::vector<uint8_t>& out);
