#pragma once

#include <string>
#include <string_view>

/// A player's name in UTF-8, for rows, labels and input boxes. Names travel in TCVN3 with a byte of their own for the blank;
/// one that is UTF-8 already stays. A request must still name the bytes that came.
std::string PlayerName(std::string_view name);
