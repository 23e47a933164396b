#pragma once

#include <string>
#include <vector>

namespace engine {

/// The fonts of the program. Glyphs are made for the window's real pixels and shared by all labels of one font.
class Fonts {
public:
    void setDefault(std::string file);
    void setFallbacks(std::vector<std::string> files);  ///< asked in this order for missing glyphs
};
Fonts& fonts();

}  // namespace engine
