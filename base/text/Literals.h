#pragma once

#include <string>
#include <string_view>

// Sources are UTF-8. These turn a text written as a person reads it into the bytes that the game's data uses; call them
// once, for a constant.

/// Chinese: names of data files and texts of the Chinese client. Empty when GBK lacks one of the characters.
std::string Gbk(std::string_view utf8);

/// Vietnamese: the texts of the game and of its messages. A character that TCVN3 lacks becomes "?".
std::string Tcvn3(std::string_view utf8);
