// Nothing calls these yet.

#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// How encoded text (see EncodedText.h) falls into lines. Widths are counted in columns, half as wide as a letter is
// high: an ASCII character takes one, a two-byte character two, a link as many as its text, other records none. Closing
// punctuation does not begin a line.

/// Tells the size of pictures inside texts. Without one, pictures take no room.
class IInlinePicture {
public:
    virtual bool GetSize(uint16_t picture, int& width, int& height) = 0;  ///< in pixels; false: no such picture

protected:
    ~IInlinePicture() = default;
};
extern IInlinePicture* g_pIInlinePicSink;
int AdviseEngine(IInlinePicture* engine);    ///< 1; 0 when another one is there already
int UnAdviseEngine(IInlinePicture* engine);  ///< 1; one that is not there is no error

/// Font sizes outside 2 to 63 give no lines. A limit of 0 or less means that lines end only at line feeds.
struct LineLimits {
    int columns = 0;
    int fontSize = 12;
    int skip = 0;                 ///< lines that are not counted
    int most = 0;                 ///< stop after so many lines; 0: count all
    bool noTallPictures = false;  ///< pictures take no more than their line
};

struct LineCount {
    int lines = 0;
    int widest = 0;  ///< columns
};
LineCount TGetEncodedTextLineCount(std::string_view text, const LineLimits& limits);

/// Where the line after the first `lines` lines begins; the text's length when it ends before. Pictures take no extra
/// lines.
size_t TGetEncodeStringLineHeadPos(std::string_view text, int lines, int columns, int fontSize);

/// Bytes of the character at the beginning of the text when it may not begin a line, else 0. The two-byte ones are GBK.
int TIsCharacterNotAlowAtLineHead(std::string_view text);

/// Bytes up to the item at which the text reaches a width, and the width reached. `roundDown` leaves out an item that
/// would pass it.
size_t TGetEncodedTextOutputLenPos(std::string_view text, int& columns, bool roundDown, int fontSize);

/// The text from its second character on, when both characters are visible; else empty.
std::string_view TGetSecondVisibleCharacterThisLine(std::string_view text);

// --- Cutting texts ---

/// Length of the beginning of a text that cuts no character (no record either, when encoded). The one that would cross
/// the budget is left out when `strict`, else taken along.
size_t TSplitString(std::string_view text, size_t budget, bool strict);
size_t TSplitEncodedString(std::string_view text, size_t budget, bool strict);

/// Texts that must fit `size` bytes with a zero behind them; a cut one ends with "..".
std::string TGetLimitLenString(std::string_view text, size_t size);
std::string TGetLimitLenEncodedString(std::string_view text, int fontSize, int columns, size_t size, int mostLines);
