/*
 * Checks that pictures in PNG and JPEG files become rows of four bytes a pixel, and that broken or
 * costly files are refused. Some files come from the engine's own PNG writer, the others are made
 * here directly with libjpeg and libpng, to get kinds which that writer is not asked for. The
 * damage tests start from good files and cut them, change bytes or repeat a part. The last test
 * covers the colours hidden under fully transparent pixels.
 */
#include "engine/draw/ImageFile.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <jpeglib.h>
#include <png.h>
#include <random>
#include <string_view>

using namespace engine;

namespace {

// Red grows with x, green with y, blue stays at 128 and alpha falls with x, so swapped channels,
// rows or columns would show. With a width of 61 the last column has red 60 * 255 / 61 = 250 and
// alpha 195. Beyond a width of 256 alpha would wrap around.
Image gradient(int width, int height) {
    Image image{width, height, {}};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (const int v : {x * 255 / width, y * 255 / height, 128, 255 - x}) image.rgba.push_back(uint8_t(v));
    return image;
}

std::vector<uint8_t> jpegOf(const Image& image, bool progressive = false) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors;
    // The error handler has to be in place before the compressor is created, since creating it can
    // already report errors.
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &file, &size);
    jpeg.image_width = JDIMENSION(image.width);
    jpeg.image_height = JDIMENSION(image.height);
    jpeg.input_components = 4;
    jpeg.in_color_space = JCS_EXT_RGBA;
    // The defaults depend on the colour space set above, and the progressive script below builds
    // on them, so the three steps keep this order.
    jpeg_set_defaults(&jpeg);
    if (progressive) jpeg_simple_progression(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        // libjpeg only reads the row but takes a pointer to non-const bytes.
        auto* row = const_cast<uint8_t*>(image.rgba.data()) + size_t(jpeg.next_scanline) * image.width * 4;
        jpeg_write_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    // jpeg_mem_dest allocates the buffer itself, and its address and size are final only after
    // jpeg_finish_compress. Destroying the compressor does not release it, so it is copied and
    // then freed by hand.
    const std::vector<uint8_t> bytes(file, file + size);
    std::free(file);
    return bytes;
}

/// A picture of two pixels.
std::vector<uint8_t> pngOf(int type, int depth, int interlace, std::vector<uint8_t>& row) {
    std::vector<uint8_t> file;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    // libpng hands over the file in pieces, and each is appended to the vector registered as its
    // io pointer.
    const auto write = [](png_structp at, png_bytep bytes, size_t count) {
        auto& out = *static_cast<std::vector<uint8_t>*>(png_get_io_ptr(at));
        out.insert(out.end(), bytes, bytes + count);
    };
    png_set_write_fn(png, &file, write, nullptr);
    png_set_IHDR(png, info, 2, 1, depth, type, interlace, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    const png_color palette[] = {{10, 20, 30}, {40, 50, 60}};
    const png_byte alpha[] = {77};
    if (type == PNG_COLOR_TYPE_PALETTE) {
        png_set_PLTE(png, info, palette, 2);
        // One alpha value for two colours: it belongs to entry 0, and entry 1 stays opaque.
        png_set_tRNS(png, info, alpha, 1, nullptr);
    }
    png_write_info(png, info);
    // An interlaced file takes seven passes, a plain one a single pass. libpng wants the full rows
    // in each pass and picks the pixels itself, so the only row is written again each time.
    for (int pass = png_set_interlace_handling(png); pass > 0; --pass) png_write_row(png, row.data());
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return file;
}

}  // namespace

TEST(ImageFile, PngKeepsEveryPixel) {
    const Image image = gradient(61, 40);
    const auto read = readImage(writePng(image));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 61);
    EXPECT_EQ(read->height, 40);
    // Exact equality also rules out colours multiplied by alpha on the way, as alpha goes down to
    // 195 here.
    EXPECT_EQ(read->rgba, image.rgba);
}

TEST(ImageFile, JpegIsOpaqueAndNearlyTheSame) {
    const Image image = gradient(64, 48);
    const auto read = readImage(jpegOf(image));
    ASSERT_TRUE(read);
    ASSERT_EQ(read->rgba.size(), image.rgba.size());
    // Each fourth byte is alpha, which JPEG does not store: it must come back as 255, though the
    // source goes down to 192. The colours may be off by up to 16, since the format is lossy.
    for (size_t i = 0; i < image.rgba.size(); ++i)
        ASSERT_NEAR(read->rgba[i], i % 4 == 3 ? 255 : image.rgba[i], 16) << i;
}

