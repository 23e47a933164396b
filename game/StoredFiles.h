// Nothing calls these yet.

#pragma once

#include <string_view>

// Files of the writable folder, by their names in it.

bool isFileExist(std::string_view name);
void copyData(std::string_view name);  ///< from the packaged file of that name; an empty one when there is none
