#pragma once

#include "engine/io/Files.h"

#include <string_view>

/// A text of our sources as the game reads it under that path:
/// - A cell or value with Chinese signs becomes GBK, any other TCVN3.
/// - In a table (".txt") a row with cells "a..b" stands for ten levels, in "potion.txt" for five. Such a cell goes from the
///   whole number a to b in even steps.
/// - The assistant's texts and the titles of servers stay UTF-8.
/// - "skills.txt" is padded with empty rows.
engine::Bytes GameText(std::string_view path, std::string_view utf8);
