#pragma once

#include <string>

class KItem;

/// "<item=" with 27 numbers and ">": all from which another client builds its own copy of the item.
std::string ChatItemLink(const KItem&);

/// The colour of its name in a chat line, which tells its quality: a row of `LegacyColorWordTable`.
int ChatLinkColor(const KItem&);
