#pragma once

#include "base/script/KLuaScript.h"

#include <span>

/// What every client script may call of the game. None of these functions raises an error: a bad argument has no effect.
extern const std::span<const TLua_Funcs> GameScriptFuns;

/// The news functions, under the names that scripts of the world know. No script of the client gets them.
extern const std::span<const TLua_Funcs> WorldScriptFuns;

// Nothing calls these yet.
inline int g_GetGameScriptFunNum() { return static_cast<int>(GameScriptFuns.size()); }
inline int g_GetWorldScriptFunNum() { return static_cast<int>(WorldScriptFuns.size()); }
