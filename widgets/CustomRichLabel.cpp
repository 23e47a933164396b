#include "widgets/CustomRichLabel.h"

#include "base/common/KStrBase.h"
#include "base/text/EncodedText.h"
#include "base/text/RichTags.h"
#include "scene/draw/Kgetinidata.h"
#include "scene/text/LabelFontAlias.h"

#include <algorithm>
#include <charconv>
#include <optional>

using namespace engine;

// --- Colours ---

static Color TableColor(size_t row) {
    const LegacyColorWord& word = LegacyColorWordTable[row];
    return {word.red, word.green, word.blue};
}

static std::optional<int64_t> WholeNumber(std::string_view text, int base = 10) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

static std::optional<Color> TripleColor(std::string_view value) {
    if (std::ranges::count(value, ',') != 2) return {};
    Color color;
    for (uint8_t* channel : {&color.r, &color.g, &color.b}) {
        const size_t comma = value.find(',');
        const auto number = WholeNumber(SkipBlanks(value.substr(0, comma)));
        if (!number) return {};
        *channel = uint8_t(std::clamp<int64_t>(*number, 0, 255));
        value.remove_prefix(comma + 1);
    }
    return color;
}

Color RichLabelColor(std::string_view value, Color defaultColor) {
    // The five series have other colours here than their words in the table.
    static constexpr std::pair<std::string_view, Color> kSeries[] = {
        {"metal", {234, 189, 11}}, {"wood", {80, 220, 90}},   {"water", {100, 200, 255}},
        {"fire", {255, 90, 60}},   {"earth", {220, 170, 90}},
    };
    constexpr std::string_view kAround = "\t '\"";
    value = value.substr(0, value.find_last_not_of(kAround) + 1);
    if (value.empty()) return defaultColor;
    const std::string word = g_StrLower(std::string(value.substr(value.find_first_not_of(kAround))));

    for (const auto& [series, color] : kSeries)
        if (word == series) return color;
    if (const auto triple = TripleColor(word)) return *triple;
    if (const int row = getColorIndex(word); row >= 0) return TableColor(row);

    const size_t hexMark = word.starts_with("0x") ? 2 : word.starts_with('#');
    const auto number = WholeNumber(std::string_view(word).substr(hexMark), hexMark ? 16 : 10);
    if (!number || *number < 0) return defaultColor;
    if (*number < std::ssize(LegacyColorWordTable)) return TableColor(*number);
    return {uint8_t(*number >> 16), uint8_t(*number >> 8), uint8_t(*number)};
}

// --- Nothing calls these yet -----------------------------------------------------------------------------------------

namespace {

/// Turns markup into the elements of a rich text.
struct Writer {
    RichText& label;
    std::string_view font;
    float fontSize;
    Color defaultColor;
    bool legacyText;
    Color color = defaultColor;
    std::string run = {};

    void Flush() {
        if (!run.empty()) label.addText(legacyText ? ZqIosFont::WrapRawTcvn3ForLabel(run) : run, font, fontSize, color);
        run.clear();
    }

    void AddPicture(std::string_view name) {
        Flush();
        const bool isPath = name.find(".spr") != name.npos || name.starts_with('\\') || name.starts_with('/');
        const std::string path = isPath ? std::string(name) : "\\spr\\ui3\\????\\" + std::string(name) + ".spr";
        SPRFRAMSINFO info;
        Texture* picture = _getinidata.findinidata_one(path, 0, &info);
        if (info.frame_count > 1) picture = _getinidata.findinidata_one(path, info.frame_count - 1);
        if (picture) label.addPicture(picture);
    }

    /// False: it is no tag.
    bool Obey(std::string_view tag) {
        const size_t equals = tag.find('=');
        const bool hasValue = equals != tag.npos;
        const std::string name = g_StrLower(std::string(tag.substr(0, equals)));
        if (name == "color" || name == "c" || (!hasValue && (name == "/color" || name == "/c"))) {
            Flush();
            color = hasValue ? RichLabelColor(tag.substr(equals + 1), defaultColor) : defaultColor;
            return true;
        }
        if (hasValue && (name == "spr" || name == "pic" || name == "img")) {
            AddPicture(tag.substr(equals + 1));
            return true;
        }
        return name == "bclr" || (!hasValue && name == "/bclr");
    }

    /// Answers how many bytes of the text it has used.
    size_t Take(std::string_view text) {
        if (text.starts_with("(:")) {
            const size_t end = text.find(')');
            if (end == text.npos) {
                run += text;
                return text.size();
            }
            AddPicture(text.substr(2, end - 2));
            return end + 1;
        }
        const size_t end = text.starts_with('<') ? text.find('>') : text.npos;
        if (end != text.npos && Obey(text.substr(1, end - 1))) return end + 1;
        run += text.front();
        return 1;
    }
};

}  // namespace

RichText* CustomRichLabel(std::string_view text, std::string_view font, int fontSize, Size size, Color defaultColor,
                          bool legacyText) {
    RichText* label = RichText::create(size.width);
    Writer writer{*label, font, float(fontSize), defaultColor, legacyText};
    const std::string normal = ServerTextNormalize::NormalizeRichControlTags(text);
    for (std::string_view rest = normal; !rest.empty();) rest.remove_prefix(writer.Take(rest));
    writer.Flush();
    return label;
}
