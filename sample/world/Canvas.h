#pragma once

#include "engine/draw/ImageFile.h"
#include "engine/io/Files.h"

#include <cairo.h>
#include <string_view>

struct Rgb {
    double r, g, b;
};
constexpr Rgb Hex(uint32_t rgb) { return {(rgb >> 16 & 255) / 255., (rgb >> 8 & 255) / 255., (rgb & 255) / 255.}; }
Rgb Mix(Rgb a, Rgb b, double share);  ///< share 0: a, 1: b

struct Box {
    double x, y, w, h;

    double Right() const { return x + w; }
    double Bottom() const { return y + h; }
    double MiddleX() const { return x + w / 2; }
    double MiddleY() const { return y + h / 2; }
    Box Inset(double d) const { return {x + d, y + d, w - 2 * d, h - 2 * d}; }
};

/// The typefaces of the pictures, from Debian's font packages.
enum class Face {
    Title,  ///< a bold book face with all Vietnamese letters
    Brush,  ///< Chinese signs as if painted
};

/// A transparent picture to draw on with Cairo. Measures are pixels, y grows downward.
class Canvas {
public:
    Canvas(int width, int height);
    Canvas(const Canvas&) = delete;
    ~Canvas();

    cairo_t* pen() const { return m_pen; }
    int Width() const { return m_width; }
    int Height() const { return m_height; }

    // Fill what the current path encloses, and forget the path.
    void Fill(Rgb colour, double alpha = 1);
    void FillDown(double top, double bottom, Rgb from, Rgb to, double fromAlpha = 1, double toAlpha = 1);
    void Stroke(double width, Rgb colour, double alpha = 1);

    void Rounded(Box box, double radius);                                                     ///< as the current path
    void Glow(double x, double y, double radius, Rgb colour, double alpha, double flat = 1);  ///< flat: height to width

    /// One line of text around its middle.
    void Text(std::string_view utf8, double x, double y, double size, Rgb colour, Face face = Face::Title,
              double alpha = 1);
    double TextWidth(std::string_view utf8, double size, Face face = Face::Title);
    void TextPath(std::string_view utf8, double x, double y, double size, Face face = Face::Title);

    void Place(const engine::Image& picture, double x, double y, double scale = 1);
    void Place(const Canvas& other, double x, double y);

    engine::Image Picture() const;
    engine::Bytes Png() const { return engine::writePng(Picture()); }
    engine::Bytes Jpeg() const;  ///< what is transparent becomes black

private:
    int m_width, m_height;
    cairo_surface_t* m_surface;
    cairo_t* m_pen;
};
