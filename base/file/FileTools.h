#pragma once

#include "base/file/KPakList.h"

#include <string>
#include <string_view>

bool g_FileExists(std::string_view gamePath, PackName form = PackName::Any);  ///< in a pack, loose or packaged
bool g_isFileExist(std::string_view path);                                    ///< a loose file that can be read

/// Makes the folders on the way to a file: for "a/b/c.txt" the folders a and b below `root`.
bool g_CreateFolder(std::string_view root, std::string_view file);

/// Copies a file out of the packs, for whoever needs it on the disk, unless it already lies there. Returns its full path below
/// `root`, "" when there is none.
std::string g_StrCopy(std::string_view root, std::string_view name, PackName form = PackName::Any);
