/*
 * Draws short texts from a picture of letters described by a text file. `load()` parses that file
 * into a table of letters and shares the result among labels that use the same file. `init()` must
 * succeed before anything else, since layout and drawing use the font without a check. Each new
 * text is turned at once into quads and a content size, which `draw()` passes on unchanged.
 */
#include "engine/text/NumberLabel.h"

#include "engine/draw/Renderer.h"
#include "engine/io/Files.h"
#include "engine/io/Log.h"
#include "engine/text/Utf8.h"

#include <charconv>
#include <map>
#include <unordered_map>

namespace engine {

/// The letters of a picture, as a text file of lines such as "char id=48 x=0 y=0 width=9 ..." tells them.
struct NumberLabel::BitmapFont {
    struct Letter {
        Rect part;
        Vec2 offset;  // of its upper left corner from the pen's place on the line's upper edge, y down
        float advance;
    };
    Ref<Texture> texture;
    std::unordered_map<char32_t, Letter> letters;
    float lineHeight = 0;

    static std::shared_ptr<const BitmapFont> load(const std::string& file);
};

namespace {

/// The words of a line after the first, each "key=value" with or without quotes.
class Values {
public:
    // Cuts at each "=": in `char id=48 x=0` the first key is the last word before it, "id", and
    // the value runs to the next blank. A quoted value runs to the closing quote and may contain
    // blanks; the quote left over is dropped with the blank before the next key.
    explicit Values(std::string_view line) {
        while (true) {
            const auto equal = line.find('=');
            if (equal == line.npos) return;
            const auto key = line.substr(0, equal);
            line.remove_prefix(equal + 1);
            const char end = line.starts_with('"') ? '"' : ' ';
            if (end == '"') line.remove_prefix(1);
            const auto value = line.substr(0, line.find(end));
            m_values[key.substr(key.find_last_of(' ') + 1)] = value;
            line.remove_prefix(value.size());
        }
    }
    std::string_view text(std::string_view key) const {
        const auto found = m_values.find(key);
        return found == m_values.end() ? std::string_view() : found->second;
    }
    int number(std::string_view key) const {
        const auto digits = text(key);
        int value = 0;
        // A missing key or a value without digits leaves 0.
        std::from_chars(digits.data(), digits.data() + digits.size(), value);
        return value;
    }
    float measure(std::string_view key) const { return float(number(key)); }

private:
    // Views into the line given to the constructor, whose bytes must outlive this object.
    std::map<std::string_view, std::string_view> m_values;
};

}  // namespace

std::shared_ptr<const NumberLabel::BitmapFont> NumberLabel::BitmapFont::load(const std::string& file) {
    // Weak, so a font lives only as long as somebody holds it, and is read again afterwards.
    static std::map<std::string, std::weak_ptr<const BitmapFont>> known;
    if (auto font = known[file].lock()) return font;

    const Bytes bytes = readFile(findFile(file));
    auto font = std::make_shared<BitmapFont>();
    std::string_view rest = asText(bytes);
    while (!rest.empty()) {
        const auto line = rest.substr(0, rest.find_first_of("\r\n"));
        // Also skips the line's end, if there is one. Of "\r\n" only the first is skipped; the
        // other yields an empty line, which matches nothing.
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        const Values values(line);
        if (line.starts_with("common ")) font->lineHeight = values.measure("lineHeight");
        if (line.starts_with("page ")) {
            // The picture is named relative to the font file: "fonts/a.fnt" gives "fonts/".
            // Without a slash, `npos + 1` is 0 and the folder is empty.
            const auto folder = file.substr(0, file.find_last_of("/\\") + 1);
            font->texture = textures().load(folder + std::string(values.text("file")));
        }
        if (line.starts_with("char "))
            font->letters[char32_t(values.number("id"))] = {
                {{values.measure("x"), values.measure("y")}, {values.measure("width"), values.measure("height")}},
                {values.measure("xoffset"), values.measure("yoffset")},
                values.measure("xadvance")};
    }
    if (!font->texture) {
        log(LogLevel::Warning, "font", "no bitmap font with a picture: " + file);
        return nullptr;
    }
    // Only a font with a picture is kept, so a failed file is tried again at the next call.
    known[file] = font;
    return font;
}

NumberLabel* NumberLabel::create(std::string_view text, std::string_view fontFile) {
    return make<NumberLabel>(text, fontFile);
}
NumberLabel::NumberLabel() = default;
NumberLabel::~NumberLabel() = default;

bool NumberLabel::init(std::string_view text, std::string_view fontFile) {
    setAnchor({0.5f, 0.5f});
    m_font = BitmapFont::load(std::string(fontFile));
    if (!m_font) return false;
    layout(text);
    return true;
}

void NumberLabel::setText(std::string_view text) {
    if (text != m_text) layout(text);
}

void NumberLabel::layout(std::string_view text) {
    m_text = text;
    m_quads.clear();
    float pen = 0;
    for (const char32_t character : charactersOf(text)) {
        const auto found = m_font->letters.find(character);
        // Characters the font lacks are left out and take no room.
        if (found == m_font->letters.end()) continue;
        const auto& letter = found->second;
        // Turns y down into y up: with a line height of 20, an offset of 3 and a letter 12 high,
        // the lower edge is at 5.
        const Vec2 corner{pen + letter.offset.x, m_font->lineHeight - letter.offset.y - letter.part.size.height};
        m_quads.push_back({{corner, letter.part.size}, letter.part, {}});
        pen += letter.advance;
    }
    setContentSize({pen, m_font->lineHeight});
}

void NumberLabel::draw(Renderer& renderer) { renderer.quads(m_font->texture, m_quads); }

}  // namespace engine
