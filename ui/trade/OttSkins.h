#pragma once

#include <string>
#include <string_view>

namespace engine {
class Texture;
}

// The sprites of which the wager's window is made, from the packs or else packaged. What was loaded and what failed is remembered
// until the packs change.

namespace ZqOtt {

engine::Texture* Skin(std::string_view name, int frame = 0);  ///< null: there is no such skin, or it is damaged
bool SkinsReady();                                            ///< all frames of all of them
const std::string& SkinError();                               ///< of the last that failed
void ClearSkins();

}  // namespace ZqOtt
