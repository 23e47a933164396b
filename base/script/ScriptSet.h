#pragma once

#include "base/common/KCache.h"
#include "base/script/KLuaScript.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// The client's event scripts: loaded at start-up, then found by the id of their path (g_FileName2Id). Paths are in lower case
// with "\" throughout. Main thread only.

/// What every one of them may call of the game. Set once, before the first is loaded; it must outlive them.
extern std::span<const TLua_Funcs> g_ScriptFunctions;

inline constexpr uint32_t kMostScripts = 5000;
extern uint32_t nCurrentScriptNum;  ///< slots used so far; a script that is loaded again takes a new one

/// Loads the scripts that the list "script.txt" in a game folder names, with `scan` first all that lie below the folder on the
/// disk; `clear` starts over from the first slot. Returns nCurrentScriptNum.
uint32_t g_IniScriptEngine(std::string_view folder, bool scan, bool clear);

KLuaScript* g_GetScript(uint32_t id);  ///< null: no such script. Valid until it is loaded again or cleared
KLuaScript* g_GetScript(std::string_view path);

bool LoadScript(const std::string& path);
bool LoadScriptInDirectory(const std::string& folder);  ///< a full path; false when there is no such folder
void ClearAllScript();

// Nothing calls these yet.
uint32_t ReLoadScript(std::string_view path);  ///< nCurrentScriptNum, 0 for an empty path
void UnLoadScript(uint32_t id);
uint32_t ReLoadAllScript();

/// For a KCache of scripts: the script of that path, run, or null.
std::unique_ptr<KLuaScript> LoadCachedScript(const std::string& path);
using KScriptCache = KCache<KLuaScript>;
