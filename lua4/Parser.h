#pragma once

#include "lua4/State.h"

#include <string_view>

namespace lua4 {

/// Makes a text into a function. No garbage is collected meanwhile, so `text` may belong to the state.
Closure* compile(lua_State* L, std::string_view text, const char* source);

}  // namespace lua4
