#pragma once

#include <string>

/// What stands behind an amount of a kind of currency, from the dictionary of interface texts. Kind 0 is the money in the bag;
/// an unknown kind is "None".
std::string MoneyDescType(int kind);