TEST(ImageFile, EveryKindOfPngBecomesFourBytesAPixel) {
    // In the one-bit row 0x40 is 01000000, so the first pixel is black and the second white. The
    // palette row {1, 0} takes entry 1, opaque, then entry 0 with alpha 77. With 16 bits each
    // value is two equal bytes, so 0x0808 becomes 8 whether it is cut or scaled.
    struct {
        const char* kind;
        int type, depth, interlace;
        std::vector<uint8_t> row, expected;  // two pixels
    } rows[] = {
        {"grey", PNG_COLOR_TYPE_GRAY, 8, 0, {7, 9}, {7, 7, 7, 255, 9, 9, 9, 255}},
        {"grey, one bit", PNG_COLOR_TYPE_GRAY, 1, 0, {0x40}, {0, 0, 0, 255, 255, 255, 255, 255}},
        {"palette with alpha", PNG_COLOR_TYPE_PALETTE, 8, 0, {1, 0}, {40, 50, 60, 255, 10, 20, 30, 77}},
        {"interlaced", PNG_COLOR_TYPE_RGB, 8, 1, {1, 2, 3, 4, 5, 6}, {1, 2, 3, 255, 4, 5, 6, 255}},
        {"16 bits", PNG_COLOR_TYPE_GRAY_ALPHA, 16, 0, {8, 8, 9, 9, 5, 5, 6, 6}, {8, 8, 8, 9, 5, 5, 5, 6}},
    };
    for (auto& r : rows) {
        const auto image = readImage(pngOf(r.type, r.depth, r.interlace, r.row));
        ASSERT_TRUE(image) << r.kind;
        EXPECT_EQ(image->rgba, r.expected) << r.kind;
    }
}

TEST(ImageFile, DamagedFilesAreRefusedOrRead) {
    // A fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(5);
    for (const auto& good : {writePng(gradient(40, 30)), jpegOf(gradient(40, 30))}) {
        // Tries about 60 lengths from 0 upwards. More than 12 bytes are missing each time, and
        // none of these stumps may be read.
        for (size_t length = 0; length + 12 < good.size(); length += 1 + good.size() / 60)
            EXPECT_FALSE(readImage({good.data(), length})) << length;
        for (int i = 0; i < 300; ++i) {
            auto bad = good;
            for (int n = 0; n < 3; ++n) bad[random() % bad.size()] = uint8_t(random());
            const auto image = readImage(bad);
            // A changed byte may go unnoticed, so both outcomes are allowed. But a picture that is
            // returned must have exactly the bytes its width and height promise.
            EXPECT_TRUE(!image || image->rgba.size() == size_t(image->width) * image->height * 4);
        }
    }
}

TEST(ImageFile, JpegOfEndlessPassesIsRefused) {
    auto file = jpegOf({40, 30, std::vector<uint8_t>(40 * 30 * 4, 77)}, true);
    EXPECT_TRUE(readImage(file));
    // FF DA is the JPEG marker that starts a scan. The comparison below casts each char to
    // uint8_t, because a signed char of FF would be -1 and never equal 255.
    const std::string_view startOfPass = "\xFF\xDA";
    const std::vector<uint8_t> lastPass(std::find_end(file.begin(), file.end(), startOfPass.begin(), startOfPass.end(),
                                                      [](uint8_t a, char b) { return a == uint8_t(b); }),
                                        file.end() - 2);
    // The last two bytes are the end marker, so the copies go in before it. The file stays well
    // formed and small, but asks for 200 more passes over the picture. The unchanged file was read
    // above, so the number of passes is what gets it refused.
    for (int i = 0; i < 200; ++i) file.insert(file.end() - 2, lastPass.begin(), lastPass.end());
    EXPECT_FALSE(readImage(file));
}

TEST(ImageFile, TransparentPixelsTakeTheColourOfTheirNeighbours) {
    // A red and a blue pixel at the ends; between them three that cannot be seen.
    std::vector<uint8_t> row = {200, 0, 0, 255, 9, 9, 9, 0, 9, 9, 9, 0, 9, 9, 9, 0, 0, 0, 100, 1};
    cleanEdges(row, 5, 1);
    // The outer two hidden pixels take the colour of the visible one beside them, and alpha 1
    // already counts as visible. The middle one has no visible neighbour and keeps 9, 9, 9, so a
    // colour travels one pixel only. Alpha stays as it was. Without this, smooth scaling would mix
    // the hidden colour into the edges.
    EXPECT_EQ(row, (std::vector<uint8_t>{200, 0, 0, 255, 200, 0, 0, 0, 9, 9, 9, 0, 0, 0, 100, 0, 0, 0, 100, 1}));
}
