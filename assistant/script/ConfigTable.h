#pragma once

struct AutoSettings;
struct lua_State;

/// Pushes a new table with the player's settings, as the script sees them.
void PushConfig(lua_State*, const AutoSettings&);
