#pragma once

#include <array>
#include <string>
#include <string_view>

/// The short effects that play once on a character, such as that of a new level, by their numbers. Their table is read when
/// the first one is asked for, and only then.
class KInstantSpecial {
public:
    std::string_view GetSprName(int effect);  ///< empty: none

private:
    bool m_loaded = false;
    std::array<std::string, 20> m_sprites;
};
