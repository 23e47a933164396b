#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;

namespace engine {

class FontFace;

/// A character as one of the fonts shows it.
struct Letter {
    FontFace* face = nullptr;
    unsigned glyph = 0;
    float advance = 0;  ///< to the next letter, as a fraction of the font size
};

/// One font file. Its measures are fractions of the font size and do not depend on the window's pixels.
class FontFace {
public:
    static std::unique_ptr<FontFace> open(const std::string& path);  ///< null when it is no font
    ~FontFace();

    float ascent = 0;  ///< from the baseline to the upper edge of a line
    float lineHeight = 0;
    FT_FaceRec_* freeType = nullptr;

private:
    friend class Fonts;
    FontFace() = default;

    std::unordered_map<char32_t, Letter> m_letters;  // as far as they were asked for, with fallbacks
};

/// The fonts of the program. Glyphs are made for the window's real pixels and shared by all labels of one font.
class Fonts {
public:
    void setDefault(std::string file);  ///< may also be a full path outside the program's folders

    /// A file, "" for the default one, which also stands in for a missing file; null when there is none either.
    FontFace* face(std::string_view file);
    Letter letter(FontFace* face, char32_t character);

private:
    FontFace* open(const std::string& file, bool anywhere);

    std::string m_default;
    std::vector<std::string> m_fallbacks;
    std::map<std::string, std::unique_ptr<FontFace>, std::less<>> m_faces;  // null: not a font, and said so

    // Nothing calls these yet.
public:
    void setFallbacks(std::vector<std::string> files);  ///< asked in this order for missing glyphs; full paths too
};
Fonts& fonts();

}  // namespace engine
