/*
 * Starts FreeType and opens the first face of a font file, turning a nonzero FreeType error into
 * an exception.
 */
#include "sample/world/FontLibrary.h"

#include <stdexcept>

FontLibrary::FontLibrary() {
    if (FT_Init_FreeType(&m_library)) throw std::runtime_error("no font library");
}

FT_Face FontLibrary::Open(const std::string& path) {
    FT_Face face = nullptr;
    if (FT_New_Face(m_library, path.c_str(), 0, &face)) throw std::runtime_error("missing font: " + path);
    return face;
}
