#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// A home town that a new character may have.
struct NativePlaceEntry {
    std::string name;     ///< in the client's language
    std::string picture;  ///< in the packs
    uint16_t id = 0;
};

/// From the settings file of the client's language; incomplete entries are left out.
std::vector<NativePlaceEntry> LoadNativePlaces();

/// The place itself if the game server knows it, else the usual one.
uint16_t CheckNativePlace(int id);
