#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

/// Text in which each markup tag has become a short control record. Chat lines and dialogs keep it, and messages carry
/// it. Records hold any byte, zero included, so it is no plain text: whoever reads its bytes must ask for them.
class EncodedText {
public:
    EncodedText() = default;
    explicit EncodedText(std::string_view buffer);  ///< up to the first zero byte that lies outside every record

    std::string_view bytes() const { return m_bytes; }
    bool empty() const { return m_bytes.empty(); }
    EncodedText First(size_t mostBytes) const;  ///< cuts no record and no character

    bool operator==(const EncodedText&) const = default;

private:
    std::string m_bytes;
};

/// First byte of each control record.
namespace EncodedTextCtrl {
inline constexpr char Color = 0x02;       ///< and red, green, blue: colour of what follows
inline constexpr char ColorEnd = 0x03;    ///< back to the colour before
inline constexpr char BkColor = 0x04;     ///< and red, green, blue: background of what follows
inline constexpr char BkColorEnd = 0x05;  ///< back to the background before
inline constexpr char Picture = 0x06;     ///< and the picture's number, 16 bits little-endian
inline constexpr char Link = 0x07;        ///< and a length, 16 bits little-endian, and so many bytes of link text
inline constexpr char NewLine = 0x0A;
}  // namespace EncodedTextCtrl

/// Markup to encoded text. Tags: color (or c), bclr, pic, link and enter, in any letter case; others stay as text.
/// "<color=red>" and "<c=red>" begin a colour, "<c>" or "</c>" ends it; "<pic=12>"; "<link=text>"; "<enter>" begins a
/// line. TCVN3 capitals that share their byte with a record or another control become small letters.
EncodedText TEncodeText(std::string_view markup);

/// Back to markup: "<c=#FF8000>" and "<c>" for colours, "(:5)" for picture 4. Links become their text, backgrounds
/// vanish, each line ends with one line feed. Markup is ASCII, so the text may be converted to another encoding
/// afterwards.
std::string EncodedTextToMarkup(const EncodedText&);

// --- Reading its bytes ---

/// Length of the encoded text in a buffer: up to the first zero byte that lies outside every record.
size_t EncodedTextLength(std::string_view buffer);

/// Length of the control record at a position of the text; 0 when none begins there or when it runs past the end.
size_t EncodedRecordLength(std::string_view text, size_t at);

/// Length of the character at a position, 1 or 2. Only a byte of 0x40 or more can be a second half: after an accented
/// Vietnamese letter a record or a line feed is not missed.
size_t EncodedCharacterLength(std::string_view text, size_t at);

/// Length of the record or character at a position.
size_t EncodedItemLength(std::string_view text, size_t at);

// --- Taking records out ---

/// Colours, backgrounds, pictures and line feeds.
EncodedText FilterTextColor(const EncodedText&);

/// All but colours, backgrounds and pictures. Links become their text.
EncodedText TFilterEncodedText(const EncodedText&);

/// All but line feeds. Links become their text.
std::string TRemoveCtrlInEncodedText(const EncodedText&);

// --- Colours ---

struct LegacyColorWord {
    std::string_view name;
    uint8_t red, green, blue;
};

/// The colours that markup can name. Texts also give their row: behind the words they come a second time, green last.
inline constexpr auto LegacyColorWordTable = [] {
    constexpr LegacyColorWord words[] = {
        {"black", 0, 0, 0},        {"white", 255, 255, 255}, {"red", 255, 0, 0},       {"green", 0, 255, 0},
        {"blue", 100, 100, 255},   {"yellow", 234, 189, 11}, {"pink", 255, 0, 255},    {"cyan", 0, 255, 255},
        {"metal", 246, 255, 117},  {"wood", 0, 255, 120},    {"water", 78, 124, 255},  {"fire", 255, 90, 0},
        {"earth", 254, 207, 179},  {"dblue", 120, 120, 120}, {"hblue", 100, 100, 255}, {"dyellow", 110, 110, 0},
        {"hyellow", 234, 189, 11}, {"purple", 170, 30, 255}, {"dgreen", 0, 75, 0},     {"hgreen", 0, 175, 0},
        {"orange", 249, 81, 0},    {"gyellow", 255, 255, 0},
    };
    constexpr size_t kGreen = 3;
    std::array<LegacyColorWord, 44> table{};
    auto next = std::copy(std::begin(words), std::end(words), table.begin());
    next = std::copy(words, words + kGreen, next);
    next = std::copy(words + kGreen + 1, std::end(words), next);
    *next = words[kGreen];
    return table;
}();

/// The row of a colour that markup names, in any letter case and by its other names ("gold") too; -1 when there is
/// none.
int getColorIndex(std::string_view name);

// Nothing calls these yet.

/// Position of the first record of a kind, or npos.
size_t TFindSpecialCtrlInEncodedText(std::string_view text, size_t start, char control);

/// The colour and background records in force behind a text; empty when there is none.
struct EncodedTextEffects {
    std::string_view color, background;
};
EncodedTextEffects TGetEncodedTextEffectCtrls(std::string_view text);

/// Takes out all records of one kind.
EncodedText TClearSpecialCtrlInEncodedText(const EncodedText&, char control);

/// "255,128,0" as 0xFFFF8000. A single number is taken as the whole colour, as it is.
uint32_t TGetColor(std::string_view text);
std::string TGetColorStr(uint32_t color);
