#pragma once

#include "base/file/KPakList.h"

#include <string>
#include <string_view>

bool g_isFileExist(std::string_view path);   ///< loose, and readable
bool g_CreateFolder(std::string_view file);  ///< makes the folders in which a file below the root shall lie

/// Copies a sound (ogg, wav or mp3) out of the packs to the disk, from where it is played, unless it already lies there. Returns
/// its full path, "" when there is none or the name is not that of a sound. The copy's name is UTF-8.
std::string g_StrCopy(std::string_view name, PackName form = PackName::Any);

// Nothing calls these yet.
bool g_FileExists(std::string_view gamePath, PackName form = PackName::Any);  ///< in a pack, loose or packaged
