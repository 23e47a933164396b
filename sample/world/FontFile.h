#pragma once

#include "engine/Files.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <string>

enum class Face;

/// Where Debian puts the file of a typeface.
std::string FontPath(Face face);

/// One thread's access to font files. Faces live as long as the library.
class FontLibrary {
public:
    FontLibrary();
    ~FontLibrary() { FT_Done_FreeType(m_library); }
    FT_Face Open(const std::string& path);

private:
    FT_Library m_library = nullptr;
};

/// The interface font as it is, for UTF-8 texts.
engine::Bytes UnicodeFont();

/// The interface font for TCVN3 texts: the letter of each TCVN3 byte stands at the character that Windows-1252 gives to this
/// byte.
engine::Bytes Tcvn3Font();
