#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Game paths. Every data file is named by a path such as "\settings\npcres" or "ui/ui3/auto.ini": "\" or "/", any letter
// case, relative to the root folder. The path state (root and sub-folder) may be read from any thread.

/// The 32-bit id of a name: finds elements in packs, sections and keys in settings, keys sprite textures, and stands for
/// characters, guilds and scripts towards the server. Letter case and separators count as written: lower the name first
/// where they shall not.
uint32_t g_FileName2Id(std::string_view name);
inline uint32_t g_CheckFileExist(std::string_view name) { return g_FileName2Id(name); }  ///< the same; it tests nothing

/// Makes `path` the root of all game paths; an empty one stands for the engine's folder of stored files.
void g_SetRootPath(std::string_view path = {});
std::string g_GetRootPath();  ///< without a separator at the end

/// The folder below the root in which names without a leading separator are found, "\" at first. It stays until the next
/// call.
void g_SetFilePath(std::string_view folder);

/// The full path of a game path, separators as written. A full path below the root stays as it is.
std::string g_GetFullPath(std::string_view gamePath);
std::string g_GetPackPath(std::string_view gamePath);  ///< as packs know it: lower case, no leading separator

/// The file or folder that a game path means on the disk, whatever its letter case. What does not exist yet keeps the name
/// as written, below the folders that exist.
std::string g_GetDiskPath(std::string_view gamePath);

/// A name from the server, a script or the chat as a game path below the root; nothing when it tries to leave it. Scripts
/// also write full paths, from what "GetRootPath" tells them.
std::optional<std::string> g_GetOutsidePath(std::string_view name);

std::string g_ExtractFilePath(std::string_view path);    ///< up to the last separator, "" without one
std::string g_ExtractFileName(std::string_view path);    ///< after the last separator, the whole path without one
std::string g_SlashPath(std::string_view path);          ///< every "\" as "/"
std::string_view SkipSeparators(std::string_view path);  ///< without those at the beginning
std::string RemoveAllPointPath(std::string path);        ///< folds "/../" and "/./"

// Nothing calls these yet.
std::string g_GetFilePath();                           ///< see g_SetFilePath
std::string g_GetHalfPath(std::string_view gamePath);  ///< from the root on, with the sub-folder
std::string g_UnitePathAndName(std::string_view path, std::string_view name);
std::string g_ChangeFileExt(std::string_view path, std::string_view extension);
