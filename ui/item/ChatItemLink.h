#pragma once

#include <string>

class KItem;

/// "<item=" with 27 numbers and ">": all from which another client builds its own copy of the item.
std::string ChatItemLink(const KItem&);
