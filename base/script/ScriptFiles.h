#pragma once

#include "lua4/lua.h"

/// Scripts come with downloaded packs. This makes the file functions of an interpreter take game paths, which never leave the
/// root folder, and takes away those that run commands, change the whole program or end it.
void KeepScriptFilesBelowRoot(lua_State* L);
