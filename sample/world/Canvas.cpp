/*
 * Wraps a Cairo image surface and its pen: callers lay a path, then fill or stroke it, which also
 * clears it. Text goes the same way, as outlines from TextPath that Fill paints. Cairo keeps
 * colours multiplied by alpha, so Place converts plain RGBA on its way in and Picture converts it
 * back on its way out, while Jpeg reads the surface as it is. The pen's state, such as its
 * transformation, font and source, lasts from call to call unless a method saves and restores it.
 */
#include "sample/world/Canvas.h"

#include "sample/world/FontLibrary.h"

#include <algorithm>
#include <cairo-ft.h>
#include <cmath>
#include <cstdio>
#include <jpeglib.h>
#include <map>
#include <numbers>
#include <stdexcept>
#include <string>

// Works on each channel by itself: a share of 0.25 between 0.2 and 0.6 gives 0.3. The share is not
// clamped, so values outside 0 to 1 lead beyond the two colours.
Rgb Mix(Rgb a, Rgb b, double share) {
    return {std::lerp(a.r, b.r, share), std::lerp(a.g, b.g, share), std::lerp(a.b, b.b, share)};
}

/// Cairo locks a face while it draws with it, so all threads share these. They stay to the end of the program.
static cairo_font_face_t* FontFace(Face face) {
    const auto open = [](const char* file) {
        // One library serves both files. It is static because Cairo goes on using the FreeType
        // faces after this call.
        static FontLibrary library;
        return cairo_ft_font_face_create_for_ft_face(library.Open(std::string("/usr/share/fonts/") + file),
                                                     FT_LOAD_NO_HINTING);
    };
    // Filled once, on the first call, and C++ makes other threads wait for that. A new Face needs
    // an entry here, or at() throws.
    static const std::map<Face, cairo_font_face_t*> faces = {
        {Face::Title, open("opentype/linux-libertine/LinLibertine_RB.otf")},
        {Face::Brush, open("truetype/kouzan-mouhitsu/kouzan-mouhitsu-gyosho.ttf")},
    };
    return faces.at(face);
}

// Members are initialised in the order of their declaration, so m_surface has to stay declared
// before m_pen, which is made from it.
Canvas::Canvas(int width, int height)
    : m_width(width),
      m_height(height),
      m_surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)),
      m_pen(cairo_create(m_surface)) {
    // Cairo returns objects in an error state instead of null, and a pen on a failed surface takes
    // over its error. This one check therefore covers both, including measures that Cairo refuses.
    if (cairo_status(m_pen) != CAIRO_STATUS_SUCCESS) throw std::runtime_error("no room for a picture");
}

Canvas::~Canvas() {
    cairo_destroy(m_pen);
    cairo_surface_destroy(m_surface);
}

void Canvas::Fill(Rgb c, double alpha) {
    cairo_set_source_rgba(m_pen, c.r, c.g, c.b, alpha);
    cairo_fill(m_pen);
}

// The gradient runs between the two heights, and above and below them its end colours go on
// unchanged. The shape comes from the current path alone.
void Canvas::FillDown(double top, double bottom, Rgb from, Rgb to, double fromAlpha, double toAlpha) {
    cairo_pattern_t* pattern = cairo_pattern_create_linear(0, top, 0, bottom);
    cairo_pattern_add_color_stop_rgba(pattern, 0, from.r, from.g, from.b, fromAlpha);
    cairo_pattern_add_color_stop_rgba(pattern, 1, to.r, to.g, to.b, toAlpha);
    cairo_set_source(m_pen, pattern);
    cairo_fill(m_pen);
    // The pen holds a reference of its own to the pattern, so this gives up just the one from its
    // creation.
    cairo_pattern_destroy(pattern);
}

void Canvas::Stroke(double width, Rgb c, double alpha) {
    cairo_set_line_width(m_pen, width);
    cairo_set_source_rgba(m_pen, c.r, c.g, c.b, alpha);
    cairo_stroke(m_pen);
}

