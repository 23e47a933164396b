#include "engine/text/Font.h"

#include "engine/io/Files.h"
#include "engine/io/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H

namespace engine {

static FT_Library library() {
    static const FT_Library instance = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return instance;
}

std::unique_ptr<FontFace> FontFace::open(const std::string& path) {
    FT_Face opened = nullptr;
    if (FT_New_Face(library(), path.c_str(), 0, &opened)) return nullptr;
    std::unique_ptr<FontFace> face(new FontFace);
    face->freeType = opened;
    if (!FT_IS_SCALABLE(opened)) return nullptr;
    FT_Select_Charmap(opened, FT_ENCODING_UNICODE);
    const float unit = 1.f / float(opened->units_per_EM);
    face->ascent = float(opened->ascender) * unit;
    face->lineHeight = float(opened->height) * unit;
    return face;
}

FontFace::~FontFace() { FT_Done_Face(freeType); }

Fonts& fonts() {
    static Fonts instance;
    return instance;
}

void Fonts::setDefault(std::string file) { m_default = std::move(file); }

/// `anywhere`: also a full path outside the program's folders, as the machine's own fonts have.
FontFace* Fonts::open(const std::string& file, bool anywhere) {
    const auto known = m_faces.find(file);
    if (known != m_faces.end()) return known->second.get();
    const auto path = findFile(file);
    auto face = FontFace::open(path.empty() && anywhere ? file : path);
    if (!face) log(LogLevel::Warning, "font", "no such font: " + file);
    return (m_faces[file] = std::move(face)).get();
}

FontFace* Fonts::face(std::string_view file) {
    FontFace* const own = file.empty() ? nullptr : open(std::string(file), false);
    return own || m_default.empty() ? own : open(m_default, true);
}

Letter Fonts::letter(FontFace* face, char32_t character) {
    const auto [known, isNew] = face->m_letters.try_emplace(character);
    if (!isNew) return known->second;

    Letter letter{face, FT_Get_Char_Index(face->freeType, character), 0};
    for (size_t i = 0; i < m_fallbacks.size() && letter.glyph == 0; ++i) {
        FontFace* const other = open(m_fallbacks[i], true);
        const unsigned glyph = other ? FT_Get_Char_Index(other->freeType, character) : 0;
        if (glyph) letter = {other, glyph, 0};
    }
    const FT_Face from = letter.face->freeType;
    if (FT_Load_Glyph(from, letter.glyph, FT_LOAD_NO_SCALE) == 0)
        letter.advance = float(from->glyph->advance.x) / float(from->units_per_EM);
    return known->second = letter;
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

void Fonts::setFallbacks(std::vector<std::string> files) {
    if (files == m_fallbacks) return;
    m_fallbacks = std::move(files);
    for (auto& [file, face] : m_faces)
        if (face) face->m_letters.clear();
}

}  // namespace engine
