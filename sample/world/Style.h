#pragma once

#include "sample/world/Canvas.h"

#include <string_view>

// The look of every interface picture: dark lacquer, gold lines, paper.

inline constexpr Rgb kLacquer = Hex(0x2a1410), kLacquerLight = Hex(0x54261c), kNight = Hex(0x120a0a);
inline constexpr Rgb kGold = Hex(0xc99a4e), kGoldLight = Hex(0xf7dfa2), kGoldDark = Hex(0x6e4a20);
inline constexpr Rgb kPaper = Hex(0xe9d8b4), kInk = Hex(0x33221a), kSeal = Hex(0xa5281c);
inline constexpr Rgb kMetal = Hex(0xe6bf5a), kWood = Hex(0x6fae5c), kWater = Hex(0x5aa0d8), kFire = Hex(0xe0603a),
                     kEarth = Hex(0xb98a58);  // the five series

/// A lacquered board with a double gold line and a fret in each corner.
void DrawBoard(Canvas& canvas, Box box, double alpha = 0.96);

/// A board for a window too small for frets: its texts reach the rim.
void DrawSmallBoard(Canvas& canvas, Box box);

/// A title in gold between two lines.
void DrawTitle(Canvas& canvas, std::string_view utf8, double x, double y, double size);

/// A sunken field for a typed text or a row of a list.
void DrawField(Canvas& canvas, Box box);

/// One cell of a grid of items.
void DrawCell(Canvas& canvas, Box box);

/// Cells like the upper left one, a pixel apart.
void DrawGrid(Canvas& canvas, Box first, int columns, int rows);

/// A text in gold relief.
void DrawGoldText(Canvas& canvas, std::string_view utf8, double x, double y, double size);

enum class ButtonLook { Normal, Pressed, Disabled };
void DrawButton(Canvas& canvas, Box box, std::string_view caption, double size, ButtonLook look);

/// A wavy ornament with a diamond in its middle.
void DrawFlourish(Canvas& canvas, double x, double y, double halfWidth);