void Canvas::Rounded(Box box, double radius) {
    constexpr double kQuarter = std::numbers::pi / 2;
    // Without a new sub-path Cairo would draw a line from the last point to the first arc.
    cairo_new_sub_path(m_pen);
    // With y downward the angles grow clockwise, so the arcs go from top right round to top left,
    // and Cairo joins them with the straight sides. The radius should not exceed half the shorter
    // side, or the arcs overlap.
    cairo_arc(m_pen, box.Right() - radius, box.y + radius, radius, -kQuarter, 0);
    cairo_arc(m_pen, box.Right() - radius, box.Bottom() - radius, radius, 0, kQuarter);
    cairo_arc(m_pen, box.x + radius, box.Bottom() - radius, radius, kQuarter, 2 * kQuarter);
    cairo_arc(m_pen, box.x + radius, box.y + radius, radius, 2 * kQuarter, 3 * kQuarter);
    cairo_close_path(m_pen);
}

void Canvas::Glow(double x, double y, double radius, Rgb c, double alpha, double flat) {
    cairo_save(m_pen);
    cairo_translate(m_pen, x, y);
    // Turns the unit circle into an ellipse, so that pattern and rectangle below can be given in
    // units from -1 to 1.
    cairo_scale(m_pen, radius, radius * flat);
    cairo_pattern_t* pattern = cairo_pattern_create_radial(0, 0, 0, 0, 0, 1);
    // 0.125 is exact in binary, so the ninth step hits 1 exactly and the last stop is fully
    // transparent. The corners of the square, outside the circle, take that stop and show nothing.
    for (double at = 0; at <= 1; at += 0.125) {  // falls off softly at both ends
        // Half a cosine wave: 1 in the middle, 0.5 at half the radius, 0 at the rim. With an alpha
        // of 0.8 the stop at 0.5 gets 0.4.
        const double strength = 0.5 + 0.5 * std::cos(at * std::numbers::pi);
        cairo_pattern_add_color_stop_rgba(pattern, at, c.r, c.g, c.b, alpha * strength);
    }
    cairo_set_source(m_pen, pattern);
    cairo_rectangle(m_pen, -1, -1, 2, 2);
    cairo_fill(m_pen);
    cairo_pattern_destroy(pattern);
    cairo_restore(m_pen);
}

// Leaves face and size set on the pen, which TextPath relies on. The result is the advance, with
// the space around the letters, not the width of their ink.
double Canvas::TextWidth(std::string_view utf8, double size, Face face) {
    cairo_set_font_face(m_pen, FontFace(face));
    cairo_set_font_size(m_pen, size);
    cairo_text_extents_t extents;
    // Cairo wants a terminating zero, which a string_view does not promise, hence the copy.
    cairo_text_extents(m_pen, std::string(utf8).c_str(), &extents);
    return extents.x_advance;
}

void Canvas::TextPath(std::string_view utf8, double x, double y, double size, Face face) {
    const double width = TextWidth(utf8, size, face);
    // Letters stand around the middle of a small letter with its upper part, not of their own ink: captions side by side
    // share one line.
    const double drop = face == Face::Brush ? 0.38 : 0.33;
    // Cairo starts text at the left end of its baseline: a Title text of size 20 has it 6.6 pixels
    // below y.
    cairo_move_to(m_pen, x - width / 2, y + size * drop);
    cairo_text_path(m_pen, std::string(utf8).c_str());
}

void Canvas::Text(std::string_view utf8, double x, double y, double size, Rgb colour, Face face, double alpha) {
    TextPath(utf8, x, y, size, face);
    Fill(colour, alpha);
}

