#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include <string>

/// One thread's access to font files. Faces live as long as the library.
class FontLibrary {
public:
    FontLibrary();
    ~FontLibrary() { FT_Done_FreeType(m_library); }
    FontLibrary(const FontLibrary&) = delete;

    FT_Face Open(const std::string& path);

private:
    FT_Library m_library = nullptr;
};
