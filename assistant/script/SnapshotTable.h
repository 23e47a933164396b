#pragma once

struct KAutoSnapshot;
struct lua_State;

/// Pushes the snapshot as the script sees it. It is the same table at every tick, the global `_ZQ_AUTO_SNAPSHOT`, filled anew;
/// only what the script has taken out of it is made again.
void PushSnapshot(lua_State*, const KAutoSnapshot&);
