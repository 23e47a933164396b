#include "net/bridge/ItemPlace.h"

namespace {
struct {
    uint8_t client, server;
} constexpr kPlaces[] = {
    {4, 23},                    // partner bag
    {5, 4},                     // storage box
    {6, 9},                     // its expansions
    {7, 10}, {8, 11}, {11, 5},  // own trade offer
    {12, 6},                    // the partner's
    {13, 7},                    // quick-use bar
};
}  // namespace

int ItemPlaceToServer(int place) {
    for (const auto& [client, server] : kPlaces)
        if (client == place) return server;
    return place;
}

uint8_t ServerPlaceToItemPosition(uint8_t place) {
    for (const auto& [client, server] : kPlaces)
        if (server == place) return client;
    return place;
}
