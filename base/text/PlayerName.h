#pragma once

#include <string>
#include <string_view>

// A player's name travels, and is kept, in TCVN3 with the byte 0xD9 for each blank. In names of monsters, other characters,
// items and maps that byte is the letter "Ễ". Names are read up to their first zero byte.

std::string PlayerNameToUtf8(std::string_view wire);     ///< for labels and input boxes
std::string PlayerNameInText(std::string_view wire);     ///< for messages and glyph texts: TCVN3 with real blanks
std::string PlayerNameToWire(std::string_view utf8);     ///< of a typed name; a letter that TCVN3 lacks becomes "?"
std::string AnyPlayerNameToWire(std::string_view name);  ///< of a name that was typed or came from the wire
