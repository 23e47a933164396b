#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// Encoded text is text in which each markup tag has become a short control record. Chat lines, dialogs and tooltips keep it,
// and messages carry it. Records hold any byte, zero included, so only EncodedTextLength tells where such a text ends.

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

/// Length of the control record at the position; 0 when none begins there or when it runs past the end of the text.
size_t EncodedRecordLength(std::string_view text, size_t at);

/// Length of the encoded text in a buffer: up to the first zero byte that lies outside every record.
size_t EncodedTextLength(std::string_view buffer);

/// Writes the records back as markup: "<c=#FF8000>" and "<c>" for colours, "(:5)" for picture 4. Links become their text,
/// backgrounds vanish, each line ends with one line feed. Markup is ASCII, so the text may be converted afterwards.
std::string EncodedTextToMarkup(std::string_view text);

struct LegacyColorWord {
    std::string_view name;
    uint8_t red, green, blue;
};

/// The colours that markup can name.
inline constexpr std::array<LegacyColorWord, 22> kLegacyColorWords{{
    {"black", 0, 0, 0},        {"white", 255, 255, 255}, {"red", 255, 0, 0},       {"green", 0, 255, 0},
    {"blue", 100, 100, 255},   {"yellow", 234, 189, 11}, {"pink", 255, 0, 255},    {"cyan", 0, 255, 255},
    {"metal", 246, 255, 117},  {"wood", 0, 255, 120},    {"water", 78, 124, 255},  {"fire", 255, 90, 0},
    {"earth", 254, 207, 179},  {"dblue", 120, 120, 120}, {"hblue", 100, 100, 255}, {"dyellow", 110, 110, 0},
    {"hyellow", 234, 189, 11}, {"purple", 170, 30, 255}, {"dgreen", 0, 75, 0},     {"hgreen", 0, 175, 0},
    {"orange", 249, 81, 0},    {"gyellow", 255, 255, 0},
}};

/// The number of a colour that markup names, in any letter case and by its other names ("gold") too; -1 when there is none.
int getColorIndex(std::string_view name);

/// Letter case of ASCII letters only: other bytes are compared as they are.
bool SameTextIgnoreCase(std::string_view a, std::string_view b);