// Builds a Cairo copy of the picture first, since the byte order and the meaning of the colours
// differ, and then paints that copy scaled, with its upper left corner at x, y.
void Canvas::Place(const engine::Image& picture, double x, double y, double scale) {
    Canvas copy(picture.width, picture.height);
    auto* const row = cairo_image_surface_get_data(copy.m_surface);
    const auto stride = static_cast<size_t>(cairo_image_surface_get_stride(copy.m_surface));
    for (int py = 0; py < picture.height; py++) {
        for (int px = 0; px < picture.width; px++) {
            const uint8_t* from = &picture.rgba[(size_t(py) * picture.width + px) * 4];
            uint8_t* to = row + py * stride + size_t(px) * 4;  // blue, green, red, alpha; multiplied by alpha
            // Adding 127 rounds to the nearest value: a colour of 200 at alpha 128 becomes 100.
            // The index 2 - i swaps red and blue.
            for (int i = 0; i < 3; i++) to[2 - i] = static_cast<uint8_t>((from[i] * from[3] + 127) / 255);
            to[3] = from[3];
        }
    }
    // Cairo has to be told that its pixels were changed behind its back.
    cairo_surface_mark_dirty(copy.m_surface);
    cairo_save(m_pen);
    cairo_translate(m_pen, x, y);
    cairo_scale(m_pen, scale, scale);
    cairo_set_source_surface(m_pen, copy.m_surface, 0, 0);
    // The filter belongs to the source pattern, so it can be set only after the source is.
    cairo_pattern_set_filter(cairo_get_source(m_pen), CAIRO_FILTER_BEST);
    cairo_paint(m_pen);
    cairo_restore(m_pen);
}

void Canvas::Place(const Canvas& other, double x, double y) {
    cairo_set_source_surface(m_pen, other.m_surface, x, y);
    cairo_paint(m_pen);
}

// Undoes the multiplication by alpha. What was rounded away stays lost: 100 at alpha 128 comes
// back as 199, although Place made it from 200.
engine::Image Canvas::Picture() const {
    // Drawing that Cairo may still hold back has to reach the memory before it is read.
    cairo_surface_flush(m_surface);
    const auto* const data = cairo_image_surface_get_data(m_surface);
    const auto stride = static_cast<size_t>(cairo_image_surface_get_stride(m_surface));
    engine::Image image{m_width, m_height, std::vector<uint8_t>(size_t{4} * m_width * m_height)};
    for (int y = 0; y < m_height; y++) {
        for (int x = 0; x < m_width; x++) {
            const uint8_t* from = data + y * stride + size_t(x) * 4;
            uint8_t* to = &image.rgba[(size_t(y) * m_width + x) * 4];
            to[3] = from[3];
            // At alpha 0 the loop does not run: that avoids a division by zero, and the colours
            // keep the zeros of the new vector.
            for (int i = 0; i < 3 && from[3]; i++)
                to[i] = static_cast<uint8_t>(std::min(255, (from[2 - i] * 255 + from[3] / 2) / from[3]));
        }
    }
    return image;
}

engine::Bytes Canvas::Jpeg() const {
    cairo_surface_flush(m_surface);
    auto* const data = cairo_image_surface_get_data(m_surface);
    const auto stride = static_cast<size_t>(cairo_image_surface_get_stride(m_surface));

    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors;  // the library's own way: a message, and the program ends
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    // Given a null buffer, the library allocates one itself and leaves it to the caller to free.
    unsigned char* file = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &file, &size);
    jpeg.image_width = static_cast<JDIMENSION>(m_width);
    jpeg.image_height = static_cast<JDIMENSION>(m_height);
    jpeg.input_components = 4;
    // The fourth byte is skipped, so the colours go in as multiplied by alpha. This order of bytes
    // is an extension of libjpeg-turbo.
    jpeg.in_color_space = JCS_EXT_BGRX;
    // The defaults depend on the colour space of the input, so that is set before, and the quality
    // after, as it would be overwritten here.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, 90, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        JSAMPROW row = data + jpeg.next_scanline * stride;
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    // Pointer and size are final only after this call, so the bytes are copied below it.
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    engine::Bytes bytes(file, file + size);
    std::free(file);
    return bytes;
}
