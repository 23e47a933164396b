#pragma once

#include "base/file/KPakList.h"
#include "lua4/lualib.h"

#include <optional>
#include <string>

// Which files are scripts, and which files scripts may touch.

/// The one way to open a script file. What lies loose below "settings" is no script, as servers could once write there: the
/// pack's of that name is taken instead. Nothing also for a script that ran out of time.
std::optional<std::string> ReadScript(const std::string& path, PackName form = PackName::Any);

/// Runs a script file in an interpreter that is at work for another one; a code of lua.h.
int RunScriptFile(lua_State* L, const std::string& path);

/// A script file that ran out of time does not run again as long as the program does.
bool MayScriptRun(const std::string& path);
bool ScriptEnded(const std::string& path, int code);  ///< to be told of each run; true if it went well

/// Scripts come with downloaded packs: the files that they name lie below the game's root folder.
extern const lua_Host g_ScriptHost;
