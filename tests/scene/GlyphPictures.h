#pragma once

#include "engine/draw/ImageFile.h"
#include "engine/io/Files.h"

#include <filesystem>
#include <fstream>
#include <string>

/// Glyph pictures whose letters are plain squares in a colour of their own, which tells the glyph's number. Outlines fill their
/// cells.
class GlyphPictures {
public:
    /// Writes them below the folder in which packaged files are looked up.
    explicit GlyphPictures(const std::string& folder) {
        std::filesystem::create_directories(folder + "fonts/zqfont");
        for (const int size : {12, 14, 16}) {
            const std::string name = folder + "fonts/zqfont/font_atlas_gbk_fs" + std::to_string(size);
            Write(name + "_fill.bin", size, size + 2, 1);
            Write(name + "_border.bin", size + 6, size + 6, 0);
            Write(name + "_chat_border.bin", size, size + 2, 1);
        }
    }

    static engine::Color ColorOf(int glyph) { return {uint8_t(glyph), uint8_t(glyph / 256 * 100 + 100), 200}; }

private:
    static void Write(const std::string& file, int letter, int cell, int pad) {
        engine::Image image{64 * cell, 8 * cell, {}};
        image.rgba.resize(size_t(image.width) * image.height * 4);
        for (int glyph = 0; glyph < 512; glyph++) {
            const auto [r, g, b, a] = ColorOf(glyph);
            const int left = glyph % 64 * cell + pad, upper = glyph / 64 * cell + pad;
            for (int i = 0; i < letter * letter; i++) {
                uint8_t* pixel = &image.rgba[((upper + i / letter) * image.width + left + i % letter) * 4];
                pixel[0] = r, pixel[1] = g, pixel[2] = b, pixel[3] = a;
            }
        }
        const auto png = engine::writePng(image);
        std::ofstream(file, std::ios::binary) << engine::asText(png);
    }
};
