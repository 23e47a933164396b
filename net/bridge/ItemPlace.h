#pragma once

#include <cstdint>

// Where an item lies: the client and the game server number some of the places differently. Other codes are the same to both.

int ItemPlaceToServer(int place);
uint8_t ServerPlaceToItemPosition(uint8_t place);
